import { isEqual } from 'es-toolkit'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import { normalizeAttrValue } from '#office/model/attrs/normalize-attrs.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { type ColumnSection, columnSections } from './column-sections.ts'
import { type PageSection, pageSections } from './page-sections.ts'

/**
 * The sections that began or ended among blocks when these were deleted, to be put back with them. All places count from
 * the first of the blocks, of which only a part may have been deleted.
 */
interface StoredSections {
  /** how many blocks there were */
  readonly count: number
  /** whether the text began with them */
  readonly beganText: boolean
  readonly pages: readonly PageSection[]
  readonly columns: readonly ColumnSection[]
}

/** The same, in the places that the blocks have now. */
interface RestoredSections {
  readonly first: number
  readonly end: number
  readonly beganText: boolean
  readonly pages: readonly PageSection[]
  readonly columns: readonly ColumnSection[]
}

/** Undefined where no section begins or ends between blocks that a deletion of the range takes away, or joins. */
export function sectionsBetween(
  root: RootNode,
  from: number,
  to: number,
): (StoredSections & AttrValues) | undefined {
  const area = root.queryChild('EditArea')
  if (!area) return undefined
  const pages = (root.queryChildNode('PageDecorate')?.attrs.sections ??
    []) as readonly PageSection[]
  const columns = (area.node.attrs.columnSections ?? []) as readonly ColumnSection[]
  const start = area.offset + 1
  const isInside = from >= start && to <= start + area.node.getContentSize()
  if (!isInside || !(pages.length || columns.length)) return undefined

  const first = area.node.findIndex(from - start).index
  const end = area.node.findIndex(to - start, 1).index
  const isWithinBlock = end - first < 2 && from - start > area.node.offsetAt(first)
  if (isWithinBlock || first >= end) return undefined
  const stored = {
    count: end - first,
    beganText: first === 0,
    // The section that begins right below the blocks is among them: otherwise they would be in it when they come back.
    pages: pages
      .filter(({ block }) => block >= first && block <= end)
      .map(section => ({ ...section, block: section.block - first })),
    columns: columns
      .filter(section => section.block <= end && section.end >= first)
      .map(section => ({ ...section, block: section.block - first, end: section.end - first })),
  }
  return stored.pages.length || stored.columns.length ? stored : undefined
}

/** `first` is where the blocks begin now. */
export function readRestored(places: AttrValues, first: number): RestoredSections {
  const pages = normalizeAttrValue(pageSections, places.pages) as PageSection[] | undefined
  const columns = normalizeAttrValue(columnSections, places.columns) as ColumnSection[] | undefined
  return {
    first,
    end: first + Math.max(0, Number(places.count) || 0),
    beganText: places.beganText === true,
    pages: (pages ?? []).map(section => ({ ...section, block: section.block + first })),
    columns: (columns ?? []).map(section => ({
      ...section,
      block: section.block + first,
      end: section.end + first,
    })),
  }
}

/** `moved` are the sections as they are without the blocks, `count` is that of all blocks. */
export function restorePages(
  moved: readonly PageSection[],
  { first, end, beganText, pages }: RestoredSections,
  count: number,
): readonly PageSection[] {
  const above = moved.findLast(({ block }) => block < first)
  // The first section has all that is above the second. So if somebody has put something above the restored blocks since, it
  // begins with that already, and isn't to begin once more.
  const goesOn = beganText && above && isEqual({ ...above, block: first }, pages[0])
  const restored = goesOn ? pages.slice(1) : pages
  // What is stored is all that began among the blocks, or right below them: it takes the place of what begins there now.
  return [...moved.filter(({ block }) => block < first || block > end), ...restored]
    .filter(({ block }) => block < count)
    .sort((a, b) => a.block - b.block)
}

/** `moved` are the sections as they are without the blocks. */
export function restoreColumns(
  moved: readonly ColumnSection[],
  { first, end, columns }: RestoredSections,
): readonly ColumnSection[] {
  const isApart = (section: ColumnSection) => section.block > end || section.end < first
  // Sections that reach beyond the blocks may begin or end elsewhere by now.
  const before = moved.find(section => section.block < first && section.end >= first)
  const after = moved.find(section => section.end > end && section.block <= end)
  const restored = columns.map(section => ({
    ...section,
    block: section.block < first ? (before?.block ?? first) : section.block,
    end: section.end > end ? (after?.end ?? end) : section.end,
  }))
  return [...moved.filter(isApart), ...restored].sort((a, b) => a.block - b.block)
}
