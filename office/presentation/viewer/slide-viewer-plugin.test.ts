/*
 * Checks what the viewer puts on slides: the objects of a master, copied behind each slide in
 * portions, and no text from the notes. Both tests draw with the editable parts.
 */
import { expect, it } from 'vitest'
import { editablePresentationParts } from '#office/editing/presentation-engine.ts'
import { presentationOf, shapeBox } from '../testing/presentation-of.ts'
import { openSlides } from './testing/open-slides.ts'

/**
 * Each left edge equals the index of its box, so the order of the copies can be read from their
 * positions.
 */
const boxes = Array.from({ length: 200 }, (_, left) =>
  shapeBox({ left, top: 0, width: 9, height: 9 }),
)
const groups = [boxes.slice(0, 100), boxes.slice(100)].map(content => ({
  type: 'object_group',
  attrs: { transform: { left: 0, top: 0, width: 300, height: 9 } },
  content,
}))

it.each([
  ['boxes', boxes],
  ['groups', groups],
])(
  'brings the %s of a full master behind all slides in several frames, in their order',
  async (_, objects) => {
    let mostAtOnce = 0
    const observer = new MutationObserver(changes => {
      const copies = changes
        .filter(({ target }) => (target as Element).matches('[class*=bg-float]'))
        .flatMap(({ addedNodes }) => [...addedNodes])
        .map(copy => (copy as Element).querySelectorAll('.orli-o-slide-shape-box').length || 1)
      mostAtOnce = Math.max(
        mostAtOnce,
        copies.reduce((sum, count) => sum + count, 0),
      )
    })
    // Observing has to start before the slides open, or the first copies would be missed.
    observer.observe(document.body, { childList: true, subtree: true })
    const { slides } = await openSlides(
      { doc: presentationOf({ master: { objects } }, {}, {}) },
      editablePresentationParts,
    )
    const leftEdges = () =>
      slides.map(slide =>
        [...slide.querySelectorAll<HTMLElement>('.orli-o-slide-shape-box')].map(({ style }) =>
          Number(style.transform.split(', ')[4]),
        ),
      )
    const all = [...boxes.keys()]
    await expect.poll(leftEdges).toEqual([all, all, all])
    observer.disconnect()
    // Three slides need 600 boxes in all, so at most 300 at once proves that the work was split.
    expect(mostAtOnce).toBeLessThanOrEqual(300)
  },
)

it('keeps what is written in the notes of a slide off it', async () => {
  const { view, slides } = await openSlides({ doc: presentationOf({}) }, editablePresentationParts)
  const notes = view.doc.queryOffset('note') + 2
  view.apply(view.tr.insertNode(notes, view.schema.text('secret')))
  await view.nextTick()
  // Shows that the text did get into the document, without which the next check would prove
  // nothing.
  expect(view.doc.textDescendants()).toBe('secret')
  expect(slides[0]!.textContent).not.toContain('secret')
})
