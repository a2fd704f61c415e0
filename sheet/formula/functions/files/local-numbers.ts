import { FormatPieces } from './format-pieces.ts'
import type { FormatAuthor } from './local-dates.ts'

/** A number format in English, and what its author's language has between thousands */
export interface CommaFormat {
  readonly code: string
  readonly group: string
}

/** What languages with a comma before decimals have between thousands: a point or one of three spaces */
const groupSigns = '. \u00a0\u202f'
/** "#.##0,00", "# ##0" and "0,00", as no English format has them */
const commaNumber = new RegExp(
  `#([${groupSigns}])##0(?:,[0#]+)?(?![\\d#?.,])|(?<![\\d#?.,])#*0,(?:00|0#|##?|0(?=\\s*%))(?![\\d#?.,])`,
)
/** "0,0" has one decimal in the formats of such languages. In English ones it is a whole number with groups, "1,234". */
const commaOrGroup = /(?<![\d#?.,])#*0,0(?![\d#?.,])/

/** Reads a format of a language that writes "1.234,50". Undefined for others. */
export function readCommaFormat(
  format: string,
  { isDayFirst = false }: FormatAuthor = {},
): CommaFormat | undefined {
  const pieces = new FormatPieces(format)
  const { open } = pieces
  const found = commaNumber.exec(open) ?? (isDayFirst ? commaOrGroup.exec(open) : null)
  if (!found) return undefined
  const swap = (text: string) =>
    text.replace(/(?<=[0#?])[., \u00a0\u202f](?=[0#?])/g, sign => (sign === ',' ? '.' : ','))
  return { code: pieces.translate(swap), group: found[1] ?? '.' }
}

/** Swaps the signs of a number that was written in English. */
export function writeWithComma(written: string, group: string): string {
  return written.replace(/[.,](?=\d)/g, sign => (sign === '.' ? ',' : group))
}
