import { combined, type Matrix, mapped } from '#common/matrix.ts'
import type { Point } from '#common/point.ts'

export interface Box {
  readonly left: number
  readonly top: number
  readonly right: number
  readonly bottom: number
}

/** How a drawing's own units lie on the device. The window is in those units, the viewport in pixels. */
export interface UnitMapping {
  readonly mode: number
  readonly windowOrigin: Point
  readonly windowSize: Point
  readonly viewportOrigin: Point
  readonly viewportSize: Point
  readonly world: Matrix
}

/** Modes of units: px, or whatever window and viewport make of them, with equal sides or without. */
export const pixelUnits = 1
const isotropic = 7
export const anisotropic = 8

export const mmPerInch = 25.4

/** mm per unit, for the modes in which y grows upwards */
const unitLengths = new Map([
  [2, 0.1],
  [3, 0.01],
  [4, 0.254],
  [5, 0.0254],
  [6, mmPerInch / 1440],
])

/** By how much a window or viewport is scaled. Damaged records have 0 in either place: they leave it as it is. */
export const ratioOf = (dividend: number, divisor: number): number =>
  dividend && divisor ? dividend / divisor : 1

export function deviceMatrix(mapping: UnitMapping, pixelsPerMm: Point): Matrix {
  const { windowOrigin, viewportOrigin, world } = mapping
  const { x, y } = unitScale(mapping, pixelsPerMm)
  return combined(
    [x, 0, 0, y, viewportOrigin.x - windowOrigin.x * x, viewportOrigin.y - windowOrigin.y * y],
    world,
  )
}

/**
 * Of a text that begins at `origin` and is turned counter-clockwise. Letters stand upright even where the drawing's units run
 * upwards.
 */
export function textMatrix(units: Matrix, origin: Point, degrees: number): Matrix {
  const { x, y } = mapped(units, origin)
  const [a, b, c, d] = units
  const flip = a * d - b * c < 0 ? -1 : 1
  const angle = (degrees / 180) * Math.PI
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)]
  return combined([a, b, c * flip, d * flip, x, y], [cos, -sin, sin, cos, 0, 0])
}

function unitScale({ mode, windowSize, viewportSize }: UnitMapping, pixelsPerMm: Point): Point {
  const length = unitLengths.get(mode)
  if (length !== undefined) return { x: length * pixelsPerMm.x, y: -length * pixelsPerMm.y }
  if (mode !== isotropic && mode !== anisotropic) return { x: 1, y: 1 }
  const x = viewportSize.x / (windowSize.x || 1)
  const y = viewportSize.y / (windowSize.y || 1)
  if (mode === anisotropic) return { x, y }
  const smaller = Math.min(Math.abs(x), Math.abs(y))
  return { x: Math.sign(x) * smaller, y: Math.sign(y) * smaller }
}
