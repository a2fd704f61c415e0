import { clamp, minBy } from 'es-toolkit'
import { type PaperSize, paperSizes } from '#common/paper-sizes.ts'
import type { Size } from '#common/size.ts'
import { pxFromTwips, twipsFromPx } from '../../drawing/units.ts'
import { round } from '../../round.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { readTwips } from '../property-values.ts'

/** Lengths are twips. */
interface Paper extends Size {
  /** of the usual paper that comes nearest */
  readonly name: string
  /** It counts as that one, and has its size. */
  readonly isUsual: boolean
  /** how much larger it is than the file says */
  readonly extra: Size
}

const twipsPerMm = 1440 / 25.4

/** Twips of the paper that a section without one has: letter */
const usualPaper = { width: 12_240, height: 15_840 } as const

/** twips */
const shortestSide = 1440
/** larger than any plan that people print */
const longestSide = 1440 * 100
/** px between two lengths that count as the same: nobody sees it */
export const leastDifference = 2

/** Twips. Undefined where a section doesn't say it, or says what no paper is like. */
export function readPaperSize(section: XmlElement | undefined): Size | undefined {
  const size = childElement(section, 'w:pgSz')?.attributes
  const [width = 0, height = 0] = [readTwips(size?.['w:w']), readTwips(size?.['w:h'])]
  return width > 0 && height > 0 ? { width, height } : undefined
}

/** The paper of a section. One that is as good as a usual one counts as that. */
export function readPaper(section: XmlElement | undefined): Paper {
  const size = readPaperSize(section) ?? usualPaper
  const width = clamp(size.width, shortestSide, longestSide)
  const height = clamp(size.height, shortestSide, longestSide)
  const nearest = nearestPaper(Math.min(width, height), Math.max(width, height))
  const [name, [shortMm, longMm]] = nearest
  const [short, long] = [shortMm * twipsPerMm, longMm * twipsPerMm]
  const usual = width > height ? { width: long, height: short } : { width: short, height: long }
  const isUsual = isSameLength(usual.width, width) && isSameLength(usual.height, height)
  if (!isUsual) return { name, isUsual, width, height, extra: { width: 0, height: 0 } }
  const extra = { width: usual.width - width, height: usual.height - height }
  return { name, isUsual, ...usual, extra }
}

/** Whether two lengths of paper in twips are the same: programs round them in their own ways. */
export const isSameLength = (one: number, other: number): boolean =>
  Math.abs(one - other) < twipsFromPx(leastDifference)

/** px, as the engine has it */
export const paperOf = (width: number, height: number) => ({
  width: round(pxFromTwips(width)),
  height: round(pxFromTwips(height)),
})

/** `short` and `long` are twips. */
function nearestPaper(short: number, long: number): readonly [name: string, mm: PaperSize] {
  const distanceTo = ([, [a, b]]: readonly [string, PaperSize]) =>
    Math.abs(a * twipsPerMm - short) + Math.abs(b * twipsPerMm - long)
  return minBy(Object.entries(paperSizes), distanceTo)!
}
