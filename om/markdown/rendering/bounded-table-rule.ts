/** No browser lays a wider table out in time. */
const mostColumns = 1000

/** Empty cells that the parser may add to fill rows up. Those in the text are bounded by its length. */
const mostAddedCells = 100_000

/**
 * The parser's rule for what a table is, with a bound: rows get as many cells as the head, however few the text has for
 * them, so a short text could make a table of any size. A table ends at the bound, and what follows is no part of it.
 */
export class BoundedTableRule extends RegExp {
  override exec(source: string): RegExpExecArray | null {
    const headEnd = lineEnd(source, 0)
    const delimiterEnd = lineEnd(source, headEnd)
    const columns = source.slice(headEnd, delimiterEnd).split('|').length
    if (columns > mostColumns) return null

    let end = delimiterEnd
    for (let cells = columns; end < source.length && source[end] !== '\n'; cells += columns) {
      if (cells > mostAddedCells + end) return super.exec(source.slice(0, end))
      end = lineEnd(source, end)
    }
    return super.exec(source)
  }
}

/** After the line break. */
function lineEnd(text: string, from: number): number {
  return text.indexOf('\n', from) + 1 || text.length
}
