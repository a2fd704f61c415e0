import type { EquationBox, Stroke } from './equation-box.ts'

/** In terms of the text's size: how wide brackets are, and how far above the baseline their middle is. */
const bracketWidth = 0.32
export const axisHeight = 0.25

const closing = new Set([')', ']', '}', '⟩', '⌉', '⌋'])

/** A bracket as high as what it encloses; undefined for signs that don't grow. */
export function bracketBox(
  sign: string,
  inner: EquationBox,
  size: number,
): EquationBox | undefined {
  const axis = axisHeight * size
  const half = Math.max(inner.ascent - axis, inner.descent + axis)
  const width = bracketWidth * size
  const isClosing = closing.has(sign)
  const [outer, inward] = isClosing ? [0.8 * width, 0.15 * width] : [0.2 * width, 0.85 * width]
  const strokes = outline(sign, outer, inward, -half - axis, half - axis)
  return strokes && { width, ascent: half + axis, descent: half - axis, strokes }
}

/** A brace that lies above or below something `width` px wide, with its point away from it. */
export function lyingBrace(width: number, size: number, isAbove: boolean): EquationBox {
  const height = 0.3 * size
  const [outer, inward] = isAbove ? [-height, 0] : [0, -height]
  const strokes = outline('{', outer, inward, 0, width)!.map(({ points, isCurved }) => {
    return { points: points.map(([x, y]) => [y, x] as const), isCurved }
  })
  return { width, ascent: height, descent: 0, strokes }
}

function outline(
  sign: string,
  outer: number,
  inner: number,
  top: number,
  bottom: number,
): Stroke[] | undefined {
  const height = bottom - top
  const middle = (outer + inner) / 2
  const centre = top + height / 2
  const bend = Math.min(height / 4, Math.abs(inner - outer) * 1.5)
  switch (sign) {
    case '(':
    case ')': {
      const points = [
        [inner, top],
        [outer, top + height / 4],
        [outer, bottom - height / 4],
        [inner, bottom],
      ] as const
      return [{ points, isCurved: true }]
    }
    case '[':
    case ']':
      return [
        {
          points: [
            [inner, top],
            [outer, top],
            [outer, bottom],
            [inner, bottom],
          ],
        },
      ]
    case '⌈':
    case '⌉':
      return [
        {
          points: [
            [inner, top],
            [outer, top],
            [outer, bottom],
          ],
        },
      ]
    case '⌊':
    case '⌋':
      return [
        {
          points: [
            [outer, top],
            [outer, bottom],
            [inner, bottom],
          ],
        },
      ]
    case '⟨':
    case '⟩':
      return [
        {
          points: [
            [inner, top],
            [outer, centre],
            [inner, bottom],
          ],
        },
      ]
    case '|':
      return [
        {
          points: [
            [middle, top],
            [middle, bottom],
          ],
        },
      ]
    case '‖':
    case '∥':
      return [
        {
          points: [
            [outer, top],
            [outer, bottom],
          ],
        },
        {
          points: [
            [inner, top],
            [inner, bottom],
          ],
        },
      ]
    case '{':
    case '}':
      return [half(top, centre), half(bottom, centre)]
    default:
      return undefined
  }

  function half(end: number, centre: number): Stroke {
    const towards = Math.sign(centre - end) * bend
    const points = [
      [inner, end],
      [middle, end],
      [middle, end],
      [middle, end + towards],
      [middle, end + towards],
      [middle, centre - towards],
      [middle, centre - towards],
      [middle, centre],
      [middle, centre],
      [outer, centre],
    ] as const
    return { points, isCurved: true }
  }
}
