import { childElement, childrenNamed, type XmlElement } from '../xml/xml-element.ts'
import type { PaintColor } from './color/paint-color.ts'
import type { ColorSource } from './color/read-color.ts'
import type { HeadSize, Line, LineEnd } from './figure.ts'
import { findFill, readPaint } from './read-fill.ts'
import { readPx, readShare } from './read-values.ts'
import { usualLineWidth } from './units.ts'

/** Strokes and gaps in widths of the line. */
export const dashPatterns: ReadonlyMap<string, readonly number[]> = new Map([
  ['dot', [1, 3]],
  ['sysDot', [1, 1]],
  ['dash', [4, 3]],
  ['sysDash', [3, 1]],
  ['lgDash', [8, 3]],
  ['dashDot', [4, 3, 1, 3]],
  ['sysDashDot', [3, 1, 1, 1]],
  ['lgDashDot', [8, 3, 1, 3]],
  ['lgDashDotDot', [8, 3, 1, 3, 1, 3]],
  ['sysDashDotDot', [3, 1, 1, 1, 1, 1]],
])

/** Only drawings that came from OpenDocument files have "bar". */
const lineEnds: readonly LineEnd[] = ['triangle', 'stealth', 'diamond', 'oval', 'arrow', 'bar']

/** px. Screens draw thinner lines pale. Office programs draw them as dark as others. */
const leastWidth = 1
/** of a dash pattern that the file describes itself; longer ones come from damaged files */
const mostStrokes = 16

/** Reads `a:ln`. What it leaves open comes from the theme's style for the line, if it uses one. */
export function readLine(
  line: XmlElement | undefined,
  source: ColorSource,
  style?: XmlElement,
): Line | undefined {
  const fill = findFill(line)
  const paint = fill ? readPaint(fill, source) : readPaint(findFill(style), source)
  if (!paint) return undefined
  const part = (name: string) => childElement(line, name) ?? childElement(style, name)
  const width = line?.attributes.w ?? style?.attributes.w ?? usualLineWidth
  const [head, tail] = [part('a:headEnd'), part('a:tailEnd')]
  const drawn = makeLine(paint, readPx(width), {
    pattern: readDashes(dashOf(line) ?? dashOf(style)),
    join: readJoin(line) ?? readJoin(style),
    cap: caps.get(line?.attributes.cap ?? style?.attributes.cap ?? ''),
    start: readLineEnd(head?.attributes.type),
    end: readLineEnd(tail?.attributes.type),
  })
  return {
    ...drawn,
    ...(head && { startSize: headSize(head) }),
    ...(tail && { endSize: headSize(tail) }),
  }
}

const caps: ReadonlyMap<string, Line['cap']> = new Map([
  ['rnd', 'round'],
  ['sq', 'square'],
])

function readJoin(line: XmlElement | undefined): LineDetails['join'] {
  if (childElement(line, 'a:miter')) return 'miter'
  if (childElement(line, 'a:bevel')) return 'bevel'
  return childElement(line, 'a:round') && 'round'
}

const headSizes: ReadonlyMap<string, number> = new Map([
  ['sm', 2],
  ['med', 3],
  ['lg', 5],
])

/** widths of the line, for a head without a size of its own */
export const usualHead = 3
const largestHead = 100

/** Drawings that came from OpenDocument files name any size, in widths of the line. */
const readHeadSize = (text = '') =>
  headSizes.get(text) ?? (Math.max(0, Math.min(Number(text), largestHead)) || usualHead)

const headSize = ({ attributes: { w, len } }: XmlElement): HeadSize => ({
  width: readHeadSize(w),
  length: readHeadSize(len),
})

interface LineDetails {
  /** strokes and gaps in widths of the line */
  readonly pattern?: readonly number[]
  /** round when left out, while the corners of a `Line` are pointed then */
  readonly join?: 'miter' | 'bevel' | 'round'
  readonly cap?: Line['cap']
  readonly start?: LineEnd
  readonly end?: LineEnd
}

/** `width` is px. */
export function makeLine(paint: PaintColor, width: number, details: LineDetails = {}): Line {
  const shown = Math.max(leastWidth, width)
  const { pattern, join = 'round', cap, start = 'none', end = 'none' } = details
  // Caps reach half a width beyond both ends of each stroke, which is as much shorter itself.
  const dashes = pattern?.map((length, at) => {
    const drawn = cap ? Math.max(0, length + (at % 2 ? 1 : -1)) : length
    return Math.round(drawn * shown * 100) / 100
  })
  return {
    ...paint,
    width: shown,
    start,
    end,
    ...(dashes?.length && { dashes }),
    ...(join !== 'miter' && { join }),
    ...(cap && { cap }),
  }
}

function readLineEnd(name: string | undefined): LineEnd {
  return lineEnds.find(end => end === name) ?? 'none'
}

const dashOf = (line: XmlElement | undefined): XmlElement | undefined =>
  childElement(line, 'a:custDash') ?? childElement(line, 'a:prstDash')

function readDashes(dash: XmlElement | undefined): readonly number[] | undefined {
  const strokes = childrenNamed(dash, 'a:ds').slice(0, mostStrokes)
  if (!strokes.length) return dashPatterns.get(dash?.attributes.val ?? '')
  return strokes.flatMap(({ attributes }) => [readShare(attributes.d), readShare(attributes.sp)])
}
