import type { AdjustHandler } from './adjust-handles.ts'
import { type GeometryData, halfTurn, whole, wholeTurn } from './guides.ts'
import { seekHandle } from './seek-handle.ts'

/** The pointer's place, and the shape before the drag. */
export interface Drag {
  readonly x: number
  readonly y: number
  readonly w: number
  readonly h: number
  /** the shorter side */
  readonly ss: number
  readonly data: Readonly<GeometryData>
}

/** Reads an adjust value off the pointer's place. */
export type Measure = (drag: Drag) => number

/** A number, the name of a guide or adjust value that holds it, or what works it out. */
type Bound = number | string | Measure

const readBound = (bound: Bound, drag: Drag): number => {
  if (typeof bound === 'number') return bound
  return typeof bound === 'string' ? (drag.data[bound] ?? NaN) : bound(drag)
}

/**
 * Writes one adjust value, held between two bounds; the lower one wins where they cross. Where the
 * pointer gives no number (in the very centre, or in a box without width), the value stays.
 */
export function sets(name: string, measure: Measure, min?: Bound, max?: Bound): AdjustHandler {
  return (x, y, data) => {
    const { w = 0, h = 0 } = data
    const drag: Drag = { x, y, w, h, ss: Math.min(w, h), data }
    let value = measure(drag)
    if (max !== undefined) value = Math.min(readBound(max, drag), value)
    if (min !== undefined) value = Math.max(readBound(min, drag), value)
    if (Number.isFinite(value)) data[name] = value
  }
}

/** Like `sets`, for a handle whose place can't be reckoned back. */
export const seeks =
  (name: string, min: number, max: number | string): AdjustHandler =>
  (x, y, data, place) => {
    const bounds = [min, typeof max === 'string' ? data[max]! : max] as const
    const placeWith = (value: number) => place({ ...data, [name]: value })
    data[name] = seekHandle(placeWith, { x, y }, bounds, data[name]!)
  }

/** Runs one after the other, each with what those before it have written. */
export const all =
  (...handlers: readonly AdjustHandler[]): AdjustHandler =>
  (x, y, data, place) => {
    for (const handler of handlers) handler(x, y, data, place)
  }

// Distances in 1/100000 of the shorter side.
export const left: Measure = ({ x, ss }) => (whole * x) / ss
export const right: Measure = ({ x, w, ss }) => (whole * (w - x)) / ss
export const top: Measure = ({ y, ss }) => (whole * y) / ss
export const bottom: Measure = ({ y, h, ss }) => (whole * (h - y)) / ss
export const leftOfCentre: Measure = ({ x, w, ss }) => (whole * (w / 2 - x)) / ss
export const aboveCentre: Measure = ({ y, h, ss }) => (whole * (h / 2 - y)) / ss

// Distances in 1/100000 of the width or the height.
export const leftOfWidth: Measure = ({ x, w }) => (whole * x) / w
export const rightOfWidth: Measure = ({ x, w }) => (whole * (w - x)) / w
export const topOfHeight: Measure = ({ y, h }) => (whole * y) / h
export const bottomOfHeight: Measure = ({ y, h }) => (whole * (h - y)) / h
export const fromCentreOfWidth: Measure = ({ x, w }) => (whole * (x - w / 2)) / w
export const fromCentreOfHeight: Measure = ({ y, h }) => (whole * (y - h / 2)) / h
/** The part of the width, or height, that lies between the pointer and its mirror image. */
export const spanOfWidth: Measure = ({ x, w }) => (2 * whole * (w / 2 - x)) / w
export const spanOfHeight: Measure = ({ y, h }) => (2 * whole * (h / 2 - y)) / h

export const times =
  (factor: number, measure: Measure): Measure =>
  drag =>
    factor * measure(drag)

/** The pointer's direction from the centre, in 1/60000 degree, in [0, 21600000); NaN in the very centre. */
export function handleAngle(x: number, y: number, data: Readonly<GeometryData>): number {
  const dx = x - data.w! / 2
  const dy = y - data.h! / 2
  const angle = Math.round((halfTurn * Math.atan(dy / dx)) / Math.PI)
  if (dx < 0) return angle + halfTurn
  return (dy < 0 ? angle + wholeTurn : angle) % wholeTurn
}

export const angle: Measure = ({ x, y, data }) => handleAngle(x, y, data)

/** Turns by as much as the pointer has gone round the centre. */
export const turns =
  (name: string): AdjustHandler =>
  (x, y, data, place) => {
    const from = place(data)
    const turn = handleAngle(x, y, data) - handleAngle(from.x, from.y, data)
    const start = Math.min(data[name]!, wholeTurn - 1)
    if (Number.isFinite(turn)) data[name] = (start + turn + wholeTurn) % wholeTurn
  }

/** as far as files hold adjust values: the largest number of 32 bits with a sign */
const unbounded = 2147483647

/** Writes a value that may lie far outside of the box, as the tip of a callout does. */
export const setsFreely = (name: string, measure: Measure): AdjustHandler =>
  sets(name, measure, -unbounded, unbounded)
