/*
 * Times the drawing of one large document in three ways: its tree alone, the whole of it through a
 * view, and through that view after an attribute of one node changed. The benches share the
 * document, and the last two the view.
 */
import { bench, describe } from 'vitest'
import { viewTransforms } from '#office/editing/transforms/view-transforms.ts'
import { largeDocument } from '#office/model/testing/large-document.ts'
import { testDocument } from '#office/model/testing/test-schema.ts'
import { PluginSpec } from '../plugin-host/plugin-spec.ts'
import { EditorView } from '../view/editor-view.ts'
import { DrawPlugin } from './draw-plugin.ts'

const doc = testDocument(...largeDocument(250).content!)
const view = new EditorView({
  doc,
  mode: 'viewer',
  transforms: viewTransforms,
  plugins: [new PluginSpec(DrawPlugin)],
})
const holder = document.createElement('div')
let pos = 2

describe('20,000 nodes', () => {
  bench('drawing them without a view', () => {
    holder.replaceChildren(doc.render({ target: 'viewer' }))
  })
  bench('drawing them', () => {
    view.markAllDirty()
    view.flush()
  })
  bench('redrawing after one paragraph changed', () => {
    const { tr } = view
    // The value alternates, 2 giving left and 3 center, so that no run sets what is there already.
    view.apply(tr.setNodeAttrs(1, { align: pos++ % 2 ? 'center' : 'left' }))
    view.flush()
  })
})
