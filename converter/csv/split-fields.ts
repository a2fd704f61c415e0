import { normalizeLineBreaks } from '#common/text/line-breaks.ts'

/** Characters at the beginning of a file that tell how it writes its fields */
export const sampleLength = 20_000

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

const readQuoted = (text: string) => normalizeLineBreaks(text.replaceAll('""', '"'))

/** Behind blanks, quotes count where they hold the whole field. Otherwise, it begins at `start`. */
function startOfQuotes(text: string, start: number, delimiter: string): number {
  let at = start
  while (text[at] === ' ') at++
  if (text[at] !== '"') return start
  let end = endOfQuotes(text, at)
  while (text[end] === ' ') end++
  return end === text.length || `${delimiter}\r\n`.includes(text[end]!) ? at : start
}

/** The place after the closing quotes. Without these, the ones at `start` belong to the text, and `start` is given. */
export function endOfQuotes(text: string, start: number): number {
  let end = text.indexOf('"', start + 1)
  while (end !== -1 && text[end + 1] === '"') end = text.indexOf('"', end + 2)
  return end === -1 ? start : end + 1
}

const [lineFeed, carriageReturn] = [10, 13]

function endOfField(text: string, start: number, delimiter: string): number {
  const separator = delimiter.charCodeAt(0)
  let at = start
  for (; at < text.length; at++) {
    const code = text.charCodeAt(at)
    if (code === separator || code === lineFeed || code === carriageReturn) break
  }
  return at
}
