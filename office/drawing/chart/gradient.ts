import { isRecord } from '#office/model/values/records.ts'
import { isPaintColor } from '../paint-color.ts'
import { isNumber, type Unchecked } from './values.ts'

/** Colours that follow a line across a bar or slice. */
export interface ChartGradient {
  /** clockwise; 0 runs to the right */
  readonly deg: number
  readonly stops: readonly GradientStop[]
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

const mostStops = 100

/** Undefined for anything but a gradient of plain colours. */
export function toLinearGradient(stored: unknown): LinearGradient | undefined {
  const { deg, stops }: Unchecked<ChartGradient> = isRecord(stored) ? stored : {}
  if (!Array.isArray(stops)) return undefined
  const colorStops = stops.slice(0, mostStops).flatMap((stop: unknown) => {
    const { at, color }: Unchecked<GradientStop> = isRecord(stop) ? stop : {}
    if (!isNumber(at) || !isPaintColor(color)) return []
    return [{ offset: Math.min(1, Math.max(0, at)), color }]
  })
  if (!colorStops.length) return undefined
  const angle = ((isNumber(deg) ? deg : 0) * Math.PI) / 180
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
