import { sum, sumBy } from 'es-toolkit'
import type { NodeJson } from './document-json.ts'
import { lineLengthOf, linesOf } from './estimated-lines.ts'
import { isLongerThan, piecesOf } from './pieces-by-length.ts'

/** Lines in all cells of a row, more than three hundred pages of one column. The engine draws a row in one go. */
const mostLinesInRow = 20_000
/**
 * Lines in all rows that are higher than a page. What goes on on another page keeps its elements, some 4 KB for each
 * line, also where nobody sees it.
 */
const mostLinesInHighRows = 3 * mostLinesInRow
const linesOfPage = 60
/** A high row is divided into rows of so many lines. None of them is cut by the end of a page, so they have to be low. */
const linesOfPart = 10

/** What stands in a cell. */
interface CellText {
  readonly blocks: readonly NodeJson[]
  /** px */
  readonly width: number
}

/** High rows of a document, which may go over several pages. */
export class HighRows {
  #lines = 0

  /** Whether there is room for one with these cells. */
  take(cells: readonly CellText[]): boolean {
    const counts = cells.map(({ blocks, width }) => sumBy(blocks, block => linesOf(block, width)))
    const lines = sum(counts)
    if (lines > mostLinesInRow) return false
    if (counts.every(count => count <= linesOfPage)) return true
    if (this.#lines + lines > mostLinesInHighRows) return false
    this.#lines += lines
    return true
  }
}

/** Several rows that look like one. */
export function divideRow(row: NodeJson, cells: readonly CellText[]): NodeJson[] {
  const parts = cells.map(partsOf)
  const count = Math.max(...parts.map(({ length }) => length))
  return Array.from({ length: count }, (_, index) => ({
    type: row.type,
    // The further rows are as high as their text, so their least height is next to nothing.
    attrs: { ...(index === 0 ? row.attrs : { height: 1 }), keep_together: true },
    content: row.content!.map((cell, column) => ({
      ...cell,
      attrs: {
        ...cell.attrs,
        ...(index > 0 && { borderTopWidth: 0, marginTop: undefined }),
        ...(index < count - 1 && { borderBottomWidth: 0, marginBottom: undefined }),
      },
      content: parts[column]![index] ?? [{ type: 'paragraph' }],
    })),
  }))
}

/** The blocks of a cell, as many together as have some ten lines. */
function partsOf({ blocks, width }: CellText): NodeJson[][] {
  const parts: NodeJson[][] = []
  // As if a part was full, so that the first block begins one.
  let lines = linesOfPart
  for (const block of blocks) {
    const limit = linesOfPart * lineLengthOf(block, width)
    const isLong = block.type === 'paragraph' && isLongerThan(block, limit)
    for (const piece of isLong ? piecesOf(block, limit) : [block]) {
      const added = linesOf(piece, width)
      lines += added
      if (lines > linesOfPart) {
        parts.push([])
        lines = added
      }
      parts.at(-1)!.push(piece)
    }
  }
  return parts
}
