import { isSingleColumn } from './single-column.ts'

const delimiters = [',', ';', '\t', '|']
/** How much of the file tells its delimiter. */
const sampleLength = 20_000
/** The first line may say it. */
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

/** Between digits, with another delimiter beside them or before three more, as in "2;1,50" and "1,234". */
function isPartOfNumber(before: string, after: string): boolean {
  if (!/\d$/.test(before) || !/^\d/.test(after)) return false
  return /^\d{3}(?!\d)/.test(after) || /[;\t|]/.test(before) || /[;\t|]/.test(after)
}

/** The rows of a table. Where a program writes blanks behind each delimiter, they are no part of the fields. */
export function* readRows(text: string, delimiter: string): Generator<string[]> {
  const isPadded = hasPaddedFields(text.slice(0, sampleLength), delimiter)
  for (const row of splitFields(text, delimiter)) {
    yield isPadded ? row.map(field => field.trim()) : row
  }
}

function hasPaddedFields(sample: string, delimiter: string): boolean {
  let isPadded = false
  for (const row of splitFields(sample, delimiter)) {
    for (let at = 1; at < row.length; at++) {
      if (row[at]!.startsWith(' ')) isPadded = true
      else if (row[at] !== '') return false
    }
  }
  return isPadded
}

/** The rows of a text with a field for each delimiter. Within double quotes a field may hold anything. */
export function* splitFields(text: string, delimiter: string): Generator<string[]> {
  let row: string[] = []
  let at = 0
  while (at < text.length) {
    const start = text[at] === ' ' ? startOfQuotes(text, at, delimiter) : at
    const end = text[start] === '"' ? endOfQuotes(text, start) : start
    const stop = endOfField(text, end, delimiter)
    const quoted = end > start ? readQuoted(text.slice(start + 1, end - 1)) : ''
    row.push(text.slice(at, start) + quoted + text.slice(end, stop))
    at = stop + 1
    if (text[stop] === delimiter) {
      if (at === text.length) row.push('')
      continue
    }
    yield row
    row = []
    // Some scripts end lines with "\r\r\n".
    if (text[stop] === '\r') at += text[at] === '\n' ? 1 : text.startsWith('\r\n', at) ? 2 : 0
  }
  if (row.length) yield row
}

const readQuoted = (text: string) => text.replaceAll('""', '"').replace(/\r\n?/g, '\n')

/** Behind blanks, quotes count where they hold the whole field. Otherwise, it begins at `start`. */
function startOfQuotes(text: string, start: number, delimiter: string): number {
  let at = start
  while (text[at] === ' ') at++
  if (text[at] !== '"') return start
  let end = endOfQuotes(text, at)
  while (text[end] === ' ') end++
  return end === text.length || `${delimiter}\r\n`.includes(text[end]!) ? at : start
}

/** After the closing quotes. A field that nobody closes is taken for one that begins with quotes. */
function endOfQuotes(text: string, start: number): number {
  let end = text.indexOf('"', start + 1)
  while (end !== -1 && text[end + 1] === '"') end = text.indexOf('"', end + 2)
  return end === -1 ? start : end + 1
}

function endOfField(text: string, start: number, delimiter: string): number {
  const separator = delimiter.charCodeAt(0)
  let at = start
  for (; at < text.length; at++) {
    const code = text.charCodeAt(at)
    if (code === separator || code === 10 || code === 13) break
  }
  return at
}
