/*
 * Runs both engines of `./index.ts` in a real page, through the globals that importing it
 * publishes. Each test puts its own nodes into a preset document, opens a view on that, and then
 * asks either the document model or the drawn elements. The model answers at once, but what is
 * drawn can be looked at only after `nextTick`.
 */
import { describe, expect, it, onTestFinished } from 'vitest'
import { itInTestFonts } from '#common/testing/in-test-fonts.ts'
import { type DocEngine, documentParts, type NodeJson, presentationParts } from './index.ts'

/**
 * Imports are evaluated before this line runs, so both entries are there by now.
 */
const { Vellumra, PresentationViewer } = globalThis

/** The JSON with this content in its nodes of the type. */
const fill = (json: NodeJson, type: string, content: readonly NodeJson[]): NodeJson =>
  json.type === type
    ? { ...json, content }
    : { ...json, content: json.content?.map(child => fill(child, type, content)) }

/** Nothing is drawn yet. */
function open({ createDocEngine }: DocEngine, doc: NodeJson) {
  // The place is in the page before the view is made, and leaves it only after the view is
  // destroyed.
  const place = document.createElement('div')
  document.body.append(place)
  const view = createDocEngine({ place, doc })
  onTestFinished(() => {
    view.destroy()
    place.remove()
  })
  return view
}

const paragraph = (text: string): NodeJson => ({
  type: 'paragraph',
  content: [{ type: 'text', text }],
})

describe('the text of an app', () => {
  const openText = (...blocks: readonly NodeJson[]) =>
    open(Vellumra, fill(documentParts.schema.getPresetJson(), 'edit_area', blocks))

  it('can be changed and searched before it is drawn', () => {
    const cells = ['a', 'b'].map(text => ({ type: 'table_cell', content: [paragraph(text)] }))
    const view = openText(paragraph('text'), {
      type: 'table',
      attrs: { colgroup: [{ width: 400 }, { width: 200 }] },
      content: [{ type: 'table_row', content: cells }],
    })
    const pos = view.doc.queryOffset('table')
    // The table stays 600 wide. The new column is as wide as the second, and all shrink alike:
    // 400, 200 and 200 times 600/800 make 300, 150 and 150.
    view.apply(view.tr.insertTableCol(pos, 1, 1))
    const widths = [300, 150, 150].map(width => ({ width }))
    expect(view.doc.nodeAt(pos)!.attrs.colgroup).toEqual(widths)
    expect(view.selection!.toJSON()).toMatchObject({ type: 'text' })
    expect(() => view.resetState()).not.toThrow()
  })

  itInTestFonts('breaks between the words of Thai', async () => {
    const word = 'ภาษาไทย'
    const view = openText(paragraph(word.repeat(30)))
    await view.nextTick()
    const lines = [...view.content.querySelectorAll('.orli-o-doc-pm-line')]
      .map(line => line.textContent)
      .filter(Boolean)
    // With a single line, the next check would hold without any break.
    expect(lines.length).toBeGreaterThan(1)
    // Comparing the filtered lines with all of them makes a failure show the lines that begin
    // inside a word.
    expect(lines.filter(line => line.startsWith(word))).toEqual(lines)
  })
})

it('shows and knows the slides of an app with all shapes', async () => {
  const shape = {
    type: 'shape_box',
    attrs: { id: 'cloud', transform: { left: 10, top: 20, width: 300, height: 200 } },
    content: [
      {
        type: 'shape',
        attrs: { shape_type: 'cloud' },
        content: [{ type: 'shape_text_block', content: [{ type: 'paragraph' }] }],
      },
    ],
  }
  const view = open(
    PresentationViewer,
    fill(presentationParts.schema.getPresetJson(), 'slide_content_container', [shape]),
  )
  const box = view.doc
    .queryAll('FloatingObject')
    .find(({ node }) => node.attrs.id === 'cloud')!.node
  const place = box.is('FloatingObject') && box.type.getAbsTransform(box)
  expect(place).toMatchObject({ left: 10, top: 20, width: 300 })
  const target = { type: 'floating', slideId: 'e9f4HnXr2S', floatingId: 'cloud', fileId: 'f' }
  await view.nextTick()
  expect(view.getPlugin('viewer')!.doHighlight(target, {})?.removeMarker).toBeDefined()
  // Arcs tell the cloud from a rectangle, which is what an unknown `shape_type` would be drawn as.
  expect(view.content.querySelector('[data-id="cloud"] path')!.getAttribute('d')).toContain('A')
})
