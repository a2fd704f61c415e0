import { positiveModulo } from '#common/positive-modulo.ts'
import { toShare } from '../color/paint-color.ts'
import { degreesFromAngle, shareUnit } from '../units.ts'

export type Spot = readonly [x: number, y: number]

/**
 * Gives the point at a share of the edge, from where its text begins. Points of edges are in shares of the box that the
 * lettering fills: [0, 0] is its upper left corner, [1, 1] the lower right one.
 */
export type Edge = (share: number) => Spot

/** Lettering that fills the space between two edges: letters lean and grow with it. */
export interface FilledForm {
  readonly top: Edge
  readonly bottom: Edge
}

/** Lettering that stands on the ellipse around its box. Its letters keep their form. */
export interface RoundForm {
  /** degrees, clockwise from the right */
  readonly start: number
  /** Negative where letters stand on the inside of the ellipse: they are read from left to right below it. */
  readonly sweep: number
  /**
   * The first line runs around the upper half, the last one around the lower half, and the others stand between them.
   */
  readonly isSplit?: boolean
}

export type LetterForm = FilledForm | RoundForm

/** How far the form goes, by the adjustment's name: in 1/100000 of the box, or in 1/60000 degree. */
export type Adjustments = Readonly<Record<string, number>>

/** What a file says of how letters are bent. */
export interface LetterWarp {
  /** Undefined for letters that fill their box evenly. */
  readonly form?: LetterForm
}

export const isRound = (form: LetterForm | undefined): form is RoundForm =>
  form !== undefined && 'sweep' in form

/**
 * Older files don't say how high letters are that stand around a shape: a share of its shorter side, as far as there is
 * room for all.
 */
export const shareOfRing = 0.45

/** Damaged files have shares far outside of the box. */
function findShare(values: Adjustments, names: readonly string[], usual: number): number {
  const value = names.map(name => values[name]).find(one => one !== undefined)
  return value === undefined ? usual : toShare(value / shareUnit)
}

/** Undefined for a form that leaves letters upright, and for names that nobody knows. */
export function letterForm(preset: string, adjustments: Adjustments = {}): LetterForm | undefined {
  return forms.get(preset)?.(adjustments)
}

/** In shares of the box: along edges without any length, letters would have no direction. */
const leastLength = 0.0002

const line =
  ([fromX, fromY]: Spot, [toX, toY]: Spot): Edge =>
  share => [fromX + (toX - fromX) * share, fromY + (toY - fromY) * share]

const level = (y: number) => line([0, y], [1, y])
const top = level(0)
const bottom = level(1)

/** The height of an edge at a share of its length: 0 at the height of its ends, 1 at that of its middle. */
type Rise = (share: number) => number

const edge =
  (ends: number, middle: number, rise: Rise): Edge =>
  share => [share, ends + (middle - ends) * rise(share)]

const peak: Rise = share => 1 - Math.abs(2 * share - 1)
const bow: Rise = share => 4 * share * (1 - share)
const plateau: Rise = share => Math.min(1, 3 * share, 3 * (1 - share))

/** First up and then down again by `height`, so many times. Without the 10, the curve reaches a tenth of that. */
const waves =
  (y: number, height: number, count: number): Edge =>
  share => {
    const at = (share * count) % 1
    return [share, y - 10 * height * at * (1 - at) * (1 - 2 * at)]
  }

/** Around the middle of the box; `size` is a share of it. */
const arc =
  (start: number, sweep: number, size: number): Edge =>
  share => {
    const angle = ((start + sweep * share) * Math.PI) / 180
    return [0.5 + (size / 2) * Math.cos(angle), 0.5 + (size / 2) * Math.sin(angle)]
  }

const wave =
  (direction: 1 | -1, count: number, usual: number) =>
  (values: Adjustments): FilledForm => {
    const height = findShare(values, ['adj1', 'adj'], usual)
    return {
      top: waves(height, direction * height, count),
      bottom: waves(1 - height, direction * height, count),
    }
  }

/** Degrees between the two ends of an arc that begins at `start` and ends as far on the other side of the middle line. */
const sweepFrom = (start: number): number => positiveModulo(540 - 2 * start, 360) || 360

const degreesOf = ({ adj1, adj = adj1 }: Adjustments, usual: number): number =>
  adj === undefined ? usual : degreesFromAngle(adj)

const above = (values: Adjustments): RoundForm => {
  const start = degreesOf(values, 180)
  return { start, sweep: sweepFrom(start) }
}
/**
 * Files name where an arc ends at the right. Its text begins at the left, as far on the other side of the middle line, and runs
 * there below the middle: the same way as above it, mirrored.
 */
const below = (values: Adjustments): RoundForm => {
  const start = 180 - degreesOf(values, 0)
  return { start, sweep: -sweepFrom(360 - start) }
}
const around = (values: Adjustments): RoundForm => ({ start: degreesOf(values, 180), sweep: 360 })

const ring =
  (find: (values: Adjustments) => RoundForm) =>
  (values: Adjustments): FilledForm => {
    const { start, sweep } = find(values)
    const inner = Math.max(leastLength, findShare(values, ['adj2'], 0.5))
    const [outside, inside] = [arc(start, sweep, 1), arc(start, sweep, inner)]
    return sweep > 0 ? { top: outside, bottom: inside } : { top: inside, bottom: outside }
  }

/** A form with one adjustment, a share of the box; `usual` is what it is where the file doesn't say. */
const filled =
  (usual: number, make: (share: number) => FilledForm) =>
  (values: Adjustments): FilledForm =>
    make(findShare(values, ['adj', 'adj1'], usual))

/** By the names of office files. Adjustments that a file leaves out are those of the format's own definitions. */
const forms: ReadonlyMap<string, (values: Adjustments) => LetterForm> = new Map<
  string,
  (values: Adjustments) => LetterForm
>([
  ['textArchUp', above],
  ['textArchDown', below],
  ['textCircle', around],
  ['textButton', values => ({ ...above(values), isSplit: true })],
  ['textArchUpPour', ring(above)],
  ['textArchDownPour', ring(below)],
  ['textCirclePour', ring(around)],
  ['textButtonPour', ring(above)],
  [
    'textStop',
    filled(0.25, at => ({ top: edge(at, 0, plateau), bottom: edge(1 - at, 1, plateau) })),
  ],
  ['textTriangle', filled(0.5, at => ({ top: edge(at, 0, peak), bottom }))],
  ['textTriangleInverted', filled(0.5, at => ({ top, bottom: edge(at, 1, peak) }))],
  ['textChevron', filled(0.25, at => ({ top: edge(at, 0, peak), bottom: edge(1, 1 - at, peak) }))],
  [
    'textChevronInverted',
    filled(0.75, at => ({ top: edge(0, 1 - at, peak), bottom: edge(at, 1, peak) })),
  ],
  ['textInflate', filled(0.1875, at => ({ top: edge(at, 0, bow), bottom: edge(1 - at, 1, bow) }))],
  ['textDeflate', filled(0.1875, at => ({ top: edge(0, at, bow), bottom: edge(1, 1 - at, bow) }))],
  ['textInflateTop', filled(0.4, at => ({ top: edge(at, 0, bow), bottom }))],
  ['textInflateBottom', filled(0.6, at => ({ top, bottom: edge(at, 1, bow) }))],
  ['textDeflateTop', filled(0.5, at => ({ top: edge(0, at, bow), bottom }))],
  ['textDeflateBottom', filled(0.5, at => ({ top, bottom: edge(1, at, bow) }))],
  ['textCanUp', filled(0.857, at => ({ top: edge(1 - at, 0, bow), bottom: edge(1, at, bow) }))],
  ['textCanDown', filled(0.143, at => ({ top: edge(0, at, bow), bottom: edge(1 - at, 1, bow) }))],
  [
    'textSlantUp',
    filled(0.556, at => ({ top: line([0, at], [1, 0]), bottom: line([0, 1], [1, 1 - at]) })),
  ],
  [
    'textSlantDown',
    filled(0.444, at => ({ top: line([0, 0], [1, 1 - at]), bottom: line([0, at], [1, 1]) })),
  ],
  [
    'textFadeRight',
    filled(0.333, at => ({ top: line([0, 0], [1, at]), bottom: line([0, 1], [1, 1 - at]) })),
  ],
  [
    'textFadeLeft',
    filled(0.333, at => ({ top: line([0, at], [1, 0]), bottom: line([0, 1 - at], [1, 1]) })),
  ],
  ['textFadeUp', filled(0.333, at => ({ top: narrowed(at, 0), bottom }))],
  ['textFadeDown', filled(0.333, at => ({ top, bottom: narrowed(at, 1) }))],
  [
    'textCascadeUp',
    filled(0.444, at => ({ top: line([0, 1 - 0.75 * at], [1, 0]), bottom: line([0, 1], [1, at]) })),
  ],
  [
    'textCascadeDown',
    filled(0.444, at => ({ top: line([0, 0], [1, 1 - 0.75 * at]), bottom: line([0, at], [1, 1]) })),
  ],
  ['textCurveUp', filled(0.46, at => ({ top: swing(1 - at, 0), bottom: swing(1, at) }))],
  ['textCurveDown', filled(0.46, at => ({ top: swing(0, 1 - at), bottom: swing(at, 1) }))],
  ['textWave1', wave(1, 1, 0.125)],
  ['textWave2', wave(-1, 1, 0.125)],
  ['textDoubleWave1', wave(1, 2, 0.0625)],
  ['textWave4', wave(-1, 2, 0.0625)],
])

/** An edge that is shorter by a share at both ends. */
function narrowed(share: number, y: number): Edge {
  const start = Math.min(share, (1 - leastLength) / 2)
  return line([start, y], [1 - start, y])
}

/** More than 1: most of a swing's way lies behind the middle. */
const lateness = 1.6

/** An edge that swings from one height to another. */
function swing(from: number, to: number): Edge {
  return share => [share, from + (to - from) * share ** lateness]
}
