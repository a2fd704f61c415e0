import type { Sheet } from '../model/cells/sheet.ts'
import type { Axis } from '../range/coord.ts'

/** What a header shows of the groups of one level. */
export interface GroupLevel {
  /** A group begins here. */
  readonly isFirst: boolean
  /** A group ends here. */
  readonly isLast: boolean
  /** The button of a group that begins at the next line. */
  readonly icon: { readonly isCollapse: boolean } | null
}

/** px at zoom 1, for each level */
const laneWidth = 23
/** px from a level's line to the end of its lane, and from the last lane to the end of the band */
const margin = 8

/** px of the button that folds a group */
export const groupIconSize = 15
export const GROUP_ICON_HALF_SIZE = Math.ceil(groupIconSize / 2)

/** The width of the band beside the headers that shows the groups. */
export function outlineHeaderWidth(levels: number): number {
  return levels > 0 ? laneWidth * levels + margin : 0
}

/** Where the line of a level runs, from the band's outer edge. */
export function outlineLanePosition(level: number): number {
  return laneWidth * level - margin
}

interface GroupedLines {
  readonly count: number
  /** 0 outside all groups, also for -1 and for the line after the last */
  levelOf(index: number): number
  isHidden(index: number): boolean
}

/** For each line that is drawn, what its header shows of the levels 1, 2, … */
export function buildGroupRenderInfo(
  indices: readonly number[],
  lines: GroupedLines,
): GroupLevel[][] {
  return indices.map((index, position) => {
    const before = lines.levelOf(index - 1)
    const current = lines.levelOf(index)
    const after = lines.levelOf(index + 1)
    const firstFolded =
      after > current ? findFirstFolded(index, indices[position + 1] ?? lines.count, lines) : 0
    return Array.from({ length: Math.max(current, after) }, (_, at) => {
      const level = at + 1
      const hasIcon = level > current
      return {
        isFirst: before < level && level <= current,
        isLast: !hasIcon && level > after,
        icon: hasIcon ? { isCollapse: level >= firstFolded } : null,
      }
    })
  })
}

/** Of the groups that begin after the line, the outermost level that is hidden completely; where none is, a deeper one. */
function findFirstFolded(index: number, nextShown: number, lines: GroupedLines): number {
  let first = lines.levelOf(index + 1) + 1
  for (let line = index + 1; line < nextShown && lines.isHidden(line); line++) {
    first = Math.min(first, lines.levelOf(line + 1) + 1)
  }
  return first
}

export function rowGroupRenderInfo(sheet: Sheet, rows: readonly number[]): GroupLevel[][] {
  return buildGroupRenderInfo(rows, readGroupedLines(sheet, 'row'))
}

export function colGroupRenderInfo(sheet: Sheet, cols: readonly number[]): GroupLevel[][] {
  return buildGroupRenderInfo(cols, readGroupedLines(sheet, 'col'))
}

function readGroupedLines(sheet: Sheet, axis: Axis): GroupedLines {
  const groups = sheet.getGroupPlugin()
  const isRow = axis === 'row'
  return {
    count: sheet.countLines(axis),
    levelOf: index =>
      (isRow ? groups?.getRowGroupLevel(index) : groups?.getColGroupLevel(index)) ?? 0,
    isHidden: index => (isRow ? sheet.isHiddenRow(index) : sheet.isHiddenCol(index)),
  }
}
