/*
 * Checks that the boxes a slide gets from its master and layout stay behind it when slides are
 * deleted, copied, stripped of a box or given another layout. Boxes are told apart by their left
 * edge: 1 comes from the master, 2 from the layout, and the tens from the slides themselves. Each
 * case applies its edits one by one, compares the edges drawn per slide, then runs the undos and
 * expects the rows it opened with.
 */
import { describe, expect, it } from 'vitest'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import type { PresentationRootNode } from '#office/presentation/slides/presentation-root-node.ts'
import { presentationOf, shapeBox } from '#office/presentation/testing/presentation-of.ts'
import { openSlides } from '#office/presentation/viewer/testing/open-slides.ts'
import { editablePresentationParts } from '../presentation-engine.ts'
import type { Transform } from '../transforms/transform.ts'

const box = (left: number) => shapeBox({ left, top: 0, width: 9, height: 9 })

interface Draft extends NodeJson {
  attrs: Record<string, unknown>
  content: Draft[]
}

/** Slides whose own boxes stand at 10, 20, …; every other one has a layout "bare" without any. */
function deckOf(slideCount: number): RootNode {
  const [first, ...others] = Array.from({ length: slideCount }, (_, at) => ({
    objects: [box(10 * (at + 1))],
  }))
  const root = presentationOf(
    { master: { objects: [box(1)] }, layout: { objects: [box(2)] }, slide: first },
    ...others,
  )
  const json = JSON.parse(JSON.stringify(root.toJSON())) as Draft
  const [, masters, slides] = json.content
  const layouts = masters!.content[0]!.content[2]!.content
  // A deep clone, so that emptying it below leaves the first layout with its box at 2.
  const bare = structuredClone(layouts[0]!)
  bare.attrs.id = 'bare'
  bare.content[1]!.content = []
  layouts.push(bare)
  // Odd indexes, so the second and fourth of five slides: their rows lack the 2.
  for (const [at, slide] of slides!.content.entries()) if (at % 2) slide.attrs.layout_id = 'bare'
  return (root.type.schema.nodeFromJSON(json) as RootNode).updateState()
}

type Edit = (tr: Transform, deck: PresentationRootNode) => unknown

const deleteFirst: Edit = (tr, deck) => tr.deleteNode(deck.getSlideOffset(0))
const copyFirst: Edit = (tr, deck) => tr.insertNode(deck.getSlideOffset(0), deck.getSlideNode(0)!)
const deleteBox: Edit = (tr, deck) => {
  // The offset counts from inside the slide, so the 1 steps over the slide's own start.
  const { offset } = deck.getSlideNode(0)!.queryAll('ShapeBox')[0]!
  return tr.deleteNode(deck.getSlideOffset(0) + 1 + offset)
}
const bareFirst: Edit = (tr, deck) => tr.setNodeAttrs(deck.getSlideOffset(0), { layout_id: 'bare' })

const asOpened = [
  [1, 2, 10],
  [1, 20],
  [1, 2, 30],
  [1, 40],
  [1, 2, 50],
]

const edits: readonly (readonly [string, readonly Edit[], number[][]])[] = [
  ['two slides are deleted', [deleteFirst, deleteFirst], asOpened.slice(2)],
  ['a slide is copied twice', [copyFirst, copyFirst], [asOpened[0]!, asOpened[0]!, ...asOpened]],
  [
    'a slide loses its box and is copied',
    [deleteBox, copyFirst],
    [[1, 2], [1, 2], ...asOpened.slice(1)],
  ],
  ['a slide gets another layout', [bareFirst], [[1, 10], ...asOpened.slice(1)]],
]

describe.each([
  ['drawn at once', false],
  ['drawn in slices', true],
])('%s', (_name, progressiveFlush) => {
  it.each(edits)(
    'has behind each slide the objects of its layout when %s, and when that is undone',
    async (_, steps, expected) => {
      const { view, slides } = await openSlides({ doc: deckOf(5) }, editablePresentationParts)
      // The list is looked up once, through a slide that may itself be deleted later; its children
      // are read anew for each comparison.
      const { parentElement: list } = slides[0]!
      const leftEdges = () =>
        [...list!.children].map(slide =>
          [...slide.querySelectorAll<HTMLElement>('.orli-o-slide-shape-box')].map(({ style }) =>
            Number(style.transform.split(', ')[4]),
          ),
        )
      const apply = async (edit: Edit) => {
        const { tr } = view
        edit(tr as unknown as Transform, view.doc as PresentationRootNode)
        // Each step is inverted against the document it started from, and the order is reversed,
        // since the last step has to be taken back first.
        const undo = tr.steps
          .map((step, at) => step.invert(tr.docs[at]!, tr.commentStore)!)
          .reverse()
        view.apply(tr)
        view.ensureOperation().progressiveFlush = progressiveFlush
        await view.nextTick()
        return (back: Transform) => {
          for (const step of undo) back.step(step)
        }
      }
      const undos: Edit[] = []
      // The newest undo goes to the front: a copy made after a box was deleted has to go before
      // the box comes back.
      for (const edit of steps) undos.unshift(await apply(edit))
      await expect.poll(leftEdges).toEqual(expected)
      for (const undo of undos) await apply(undo)
      await expect.poll(leftEdges).toEqual(asOpened)
    },
  )
})
