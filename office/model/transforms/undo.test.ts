/*
 * Makes random changes to a document with comments, undoes them one by one, and expects content,
 * comment ranges and positions to be as before. One transform makes the changes; a second starts
 * from its result and applies the inverse of each step, last step first. A mapping collects the
 * maps of the steps and then those of their inverses, so that it leads from the document before
 * the changes back to itself.
 */
import { expect, it } from 'vitest'
import { CommentStore } from '../comments/comment-store.ts'
import type { Node } from '../nodes/node.ts'
import type { NodeJson } from '../nodes/node-json.ts'
import type { RootNode } from '../nodes/root-node.ts'
import { Slice } from '../nodes/slice.ts'
import { TextNode } from '../nodes/text-node.ts'
import { paragraph, testDocument, testSchema } from '../schema/test-schema.ts'
import { TextSelection } from '../selection/text-selection.ts'
import { SetNodeAttrsStep } from '../steps/attr-steps.ts'
import { DeleteNodeStep, InsertNodeStep } from '../steps/node-steps.ts'
import { OrderNodeStep } from '../steps/order-node-step.ts'
import { ReplaceAroundStep } from '../steps/replace-around-step.ts'
import { ReplaceStep } from '../steps/replace-step.ts'
import { TrackingTransform } from './tracking-transform.ts'

const holding =
  (type: string) =>
  (...content: NodeJson[]): NodeJson => ({ type, content })
const quote = holding('quote')
const row = (text: string) => holding('table_row')(holding('table_cell')(paragraph(text)))

function buildDocument(): RootNode {
  const strong = { type: 'text', text: 'strong', marks: [{ _: 'strong' }] }
  return testDocument(
    holding('paragraph')({ type: 'text', text: 'some ' }, strong, { type: 'image' }),
    quote(paragraph('first', { align: 'center' }), paragraph(), quote(paragraph('inner'))),
    holding('table')(row('a1'), row('a2')),
    paragraph('the end'),
  )
}

/** The same numbers for the same seed. */
function createRandom(seed: number): (count: number) => number {
  let state = seed
  return count => {
    // The product stays below 2 to the power of 47, so a number holds it exactly and each run gets
    // the same sequence.
    state = (state * 48271) % 0x7fffffff
    return state % count
  }
}

/** Tries one change somewhere; many are refused. */
function changeAnywhere(tr: TrackingTransform, random: (count: number) => number): void {
  const { doc } = tr
  const size = doc.getContentSize()
  const randomRange = () => {
    // The + 1 lets the position at the very end of the content be drawn, too.
    const [a, b] = [random(size + 1), random(size + 1)]
    return [Math.min(a, b), Math.max(a, b)] as const
  }
  const [from, to] = randomRange()
  const [start, end] = randomRange()
  const $from = doc.resolve(from)
  const { self: node, parent } = $from
  // Changes of marks stay within the textblock around the start; elsewhere their range is empty.
  const lineEnd = parent.isTextblock ? Math.min(to, $from.end()) : from
  const after = from + (node?.nodeSize ?? 0)

  const changes = [
    () => tr.maybeStep(new ReplaceStep(from, to, doc.slice(start, end))),
    () => tr.maybeStep(new ReplaceStep(from, Math.min(from + 3, size))),
    () => tr.maybeStep(new ReplaceStep(from, from, Slice.from(testSchema.text('typed')))),
    () => {
      const fitted = tr.getReplaceStep(from, to, doc.slice(start, end))
      if (fitted) tr.maybeStep(fitted)
    },
    () => node && tr.maybeStep(new InsertNodeStep(start, node)),
    () => tr.maybeStep(new DeleteNodeStep(from)),
    () => {
      if (!node?.isBlock) return
      tr.maybeStep(new SetNodeAttrsStep(from, random(3) > 0 ? { align: 'right' } : null))
    },
    () => {
      if (node?.isBlock && $from.depth > 0) {
        tr.maybeStep(new OrderNodeStep(from, after, random(4)))
      }
    },
    () => {
      if (!node?.isBlock) return
      const wrapper = Slice.from(testSchema.nodeType('quote').create())
      tr.maybeStep(new ReplaceAroundStep(from, after, from, after, wrapper, 1, true))
    },
    () => tr.addMarks(from, lineEnd, testSchema.mark('font_size', { value: 12 + random(2) })),
    () => tr.removeMarks(from, lineEnd, testSchema.mark('strong')),
    () => tr.join(from, 1, true),
  ]
  // The four draws for the ranges come before this one, and some changes draw once more. An added
  // or moved draw therefore gives every seed another course of changes.
  changes[random(changes.length)]!()
}

/** What a node says: texts of one style may be several nodes, and ids of comments come in any order. */
function describe(node: Node): unknown[] {
  // Arrays are sorted as copies at any depth, so the attributes of the node itself stay untouched.
  const sorted = (attrs: object) =>
    JSON.stringify(attrs, (_key, value) => (Array.isArray(value) ? value.toSorted() : value))
  const children: unknown[] = []
  // Empty after anything but a text. The prefix keeps a text without marks, whose style is empty,
  // apart from that case.
  let styleOfLast = ''
  for (const child of node.getContent()) {
    const isText = child instanceof TextNode
    const style = isText ? child.marksRaw.map(mark => sorted(mark.toJSON())).join() : ''
    if (isText && styleOfLast === `text ${style}`) {
      // The last entry is the text before, so it grows: "so" and "me" of one style become "some",
      // with the style listed once.
      children.push(`${children.pop()}${child.text}`)
    } else {
      styleOfLast = isText ? `text ${style}` : ''
      children.push(style, isText ? child.text : [child.name, sorted(child.attrs), describe(child)])
    }
  }
  return children
}

const trackedRanges = (tr: TrackingTransform) =>
  tr.commentStore.getAllCommentValues().map(({ ranges }) => ranges)

it('gives back the document, its comments and every position, whatever was changed', () => {
  for (let seed = 1; seed <= 150; seed++) {
    const random = createRandom(seed)
    const tr = new TrackingTransform(buildDocument(), new CommentStore())
    const comments = [
      [2, 9],
      [1, 24, 30, 36],
      [19, 43],
    ]
    for (const ranges of comments) tr.createCommentWithRange({ type: 0, text: 'x' }, ranges)
    // Undoing stops at this length, so steps up to here, such as any from creating the comments,
    // aren't undone.
    const { doc, length } = tr
    const ranges = trackedRanges(tr)
    tr.setTracking(true)
    for (let i = 0; i < 12; i++) changeAnywhere(tr, random)

    const undo = new TrackingTransform(tr.doc, tr.commentStore)
    const mapping = tr.toMapping(length)
    for (let i = tr.length - 1; i >= length; i--) {
      const label = `seed ${seed}: ${JSON.stringify(tr.steps[i])} on ${tr.docs[i]}`
      // An inverse is built from the document and the comments that the step was applied to, as
      // only they still hold what it took away.
      const inverse = tr.steps[i]!.invert(tr.docs[i]!, tr.commentStores[i]!)
      expect(inverse, label).not.toBe(null)
      undo.step(inverse!)
      // The last argument is the place of the undone step's map in this mapping, which begins at
      // `length`: with a length of 3, step 5 has place 2. The pairing lets a position in content
      // that was deleted and put back return to its place instead of staying at the edge.
      mapping.push(undo.lastPosMap, null, i - length)
      // Comparing after each inverse makes the label name the first step that isn't undone
      // exactly.
      expect(describe(undo.doc), label).toEqual(describe(tr.docs[i]!))
    }

    expect(trackedRanges(undo), `seed ${seed}`).toEqual(ranges)
    // The selection runs backwards, so its direction has to survive as well.
    const selection = TextSelection.create(doc, 9, 3).map(undo.doc, mapping)
    expect(selection?.getRange(), `seed ${seed}`).toEqual([9, 3])
    for (let pos = 0; pos <= doc.getContentSize(); pos++) {
      expect(mapping.mapNode(pos), `seed ${seed}, position ${pos}`).toBe(pos)
    }
  }
})
