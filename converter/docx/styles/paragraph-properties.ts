import { clamp } from 'es-toolkit'
import { stretchedEnd } from '../../own-attributes.ts'
import { round } from '../../round.ts'
import { childElement, elements, type XmlElement } from '../../xml/xml-element.ts'
import { defined, isOn, propertyValue, wholeNumber } from '../property-values.ts'
import { levelCount } from '../text-limits.ts'
import type { Palette } from './palette.ts'
import { type ParagraphBorders, readBorders } from './paragraph-borders.ts'
import {
  type Indents,
  readIndent,
  readSpacing,
  type SpaceAround,
  usualLine,
} from './paragraph-spacing.ts'
import { findDecimalStops, readTabs, type TabStop } from './tab-stops.ts'

export interface NumberingReference {
  /** "0" takes an inherited numbering away */
  readonly id?: string
  readonly level?: number
}

/** How a paragraph stands, as far as one style or the paragraph itself says it. Lengths are px. */
export interface ParagraphProperties extends SpaceAround, Indents {
  readonly styleId?: string
  /** of the text's own direction */
  readonly align?: 'start' | 'end' | 'center' | 'justify'
  /** The last line of justified text is as wide as the others. */
  readonly stretchesEnd?: boolean
  /** Letters of a line that isn't full stand apart until it is. */
  readonly spreadsLetters?: boolean
  /** Letters of full lines stand apart, too, where there are few spaces between. */
  readonly spreadsFullLines?: boolean
  readonly rightToLeft?: boolean
  readonly contextualSpacing?: boolean
  /** By place; null clears an inherited stop. */
  readonly tabs?: ReadonlyMap<number, TabStop | null>
  /** the places of those stops that numbers have their point at, from the text's edge on */
  readonly decimalStops?: readonly number[]
  readonly background?: string
  readonly borders?: ParagraphBorders
  readonly numbering?: NumberingReference
  readonly outlineLevel?: number
  readonly pageBreakBefore?: boolean
  /** It stands on the page where the next one begins. */
  readonly keepNext?: boolean
  /** All of it stands on one page. */
  readonly keepLines?: boolean
  /** No line stands alone before or after a page's end; true if nothing is said. */
  readonly widowControl?: boolean
  readonly snapsToGrid?: boolean
  /** Words of other scripts stand a little apart from East Asian text; true if nothing is said. */
  readonly partsScripts?: boolean
  /** Numbers stand a little apart from East Asian text; true if nothing is said. */
  readonly partsNumbers?: boolean
  /** No East Asian point or comma stands behind a line's end. */
  readonly keepsPointsInside?: boolean
  readonly skipsLineNumbers?: boolean
  /** Lines end wherever they are full. */
  readonly cutsWords?: boolean
  /** the attributes of `w:framePr` */
  readonly framePlace?: Readonly<Record<string, string>>
}

export function readParagraphProperties(
  element: XmlElement | undefined,
  palette: Palette,
): ParagraphProperties {
  const result: ParagraphProperties = {}
  if (!element) return result
  for (const property of elements(element)) {
    const read = readers.get(property.name)
    if (read) Object.assign(result, defined(read(property, palette)))
  }
  return result
}

/** Lays what `above` says over what `below` says; tab stops add up, and so do the borders of several sides. */
export function overlayParagraph(
  below: ParagraphProperties,
  above: ParagraphProperties,
): ParagraphProperties {
  const result: Mutable<ParagraphProperties> = {
    ...below,
    ...above,
  }
  // A fixed space replaces an automatic one that was inherited.
  if (above.before !== undefined && above.autoBefore === undefined) result.autoBefore = false
  if (above.after !== undefined && above.autoAfter === undefined) result.autoAfter = false
  if (below.tabs && above.tabs) {
    const { tabs, decimalStops = [] } = above
    const inherited = below.decimalStops?.filter(pos => !tabs.has(pos)) ?? []
    result.tabs = new Map([...below.tabs, ...tabs])
    result.decimalStops = [...inherited, ...decimalStops].sort((a, b) => a - b)
  }
  if (below.borders && above.borders) result.borders = { ...below.borders, ...above.borders }
  if (below.numbering && above.numbering) {
    result.numbering = { ...below.numbering, ...above.numbering }
  }
  return result
}

type Mutable<T> = { -readonly [K in keyof T]: T[K] }

type Reader = (property: XmlElement, palette: Palette) => ParagraphProperties

const readers = new Map<string, Reader>([
  ['w:pStyle', property => ({ styleId: property.attributes['w:val'] })],
  [
    'w:jc',
    ({ attributes: { 'w:val': value, [stretchedEnd]: end } }) => ({
      align: readAlign(value),
      stretchesEnd: end !== undefined,
      spreadsLetters: value === 'distribute',
      spreadsFullLines: value === 'thaiDistribute',
    }),
  ],
  ['w:bidi', property => ({ rightToLeft: isOn(property) })],
  ['w:spacing', readSpacing],
  ['w:autoSpaceDE', property => ({ partsScripts: isOn(property) })],
  ['w:autoSpaceDN', property => ({ partsNumbers: isOn(property) })],
  ['w:overflowPunct', property => ({ keepsPointsInside: !isOn(property) })],
  ['w:suppressLineNumbers', property => ({ skipsLineNumbers: isOn(property) })],
  ['w:wordWrap', property => ({ cutsWords: !isOn(property) })],
  ['w:contextualSpacing', property => ({ contextualSpacing: isOn(property) })],
  ['w:ind', readIndent],
  ['w:tabs', property => ({ tabs: readTabs(property), decimalStops: findDecimalStops(property) })],
  ['w:shd', (property, palette) => ({ background: palette.shading(property) })],
  ['w:pBdr', (property, palette) => ({ borders: readBorders(property, palette) })],
  ['w:numPr', property => ({ numbering: readNumbering(property) })],
  ['w:outlineLvl', property => ({ outlineLevel: wholeNumber(property.attributes['w:val']) })],
  ['w:pageBreakBefore', property => ({ pageBreakBefore: isOn(property) })],
  ['w:keepNext', property => ({ keepNext: isOn(property) })],
  ['w:keepLines', property => ({ keepLines: isOn(property) })],
  ['w:widowControl', property => ({ widowControl: isOn(property) })],
  ['w:snapToGrid', property => ({ snapsToGrid: isOn(property) })],
  ['w:framePr', property => ({ framePlace: property.attributes })],
])

function readAlign(value: string | undefined): ParagraphProperties['align'] {
  if (value === 'center') return 'center'
  if (value === 'right' || value === 'end') return 'end'
  if (value === 'left' || value === 'start') return 'start'
  return value ? 'justify' : undefined
}

/**
 * The properties with px for what the file says in letters or lines, such as an indent of two letters. `sizeOf` gives the px
 * of a letter. `line` is how many px a line counts for: on a page with a grid, as many as the grid's lines are apart.
 */
export function withLengths(
  properties: ParagraphProperties,
  sizeOf: () => number,
  line = usualLine,
): ParagraphProperties {
  const { startShare, endShare, firstLineShare, linesBefore, linesAfter } = properties
  const isInLetters = startShare || endShare || firstLineShare
  if (!isInLetters && !linesBefore && !linesAfter) return properties
  const result: Mutable<ParagraphProperties> = { ...properties }
  if (linesBefore) result.before = linesBefore * line
  if (linesAfter) result.after = linesAfter * line
  if (!isInLetters) return result
  const size = sizeOf()
  if (startShare) result.start = round(startShare * size)
  if (endShare) result.end = round(endShare * size)
  if (firstLineShare) result.firstLine = round(firstLineShare * size)
  return result
}

export function readNumbering(element: XmlElement): NumberingReference {
  const level = wholeNumber(propertyValue(element, 'w:ilvl'))
  return defined({
    id: childElement(element, 'w:numId')?.attributes['w:val'],
    level: level === undefined ? undefined : clamp(level, 0, levelCount - 1),
  })
}
