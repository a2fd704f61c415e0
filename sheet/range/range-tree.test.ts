/*
 * Holds `RangeTree` to the answers of a simple list. Fixed cases cover duplicates, removed rows,
 * moved blocks and the overlap check. The last test makes the same drawn changes to a tree and a
 * plain array and compares their overlaps after each turn, sorted, as the tree's order depends on
 * its shape.
 */
import { expect, it } from 'vitest'
import { createRemainderDraw } from '#common/testing/seeded-draw.ts'
import { createMoveSections } from './move-sections.ts'
import { RangeType } from './range-place.ts'
import { hasOverlappingRanges, RangeTree } from './range-tree.ts'
import { SheetRange } from './sheet-range.ts'

const at = (...edges: [number, number, number, number]) => SheetRange.fromArray(edges)
const createTree = (...ranges: SheetRange[]) => {
  const tree = new RangeTree()
  tree.init(ranges)
  return tree
}
const list = (tree: RangeTree) => Array.from(tree.traverse(), range => range.toArray())

it('groups neighbours', () => {
  const tree = createTree(at(0, 0, 0, 0), at(0, 10, 0, 10), at(0, 1, 0, 1), at(0, 11, 0, 11))
  expect(list(tree).map(([, col]) => col)).toEqual([0, 1, 10, 11])
})

it('holds equal ranges and gives them up one by one', () => {
  const tree = new RangeTree()
  const merge = at(1, 1, 2, 2)
  for (let times = 0; times < 4; times++) tree.insert(merge)
  expect(tree.search(merge)).toBe(true)
  expect(tree.search(new SheetRange(1, 1, 2, 2, RangeType.row))).toBe(false)
  // The fourth delete leaves the root without children, which makes it null. So the fifth answers
  // false and there is no cover range.
  expect([1, 2, 3, 4, 5].map(() => tree.delete(merge))).toEqual([true, true, true, true, false])
  expect([tree.getCount(), tree.getCoverRange()]).toEqual([0, null])
})

it('drops merges that removed rows leave with one cell', () => {
  const tree = createTree(at(5, 0, 6, 0), at(5, 2, 6, 3), at(8, 0, 9, 0))
  // Rows 5 to 6 shrink to row 5: one cell in column 0, which is dropped, but two in columns 2 to
  // 3. Rows 8 to 9 only shift.
  tree.onRemoveRowCol('row', 5, 1)
  expect(list(tree)).toEqual([
    [5, 2, 5, 3],
    [7, 0, 8, 0],
  ])
})

it('keeps merges that move as a whole', () => {
  const tree = createTree(at(10, 0, 11, 0), at(9, 2, 10, 2), at(30, 0, 31, 0))
  // Rows 10 and 11 pass nine others, so the first merge lands at 19. The second starts at row 9,
  // outside the block, and is dropped.
  tree.onMoveRowCol('row', createMoveSections(10, 2, 9, false))
  expect(list(tree)).toEqual([
    [30, 0, 31, 0],
    [19, 0, 20, 0],
  ])
})

it('finds overlaps in a list', () => {
  const ranges = Array.from({ length: 50 }, (_, row) => at(row * 2, 0, row * 2 + 1, 3))
  expect(hasOverlappingRanges(ranges)).toBe(false)
  // Shares just the cell in row 77, column 3 with the range over rows 76 to 77.
  expect(hasOverlappingRanges([...ranges, at(77, 3, 77, 9)])).toBe(true)
})

it('answers as a plain list does after any changes', () => {
  const random = createRemainderDraw(7)
  const create = () => {
    const [row, col] = [random(60), random(60)]
    return at(row, col, row + random(4), col + 1 + random(4))
  }
  const sorted = (ranges: Iterable<SheetRange>) =>
    Array.from(ranges, range => range.toArray().join()).sort()

  let plain = Array.from({ length: 40 }, create)
  // `init` sorts the array it gets, and later turns change the ranges of `plain` in place; the
  // mapped clones keep both apart.
  const tree = createTree(...plain.map(range => range.clone()))
  for (let turn = 0; turn < 600; turn++) {
    const axis = random(2) ? 'row' : 'col'
    const line = random(60)
    switch (random(6)) {
      case 0:
      case 1:
      case 2: {
        const range = create()
        plain.push(range)
        tree.insert(range)
        break
      }
      case 3: {
        const [range] = plain.splice(random(plain.length), 1)
        expect(tree.delete(range!)).toBe(true)
        break
      }
      case 4:
        for (const range of plain) range.createRowCol(axis, line, 2)
        tree.onCreateRowCol(axis, line, 2)
        break
      case 5:
        plain = plain.filter(range => {
          // Must be read before `removeRowCol` changes the corners. Like the tree, the list drops
          // a single cell only if the removal touched it.
          const isHit = range.to[axis] >= line && range.from[axis] <= line + 1
          return range.removeRowCol(axis, line, 2) && !(isHit && range.isSingle())
        })
        tree.onRemoveRowCol(axis, line, 2)
        break
    }
    const query = create()
    expect(sorted(tree.getOverlap(query))).toEqual(sorted(plain.filter(one => one.overlaps(query))))
    expect(tree.hasOverlap(query)).toBe(plain.some(one => one.overlaps(query)))
  }
  expect(sorted(tree.traverse())).toEqual(sorted(plain))
  expect(tree.getCount()).toBe(plain.length)
})
