import { scriptNumbers } from '../../script-numbers.ts'

/** What the engine counts in by itself */
const formats = new Set([
  'decimal',
  'decimalZero',
  'lowerLetter',
  'upperLetter',
  'lowerRoman',
  'upperRoman',
  'chineseCounting',
  'chineseCountingThousand',
  'chineseLegalSimplified',
  'ideographDigital',
  'ideographLegalTraditional',
  'taiwaneseCounting',
  'taiwaneseCountingThousand',
  'taiwaneseDigital',
  // writes nothing
  'none',
])

const nearestFormats = new Map([
  ['japaneseCounting', 'taiwaneseCountingThousand'],
  ['japaneseDigitalTenThousand', 'ideographDigital'],
  ['japaneseLegal', 'ideographLegalTraditional'],
  ['koreanDigital2', 'ideographDigital'],
])

/** The one in which the engine comes nearest to how a file counts. */
export const engineFormat = (format: string): string =>
  formats.has(format) ? format : (nearestFormats.get(format) ?? 'decimal')

/** No text that people write has more pages. */
export const mostPages = 500

/** How pages say their number, which is at most `highest`, as the mark `page_field` has it. */
export function pageNumberLook(
  format: string,
  highest = mostPages,
): { format: string; signs?: string } {
  const write = scriptNumbers.get(format)
  if (!write) return { format: engineFormat(format) }
  const signs = Array.from({ length: highest }, (_, index) => write(index + 1)).join('\n')
  return { format: 'decimal', signs }
}
