import { isSingleColumn } from './single-column.ts'
import { endOfQuotes, sampleLength, splitFields } from './split-fields.ts'

const delimiters = [',', ';', '\t', '|']
/** The first line may name the delimiter, as "sep=;". */
export const namedDelimiter = /^("?)sep=(.)\1\r?\n/i

/**
 * The character that parts the fields: the one that gives most lines the same number of them. `decimal` is what
 * the reader's language has before decimals.
 */
export function findDelimiter(text: string, decimal = '.'): string {
  const named = namedDelimiter.exec(text)?.[2]
  if (named) return named
  const sample = text.slice(0, sampleLength)
  const outline = hideQuoted(text, sample)
  const weighed = delimiters.map(delimiter => {
    const rows = [...splitFields(outline, delimiter)]
    // The last line may be cut.
    if (text.length > sampleLength) rows.pop()
    /** by the number of fields */
    const weights = new Map<number, number>()
    for (const row of rows) {
      if (row.length === 1) continue
      const weight = delimiter === ',' ? weighCommas(row) : 1
      weights.set(row.length, (weights.get(row.length) ?? 0) + weight)
    }
    return { delimiter, weight: Math.max(0, ...weights.values()) }
  })
  const { delimiter } = weighed.reduce((best, one) => (one.weight > best.weight ? one : best))
  if (delimiter !== ',') return delimiter
  const lines = text.length > sampleLength ? sample.slice(0, sample.lastIndexOf('\n')) : sample
  // Tabs leave such lines whole: if there were any, they would have been the delimiter.
  return isSingleColumn(lines, decimal) ? '\t' : ','
}

/** The sample without what stands in quotes, where delimiters part nothing. The last quotes may end behind the sample. */
function hideQuoted(text: string, sample: string): string {
  const opening = /(?:^|[,;\t|\r\n]) *"/g
  let outline = ''
  let at = 0
  while (opening.test(sample)) {
    const start = opening.lastIndex - 1
    const end = endOfQuotes(text, start)
    outline += text.slice(at, start) + (end > start ? '""' : '"')
    at = Math.max(end, start + 1)
    opening.lastIndex = at
  }
  return outline + sample.slice(at)
}

/** How much a line counts whose commas may all stand in numbers, or in sentences. Others count as 1. */
const weightOfNumbers = 0.1
const weightOfSentences = 0.5

/** How much a line counts whose fields may be parts of numbers and sentences. */
function weighCommas(row: readonly string[]): number {
  let weight = weightOfNumbers
  for (let at = 1; at < row.length; at++) {
    const [before, after] = [row[at - 1]!, row[at]!]
    if (after.startsWith(' ')) weight = weightOfSentences
    else if (!isPartOfNumber(before, after)) return 1
  }
  return weight
}

/** Whether the comma between two fields may stand in a number: before three digits, as in "1,234", or beside another delimiter, as in "2;1,50". */
function isPartOfNumber(before: string, after: string): boolean {
  if (!/\d$/.test(before) || !/^\d/.test(after)) return false
  return /^\d{3}(?!\d)/.test(after) || /[;\t|]/.test(before) || /[;\t|]/.test(after)
}
