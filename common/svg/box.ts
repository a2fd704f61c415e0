import { combined, identity, type Matrix } from '../matrix.ts'
import { numbersIn } from './numbers-in.ts'

/** In user units, or in parts of the whole drawing. */
export interface Box {
  readonly left: number
  readonly top: number
  readonly right: number
  readonly bottom: number
}

export const unitBox: Box = { left: 0, top: 0, right: 1, bottom: 1 }

export function boxAround(one: Box | undefined, other: Box | undefined): Box | undefined {
  if (!one || !other) return one ?? other
  return {
    left: Math.min(one.left, other.left),
    top: Math.min(one.top, other.top),
    right: Math.max(one.right, other.right),
    bottom: Math.max(one.bottom, other.bottom),
  }
}

export function transformed({ left, top, right, bottom }: Box, [a, b, c, d, e, f]: Matrix): Box {
  const xs = [a * left, a * right].flatMap(x => [x + c * top + e, x + c * bottom + e])
  const ys = [b * left, b * right].flatMap(y => [y + d * top + f, y + d * bottom + f])
  return {
    left: Math.min(...xs),
    top: Math.min(...ys),
    right: Math.max(...xs),
    bottom: Math.max(...ys),
  }
}

/** How much of the whole drawing a box covers, from 0 to 1; all of it where that isn't known. */
export function shareOf({ left, top, right, bottom }: Box): number {
  const width = Math.min(right, 1) - Math.max(left, 0)
  const height = Math.min(bottom, 1) - Math.max(top, 0)
  if (Number.isNaN(width) || Number.isNaN(height)) return 1
  return Math.max(0, width) * Math.max(0, height)
}

/** The look-behind lets a name begin only at its first letter: tried from each, a very long one would take minutes. */
const transforms = /(?<!\w)(\w+)\s*\(([^()]*)\)/g

/** What a `transform` attribute does. Undefined where a step of it has an unknown name, or something else than numbers. */
export function readMatrix(text: string): Matrix | undefined {
  let matrix = identity
  for (const [, name, list] of text.matchAll(transforms)) {
    const step = matrixOf(name!, numbersIn(list!))
    if (!step || step.some(Number.isNaN)) return undefined
    matrix = combined(matrix, step)
  }
  return matrix
}

function matrixOf(name: string, [first = 0, ...others]: readonly number[]): Matrix | undefined {
  const angle = (first * Math.PI) / 180
  switch (name) {
    case 'matrix': {
      const [b = 0, c = 0, d = 0, e = 0, f = 0] = others
      return [first, b, c, d, e, f]
    }
    case 'translate':
      return [1, 0, 0, 1, first, others[0] ?? 0]
    case 'scale':
      return [first, 0, 0, others[0] ?? first, 0, 0]
    case 'scaleX':
      return [first, 0, 0, 1, 0, 0]
    case 'scaleY':
      return [1, 0, 0, first, 0, 0]
    case 'skewX':
      return [1, 0, Math.tan(angle), 1, 0, 0]
    case 'skewY':
      return [1, Math.tan(angle), 0, 1, 0, 0]
    case 'rotate': {
      const [x = 0, y = 0] = others
      const [cos, sin] = [Math.cos(angle), Math.sin(angle)]
      return [cos, sin, -sin, cos, x - cos * x + sin * y, y - sin * x - cos * y]
    }
    default:
      return undefined
  }
}
