import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { duplicateInPlace } from '#office/model/state/duplicate-in-place.ts'
import { STATE_PASSING } from '#office/model/state/ranks.ts'
import type { ColumnSection } from './column-sections.ts'
import type { PageSection } from './page-sections.ts'
import { readRestored, restoreColumns, restorePages } from './restored-sections.ts'

/**
 * Gives the place that a border between two blocks has after a change. The place of a border is that of the block below it.
 */
type Follow = (border: number) => number

/**
 * Sections name their blocks by place, so they have to follow them. `after` is the document `before` with something else
 * between `from` and `to`, and still has the old sections. `deleted` has the sections of blocks that an undone deletion
 * brings back (`sectionsBetween`).
 */
export function moveSections(
  before: RootNode,
  after: RootNode,
  from: number,
  to: number,
  deleted?: AttrValues,
): RootNode {
  const parts = before.getContent()
  const areaIndex = parts.findIndex(part => part.is('EditArea'))
  const decorateIndex = parts.findIndex(part => part.is('PageDecorate'))
  const area = parts[areaIndex]
  const columns = (area?.attrs.columnSections ?? []) as readonly ColumnSection[]
  const pages = (parts[decorateIndex]?.attrs.sections ?? []) as readonly PageSection[]
  const hasSections = columns.length > 0 || pages.length > 0 || deleted !== undefined
  if (!area || !hasSections) return after
  const start = before.offsetAt(areaIndex) + 1
  if (from < start || to > start + area.getContentSize()) return after

  const text = after.child(areaIndex)
  const follow = followBlocks(area, text, from - start, to - start)
  if (!follow && !deleted) return after
  const restored = deleted && readRestored(deleted, area.findIndex(from - start).index)
  const content = [...after.getContent()]
  if (columns.length > 0 || restored?.columns.length) {
    const moved = follow ? moveColumns(columns, follow) : columns
    const columnSections = restored ? restoreColumns(moved, restored) : moved
    content[areaIndex] = withAttrs(text, { columnSections })
  }
  if (pages.length > 0 || restored?.pages.length) {
    // Both documents share the headers in it. If the old one is shown again, it has to update them, too.
    parts[decorateIndex]!.setMinStateRank(STATE_PASSING)
    const moved = follow ? movePages(pages, follow, area.childCount, text.childCount) : pages
    const sections = restored ? restorePages(moved, restored, text.childCount) : moved
    content[decorateIndex] = withAttrs(after.child(decorateIndex), { sections })
  }
  return duplicateInPlace(after, content)
}

function withAttrs(node: Node, attrs: Readonly<Record<string, unknown>>): Node {
  const changed = node.duplicateWithAttrs(attrs)
  // The update functions have run for the node whose place it takes, and read no sections.
  changed.setState('cached_attrs', changed.attrs)
  changed.setMinStateRank(STATE_PASSING)
  return changed
}

/** Undefined where all blocks keep their places. */
function followBlocks(old: Node, text: Node, from: number, to: number): Follow | undefined {
  const part = { from, to, first: old.findIndex(from).index, end: old.findIndex(to, 1).index }
  const shift = text.childCount - old.childCount
  const isWithinBlock = part.end - part.first < 2
  if (shift === 0 && isWithinBlock) return undefined
  const { first } = part
  /** the place from which on blocks only move, by `shift` */
  const end = keepsSection(old, part, shift) ? part.end - 1 : part.end

  let places: ReadonlyMap<Node, number> | undefined
  /** The new place of an old block; undefined when it is gone. */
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
    // What comes above the first section belongs to it, as there is none before.
    if (border === 0) return 0
    if (border >= end) return border + shift
    if (border <= first) return border
    // Among the replaced blocks, it stays with the one below it, or else with the one above.
    const below = find(border)
    if (below !== undefined) return below
    const above = find(border - 1)
    if (above !== undefined) return above + 1
    // Neither is left. Where there are as many new blocks as old ones, each takes the place of one. Otherwise all of them
    // belong to the section above the border.
    return shift === 0 ? border : end + shift
  }
}

/** The part of a text that is replaced */
interface ReplacedPart {
  /** offsets in the text's content */
  readonly from: number
  readonly to: number
  /** the block that `from` is in, and the place behind the one that `to` is in */
  readonly first: number
  readonly end: number
}

/**
 * Whether the last block that the part reaches into keeps its section. Whoever deletes from the middle of one paragraph to
 * the middle of another joins the two, and what is left of the second is then the end of the first, in the first one's section.
 * But if nothing is left of the first one's text, the joined paragraph counts as the second.
 */
function keepsSection(old: Node, { from, to, first, end }: ReplacedPart, shift: number): boolean {
  const lastEnd = old.offsetAt(end) - 1
  if (end - first < 2 || to > lastEnd) return false
  const isJoined = end - 1 + shift <= first
  const firstStart = old.offsetAt(first)
  const isFirstGone = from === firstStart
  const isFirstEmptied = from === firstStart + 1 && to < lastEnd
  return !isJoined || isFirstGone || isFirstEmptied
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
  /** the section before, if none of its blocks are left */
  let gone: PageSection | undefined
  for (const [index, section] of sections.entries()) {
    const block = places[index]!
    const next = { ...(gone ? countFrom(gone, section) : section), block }
    const hasBlocks = block < (places[index + 1] ?? count)
    // One that began behind the last block had none before, either.
    const isGone = !hasBlocks && section.block < oldCount
    gone = isGone ? next : undefined
    if (!isGone) moved.push(next)
  }
  return moved
}

/** A section whose pages were counted with those of one that is gone now begins the count as that did. */
function countFrom({ number, side, isWithin }: PageSection, section: PageSection): PageSection {
  return section.isWithin ? { ...section, number, side, isWithin } : section
}
