import { type PastedCell, type PastedCells, toNormalCell } from './pasted-cells.ts'

/** Cells of a text: tabs stand between them, and lines are rows. In quotes both belong to the cell. */
export function readTextCells(text: string): PastedCells {
  const data: PastedCell[][] = [[]]
  let at = 0
  for (;;) {
    const field = readQuoted(text, at) ?? readPlain(text, at)
    data.at(-1)!.push(toNormalCell(field.value))
    at = field.end
    if (at === text.length) break
    if (text[at] !== '\t') {
      if (text[at] === '\r') at += 1
      // The break that ends the last line begins no other.
      if (at + 1 === text.length) break
      data.push([])
    }
    at += 1
  }
  return { data, width: data.reduce((most, row) => Math.max(most, row.length), 0) }
}

interface Field {
  readonly value: string
  /** Where the tab or the line break stands, or the text ends */
  readonly end: number
}

function readPlain(text: string, start: number): Field {
  const separator = /\t|\r?\n/g
  separator.lastIndex = start
  const end = separator.exec(text)?.index ?? text.length
  return { value: text.slice(start, end), end }
}

/** Inside, a quote is written twice. One that nothing closes is a letter like others. */
function readQuoted(text: string, start: number): Field | null {
  if (text[start] !== '"') return null
  let close = text.indexOf('"', start + 1)
  while (close !== -1 && text[close + 1] === '"') close = text.indexOf('"', close + 2)
  if (close === -1) return null
  const rest = readPlain(text, close + 1)
  const inside = text
    .slice(start + 1, close)
    .replaceAll('""', '"')
    .replaceAll('\r\n', '\n')
  return { value: inside + rest.value, end: rest.end }
}
