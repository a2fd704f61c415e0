import { sum } from 'es-toolkit'
import { toRadians } from '../../math/angles.ts'
import { breakLines, getTextWidth, getWidest, getWidestWord } from './measure-lines.ts'
import type { TextOptions } from './text-options.ts'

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
  // A word that is too long stays whole.
  const widest = Math.max(width, getWidestWord([label], style))
  return breakLines(label, style, widest).join('\n')
}

/**
 * Where labels stand inside a pie, at the edge of their slices: px from the middle of each, and undefined
 * for slices without the room, unless all labels stay inside.
 */
export function placeSliceLabels(
  slices: readonly LabelledSlice[],
  style: TextOptions,
  shape: PieShape,
  staysInside = false,
): ([x: number, y: number] | undefined)[] {
  const { radius } = shape
  const middle = radius / 2
  const directions = findDirections(slices, shape)
  return slices.map(({ label }, at) => {
    const { x, y, turn } = directions[at]!
    const lines = label.split('\n')
    const width = getWidest(lines, style)
    const height = lines.length * style.fontSize
    const outwards = (Math.abs(x) * width + Math.abs(y) * height) / 2
    const across = (Math.abs(y) * width - Math.abs(x) * height) / 2
    // Its outermost corner touches the edge.
    const edge = (reach * radius) ** 2 - across ** 2
    const distance = Math.sqrt(Math.max(0, edge)) - outwards
    const corners = [-0.5, 0.5].flatMap(h => [-0.5, 0.5].map(v => [h * width, v * height] as const))
    const isInside =
      edge >= 0 &&
      corners.every(([right, down]) => {
        const ahead = distance + right * x + down * y
        return Math.atan2(Math.abs(right * y - down * x), ahead) <= turn / 2
      })
    if (!isInside && !staysInside) return undefined
    const offset = Math.max(0, distance) - middle
    return [x * offset, y * offset]
  })
}

/** The middle of a slice as a direction from that of the pie, and how wide the slice is, in radians. */
export interface Direction {
  readonly x: number
  readonly y: number
  readonly turn: number
}

export function findDirections(
  slices: readonly LabelledSlice[],
  { firstAngle, isBackwards }: PieShape,
): Direction[] {
  const whole = sum(slices.map(({ size }) => size)) || 1
  let end = 0
  return slices.map(({ size }) => {
    const turn = (size / whole) * 2 * Math.PI
    end += turn
    const angle = toRadians(firstAngle) + (isBackwards ? -1 : 1) * (end - turn / 2)
    return { x: Math.sin(angle), y: -Math.cos(angle), turn }
  })
}
