import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import { Mark } from '#office/model/marks/mark.ts'
import type { MarkSet } from '#office/model/marks/mark-set.ts'
import type { MarkType } from '#office/model/marks/mark-type.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { isListBlockType } from '#office/model/schema/list-block-type.ts'

/** Whose marks they are: inline content's, or a block's for its text or its list marker. */
export type MarksKind = 'inline' | 'text' | 'list'

/** A type stands for the mark of that type that the node has. */
export type MarkChoice = Mark | MarkType | readonly (Mark | MarkType)[] | null | undefined

/** Picks the marks to add to a node or to remove from it, given those that it has. */
export type MarksFunction = (marks: MarkSet, kind: MarksKind) => MarkChoice

export interface MarkRun {
  readonly mark: Mark
  readonly from: number
  to: number
  /** the place of the run's last node among all inline nodes */
  last: number
}

export interface AttrsUpdate {
  readonly pos: number
  readonly attrs: AttrValues
}

/** Ranges per mark. Neighbouring nodes share one, also over the border of two blocks. */
class MarkRuns {
  readonly #lastRuns = new Map<string, MarkRun>()
  readonly runs: MarkRun[] = []

  add(mark: Mark, from: number, to: number, place: number): void {
    const key = mark.toJSONString()
    const run = this.#lastRuns.get(key)
    if (run && place === run.last + 1) {
      run.to = to
      run.last = place
      return
    }
    const started: MarkRun = { mark, from, to, last: place }
    this.runs.push(started)
    this.#lastRuns.set(key, started)
  }
}

/** In the order of the document. None moves a position: all of them count in the document as it is now. */
export interface MarkChanges {
  readonly removed: readonly MarkRun[]
  /** of blocks, whose marks are attributes */
  readonly updates: readonly AttrsUpdate[]
  readonly added: readonly MarkRun[]
}

/** What adding the chosen marks to the range, or removing them from it, comes to. */
export function findMarkChanges(
  doc: Node,
  from: number,
  to: number,
  add: boolean,
  choose: MarksFunction,
): MarkChanges {
  const removed = new MarkRuns()
  const added = new MarkRuns()
  const updates: AttrsUpdate[] = []
  let place = 0

  const visitInline = (node: Node, pos: number, index: number, parent: Node) => {
    // Only of a text can a part be marked.
    const start = node.isText ? Math.max(pos, from) : pos
    const end = node.isText ? Math.min(pos + node.nodeSize, to) : pos + node.nodeSize
    const chosen = findMarks(choose(node.marks, 'inline'), node.marks)
    const isPresent = (mark: Mark) => mark.isInSet(node.marks)
    const isAllowed = ({ type }: Mark) => parent.contentMatchAt(index + 1)?.allowsMark(type)
    const gained = add ? chosen.filter(mark => !isPresent(mark) && isAllowed(mark)) : []
    // A new mark takes the place of the one of its type.
    const lost = add
      ? gained.flatMap(({ type }) => type.findFromSet(node.marks) ?? [])
      : chosen.filter(isPresent)
    for (const mark of lost) removed.add(mark, start, end, place)
    for (const mark of gained) added.add(mark, start, end, place)
    place++
  }

  doc.nodesInside(
    from,
    to,
    (node, pos, index, parent) => {
      if (node.isInline) visitInline(node, pos, index, parent as Node)
      else if (node.is('MarksBlock') && pos >= from && pos + node.nodeSize <= to) {
        const attrs = changeBlockMarks(node, add, choose)
        if (attrs) updates.push({ pos, attrs })
      }
    },
    { preset: 'editor' },
  )
  return { removed: removed.runs, updates, added: added.runs }
}

export function listChoice(choice: MarkChoice): readonly (Mark | MarkType)[] {
  return choice ? [choice].flat() : []
}

function findMarks(choice: MarkChoice, marks: MarkSet): Mark[] {
  return listChoice(choice)
    .map(chosen => (chosen instanceof Mark ? chosen : chosen.findFromSet(marks)))
    .filter(mark => mark !== null)
}

/** The block's new marks for its text and its list marker; nothing when they stay as they are. */
function changeBlockMarks(node: Node, add: boolean, choose: MarksFunction): AttrValues | undefined {
  const change = (marks: MarkSet, kind: MarksKind, supports: (type: MarkType) => boolean) =>
    findMarks(choose(marks, kind), marks)
      .filter(({ type }) => supports(type))
      .reduce((set, mark) => (add ? mark.addToSet(set) : mark.removeFromSet(set)), marks)

  const attrs: Record<string, unknown> = {}
  const { type, textMarksRaw } = node
  const textMarks = change(textMarksRaw, 'text', ({ supportTextblock }) => supportTextblock)
  if (textMarks !== textMarksRaw) attrs.textMarks = Mark.setToJSON(textMarks)
  if (isListBlockType(type) && type.isValidListBlock(node)) {
    const { listMarksRaw } = node
    const listMarks = change(listMarksRaw, 'list', ({ supportListBlock }) => supportListBlock)
    if (listMarks !== listMarksRaw) attrs.listMarks = Mark.setToJSON(listMarks)
  }
  return Object.keys(attrs).length > 0 ? attrs : undefined
}
