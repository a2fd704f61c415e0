import { axisHeight } from './brackets.ts'
import {
  boxAround,
  type EquationBox,
  emptyBox,
  type Stroke,
  signBox,
  textAscent,
} from './equation-box.ts'

/*
 * How the parts of fractions, roots and indices stand to each other. Figures are in terms of the text's size.
 */

/** With its middle at that of signs such as "=". */
export function centred(box: EquationBox, em: number): EquationBox {
  return boxAround([{ box, x: 0, y: (box.ascent - box.descent) / 2 - axisHeight * em }])
}

/** Drawn over each other, aligned by `place`: 0 at the left, 1 at the right. Only older formats have such equations. */
export function overstrike(layers: readonly EquationBox[], place: number): EquationBox {
  const width = layers.reduce((most, layer) => Math.max(most, layer.width), 0)
  return boxAround(layers.map(box => ({ box, x: (width - box.width) * place, y: 0 })))
}

/** Between the stroke of a fraction and what is around it */
const besideStroke = 0.1

interface FractionParts {
  readonly above: EquationBox
  readonly below: EquationBox
  readonly hasLine: boolean
  /** The baselines of both parts are at least this far away from that of the text around the fraction. */
  readonly baselines: number
}

export function fraction({ above, below, hasLine, baselines }: FractionParts, em: number) {
  const axis = axisHeight * em
  const gap = besideStroke * em
  // At each side, the stroke is longer than both parts by one gap, and ends another before what is beside the fraction.
  const width = Math.max(above.width, below.width) + 4 * gap
  const up = Math.max(axis + gap + above.descent, baselines * em)
  const down = Math.max(gap + below.ascent - axis, baselines * em)
  const parts = [
    { box: above, x: (width - above.width) / 2, y: -up },
    { box: below, x: (width - below.width) / 2, y: down },
  ]
  const line: Stroke = {
    points: [
      [gap, -axis],
      [width - gap, -axis],
    ],
  }
  return { ...boxAround(parts, hasLine ? [line] : undefined), width }
}

/** An upper index stands on a line this far above that of the text, or below the top of what is higher. */
const raised = { aboveLine: 0.4, belowTop: 0.3 }
/** A lower index stands on a line this far below that of the text, or above the foot of what is deeper. */
const lowered = { belowLine: 0.18, aboveFoot: 0.05 }
/** Large indices keep to their side: above the line of the text, upper ones end here, and lower ones begin. */
const [footOfRaised, topOfLowered] = [0.25, 0.35]
const beforeIndex = 0.04

interface Indices {
  readonly sub?: EquationBox
  readonly sup?: EquationBox
}

/** `base` with a lower and an upper index behind it. */
export function withIndices(
  base: EquationBox,
  { sub = emptyBox, sup = emptyBox }: Indices,
  em: number,
) {
  const up = Math.max(
    raised.aboveLine * em,
    base.ascent - raised.belowTop * em,
    sup.descent + footOfRaised * em,
  )
  const down = Math.max(
    lowered.belowLine * em,
    base.descent - lowered.aboveFoot * em,
    sub.ascent - topOfLowered * em,
  )
  const overlap = sub.width && sup.width ? sup.descent - up + sub.ascent - down : 0
  const apart = Math.max(0, overlap) / 2
  const x = base.width + beforeIndex * em
  return boxAround([
    { box: base, x: 0, y: 0 },
    ...(sup.width ? [{ box: sup, x, y: -up - apart }] : []),
    ...(sub.width ? [{ box: sub, x, y: down + apart }] : []),
  ])
}

/** Names such as "min" have no letter that reaches below its line. */
export function withoutFeet(box: EquationBox): EquationBox {
  return { ...box, descent: Math.min(box.descent, reachBelow(box)) }
}

function reachBelow({ text, look, parts, strokes, descent }: EquationBox): number {
  if (strokes) return descent
  if (parts) return parts.reduce((most, { box, y }) => Math.max(most, reachBelow(box) + y), 0)
  return text && look ? signBox(text, look).descent : 0
}

/** Between a sign and what stands above or below it */
const besideLimit = 0.08

interface Limits {
  readonly above?: EquationBox
  readonly below?: EquationBox
}

/** `base` with something above and below it, all in the middle. */
export function withLimits(
  base: EquationBox,
  { above = emptyBox, below = emptyBox }: Limits,
  em: number,
) {
  const width = Math.max(base.width, above.width, below.width)
  const middle = (box: EquationBox) => (width - box.width) / 2
  const gap = besideLimit * em
  return boxAround([
    ...(above.width
      ? [{ box: above, x: middle(above), y: -base.ascent - gap - above.descent }]
      : []),
    { box: base, x: middle(base), y: 0 },
    ...(below.width
      ? [{ box: below, x: middle(below), y: base.descent + gap + below.ascent }]
      : []),
  ])
}

/** An unseen box of the same size. */
export const withoutMarks = ({ width, ascent, descent }: EquationBox): EquationBox => ({
  width,
  ascent,
  descent,
})

/** Between a text and the line above or below it */
const besideLine = 0.05

export function withLine(inner: EquationBox, em: number, isAbove: boolean): EquationBox {
  const y = isAbove ? -inner.ascent - besideLine * em : inner.descent + besideLine * em
  const line: Stroke = {
    points: [
      [0, y],
      [inner.width, y],
    ],
  }
  return boxAround([{ box: inner, x: 0, y: 0 }], [line])
}

/** The hook before a root: from its left end on, and from the foot of what the root is of */
const hook = [
  { right: 0, up: 0.42 },
  { right: 0.14, up: 0.5 },
  { right: 0.3, up: 0 },
]
/** From the left end of the hook: where the line above begins, and what is under it */
const [lineOfRoot, textOfRoot] = [0.52, 0.6]
/** The line reaches this far above and behind what is under it. */
const aroundRoot = 0.08
/** The degree stands on the hook: this far over its left end, and above its foot. */
const degreePlace = { over: 0.25, up: 0.62 }
/** Room around the whole */
const besideRoot = 0.05

export function root(inner: EquationBox, degree: EquationBox, em: number): EquationBox {
  const top = -Math.max(inner.ascent, textAscent * em) - aroundRoot * em
  const bottom = inner.descent
  const left = Math.max(0, degree.width - degreePlace.over * em)
  const x = left + textOfRoot * em
  const end = x + inner.width + aroundRoot * em
  const sign: Stroke = {
    points: [
      ...hook.map(({ right, up }) => [left + right * em, bottom - up * em] as const),
      [left + lineOfRoot * em, top],
      [end, top],
    ],
  }
  const parts = [
    ...(degree.width
      ? [{ box: degree, x: 0, y: bottom - degreePlace.up * em - degree.descent }]
      : []),
    { box: inner, x, y: 0 },
  ]
  const box = boxAround(parts, [sign])
  return {
    ...box,
    width: end + besideRoot * em,
    ascent: Math.max(box.ascent, besideRoot * em - top),
  }
}
