import { toOfficeDay } from '#common/days.ts'
import type { FilledCells } from '#sheet/model/workbook/snapshot.ts'
import { namedErrors } from '#sheet/syntax/named-errors.ts'
import { readStoredTime } from '../../stored-time.ts'
import { unescapeCharacters } from './escaped-characters.ts'
import { numberOrText } from './number-or-text.ts'
import { plainText, type RichText } from './rich-text.ts'
import type { StoredCell } from './scan-cells.ts'
import type { SharedStrings } from './shared-strings.ts'
import { readTextXml, type TextSource } from './text-xml.ts'

export type CellContent = number | string | boolean | RichText

export interface CellEntry {
  /** the id of its look, as `CellStyles` gives it */
  s: number
  /** a value, or a formula as a text that begins with "=" */
  v?: CellContent
  /** What the formula in `v` gave when its file was stored. */
  r?: string | number | boolean
  /** `r` stands unless a cell that the formula reads has changed since. */
  k?: true
  /** The cells that the formula in `v` fills, this one first. */
  b?: FilledCells
}

/** A formula that gives an empty text. Its cell shows nothing, but no text beside it runs over it. */
export const emptyText = '=""'

/** What turns stored values into those of cells. */
export interface ValueSource extends TextSource {
  readonly strings: SharedStrings
}

/** A cell's content, or the stored result of its formula. An error stands as a formula. */
export function readValue(cell: StoredCell, source: ValueSource): CellContent | undefined {
  const { type, value, inline } = cell
  if (inline !== undefined) return readTextXml(inline, source)
  if (value === undefined) return undefined
  switch (type) {
    case 's':
      return value.trim() === '' ? undefined : source.strings.at(Number(value))
    case 'str':
      return unescapeCharacters(value)
    case 'inlineStr':
      return value
    case 'b':
      return value === '1' || value === 'true'
    case 'e':
      return namedErrors.includes(value) ? `=${value}` : value || undefined
    case 'd':
      return readDay(value)
    default:
      return numberOrText(value)
  }
}

/** What a formula gave, as the engine keeps it: `readValue` gives errors as formulas, such as "=#REF!". */
export function plainResult(
  value: number | string | boolean,
  isError: boolean,
): number | string | boolean {
  return isError ? String(value).replace(/^=/, '') : value
}

/** How a stored date is written whose cell says nothing of it, as services without styles have them. */
export function plainDateFormat({ type, value }: StoredCell): string | undefined {
  if (type !== 'd' || !value) return undefined
  const isDay = /^[\d-]+(?:T00:00(?::00)?(?:\.0+)?Z?)?$/.test(value)
  return isDay ? 'yyyy-mm-dd' : 'yyyy-mm-dd hh:mm'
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

/** A day number; any other text stays as it is. */
function readDay(text: string): number | string {
  const time = readStoredTime(text)
  return Number.isNaN(time) ? text : toOfficeDay(time)
}

/** The number that a cell holds; undefined for any other value. */
export function storedNumber({ type = 'n', value }: StoredCell): number | undefined {
  if (type !== 'n' || !value?.trim()) return undefined
  const number = Number(value)
  return Number.isNaN(number) ? undefined : number
}
