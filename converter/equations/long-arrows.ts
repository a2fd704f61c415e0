import { type EquationBox, line, type Stroke } from './equation-box.ts'

/** The lines of an arrow that stands on the baseline: `width` px long, with heads `height` px high. */
type Draw = (width: number, height: number) => Stroke[]

const arrows: ReadonlyMap<string, Draw> = new Map([
  ['→', (width, height) => [shaft(width, height), ...toRight(width, height)]],
  ['←', (width, height) => [shaft(width, height), ...toLeft(height)]],
  ['↔', (width, height) => [shaft(width, height), ...toRight(width, height), ...toLeft(height)]],
  [
    '⇌',
    (width, height) => {
      // Two arrows with half a head each: the upper one points right, the lower one left.
      const [upper, lower] = [-0.65 * height, -0.35 * height]
      return [
        line([0, upper], [width, upper], [width - 0.5 * height, -height]),
        line([width, lower], [0, lower], [0.5 * height, 0]),
      ]
    },
  ],
])

export const canGrowLong = (sign: string): boolean => arrows.has(sign)

/** An arrow that is as long as what stands at it; undefined for other signs. */
export function longArrow(sign: string, width: number, height: number): EquationBox | undefined {
  const strokes = arrows.get(sign)?.(width, height)
  return strokes && { width, ascent: height, descent: 0, strokes }
}

const shaft = (width: number, height: number): Stroke =>
  line([0, -height / 2], [width, -height / 2])

const toRight = (width: number, height: number): Stroke[] => [
  line([width - height, -height], [width, -height / 2], [width - height, 0]),
]

const toLeft = (height: number): Stroke[] => [
  line([height, -height], [0, -height / 2], [height, 0]),
]
