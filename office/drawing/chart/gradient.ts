import { clamp } from 'es-toolkit'
import { isRecord } from '#office/model/values/records.ts'
import { toDegrees, toRadians } from '../math/angles.ts'
import { isPaintColor } from '../paint-color.ts'
import { isNumber, type Unchecked } from './values.ts'

/** Colours that follow a line across a bar or slice, or surround a point of it. */
export interface ChartGradient {
  /** clockwise; 0 runs to the right */
  readonly deg: number
  readonly stops: readonly GradientStop[]
  /** where the first colour lies when the others surround it, in shares of what is filled */
  readonly focus?: { readonly x: number; readonly y: number }
}

interface GradientStop {
  /** 0 at the line's start and 1 at its end */
  readonly at: number
  readonly color: string
}

/** As the chart library takes it, in shares of the shape that it fills. */
export interface LinearGradient {
  readonly type: 'linear'
  readonly x: number
  readonly y: number
  readonly x2: number
  readonly y2: number
  readonly colorStops: { offset: number; color: string }[]
}

export interface RadialGradient {
  readonly type: 'radial'
  readonly x: number
  readonly y: number
  readonly r: number
  readonly colorStops: { offset: number; color: string }[]
}

/** More colours can't be told apart in a gradient. */
const mostStops = 100

/**
 * The last colour is to reach the corner that is furthest from the focus. The chart library takes the radius in shares
 * of the shorter side, and a usual chart is so much longer the other way that its corners are about this much further
 * than those of a square.
 */
const cornerStretch = 1.3

/** Behind a whole chart or its plot area, which are large enough for circles to be seen. */
export function toGroundGradient(stored: unknown): LinearGradient | RadialGradient | undefined {
  const focus = readFocus(stored)
  const linear = toLinearGradient(stored)
  if (!focus || !linear) return linear
  const { x, y } = focus
  const reach = Math.hypot(Math.max(x, 1 - x), Math.max(y, 1 - y))
  return { type: 'radial', x, y, r: cornerStretch * reach, colorStops: readStops(stored) }
}

/**
 * Undefined for anything but a gradient of plain colours. Bars are so narrow that colours around a point seem to
 * run from there to their ends.
 */
export function toLinearGradient(stored: unknown): LinearGradient | undefined {
  const colorStops = readStops(stored)
  if (!colorStops.length) return undefined
  const focus = readFocus(stored)
  if (!focus) {
    const { deg }: Unchecked<ChartGradient> = isRecord(stored) ? stored : {}
    return makeLine(isNumber(deg) ? deg : 0, colorStops)
  }
  const { x, y } = focus
  if (x === 0.5 && y === 0.5) return makeLine(90, mirrorStops(colorStops))
  const awayFromFocus = toDegrees(Math.atan2(0.5 - y, 0.5 - x))
  return makeLine(awayFromFocus, colorStops)
}

type ColorStops = LinearGradient['colorStops']

function readFocus(stored: unknown): ChartGradient['focus'] {
  const focus = isRecord(stored) && stored.focus
  const { x, y }: Unchecked<{ x: number; y: number }> = isRecord(focus) ? focus : {}
  return isNumber(x) && isNumber(y) ? { x: clamp(x, 0, 1), y: clamp(y, 0, 1) } : undefined
}

function readStops(stored: unknown): ColorStops {
  const { stops }: Unchecked<ChartGradient> = isRecord(stored) ? stored : {}
  if (!Array.isArray(stops)) return []
  return stops.slice(0, mostStops).flatMap((stop: unknown) => {
    const { at, color }: Unchecked<GradientStop> = isRecord(stop) ? stop : {}
    if (!isNumber(at) || !isPaintColor(color)) return []
    return [{ offset: clamp(at, 0, 1), color }]
  })
}

/** From the middle to both ends. */
const mirrorStops = (stops: ColorStops): ColorStops => [
  ...stops.map(({ offset, color }) => ({ offset: (1 - offset) / 2, color })).reverse(),
  ...stops.map(({ offset, color }) => ({ offset: (1 + offset) / 2, color })),
]

function makeLine(deg: number, colorStops: ColorStops): LinearGradient {
  const angle = toRadians(deg)
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)]
  // As long as it takes to reach the corners of a square.
  const half = (Math.abs(cos) + Math.abs(sin)) / 2
  const place = (direction: number) => Math.round((0.5 + direction * half) * 1e4) / 1e4
  return {
    type: 'linear',
    x: place(-cos),
    y: place(-sin),
    x2: place(cos),
    y2: place(sin),
    colorStops,
  }
}
