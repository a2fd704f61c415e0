import { type DrawingConfig, readNumber } from '#office/drawing/geometry/drawing-config.ts'
import type { ColumnSection, TextColumn } from '#office/schema/containers/column-sections.ts'
import { moveAside, placeTolerance } from '../../lines/obstacle-places.ts'
import { leavesRoomBeside } from '../larger-than-pages.ts'

/** What a block stands in, and beside. */
export interface ColumnPlace {
  readonly section: ColumnSection
  readonly column: TextColumn
}

/** Whether a drawing that is placed on the page stands over columns that have their text by now. */
export function coversFullColumns(
  config: DrawingConfig,
  { section, column }: ColumnPlace,
): boolean {
  if (!config.obstacle) return false
  const left = readNumber(config.left) + placeTolerance
  const right = left + readNumber(config.width) - 2 * placeTolerance
  return section.columns.slice(0, section.columns.indexOf(column)).some(each => {
    const start = section.left + each.left
    return start < right && start + each.width > left
  })
}

/** A drawing over the text of one column, as it stands on the page. It parts no text but that of columns which it covers. */
export function placeOnPage(
  config: DrawingConfig,
  { section, column }: ColumnPlace,
): DrawingConfig {
  const shift = config.staysBesideColumns ? 0 : column.left
  const left = readNumber(config.left) + shift
  const { obstacle } = config
  if (!obstacle) return { ...config, left }
  const moved = moveAside(obstacle, shift)
  if (leavesRoomBeside(obstacle)) return { ...config, left, obstacle: moved }
  let from = left
  let to = left + readNumber(config.width)
  const drawing = { from, to }
  for (const each of section.columns) {
    const start = section.left + each.left
    const end = start + each.width
    if (start >= drawing.to || end <= drawing.from) continue
    from = Math.min(from, start)
    to = Math.max(to, end)
  }
  return {
    ...config,
    left,
    obstacle: { ...moved, left: Math.max(moved.left, from), right: Math.min(moved.right, to) },
  }
}
