import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { duplicateInPlace } from '#office/model/state/duplicate-in-place.ts'
import { STATE_PASSING } from '#office/model/state/ranks.ts'
import type { ColumnSection } from './column-sections.ts'
import type { PageSection } from './page-sections.ts'
import { readRestored, restoreColumns, restorePages } from './restored-sections.ts'

/** Tells where a border between blocks is after a change. It has the place of the block behind it. */
type Follow = (border: number) => number

/**
 * Sections name their blocks by place, so they move with them. `after` is the document in which something else stands
 * between two positions of the one before; `places` has the sections of blocks that come back.
 */
export function moveSections(
  before: RootNode,
  after: RootNode,
  from: number,
  to: number,
  places?: AttrValues,
): RootNode {
  const parts = before.getContent()
  const areaIndex = parts.findIndex(part => part.is('EditArea'))
  const decorateIndex = parts.findIndex(part => part.is('PageDecorate'))
  const area = parts[areaIndex]
  const columns = area?.attrs.columnSections as readonly ColumnSection[] | undefined
  const pages = parts[decorateIndex]?.attrs.sections as readonly PageSection[] | undefined
  if (!area || !(columns?.length || pages?.length || places)) return after
  const start = before.offsetAt(areaIndex) + 1
  if (from < start || to > start + area.getContentSize()) return after

  const text = after.child(areaIndex)
  const follow = followBlocks(area, text, from - start, to - start)
  if (!follow && !places) return after
  const restored = places && readRestored(places, area.findIndex(from - start).index)
  const content = [...after.getContent()]
  if (columns || restored?.columns.length) {
    const moved = follow ? moveColumns(columns ?? [], follow) : (columns ?? [])
    const columnSections = restored ? restoreColumns(moved, restored) : moved
    content[areaIndex] = withAttrs(text, { columnSections })
  }
  if (pages || restored?.pages.length) {
    // Both documents share its headers, so going back to the old one has to look at it, too.
    parts[decorateIndex]!.setMinStateRank(STATE_PASSING)
    const moved = follow
      ? movePages(pages ?? [], follow, area.childCount, text.childCount)
      : (pages ?? [])
    const sections = restored ? restorePages(moved, restored, text.childCount) : moved
    content[decorateIndex] = withAttrs(after.child(decorateIndex), { sections })
  }
  return duplicateInPlace(after, content)
}

function withAttrs(node: Node, attrs: Readonly<Record<string, unknown>>): Node {
  const changed = node.duplicateWithAttrs(attrs)
  changed.setState('cached_attrs', changed.attrs)
  changed.setMinStateRank(STATE_PASSING)
  return changed
}

/** Undefined where all blocks keep their places. */
function followBlocks(old: Node, text: Node, from: number, to: number): Follow | undefined {
  const first = old.findIndex(from).index
  const shift = text.childCount - old.childCount
  let end = old.findIndex(to, 1).index
  if (shift === 0 && end - first < 2) return undefined
  if (leavesLastAlone(old, first, end, from, to, end - 1 + shift <= first)) end--

  let places: ReadonlyMap<Node, number> | undefined
  /** Where a block is that had others moved around it */
  const find = (index: number) => {
    places ??= new Map(
      text
        .getContent()
        .slice(first, end + shift)
        .map((block, at) => [block, first + at]),
    )
    return places.get(old.child(index))
  }
  return border => {
    // Nothing is above the first section that new blocks could belong to.
    if (border === 0) return 0
    if (border >= end) return border + shift
    if (border <= first) return border
    const below = find(border)
    if (below !== undefined) return below
    const above = find(border - 1)
    if (above !== undefined) return above + 1
    return shift === 0 ? border : end + shift
  }
}

/**
 * Whether the range ends within a block of which something stays for itself: what is left of the first one doesn't stand
 * before it in the same block, or there is nothing left, though the first one's element holds what is.
 */
function leavesLastAlone(
  old: Node,
  first: number,
  end: number,
  from: number,
  to: number,
  isJoined: boolean,
): boolean {
  const start = old.offsetAt(first)
  const close = old.offsetAt(end) - 1
  if (end - first < 2 || to > close) return false
  return !isJoined || from === start || (from === start + 1 && to < close)
}

function moveColumns(sections: readonly ColumnSection[], follow: Follow): readonly ColumnSection[] {
  return sections
    .map(section => ({ ...section, block: follow(section.block), end: follow(section.end) }))
    .filter(({ block, end }) => block < end)
}

function movePages(
  sections: readonly PageSection[],
  follow: Follow,
  oldCount: number,
  count: number,
): readonly PageSection[] {
  const moved: PageSection[] = []
  const places = sections.map(({ block }) => follow(block))
  let gone: PageSection | undefined
  for (const [index, section] of sections.entries()) {
    const block = places[index]!
    const next = { ...(gone ? goOn(gone, section) : section), block }
    const isGone = block >= (places[index + 1] ?? count) && section.block < oldCount
    gone = isGone ? next : undefined
    if (!isGone) moved.push(next)
  }
  return moved
}

/** Pages are counted from the first block that is left of a section. */
function goOn({ number, side, isWithin }: PageSection, section: PageSection): PageSection {
  return section.isWithin ? { ...section, number, side, isWithin } : section
}
