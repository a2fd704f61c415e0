import { type EquationBox, line, type Spot, type Stroke } from './equation-box.ts'

// These are in terms of the text's size.
const bracketWidth = 0.32
/** wider, so that the point of the brace can be seen */
const braceWidth = 0.46
const lyingBraceHeight = 0.3
/** how far the middle of brackets, and of signs such as "=", is above the baseline */
export const axisHeight = 0.25

/** Where the two sides of a bracket are drawn, as shares of its width from the text outside. */
const [outerSide, innerSide] = [0.2, 0.85]

const closing = new Set([')', ']', '}', '⟩', '⌉', '⌋'])

/** A bracket as high as what it encloses; undefined for signs that don't grow. */
export function bracketBox(
  sign: string,
  inner: EquationBox,
  size: number,
): EquationBox | undefined {
  const axis = axisHeight * size
  const half = Math.max(inner.ascent - axis, inner.descent + axis)
  const width = (/[{}]/.test(sign) ? braceWidth : bracketWidth) * size
  const isClosing = closing.has(sign)
  const across = (share: number) => (isClosing ? 1 - share : share) * width
  const edges = {
    outer: across(outerSide),
    inner: across(innerSide),
    top: -half - axis,
    bottom: half - axis,
  }
  const strokes = outlines.get(sign)?.(edges)
  return strokes && { width, ascent: half + axis, descent: half - axis, strokes }
}

/** A brace that lies above or below something `width` px wide, with its point away from it. */
export function lyingBrace(width: number, size: number, isAbove: boolean): EquationBox {
  const height = lyingBraceHeight * size
  const [outer, inner] = isAbove ? [-height, 0] : [0, -height]
  // An upright brace with x and y swapped
  const strokes = brace({ outer, inner, top: 0, bottom: width }).map(({ points, isCurved }) => ({
    points: points.map(([x, y]) => [y, x] as const),
    isCurved,
  }))
  return { width, ascent: height, descent: 0, strokes }
}

/** px; `outer` is the side away from what the bracket encloses. */
interface Edges {
  readonly outer: number
  readonly inner: number
  readonly top: number
  readonly bottom: number
}

type Draw = (edges: Edges) => Stroke[]

const square: Draw = ({ outer, inner, top, bottom }) => [
  line([inner, top], [outer, top], [outer, bottom], [inner, bottom]),
]
const ceiling: Draw = ({ outer, inner, top, bottom }) => [
  line([inner, top], [outer, top], [outer, bottom]),
]
const floor: Draw = ({ outer, inner, top, bottom }) => [
  line([outer, top], [outer, bottom], [inner, bottom]),
]
const angle: Draw = ({ outer, inner, top, bottom }) => [
  line([inner, top], [outer, top + (bottom - top) / 2], [inner, bottom]),
]
const bar: Draw = ({ outer, inner, top, bottom }) => {
  const middle = (outer + inner) / 2
  return [line([middle, top], [middle, bottom])]
}
const doubleBar: Draw = ({ outer, inner, top, bottom }) => [
  line([outer, top], [outer, bottom]),
  line([inner, top], [inner, bottom]),
]
const round: Draw = ({ outer, inner, top, bottom }) => {
  const bend = (bottom - top) / 4
  return [curve([inner, top], [outer, top + bend], [outer, bottom - bend], [inner, bottom])]
}

/** Two halves, from either end to the point in the middle. */
const brace: Draw = ({ outer, inner, top, bottom }) => {
  const height = bottom - top
  const centre = top + height / 2
  const middle = (outer + inner) / 2
  const bend = Math.min(height / 4, Math.abs(inner - outer) * 1.5)
  return [top, bottom].map(end => {
    const towards = Math.sign(centre - end) * bend
    return curve(
      [inner, end],
      ...twice([middle, end]),
      ...twice([middle, end + towards]),
      ...twice([middle, centre - towards]),
      ...twice([middle, centre]),
      [outer, centre],
    )
  })
}

const curve = (...points: readonly Spot[]): Stroke => ({ points, isCurved: true })
/**
 * A point twice in a curve's list: as both handles it rounds a corner, as a handle and an end it keeps a side
 * straight.
 */
const twice = (point: Spot): [Spot, Spot] => [point, point]

const outlines: ReadonlyMap<string, Draw> = new Map([
  ['(', round],
  [')', round],
  ['[', square],
  [']', square],
  ['{', brace],
  ['}', brace],
  ['⟨', angle],
  ['⟩', angle],
  ['⌈', ceiling],
  ['⌉', ceiling],
  ['⌊', floor],
  ['⌋', floor],
  ['|', bar],
  ['∣', bar],
  ['‖', doubleBar],
  ['∥', doubleBar],
])
