import { type Axis, getRangeArea } from './coord.ts'
import { compareByCol, compareByRow } from './range-order.ts'
import { SheetRange } from './sheet-range.ts'

/** A branch that gets more is split in two. */
const maxChildren = 3

/** A stored range, always of cells. */
interface Entry {
  readonly range: SheetRange
}

/**
 * Holds the ranges of its children together. All leaves are at the same depth, and but for the root every
 * branch has two or three children.
 */
export type Branch = LeafBranch | InnerBranch

interface LeafBranch {
  readonly isLeaf: true
  range: SheetRange
  children: Entry[]
}

interface InnerBranch {
  readonly isLeaf: false
  range: SheetRange
  children: Branch[]
}

/** A whole tree at once, of ranges that are sorted by row. */
export function buildRoot(ranges: readonly SheetRange[]): Branch {
  let groupSize = 1
  while (groupSize * maxChildren < ranges.length) groupSize *= maxChildren
  return buildBranch(ranges.map(toEntry), 'row', groupSize)
}

export function toEntry(range: SheetRange): Entry {
  return { range: SheetRange.fromRange(range).normalize() }
}

export function createLeaf(children: Entry[]): LeafBranch {
  return { isLeaf: true, range: getBounds(children), children }
}

export function createInner(children: Branch[]): InnerBranch {
  return { isLeaf: false, range: getBounds(children), children }
}

function getBounds(nodes: readonly Entry[]): SheetRange {
  const bounds = nodes[0]!.range.clone()
  for (const { range } of nodes) growTo(bounds, range)
  return bounds
}

/** Both ranges must begin at their top left corners. */
function growTo({ from, to }: SheetRange, range: SheetRange): void {
  from.row = Math.min(from.row, range.from.row)
  from.col = Math.min(from.col, range.from.col)
  to.row = Math.max(to.row, range.to.row)
  to.col = Math.max(to.col, range.to.col)
}

/** The area, in cells, of the smallest range around both. */
function getCommonArea(a: SheetRange, b: SheetRange): number {
  const height = Math.max(a.to.row, b.to.row) - Math.min(a.from.row, b.from.row) + 1
  const width = Math.max(a.to.col, b.to.col) - Math.min(a.from.col, b.from.col) + 1
  return height * width
}

/** How much the range must grow to hold the other one. */
function getEnlargement(range: SheetRange, other: SheetRange): number {
  return getCommonArea(range, other) - getRangeArea(range)
}

/** Groups the entries by rows or by columns, whichever gives the tighter groups. */
function buildBranch(entries: Entry[], sortedBy: Axis, groupSize: number): Branch {
  if (entries.length <= maxChildren) return createLeaf(entries)
  const byRow =
    sortedBy === 'row' ? entries : [...entries].sort((a, b) => compareByRow(a.range, b.range))
  const byCol =
    sortedBy === 'col' ? entries : [...entries].sort((a, b) => compareByCol(a.range, b.range))
  const rowGroups = splitInGroups(byRow, groupSize)
  const colGroups = splitInGroups(byCol, groupSize)
  const [groups, order]: [Entry[][], Axis] =
    getTotalArea(rowGroups) <= getTotalArea(colGroups) ? [rowGroups, 'row'] : [colGroups, 'col']
  return createInner(groups.map(group => buildBranch(group, order, groupSize / maxChildren)))
}

/** The last two share what is left, so that none is too small. */
function splitInGroups(entries: Entry[], groupSize: number): Entry[][] {
  const rest = entries.length % groupSize
  const groups: Entry[][] = []
  const fullGroups = Math.floor(entries.length / groupSize) - (rest > 0 ? 1 : 0)
  let start = 0
  for (; groups.length < fullGroups; start += groupSize) {
    groups.push(entries.slice(start, start + groupSize))
  }
  if (rest > 0) {
    const last = entries.length - Math.floor((rest + groupSize) / 2)
    groups.push(entries.slice(start, last), entries.slice(last))
  }
  return groups
}

function getTotalArea(groups: readonly Entry[][]): number {
  return groups.reduce((sum, group) => sum + getRangeArea(getBounds(group)), 0)
}

/** Gives the new branch that has to stand beside this one when it grew too large. */
export function insertEntry(branch: Branch, entry: Entry): Branch | null {
  growTo(branch.range, entry.range)
  if (branch.isLeaf) {
    branch.children.push(entry)
    return splitLarge(branch)
  }
  const sibling = insertEntry(chooseChild(branch.children, entry.range), entry)
  if (sibling) branch.children.push(sibling)
  return splitLarge(branch)
}

function chooseChild(children: readonly Branch[], range: SheetRange): Branch {
  let best = children[0]!
  let least = getEnlargement(best.range, range)
  for (const child of children) {
    if (least === 0) break
    const enlargement = getEnlargement(child.range, range)
    if (enlargement >= least) continue
    best = child
    least = enlargement
  }
  return best
}

/** Moves half of the children into a new branch when there are too many. */
function splitLarge(branch: Branch): Branch | null {
  if (branch.children.length <= maxChildren) return null
  if (branch.isLeaf) {
    const [kept, moved] = splitInTwo(branch.children)
    branch.children = kept
    branch.range = getBounds(kept)
    return createLeaf(moved)
  }
  const [kept, moved] = splitInTwo(branch.children)
  branch.children = kept
  branch.range = getBounds(kept)
  return createInner(moved)
}

/** Begins with the two that are worst together; then each half in turn takes what fits it best. */
function splitInTwo<Node extends Entry>(nodes: readonly Node[]): [Node[], Node[]] {
  let seeds: [number, number] = [0, 1]
  let largest = Number.NEGATIVE_INFINITY
  for (let i = 0; i < nodes.length; i++) {
    for (let j = i + 1; j < nodes.length; j++) {
      const area = getCommonArea(nodes[i]!.range, nodes[j]!.range)
      if (area <= largest) continue
      largest = area
      seeds = [i, j]
    }
  }

  const rest = [...nodes]
  const second = [takeOut(rest, seeds[1])]
  const first = [takeOut(rest, seeds[0])]
  const halves = [first, second].map(half => ({ half, bounds: half[0]!.range.clone() }))
  for (let turn = 0; rest.length > 0; turn = 1 - turn) {
    const { half, bounds } = halves[turn]!
    let best = 0
    for (let at = 1; at < rest.length; at++) {
      const isBetter =
        getEnlargement(bounds, rest[at]!.range) < getEnlargement(bounds, rest[best]!.range)
      if (isBetter) best = at
    }
    const node = takeOut(rest, best)
    half.push(node)
    growTo(bounds, node.range)
  }
  return [first, second]
}

/** Removes an item fast: the last one of the list takes its place. */
function takeOut<Item>(list: Item[], index: number): Item {
  const item = list[index]!
  const last = list.pop()!
  if (index < list.length) list[index] = last
  return item
}

/** Deletes the first entry that equals the range, in whichever child it is. */
export function deleteEntry(branch: Branch, range: SheetRange): boolean {
  if (!branch.range.includesRange(range)) return false
  const index = branch.isLeaf
    ? branch.children.findIndex(entry => entry.range.isEqual(range))
    : branch.children.findIndex(child => deleteEntry(child, range))
  if (index === -1) return false

  if (branch.isLeaf) branch.children.splice(index, 1)
  else if (branch.children[index]!.children.length < 2) mergeChild(branch.children, index)
  if (branch.children.length > 0) branch.range = getBounds(branch.children)
  return true
}

/** A branch with one child left joins its neighbour. */
function mergeChild(branches: Branch[], index: number): void {
  const to = Math.max(index - 1, 0)
  const target = branches[to]!
  const source = branches[to + 1]!
  // Neighbours are of one kind.
  ;(target.children as Entry[]).push(...source.children)
  target.range = getBounds(target.children)
  const sibling = splitLarge(target)
  branches.splice(to + 1, 1, ...(sibling ? [sibling] : []))
}

/** Changes all ranges that don't end before the line. */
export function updateFrom(
  branch: Branch,
  axis: Axis,
  index: number,
  update: (range: SheetRange) => void,
): void {
  if (branch.range.to[axis] < index) return
  update(branch.range)
  if (branch.isLeaf) for (const entry of branch.children) update(entry.range)
  else for (const child of branch.children) updateFrom(child, axis, index, update)
}
