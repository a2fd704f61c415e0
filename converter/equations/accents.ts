import type { EquationBox, Stroke } from './equation-box.ts'

/** An accent over several letters, as wide as they are; undefined for signs that don't grow. */
export function wideAccent(sign: string, width: number, size: number): EquationBox | undefined {
  const height = 0.18 * size
  const strokes = outline(sign, width, height)
  return strokes && { width, ascent: height, descent: 0, strokes }
}

function outline(sign: string, width: number, height: number): Stroke[] | undefined {
  const middle = -height / 2
  switch (sign) {
    case '\u0304':
    case '\u0305':
      return [line([0, 0], [width, 0])]
    case '\u0302':
      return [line([0, 0], [width / 2, -height], [width, 0])]
    case '\u0303': {
      const [left, right] = [width / 3, (2 * width) / 3]
      const points = [
        [0, 0],
        [left, -2 * height],
        [right, height],
        [width, -height],
      ] as const
      return [{ points, isCurved: true }]
    }
    case '\u20d7': {
      const head = width - height
      return [line([0, middle], [width, middle]), line([head, -height], [width, middle], [head, 0])]
    }
    default:
      return undefined
  }
}

const line = (...points: Stroke['points']): Stroke => ({ points })
