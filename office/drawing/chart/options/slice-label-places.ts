import { sum } from 'es-toolkit'
import { breakLines, getTextWidth } from './measure-lines.ts'
import type { TextOptions } from './text-style.ts'

export interface LabelledSlice {
  readonly size: number
  readonly label: string
}

export interface PieShape {
  /** px */
  readonly radius: number
  /** degrees from the top, clockwise */
  readonly firstAngle: number
  readonly isBackwards: boolean
}

/** Of the radius: labels end a little before the edge. */
const reach = 0.94

/** Of the radius: longer lines of labels inside a pie are broken between words. */
const longestLine = 0.8

export function breakSliceLabel(label: string, style: TextOptions, radius: number): string {
  const width = longestLine * radius
  if (getTextWidth(label, style) <= width) return label
  const widths = label.split(/\s/).map(word => getTextWidth(word, style))
  // A word that is too long stays whole.
  return breakLines(
    label,
    style,
    widths.reduce((most, one) => Math.max(most, one), width),
  ).join('\n')
}

/**
 * Where labels stand inside a pie, at the edge of their slices: px from the middle of each, and undefined
 * for slices without the room.
 */
export function placeSliceLabels(
  slices: readonly LabelledSlice[],
  style: TextOptions,
  { radius, firstAngle, isBackwards }: PieShape,
): ([x: number, y: number] | undefined)[] {
  const whole = sum(slices.map(({ size }) => size)) || 1
  const middle = radius / 2
  let end = 0
  return slices.map(({ size, label }) => {
    const turn = (size / whole) * 2 * Math.PI
    end += turn
    const angle = (firstAngle / 180) * Math.PI + (isBackwards ? -1 : 1) * (end - turn / 2)
    const [x, y] = [Math.sin(angle), -Math.cos(angle)]
    const lines = label.split('\n')
    const width = lines.reduce((most, line) => Math.max(most, getTextWidth(line, style)), 0)
    const height = lines.length * style.fontSize
    const outwards = (Math.abs(x) * width + Math.abs(y) * height) / 2
    const across = (Math.abs(y) * width - Math.abs(x) * height) / 2
    // Its outermost corner touches the edge.
    const distance = Math.sqrt((reach * radius) ** 2 - across ** 2) - outwards
    const corners = [-0.5, 0.5].flatMap(h => [-0.5, 0.5].map(v => [h * width, v * height] as const))
    const isInside = corners.every(([right, down]) => {
      const ahead = distance + right * x + down * y
      return Math.atan2(Math.abs(right * y - down * x), ahead) <= turn / 2
    })
    return isInside ? [x * (distance - middle), y * (distance - middle)] : undefined
  })
}
