import { parseXml } from '../../xml/parse-xml.ts'
import type { SheetColors } from '../styles/sheet-colors.ts'
import { plainText, type RichText, readText, unescapeCharacters } from './rich-text.ts'
import { decodeEntities, type StoredCell } from './scan-cells.ts'

export type CellContent = number | string | boolean | RichText

/** What turns stored values into those of cells. */
export interface ValueSource {
  readonly strings: readonly (string | RichText)[]
  readonly colors: SheetColors
}

/** The errors that formulas can name. */
const errorTexts = new Set([
  '#DIV/0!',
  '#N/A',
  '#NAME?',
  '#NULL!',
  '#NUM!',
  '#REF!',
  '#VALUE!',
  '#CALC!',
  '#SPILL!',
  '#GETTING_DATA',
])

/** A cell's content, or the stored result of its formula. An error stands as a formula. */
export function readValue(cell: StoredCell, source: ValueSource): CellContent | undefined {
  const { type, value, inline } = cell
  if (inline !== undefined) return readInline(inline, source.colors)
  if (value === undefined) return undefined
  switch (type) {
    case 's':
      return source.strings[Number(value)]
    case 'str':
      return unescapeCharacters(value)
    case 'inlineStr':
      return value
    case 'b':
      return value === '1' || value === 'true'
    case 'e':
      return errorTexts.has(value) ? `=${value}` : value
    case 'd':
      return readDate(value)
    default: {
      const number = Number(value)
      return value.trim() === '' || Number.isNaN(number) ? value : number
    }
  }
}

/** Whether a text would be taken for a formula. */
export function looksLikeFormula(content: CellContent | undefined): boolean {
  return (
    content !== undefined &&
    typeof content !== 'number' &&
    typeof content !== 'boolean' &&
    plainText(content).startsWith('=')
  )
}

const plainInline = /^<[^>]*>\s*<(?:\w+:)?t(?:\s[^>]*)?>([^<]*)<\/[^>]*>\s*<\/[^>]*>$/
const mainNamespace = 'http://schemas.openxmlformats.org/spreadsheetml/2006/main'

function readInline(xml: string, colors: SheetColors): string | RichText {
  const plain = plainInline.exec(xml)?.[1]
  if (plain !== undefined) return unescapeCharacters(decodeEntities(plain))
  // Cut out of its part, the element has lost its namespace.
  const prefix = /^<(\w+):/.exec(xml)?.[1]
  const declaration = prefix ? `xmlns:${prefix}` : 'xmlns'
  const [item] = parseXml(`<a ${declaration}="${mainNamespace}">${xml}</a>`).children
  return typeof item === 'object' ? readText(item, colors) : ''
}

const msPerDay = 86_400_000
/** 1899-12-30, from which days are counted. */
const firstDay = Date.UTC(1899, 11, 30)

/** A day number of a date such as "2024-05-01T12:00:00". */
function readDate(text: string): number | string {
  const time = Date.parse(
    /[zZ]|[+-]\d\d:\d\d$/.test(text) ? text : `${text}${text.includes('T') ? '' : 'T00:00'}Z`,
  )
  return Number.isNaN(time) ? text : (time - firstDay) / msPerDay
}
