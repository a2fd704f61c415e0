import { Tokenizer, type Tokens } from 'marked'

/** No browser lays a wider table out in time. */
const mostColumns = 1000

/** Empty cells that the parser may add to fill rows up. Those in the text are bounded by its length. */
const mostAddedCells = 100_000

const delimiterRow = /^[ \t]*[|:-][ \t|:-]*$/

/**
 * Rows have as many cells as the head, however few the text gives them, so a short text makes a table of any
 * size. Beyond the bounds its rows stay what they are in the text.
 */
export class BoundedTables extends Tokenizer {
  override table(source: string): Tokens.Table | undefined {
    const headEnd = lineEnd(source, 0)
    const delimiterEnd = lineEnd(source, headEnd)
    if (!delimiterRow.test(source.slice(headEnd, delimiterEnd).trimEnd())) return undefined
    const columns = source.slice(headEnd, delimiterEnd).split('|').length
    if (columns > mostColumns) return undefined

    let end = delimiterEnd
    for (let cells = columns; end < source.length && source[end] !== '\n'; cells += columns) {
      if (cells > mostAddedCells + end) return super.table(source.slice(0, end))
      end = lineEnd(source, end)
    }
    return super.table(source)
  }
}

/** After the line break. */
function lineEnd(text: string, from: number): number {
  return text.indexOf('\n', from) + 1 || text.length
}
