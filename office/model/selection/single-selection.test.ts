/*
 * Checks single selections of text and of nodes: their ranges, their JSON, what a change does to
 * them, and the search for a place to select. Positions count one for each character and one for
 * each start or end of a node with content, so a paragraph "ab" at 0 has its text at 1–3 and ends
 * at 4. The import for side effects registers the kinds and brings the search.
 */
import './selection-kinds.ts'
import { describe, expect, it } from 'vitest'
import { ReplacePosMap } from '../maps/replace-pos-map.ts'
import { paragraph } from '../testing/test-schema.ts'
import { documentOf, editArea, table } from '../testing/test-tables.ts'
import { NodeSelection } from './node-selection.ts'
import { SelectionRange } from './selection-range.ts'
import { TextSelection } from './text-selection.ts'

const picture = { type: 'picture' }

describe('a text selection', () => {
  const hello = documentOf(paragraph('hello world'))

  it('keeps where it started and where it ended', () => {
    // The anchor 9 lies behind the head 3: `from` and `to` are in document order, while the JSON
    // keeps anchor before head. `collapse` goes to the head unless told otherwise.
    const selection = TextSelection.create(hello, 9, 3)
    expect([selection.from, selection.to, selection.inverted]).toEqual([3, 9, true])
    expect(JSON.stringify(selection)).toBe('{"type":"text","range":[9,3]}')
    expect(selection.collapse().getRange()).toEqual([3, 3])
    expect(selection.collapse('anchor').getRange()).toEqual([9, 9])
    expect(selection.invert().getRange()).toEqual([3, 9])
    expect(SelectionRange.fromJSON(hello, selection.toJSON())?.eq(selection)).toBe(true)
  })

  it('contains a position at its end only when that leans inwards', () => {
    // Gives the biases with which the position counts as inside. An empty selection at 5 has an
    // outside on both sides, so just the neutral 0 remains.
    const contained = (anchor: number, head: number, pos: number) =>
      [-1, 0, 1].filter(bias => TextSelection.create(hello, anchor, head).containPos(pos, { bias }))
    expect(contained(5, 9, 5)).toEqual([0, 1])
    expect(contained(5, 9, 9)).toEqual([-1, 0])
    expect(contained(5, 5, 5)).toEqual([0])
  })

  it('falls back to its head where the anchor is outside any text', () => {
    // Position 0 is before the paragraph, 4 is within its text.
    expect(TextSelection.create(hello, 0, 4).getRange()).toEqual([4, 4])
    expect(TextSelection.create(hello, 0, 4, true)).toBeUndefined()
  })

  it('takes in a table that it only enters, and moves out of it', () => {
    // "ab" 0–4, the table 4–18 with its texts at 8 and 14, "cd" 18–22
    const root = documentOf(paragraph('ab'), table(['x', 'y']), paragraph('cd'))
    const selection = TextSelection.create(root, 2, 8)
    expect(selection.getExpandedRange().$to.pos).toBe(18)
    // The head moves from 8, inside the table, to 19, where the text "cd" starts behind it.
    expect(selection.expand().getRange()).toEqual([2, 19])
    // Inverted, the head is at 2, already outside the table, and the range stays as it is.
    expect(selection.invert().expand(1).getRange()).toEqual([8, 2])
  })

  it('spans blocks when its ends lie in different ones, and none in a document without text', () => {
    const root = documentOf(paragraph('ab'), paragraph('cd'))
    // The texts lie at 1–3 and 5–7.
    expect(TextSelection.create(root, 1, 3).isSpanningTextblock()).toBe(false)
    expect(TextSelection.create(root, 1, 5).isSpanningTextblock()).toBe(true)
    expect(new TextSelection(root.resolve(0)).isSpanningTextblock()).toBe(false)
  })
})

describe('a node selection', () => {
  // The second paragraph starts at 4, and its picture takes up 5–6.
  const root = documentOf(paragraph('ab'), { type: 'paragraph', content: [picture] })

  it('is gone when a change deletes the node', () => {
    const selection = NodeSelection.create(root, 5)
    expect(selection.getRange()).toEqual([5, 6])

    // At position 5, one position is replaced by none, which removes the picture.
    const deletion = new ReplacePosMap([5, 1, 0])
    const json = SelectionRange.mapJSON(selection.toJSON(), deletion)
    expect(json).toEqual({ type: 'node', range: [5, -1] })
    const after = documentOf(paragraph('ab'), paragraph())
    // The end -1 rules out a node at 5. Without a fallback nothing is left; with one, the search
    // finds the empty paragraph's text position, which is also 5.
    expect(SelectionRange.fromJSON(after, json, true)).toBeUndefined()
    expect(SelectionRange.fromJSON(after, json)?.toJSON()).toEqual({ type: 'text', range: [5, 5] })
  })
})

describe('the search for a selection', () => {
  it('spans the places for text inside a range', () => {
    const root = documentOf(paragraph('ab'), paragraph('cd'))
    const range = (from: number, to: number) =>
      SelectionRange.findRange(root.resolve(from), root.resolve(to)).getRange()
    // The document spans 0–8; its outermost places for text are 1 and 7.
    expect(range(0, 8)).toEqual([1, 7])
    expect(range(4, 4)).toEqual([5, 5])
  })

  it('stays in an area that selections cannot leave', () => {
    const root = documentOf(editArea(), paragraph('ab'))
    // The area takes up 0–2 and the paragraph's text starts at 3. `findFrom` doesn't get there,
    // neither from before the area nor from inside it, but `findNear` does, as it also tries the
    // document's boundary.
    expect(SelectionRange.findFrom(root.resolve(0), 1)).toBeUndefined()
    expect(SelectionRange.findFrom(root.resolve(1), 1)).toBeUndefined()
    expect(SelectionRange.findNear(root.resolve(0)).from).toBe(3)
  })

  it('says which document has no place for one', () => {
    const root = documentOf(editArea())
    expect(() => SelectionRange.findNear(root.resolve(0))).toThrow(
      'Searching for selection in invalid document doc(edit_area)',
    )
  })

  it('goes from a hidden cell into the merged one, unless that was just left', () => {
    const find = (root: ReturnType<typeof documentOf>, pos: number, direction: number) =>
      SelectionRange.findFrom(root.resolve(pos), direction)?.from
    // Texts start at 4, 10 and 23; the hidden cell at 16 lies under the first one.
    const fromAbove = documentOf(table(['aa', 'bb'], [{ coveredBy: [0, 0] }, 'dd']))
    // Going forward from the hidden cell leads back up to 4, the start of "aa" in the merged cell.
    // With `skip` the search goes on to "dd" at 23.
    expect(find(fromAbove, 16, 1)).toBe(4)
    const skipping = SelectionRange.findFrom(fromAbove.resolve(16), 1, { hidden_cell: 'skip' })
    expect(skipping?.from).toBe(23)
    // Texts start at 4 and 15; the hidden cell at 8 lies under the first one.
    const fromLeft = documentOf(table(['aa', { coveredBy: [0, 0] }, 'cc']))
    // Position 8 is right behind the merged cell, so the search moves on to "cc" instead of
    // returning. Coming from the right at 13, it enters the merged cell and stops at 6, the end of
    // "aa".
    expect(find(fromLeft, 8, 1)).toBe(15)
    expect(find(fromLeft, 13, -1)).toBe(6)
  })
})
