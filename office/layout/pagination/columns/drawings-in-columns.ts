import {
  type DrawingConfig,
  type Obstacle,
  readNumber,
} from '#office/drawing/geometry/drawing-config.ts'
import type { ColumnSection, TextColumn } from '#office/schema/containers/column-sections.ts'
import { leavesRoomBeside } from '../larger-than-pages.ts'

/** What a block stands in, and beside. */
export interface ColumnPlace {
  readonly section: ColumnSection
  readonly column: TextColumn
}

export const moveAside = <Kind extends Obstacle>(obstacle: Kind, px: number): Kind =>
  px === 0 ? obstacle : { ...obstacle, left: obstacle.left + px, right: obstacle.right + px }

/** px that a drawing may reach into a column: places are rounded. */
const tolerance = 1

/** Whether a drawing that is placed on the page stands over columns that have their text by now. */
export function coversFullColumns(
  config: DrawingConfig,
  { section, column }: ColumnPlace,
): boolean {
  if (!config.obstacle) return false
  const left = readNumber(config.left) + tolerance
  const right = left + readNumber(config.width) - 2 * tolerance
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
