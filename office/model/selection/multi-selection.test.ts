/*
 * Checks which kind a selection becomes, how a held set changes through `insert` and `map`, what
 * stored JSON falls back to, and how text and lists are treated. The expected positions are
 * counted by hand: the start and end of a node with content take one each, and so does a letter or
 * a leaf, so `paragraph('ab')` spans 0 to 4. The first import brings in no names; it is there for
 * what loading it does.
 */
import './selection-kinds.ts'
import { describe, expect, it } from 'vitest'
import { ReplacePosMap } from '../maps/replace-pos-map.ts'
import type { NodeJson } from '../nodes/node-json.ts'
import { paragraph } from '../testing/test-schema.ts'
import { documentOf, editArea, table } from '../testing/test-tables.ts'
import { MultiListSelection } from './multi-list-selection.ts'
import { MultiNodeSelection, MultiSpecialNodeSelection } from './multi-node-selection.ts'
import { MultiSelection } from './multi-selection.ts'
import { MultiTextSelection } from './multi-text-selection.ts'
import { NodeSelection } from './node-selection.ts'
import { TextSelection } from './text-selection.ts'

const picture: NodeJson = { type: 'picture' }
const lineBreak: NodeJson = { type: 'hard_break' }

function paragraphOf(...content: readonly NodeJson[]): NodeJson {
  return { type: 'paragraph', content }
}

/**
 * Without `head` it makes a caret. The check narrows the type for the callers and stops a test
 * whose range turned into another kind, such as cells.
 */
function selectText(root: ReturnType<typeof documentOf>, anchor: number, head = anchor) {
  const selection = TextSelection.create(root, anchor, head).toMultiSelection()
  if (selection instanceof MultiTextSelection) return selection
  throw new Error('The text became another kind of selection.')
}

describe('a multi-selection', () => {
  it('is of the first kind that takes the selection', () => {
    // A list paragraph 0–4, a picture at 5, a table 7–21 with its texts at 11 and 16
    const root = documentOf(
      paragraph('ab', { listId: 'x' }),
      paragraphOf(picture),
      table(['c', 'd']),
    )
    const kindOf = (selection?: { toMultiSelection(): MultiSelection | undefined }) =>
      selection?.toMultiSelection()?.toJSON().type
    expect(kindOf(TextSelection.create(root, 1))).toBe('text')
    // 11 and 16 lie in different cells, so the range becomes a selection of cells, while 11 to 12
    // stays within the "c".
    expect(kindOf(TextSelection.create(root, 11, 16))).toBe('cell')
    expect(kindOf(TextSelection.create(root, 11, 12))).toBe('text')
    // The same paragraph gives "text" for a caret inside it and "list" when it is selected as a
    // node.
    expect(kindOf(NodeSelection.create(root, 0))).toBe('list')
    // The paragraph at 4 has no `listId`, so no more special kind takes it.
    expect(kindOf(NodeSelection.create(root, 4))).toBe('node')
    expect(kindOf(NodeSelection.create(root, 5))).toBe('inline_node')
  })

  it('starts a document at its first text', () => {
    const root = documentOf(editArea(paragraph('ab')))
    const initial = root.schema.getInitialSelection(root)
    // The area starts at 0 and the paragraph at 1, so the first place for text is 2.
    expect(JSON.stringify(initial)).toBe(
      '{"type":"text","selections":[{"type":"text","range":[2,2]}],"options":{"bias":1}}',
    )
    expect(initial.$editor?.pos).toBe(0)
  })

  it('keeps only the last of several selections at one place', () => {
    const root = documentOf(paragraph(), paragraph(), paragraph())
    // Empty paragraphs take two positions each and start at 0, 2 and 4; the one at 2 is selected
    // twice.
    const selections = [2, 4, 2].map(pos => NodeSelection.create(root, pos))
    const held = MultiSpecialNodeSelection.createSelected(selections)
    // The earlier selection at 2 goes, and the order of the others stays: 4, then 2.
    expect(held?.selections).toEqual([selections[1], selections[2]])
    // This kind doesn't hold several at once, so the last one alone remains.
    expect(MultiNodeSelection.createSelected(selections)?.selections).toEqual([selections[2]])
  })

  it('adds a selection, takes it away again, and never loses the last one', () => {
    const root = documentOf(paragraph(), paragraph())
    const [first, second] = [0, 2].map(pos => NodeSelection.create(root, pos))
    const one = MultiSpecialNodeSelection.createSelected([first!])
    const both = one?.insert(second!)
    expect(both?.ranges).toEqual([first, second])
    // Inserting a selection that is already held takes it away.
    expect(both?.insert(first!)?.ranges).toEqual([second])
    // As the only one it cannot be taken away, and the very same object comes back.
    expect(one?.insert(first!)).toBe(one)
    // Text doesn't fit a kind for nodes, so the result is of another kind.
    expect(one?.insert(TextSelection.create(root, 1))?.toJSON().type).toBe('text')
  })

  it('drops what a change deletes, and falls back to what is near', () => {
    const before = documentOf(paragraph(), paragraph(), paragraph())
    const selections = [0, 2].map(pos => NodeSelection.create(before, pos))
    const held = MultiSpecialNodeSelection.createSelected(selections)
    // From 2 on, two positions are replaced by none: the second paragraph is gone, and the
    // selection of the first stays at 0 to 2.
    const mapped = held?.map(documentOf(paragraph(), paragraph()), new ReplacePosMap([2, 2, 0]))
    expect(mapped?.toJSON().selections).toEqual([{ type: 'node', range: [0, 2] }])
    // Both selected paragraphs are deleted. The one that is left spans 0 to 2, with its only place
    // for text at 1.
    const gone = held?.map(documentOf(paragraph()), new ReplacePosMap([0, 4, 0]))
    expect(gone?.toJSON().selections).toEqual([{ type: 'text', range: [1, 1] }])
    // With the last argument set there is no fallback.
    expect(held?.map(documentOf(paragraph()), new ReplacePosMap([0, 4, 0]), true)).toBeUndefined()
  })

  it('falls back to the end of a document that no longer reaches as far', () => {
    const root = documentOf(paragraph('ab'))
    const near = [{ type: 'text', range: [3, 3] }]
    for (const type of ['text', 'node']) {
      // The document ends at 4, so 8 to 9 lies beyond it; the nearest place for text is 3, behind
      // the "b".
      const json = { type, selections: [{ type, range: [8, 9] as const }], options: null }
      expect(MultiSelection.fromJSON(root, json)?.toJSON().selections).toEqual(near)
      expect(MultiSelection.fromJSON(root, json, true)).toBeUndefined()
    }
  })
})

describe('selected text', () => {
  it('leans to the line that its head belongs to', () => {
    // The letters span 1 to 3, the break stands at 3 and the picture at 4, so 3 ends the first
    // line and 4 begins the second.
    const root = documentOf(paragraphOf({ type: 'text', text: 'ab' }, lineBreak, picture))
    const biasOf = (anchor: number, head: number) => selectText(root, anchor, head).bias
    // Only the range whose head arrives at 3 from the left leans back. A head at 1, a caret, and a
    // head behind the break lean forwards.
    expect([biasOf(1, 3), biasOf(3, 1), biasOf(2, 2), biasOf(1, 4)]).toEqual([-1, 1, 1, 1])
  })

  it('is copied as a list item only if the whole item is selected', () => {
    // "abc" spans 1 to 4 and "de" 6 to 8.
    const root = documentOf(paragraph('abc', { listId: 'x', listLevel: 2 }), paragraph('de'))
    const copy = (anchor: number, head: number) =>
      selectText(root, anchor, head).contentToSlice().toJSON()
    // The "c" is missing, so the copy is a plain paragraph, open on both sides.
    expect(copy(1, 3)).toEqual({ content: [paragraph('ab')], openLeft: 1, openRight: 1 })
    expect(copy(1, 4)?.content?.[0]?.attrs).toEqual({ listId: 'x', listLevel: 2 })
    // From the end of the first paragraph: nothing of it is copied.
    expect(copy(4, 7)).toEqual({ content: [paragraph('d')], openLeft: 0, openRight: 1 })
  })

  it('is typed over outside the table that it reaches into', () => {
    // The "ab" ends at 3, the "x" spans 8 to 9, and the "cd" starts at 14.
    const root = documentOf(paragraph('ab'), table(['x']), paragraph('cd'))
    const typable = (anchor: number, head: number) =>
      selectText(root, anchor, head).getTypableSelection()?.toJSON().selections[0]?.range
    // The start lies in the cell and the end outside, so the start moves to the end of the text
    // before the table.
    expect(typable(8, 14)).toEqual([3, 14])
    expect(typable(8, 9)).toEqual([8, 9])
  })
})

it('visits every paragraph of the same list and level', () => {
  const item = (listLevel: number) => paragraph('', { listId: 'x', listLevel })
  // The paragraphs start at 1, 3, 5, 7 and 9; the one at 3 has another level, and the one at 7 is
  // in no list.
  const root = documentOf(editArea(item(0), item(1), item(0), paragraph(), item(0)))
  const visit = (whole: boolean) => {
    const list = MultiListSelection.createSelected([NodeSelection.create(root, 5)], true, { whole })
    const positions: number[] = []
    if (list instanceof MultiListSelection) {
      // The braces matter: returned from here, the count that `push` gives would be truthy and end
      // the walk at the first paragraph.
      list.forEachList((_node, pos) => {
        positions.push(pos)
      })
    }
    return positions
  }
  // The walk starts at the beginning of the area, so the paragraph at 1 comes before the selected
  // one at 5.
  expect(visit(true)).toEqual([1, 5, 9])
  expect(visit(false)).toEqual([5])
})
