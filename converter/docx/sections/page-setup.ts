import { clamp, minBy } from 'es-toolkit'
import { type PaperSize, paperSizes } from '#common/paper-sizes.ts'
import type { Size } from '#common/size.ts'
import type { PageSetupJson } from '../../document-json.ts'
import { pxFromTwips, twipsFromPx } from '../../drawing/units.ts'
import { round } from '../../round.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { hasOn, readTwips, wholeNumber } from '../property-values.ts'
import { readTextGrid, type TextGrid } from './text-grid.ts'

/** The number of the heading that a page is in, as in "2-1" */
export interface ChapterNumber {
  /** of the heading, from 0 */
  readonly level: number
  readonly separator: string
}

/** The page that the whole document is laid out on. */
export interface PageSetup {
  readonly json: PageSetupJson
  /** px */
  readonly width: number
  readonly height: number
  readonly contentWidth: number
  readonly contentHeight: number
  readonly left: number
  readonly top: number
  /** where the pages are bound */
  readonly gutterSide: 'left' | 'top'
  /** px from the paper's edge */
  readonly header: number
  readonly footer: number
  /** the name of the number format that pages are numbered in, if not the usual one */
  readonly numberFormat?: string
  /** what stands before the number of each page, if anything */
  readonly chapterNumber?: ChapterNumber
  /** Every so many lines are numbered, on from page to page or anew on each. */
  readonly lineNumbers?: { readonly step: number; readonly goesOn: boolean }
  /** that of the section which all pages are like; others have their own */
  readonly grid: TextGrid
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

export function readPageSetup(section: XmlElement | undefined, hasGutterAtTop: boolean): PageSetup {
  const { name, isUsual, width, height, extra } = readPaper(section)
  const gutterSide = hasGutterAtTop ? 'top' : 'left'
  const beside = (side: TextSide) => roomBeside(side, section, { gutterSide })
  // Lines and pages must break where the file breaks them, so the margins take up the difference.
  const [left, right] = fitMargins(beside('left'), beside('right'), extra.width, width)
  const [top, bottom] = fitMargins(beside('top'), beside('bottom'), extra.height, height)
  return {
    json: {
      page_type: name,
      orientation: width > height ? 'landscape' : 'portrait',
      left: centimetres(left),
      top: centimetres(top),
      right: centimetres(right),
      bottom: centimetres(bottom),
      ...(!isUsual && { paper: paperOf(width, height) }),
    },
    width: pxFromTwips(width),
    height: pxFromTwips(height),
    contentWidth: pxFromTwips(width - left - right),
    contentHeight: pxFromTwips(height - top - bottom),
    left: pxFromTwips(left),
    top: pxFromTwips(top),
    gutterSide,
    header: distanceOf(section, 'header'),
    footer: distanceOf(section, 'footer'),
    numberFormat: readNumberFormat(section),
    chapterNumber: readChapterNumber(section),
    lineNumbers: readLineNumbers(section),
    grid: readTextGrid(section),
  }
}

/** Lengths are twips. */
interface Paper extends Size {
  /** of the usual paper that comes nearest */
  readonly name: string
  /** It counts as that one, and has its size. */
  readonly isUsual: boolean
  /** how much larger it is than the file says */
  readonly extra: Size
}

/** Twips. Undefined where a section doesn't say it, or says what no paper is like. */
export function readPaperSize(section: XmlElement | undefined): Size | undefined {
  const size = childElement(section, 'w:pgSz')?.attributes
  const [width = 0, height = 0] = [readTwips(size?.['w:w']), readTwips(size?.['w:h'])]
  return width > 0 && height > 0 ? { width, height } : undefined
}

function readPaper(section: XmlElement | undefined): Paper {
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

const paperOf = (width: number, height: number) => ({
  width: round(pxFromTwips(width)),
  height: round(pxFromTwips(height)),
})

/** Twips, where a section doesn't say them */
const usualMargins = {
  left: 1440,
  right: 1440,
  top: 1440,
  bottom: 1440,
  header: 720,
  footer: 720,
  gutter: 0,
}

type MarginSide = keyof typeof usualMargins

export type TextSide = 'left' | 'top' | 'right' | 'bottom'

/** Twips between the paper's edge and the text. Where pages are bound, they are wider by the gutter. */
export function roomBeside(
  side: TextSide,
  section: XmlElement | undefined,
  { gutterSide }: Pick<PageSetup, 'gutterSide'>,
): number {
  return marginOf(section, side) + (side === gutterSide ? marginOf(section, 'gutter') : 0)
}

/** Twips */
function marginOf(section: XmlElement | undefined, side: MarginSide): number {
  return Math.abs(ownMargin(section, side) ?? usualMargins[side])
}

/** Whether the margin keeps its size, however high the header or footer in it is. */
export function isExactMargin(section: XmlElement | undefined, side: 'top' | 'bottom'): boolean {
  return (ownMargin(section, side) ?? 0) < 0
}

function ownMargin(section: XmlElement | undefined, side: MarginSide): number | undefined {
  return readTwips(childElement(section, 'w:pgMar')?.attributes[`w:${side}`])
}

/**
 * px between the paper's edge and a section's headers or footers. Like the margins, it takes up the difference to the usual
 * paper: those that reach into the text leave it the room that the file has for it.
 */
export function distanceOf(section: XmlElement | undefined, type: 'header' | 'footer'): number {
  const { extra } = readPaper(section)
  return pxFromTwips(Math.max(0, marginOf(section, type) + extra.height / 2))
}

/** The name of the format that a section's pages are numbered in. */
export function readNumberFormat(section: XmlElement | undefined): string | undefined {
  return childElement(section, 'w:pgNumType')?.attributes['w:fmt']
}

const separators: ReadonlyMap<string | undefined, string> = new Map([
  ['period', '.'],
  ['colon', ':'],
  ['emDash', '\u2014'],
  ['enDash', '\u2013'],
])

export function readChapterNumber(section: XmlElement | undefined): ChapterNumber | undefined {
  const numbers = childElement(section, 'w:pgNumType')?.attributes
  const heading = wholeNumber(numbers?.['w:chapStyle']) ?? 0
  if (heading < 1 || heading > 9) return undefined
  return { level: heading - 1, separator: separators.get(numbers?.['w:chapSep']) ?? '-' }
}

export function hasCoverPage(section: XmlElement | undefined): boolean {
  return hasOn(section, 'w:titlePg')
}

function readLineNumbers(section: XmlElement | undefined): PageSetup['lineNumbers'] {
  const numbers = childElement(section, 'w:lnNumType')?.attributes
  const step = wholeNumber(numbers?.['w:countBy']) ?? 0
  const goesOn = /^(?:continuous|newSection)$/.test(numbers?.['w:restart'] ?? '')
  return step > 0 ? { step, goesOn } : undefined
}

/** `short` and `long` are twips. */
function nearestPaper(short: number, long: number): readonly [name: string, mm: PaperSize] {
  const distanceTo = ([, [a, b]]: readonly [string, PaperSize]) =>
    Math.abs(a * twipsPerMm - short) + Math.abs(b * twipsPerMm - long)
  return minBy(Object.entries(paperSizes), distanceTo)!
}

/** Spreads `extra` over both margins and leaves at least a third of the paper to the text. */
function fitMargins(
  before: number,
  after: number,
  extra: number,
  paper: number,
): [before: number, after: number] {
  const first = Math.max(0, before + extra / 2)
  const second = Math.max(0, after + extra / 2)
  const scale = Math.min(1, (paper * 2) / 3 / Math.max(first + second, 1))
  return [first * scale, second * scale]
}

/** Word processors reckon in whole ones: 1440 of their twips are then 2.54 cm. */
const twipsPerCm = 567

function centimetres(twips: number): number {
  return Math.round((twips / twipsPerCm) * 1000) / 1000
}
