import { ptFromPx, pxFromPt } from '#common/css-units.ts'
import { isDefined } from '#common/is-defined.ts'
import type { TabStopJson } from '../../document-json.ts'
import { round } from '../../round.ts'
import { childElement, childrenNamed, elements, type XmlElement } from '../../xml/xml-element.ts'
import { defined, isOn, propertyValue, readPx, wholeNumber } from '../property-values.ts'
import { type Border, readBorder } from './borders.ts'
import type { Palette } from './palette.ts'

/** `pos` in px from the text's edge */
export type TabStop = TabStopJson & Required<Pick<TabStopJson, 'type' | 'leader'>>

export interface NumberingReference {
  /** "0" takes an inherited numbering away */
  readonly id?: string
  readonly level?: number
}

export interface LineSpacing {
  /** a multiple of the font's own height, or pt */
  readonly value: number
  readonly rule: 'multiple' | 'exact' | 'atLeast'
}

export interface ParagraphBorders {
  readonly top?: ParagraphBorder
  readonly bottom?: ParagraphBorder
  readonly left?: ParagraphBorder
  readonly right?: ParagraphBorder
  /** where the next paragraph has the same borders */
  readonly between?: ParagraphBorder
}

export interface ParagraphBorder extends Border {
  /** px between the line and the text */
  readonly space: number
}

/** How a paragraph stands, as far as one style or the paragraph itself says it. Lengths are px. */
export interface ParagraphProperties {
  readonly styleId?: string
  /** of the text's own direction */
  readonly align?: 'start' | 'end' | 'center' | 'justify'
  /** Letters of a line that isn't full stand apart until it is. */
  readonly spreadsLetters?: boolean
  /** Letters of full lines stand apart, too, where there are few spaces between. */
  readonly spreadsFullLines?: boolean
  readonly rightToLeft?: boolean
  readonly before?: number
  readonly after?: number
  readonly autoBefore?: boolean
  readonly autoAfter?: boolean
  readonly line?: LineSpacing
  readonly contextualSpacing?: boolean
  readonly start?: number
  readonly end?: number
  /** of the first line, from `start`; negative hangs out */
  readonly firstLine?: number
  /** The indents as shares of the text's size. Each holds where the length is 0 or missing. */
  readonly startShare?: number
  readonly endShare?: number
  readonly firstLineShare?: number
  /** The spaces above and below as lines of the page. Each holds where it isn't 0. */
  readonly linesBefore?: number
  readonly linesAfter?: number
  /** By place; null clears an inherited stop. */
  readonly tabs?: ReadonlyMap<number, TabStop | null>
  /** the places of those stops that numbers have their point at */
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

/** Lays what `above` says over what `below` says; tab stops and borders add up. */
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
    ({ attributes: { 'w:val': value } }) => ({
      align: readAlign(value),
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

/** Of lines or letters, in hundredths: no page has room for more. */
const mostHundredths = 10_000

const fromHundredths = (count: number): number => Math.min(Math.max(count, 0), mostHundredths) / 100

/** px of a line where the page has no grid of them */
const usualLine = 16

function readSpacing({ attributes }: XmlElement): ParagraphProperties {
  const space = (side: string): readonly [length?: number, lines?: number] => {
    const length = readPx(attributes[`w:${side}`])
    const hundredths = wholeNumber(attributes[`w:${side}Lines`])
    // Programs that write both have worked out the length.
    if (length || !hundredths) return length === undefined ? [] : [Math.max(0, length), 0]
    const lines = fromHundredths(hundredths)
    return [lines * usualLine, lines]
  }
  const [before, linesBefore] = space('before')
  const [after, linesAfter] = space('after')
  const automatic = (side: string): boolean | undefined => {
    const value = attributes[`w:${side}Autospacing`]
    return value === undefined ? undefined : value !== '0' && value !== 'false' && value !== 'off'
  }
  return {
    before,
    after,
    linesBefore,
    linesAfter,
    autoBefore: automatic('before'),
    autoAfter: automatic('after'),
    line: readLine(attributes['w:line'], attributes['w:lineRule']),
  }
}

/** Word processors take no wider spacing. */
const mostLines = 132

function readLine(text: string | undefined, rule: string | undefined): LineSpacing | undefined {
  const px = readPx(text)
  if (!px) return undefined
  if (rule !== 'exact' && rule !== 'atLeast' && px > 0) {
    // Scripts may count lines ("1.5"). Otherwise, 240 twips stand for one, which are 16 px.
    const lines = /^\d\.\d+$/.test(text!) ? Number(text) : px / 16
    return { value: Math.min(lines, mostLines), rule: 'multiple' }
  }
  return { value: ptFromPx(Math.abs(px)), rule: rule === 'atLeast' ? 'atLeast' : 'exact' }
}

/** The longest one, in twips, which stands where the length is said in letters alone. */
const lengthInLetters = '31680'

function readIndent({ attributes }: XmlElement): ParagraphProperties {
  const read = (length: string | undefined) =>
    length === lengthInLetters ? undefined : readPx(length)
  const hanging = read(attributes['w:hanging'])
  const start = read(attributes['w:start'] ?? attributes['w:left'])
  const end = read(attributes['w:end'] ?? attributes['w:right'])
  const firstLine = hanging === undefined ? read(attributes['w:firstLine']) : -hanging
  const share = (length: number | undefined, ...names: readonly string[]) => {
    const count = names.map(name => wholeNumber(attributes[`w:${name}Chars`])).find(isDefined)
    // Programs that write both have worked out the length.
    return length ? 0 : count === undefined ? undefined : fromHundredths(count)
  }
  const hangingShare = share(firstLine, 'hanging')
  return {
    start,
    end,
    firstLine,
    startShare: share(start, 'start', 'left'),
    endShare: share(end, 'end', 'right'),
    firstLineShare: hangingShare ? -hangingShare : share(firstLine, 'firstLine'),
  }
}

/**
 * `properties` with lengths for all that is said in letters, which `sizeOf` gives the px of, and in lines, which are `line` px
 * apart if the page has a grid of them.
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

const leaders = new Map<string, TabStop['leader']>([
  ['dot', 'dot'],
  ['hyphen', 'hyphen'],
  ['underscore', 'underscore'],
  ['middleDot', 'middleDot'],
  ['heavy', 'heavy'],
])

export const readLeader = (tab: XmlElement['attributes']): TabStop['leader'] =>
  leaders.get(tab['w:leader'] ?? '') ?? 'none'

function readTabs(element: XmlElement): ReadonlyMap<number, TabStop | null> {
  const stops = new Map<number, TabStop | null>()
  // No paragraph has more than 64 stops by the format's own limits.
  for (const { attributes } of childrenNamed(element, 'w:tab').slice(0, 64)) {
    const pos = readPx(attributes['w:pos'])
    const type = attributes['w:val']
    if (pos === undefined || type === 'bar') continue
    const stop: TabStop = {
      pos,
      type: tabType(type),
      leader: readLeader(attributes),
    }
    stops.set(pos, type === 'clear' ? null : stop)
  }
  return stops
}

function findDecimalStops(element: XmlElement): readonly number[] {
  return childrenNamed(element, 'w:tab').flatMap(({ attributes }) => {
    const pos = attributes['w:val'] === 'decimal' ? readPx(attributes['w:pos']) : undefined
    return pos ?? []
  })
}

/** Numbers under a decimal stop line up best when they end there. */
function tabType(type: string | undefined): TabStop['type'] {
  if (type === 'center') return 'center'
  return type === 'right' || type === 'end' || type === 'decimal' ? 'right' : 'left'
}

function readBorders(element: XmlElement, palette: Palette): ParagraphBorders {
  const side = (name: string): ParagraphBorder | undefined => {
    const border = readBorder(element, name, palette)
    const points = wholeNumber(childElement(element, name)?.attributes['w:space']) ?? 0
    return border && { ...border, space: Math.round(pxFromPt(Math.min(Math.max(points, 0), 100))) }
  }
  return {
    top: side('w:top'),
    bottom: side('w:bottom'),
    left: side('w:left') ?? side('w:start'),
    right: side('w:right') ?? side('w:end'),
    between: side('w:between'),
  }
}

function readNumbering(element: XmlElement): NumberingReference {
  const level = wholeNumber(propertyValue(element, 'w:ilvl'))
  return defined({
    id: childElement(element, 'w:numId')?.attributes['w:val'],
    level: level === undefined ? undefined : Math.min(Math.max(level, 0), 8),
  })
}
