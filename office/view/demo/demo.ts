/*
 * Shows a long document in a viewer and measures how long each slice of its drawing takes. The
 * wrapped `draw` collects the times, the "draw" event marks new elements, and "flush" writes the
 * summary and empties the list for the next drawing.
 */
import { viewTransforms } from '#office/editing/transforms/view-transforms.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { largeDocument } from '#office/model/testing/large-document.ts'
import { testDocument } from '#office/model/testing/test-schema.ts'
import { DrawPlugin } from '../core/draw/draw-plugin.ts'
import { PluginSpec } from '../core/plugin-host/plugin-spec.ts'
import { EditorView } from '../core/view/editor-view.ts'

/** Draws a long document slice by slice; what a redraw makes anew lights up. */
class SectionDrawPlugin extends DrawPlugin {
  override filterContentProgressiveRenderable(node: Node): boolean {
    return node.is('quote')
  }
}

const summary = document.querySelector('#summary')!
const view = new EditorView({
  doc: testDocument(...largeDocument(400).content!),
  mode: 'viewer',
  transforms: viewTransforms,
  place: document.querySelector('main')!,
  plugins: [new PluginSpec(SectionDrawPlugin)],
})

/** ms of each slice of the current drawing */
let slices: number[] = []
const draw = view.getPlugin('draw')!
const drawSlices = draw.draw
// Steps through the original generator by hand to time each `next()`. It yields after every slice
// but the last, so pauses stay where they were and don't count as drawing time.
draw.draw = function* (...args) {
  const task = drawSlices.apply(this, args)
  for (let done = false; !done; ) {
    const start = performance.now()
    done = task.next().done ?? false
    slices.push(performance.now() - start)
    if (!done) yield
  }
}

view.addEventListener('draw', (_doc, _old, redrawn) => {
  for (const { dom } of redrawn.keys()) dom?.classList.add('new')
})
view.addEventListener('flush', () => {
  // The 0 keeps a flush without slices from giving -Infinity.
  const longest = Math.max(0, ...slices).toFixed(0)
  const paragraphs = view.content.querySelectorAll('p').length
  summary.textContent = `${paragraphs} paragraphs in ${slices.length} slices, the longest ${longest} ms`
  slices = []
})

function drawAgain(): void {
  view.markAllDirty()
  view.ensureOperation().progressiveFlush = true
}

/** Turns the alignment of the first paragraph around. */
function changeParagraph(): void {
  const align = view.doc.child(0).child(0).getAttrValue('align') === 'center' ? 'left' : 'center'
  // Position 0 is before the outer node and 1 just inside it, which is where its first child, the
  // paragraph, starts.
  view.apply(view.tr.setNodeAttrs(1, { align }))
}

document.querySelector('#draw')!.addEventListener('click', drawAgain)
document.querySelector('#change')!.addEventListener('click', changeParagraph)
// Runs after the wrapper and listeners are in place, so this drawing is measured too.
drawAgain()
