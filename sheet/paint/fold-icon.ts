import { SIGN_COLOR } from '../shared/grid-look.ts'
import type { SharpCanvas } from './sharp-canvas.ts'

const light = '#FFFFFF'
/** Of buttons that do nothing now */
export const disabledOpacity = 0.4
/** px by which the corners of small buttons are rounded */
export const buttonRadius = 2
/** px from the middle pixel of the sign to its ends */
const arm = 3

interface FoldIcon {
  /** px */
  readonly size: number
  /** A plus instead of a minus. */
  readonly collapsed: boolean
  readonly disabled?: boolean
  readonly color?: string
  /** What lies under the icon, where that isn't empty. */
  readonly background?: string
}

/** The button that folds a group, centred at the point. */
export function drawFoldIcon(
  painter: SharpCanvas,
  middleX: number,
  middleY: number,
  {
    size,
    collapsed,
    disabled = false,
    color = collapsed ? SIGN_COLOR : light,
    background,
  }: FoldIcon,
): void {
  const x = painter.snap(middleX)
  const y = painter.snap(middleY)
  const half = Math.floor(size / 2)
  const box = { x: x - half, y: y - half, width: size, height: size }
  const sign = collapsed ? light : SIGN_COLOR
  if (background) painter.fillRoundRect(box, buttonRadius, background)
  painter.withOpacity(disabled ? disabledOpacity : 1, () => {
    painter.fillRoundRect(box, buttonRadius, color)
    painter.drawHorizontalLine(y + 0.5, x - arm, x + 1 + arm, sign)
    if (collapsed) painter.drawVerticalLine(x + 0.5, y - arm, y + 1 + arm, sign)
  })
}
