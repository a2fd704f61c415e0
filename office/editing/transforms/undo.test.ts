/*
 * Makes random changes to one rich document and checks what must hold after any of them: that
 * inverses restore it, also when stored as JSON, that replayed steps give the same document, and
 * that state kept up to date equals state built anew. The draws come from a seed, so a failure can
 * be repeated from the seed in its label. Two further tests fix cases of moved nodes with known
 * positions.
 */
import { expect, it } from 'vitest'
import { createRemainderDraw, type Draw } from '#common/testing/seeded-draw.ts'
import { CommentStore } from '#office/model/comments/comment-store.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import { TextNode } from '#office/model/nodes/text-node.ts'
import { TextSelection } from '#office/model/selection/text-selection.ts'
import { paragraph, testDocument, testSchema } from '#office/model/testing/test-schema.ts'
import { SetNodeAttrsStep } from '../steps/attr-steps.ts'
import { DeleteNodeStep, InsertNodeStep } from '../steps/node-steps.ts'
import { OrderNodeStep } from '../steps/order-node-step.ts'
import { ReplaceAroundStep } from '../steps/replace-around-step.ts'
import { ReplaceStep } from '../steps/replace-step.ts'
import { Step } from '../steps/step.ts'
import { TrackingTransform } from './tracking-transform.ts'

const holding =
  (type: string) =>
  (...content: NodeJson[]): NodeJson => ({ type, content })
const quote = holding('quote')
const row = (text: string) => holding('table_row')(holding('table_cell')(paragraph(text)))

const inStrong = { textMarks: [{ _: 'strong' }] }

/**
 * Its content is 81 long: a paragraph at 0, the quote at 14, the paragraph with the field at 34,
 * the table at 54 and the last paragraph at 72. The seeds and the ranges in the undo test depend
 * on this layout.
 */
function buildDocument(): RootNode {
  const strong = { type: 'text', text: 'strong', marks: [{ _: 'strong' }] }
  const field = holding('field')({ type: 'text', text: 'of ' }, strong)
  return testDocument(
    holding('paragraph')({ type: 'text', text: 'some ' }, strong, { type: 'image' }),
    quote(paragraph('first', { align: 'center' }), paragraph(), quote(paragraph('inner'))),
    { ...holding('paragraph')(strong, field, { type: 'text', text: 'x' }), attrs: inStrong },
    holding('table')(row('a1'), row('a2')),
    paragraph('the end'),
  )
}

/** Tries one change somewhere; many are refused. */
function changeAnywhere(tr: TrackingTransform, random: Draw): void {
  const { doc } = tr
  const size = doc.getContentSize()
  const randomRange = () => {
    const [a, b] = [random(size + 1), random(size + 1)]
    return [Math.min(a, b), Math.max(a, b)] as const
  }
  // The first range is where the change happens, the second where copied content comes from. These
  // draws are made on every call, used or not; another draw here would change what each seed does.
  const [from, to] = randomRange()
  const [start, end] = randomRange()
  const $from = doc.resolve(from)
  const { self: node, parent } = $from
  // Mark changes stay within one textblock: from 2 to 40 in the first paragraph is cut to 13.
  // Outside a textblock the range is empty and no step is made.
  const lineEnd = parent.isTextblock ? Math.min(to, $from.end()) : from
  const after = from + (node?.nodeSize ?? 0)

  // Functions, so that only the one drawn below runs. Steps go through maybeStep because many
  // don't fit where they land.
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
      const attrs = [{ align: 'right' }, { textMarks: null }, inStrong, null][random(4)]!
      tr.maybeStep(new SetNodeAttrsStep(from, attrs))
    },
    () => node?.isBlock && tr.maybeStep(new OrderNodeStep(from, after, random(4))),
    () => {
      if (!node?.isBlock) return
      const wrapper = Slice.from(testSchema.nodeType('quote').create())
      // Wraps the block in a quote: the range kept is the whole range replaced, and it goes to
      // place 1, inside the empty quote.
      tr.maybeStep(new ReplaceAroundStep(from, after, from, after, wrapper, 1, true))
    },
    () => tr.addMarks(from, lineEnd, testSchema.mark('font_size', { value: 12 + random(2) })),
    () => tr.removeMarks(from, lineEnd, testSchema.mark('strong')),
    () => tr.join(from, 1, true),
  ]
  changes[random(changes.length)]!()
}

/**
 * Goes through JSON so that no node, and no state held by one, is shared with the original.
 */
const readAgain = (doc: RootNode) =>
  (testSchema.nodeFromJSON(doc.toJSON()) as RootNode).updateState()

/** Without marks, and with texts that follow each other as one. */
function describeContent(node: Node): string {
  const children = node.getContent().map(child => {
    return child instanceof TextNode ? child.text : `<${child.name} ${describeContent(child)}>`
  })
  return children.join('')
}

const trackedRanges = (tr: TrackingTransform) =>
  tr.commentStore.getAllCommentValues().map(({ ranges }) => ranges)

it('gives back the very same document, its comments and every position, whatever was changed', () => {
  for (let seed = 1; seed <= 100; seed++) {
    const random = createRemainderDraw(seed)
    const tr = new TrackingTransform(buildDocument(), new CommentStore())
    const comments = [
      [2, 9],
      [1, 24, 30, 36],
      [19, 43],
    ]
    for (const ranges of comments) tr.createCommentWithRange({ type: 0, text: 'x' }, ranges)
    // The steps that created the comments come before this length and are not undone.
    const { doc, length } = tr
    const ranges = trackedRanges(tr)
    const shown = String(doc)
    tr.setTracking(true)
    for (let i = 0; i < 12; i++) changeAnywhere(tr, random)

    const undo = new TrackingTransform(tr.doc, tr.commentStore)
    const mapping = tr.toMapping(length)
    for (let i = tr.length - 1; i >= length; i--) {
      // An inverse is made from the document and comments as they were before its step, not from
      // the latest ones.
      const inverse = tr.steps[i]!.invert(tr.docs[i]!, tr.commentStores[i]!)!
      undo.step(inverse)
      // The last argument names the map that this one takes back, counted from the first change:
      // with length 6, step 8 has map 2. Without that pairing, positions in deleted content could
      // not return to their old places.
      mapping.push(undo.lastPosMap, null, i - length)
      // Steps that were made as one are taken back as one.
      const isChange = tr.docs[i] !== (tr.docs[i + 1] ?? tr.doc)
      // toBe asks for the very same node object, not just an equal one.
      if (isChange) expect(undo.doc, `seed ${seed}, step ${i}`).toBe(tr.docs[i])
    }
    expect(String(undo.doc), `seed ${seed}`).toBe(shown)
    expect(trackedRanges(undo), `seed ${seed}`).toEqual(ranges)
    // The anchor lies behind the head, so the direction of the selection has to survive as well.
    const selection = TextSelection.create(doc, 9, 3).map(undo.doc, mapping)
    expect(selection?.getRange(), `seed ${seed}`).toEqual([9, 3])
    for (let pos = 0; pos <= doc.getContentSize(); pos++) {
      expect(mapping.mapNode(pos), `seed ${seed}, position ${pos}`).toBe(pos)
    }
  }
})

it('puts a picture back among texts that became one without it', () => {
  const line = holding('paragraph')(
    ...paragraph('ab').content!,
    { type: 'image' },
    ...paragraph('cd').content!,
  )
  const tr = new TrackingTransform(testDocument(line), new CommentStore())
  const { doc } = tr
  // Moving the picture to the end makes "ab" and "cd" one text, "abcd", and then "a" is deleted.
  // To undo the move, that text must be split again at 3.
  tr.step(new OrderNodeStep(3, 4, 2)).step(new ReplaceStep(1, 2))
  expect(String(tr.doc)).toBe('doc(paragraph("bcd", image))')
  // New steps are added at the end, so 1 and 0 still mean the two original ones.
  for (const i of [1, 0]) tr.step(tr.steps[i]!.invert(tr.docs[i]!, tr.commentStore)!)
  expect(tr.doc).toBe(doc)
  expect(String(doc)).toBe('doc(paragraph("ab", image, "cd"))')
})

it.each([
  [1, 2],
  [1, 0],
  [2, 0],
])(
  'takes block %d back from place %d to its neighbours, though others have added one above',
  (old, index) => {
    const blocks = ['a', 'b', 'c'].map(text => paragraph(text))
    const tr = new TrackingTransform(testDocument(...blocks), new CommentStore())
    // Each block is 3 long, so block 2 starts at 6.
    tr.orderNode(3 * old, index)
    const inverse = tr.lastStep!.invert(tr.lastDoc!, tr.commentStore)!
    tr.insertNode(0, testSchema.nodeFromJSON(paragraph('new')))
    // Mapping starts after the move itself, so it holds only the insertion. The place among the
    // blocks has to shift too: b goes back to place 2, behind "new" and "a".
    tr.step(inverse.map(tr.toMapping(1))!)
    expect(tr.doc.textDescendants()).toBe('newabc')
  },
)

it('stored and read again, the inverse of each step brings back all content', () => {
  for (let seed = 1; seed <= 200; seed++) {
    const random = createRemainderDraw(seed)
    const tr = new TrackingTransform(buildDocument(), new CommentStore())
    for (let i = 0; i < 6; i++) changeAnywhere(tr, random)
    for (const [i, step] of tr.steps.entries()) {
      const before = tr.docs[i]!
      const inverse = step.invert(before, tr.commentStore)!
      const read = Step.fromJSON(testSchema, JSON.parse(JSON.stringify(inverse)))
      // The inverse has to work on a document that was itself read again, with no node in common
      // with the one it was made from.
      const result = read.apply(readAgain(tr.docs[i + 1] ?? tr.doc), tr.commentStore)
      const label = `seed ${seed}: ${JSON.stringify(step)} on ${before}`
      // A step that fails gives false here, which equals no description, so the label shows up.
      expect(result.succ && describeContent(result.doc), label).toBe(describeContent(before))
    }
  }
})

it('comes to the same for somebody who gets the steps one by one', () => {
  for (let seed = 1; seed <= 200; seed++) {
    const random = createRemainderDraw(seed)
    const tr = new TrackingTransform(buildDocument(), new CommentStore())
    for (let i = 0; i < 8; i++) changeAnywhere(tr, random)
    const other = new TrackingTransform(buildDocument(), new CommentStore())
    for (const step of JSON.parse(JSON.stringify(tr.steps))) {
      // Unlike maybeStep, this throws for a step that can't be made, so each recorded step has to
      // fit here too.
      other.step(Step.fromJSON(testSchema, step))
    }
    expect(other.doc.toJSON(), `seed ${seed}`).toEqual(tr.doc.toJSON())
  }
})

/** Of every node the marks in effect, and whether it is up to date where it stands. */
function describeState(node: Node): unknown {
  const children = node.getContent().map(child => {
    return [child.getState('parent') === node, describeState(child)]
  })
  // Both conditions matter: nothing is left to update, and the cached attributes are the node's
  // present object, not those of an earlier one.
  const isUpToDate = node.state_rank === 0 && node.getState('cached_attrs') === node.attrs
  return [node.name, isUpToDate, node.marks.map(mark => mark.toJSON()), children]
}

it('means the same after any change as if it were read anew', () => {
  for (let seed = 1; seed <= 80; seed++) {
    const random = createRemainderDraw(seed)
    const tr = new TrackingTransform(buildDocument(), new CommentStore())
    for (let i = 0; i < 12; i++) {
      // Compared after every change, so that a stale state is found before a later change can
      // cover it up. When a change is refused, the label still names the step before it.
      changeAnywhere(tr, random)
      const label = `seed ${seed}: ${JSON.stringify(tr.lastStep)}`
      expect(describeState(tr.doc), label).toEqual(describeState(readAgain(tr.doc)))
    }
  }
})
