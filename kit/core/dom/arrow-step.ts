import { isRightToLeft } from './is-right-to-left.ts'
import { isDownArrow, isLeftArrow, isRightArrow, isUpArrow } from './keys.ts'

type Step = -1 | 0 | 1

export interface GridStep {
  readonly columns: Step
  readonly rows: Step
}

/**
 * Where an arrow key leads in a row of things: 1 to the next, -1 to the one before, 0 for other keys.
 * Left and right follow the direction in which the element reads.
 */
export function arrowStep(event: KeyboardEvent, row: Element): Step {
  const { columns, rows } = gridStep(event, row)
  return columns || rows
}

/** As `arrowStep`, in a grid */
export function gridStep(event: KeyboardEvent, grid: Element): GridStep {
  if (isUpArrow(event)) return { columns: 0, rows: -1 }
  if (isDownArrow(event)) return { columns: 0, rows: 1 }
  if (!isLeftArrow(event) && !isRightArrow(event)) return { columns: 0, rows: 0 }
  return { columns: isLeftArrow(event) === isRightToLeft(grid) ? 1 : -1, rows: 0 }
}
