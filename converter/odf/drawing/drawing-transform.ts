import { combined, identity, type Matrix } from '#common/matrix.ts'
import { readEmu } from '../lengths.ts'

/** Names only match from their first letter on: trying each letter of an endless one would take minutes. */
const transforms = /(?<!\w)(\w+)\s*\(([^()]*)\)/g
/** People turn, slant and move a shape once each. */
const mostTransforms = 20

/** Each is applied to what the ones before it gave. */
export function readTransforms(text: string): Matrix {
  let matrix = identity
  for (const [, name = '', list = ''] of [...text.matchAll(transforms)].slice(0, mostTransforms)) {
    matrix = combined(readTransform(name, list.trim().split(/[\s,]+/)), matrix)
  }
  return matrix
}

function readTransform(name: string, values: readonly string[]): Matrix {
  const number = (at: number, usual = 0) => {
    const value = Number.parseFloat(values[at] ?? '')
    return Number.isFinite(value) ? value : usual
  }
  const length = (at: number) => readEmu(values[at]) ?? 0
  switch (name) {
    case 'translate':
      return [1, 0, 0, 1, length(0), length(1)]
    case 'scale':
      return [number(0, 1), 0, 0, number(1, number(0, 1)), 0, 0]
    case 'rotate': {
      // Counter-clockwise, though the page's y axis leads down.
      const [sin, cos] = [Math.sin(-number(0)), Math.cos(-number(0))]
      return [cos, sin, -sin, cos, 0, 0]
    }
    case 'skewX':
      return [1, 0, -Math.tan(number(0)), 1, 0, 0]
    case 'skewY':
      return [1, -Math.tan(number(0)), 0, 1, 0, 0]
    case 'matrix':
      return [number(0, 1), number(1), number(2), number(3, 1), length(4), length(5)]
    default:
      return identity
  }
}
