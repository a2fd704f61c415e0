import { withoutSurplusMarks } from '#common/surplus-marks.ts'
import type { NodeJson } from './document-json.ts'
import { partsOnPages } from './parts-on-pages.ts'
import { isLongerThan, piecesOf } from './pieces-by-length.ts'
import { renumberSections } from './renumber-sections.ts'

/** Characters, some five dense pages. The engine lays out a paragraph in one go. */
const longest = 12_000
/** lines, where wide indents or large letters leave little room on each */
const mostLines = 400
/** Letters. Where indents seem to leave no room at all, lines still have some. */
const shortestLine = 3
/** Lines in all cells of a row, some four hundred pages of one column. The engine draws a row in one go. */
const mostLinesInRow = 20_000
/**
 * Lines in all rows that are higher than a page. What goes on on another page keeps its elements, some 4 KB for each
 * line, also where nobody sees it.
 */
const mostLinesInHighRows = 3 * mostLinesInRow
const linesOfPage = 60
/** A high row is divided into rows of so many lines. None of them is cut by the end of a page, so they have to be low. */
const linesOfPart = 10
/** px of a usual page between its margins, and of a letter */
const pageWidth = 600
const letterWidth = 6
/** px that a letter is wide for each pt of its size: 12 pt make `letterWidth` */
const widthPerPoint = 0.5

/**
 * Cuts paragraphs that would stop the page while they are laid out, at spaces, into several that look
 * like one but for a short line at each cut. Texts lose the marks and signs that only take time.
 */
export function cutLongParagraphs(document: NodeJson): void {
  const rows = new HighRows()
  for (const part of document.content ?? []) {
    const places = cutWithin(part, pageWidth, rows)
    if (places && part.type === 'edit_area') renumberSections(document, places)
  }
}

/**
 * Cuts what stands in a node. Gives the new index of each child, and the new count at the end, as `renumberSections` takes them.
 * Undefined where all keep their index.
 */
function cutWithin(parent: NodeJson, width: number, rows: HighRows): number[] | undefined {
  const { content, text } = parent
  if (text !== undefined) parent.text = withoutSurplusMarks(text)
  if (!content) return undefined
  const children: NodeJson[] = []
  const places: number[] = []
  for (const node of content) {
    places.push(children.length)
    if (node.type === 'table') cutTable(node, rows)
    else cutWithin(node, width, rows)
    if (node.type === 'paragraph')
      for (const piece of cutParagraph(node, width)) children.push(piece)
    else children.push(node)
  }
  // Where nothing was cut, the list stays the same object: the reader of a deck still adds layouts to that of a master.
  if (children.some((child, index) => child !== content[index])) parent.content = children
  return children.length === content.length ? undefined : [...places, children.length]
}

function cutParagraph(paragraph: NodeJson, width: number): readonly NodeJson[] {
  return partsOnPages(paragraph).flatMap(part => {
    const limit = longestOf(part, width)
    return isLongerThan(part, limit) ? piecesOf(part, limit) : [part]
  })
}

/** High rows of a document, which may go over several pages. */
class HighRows {
  #lines = 0

  /** Whether there is room for one whose cells have so many lines. */
  take(cells: readonly number[]): boolean {
    const lines = cells.reduce((sum, count) => sum + count, 0)
    if (lines > mostLinesInRow) return false
    if (cells.every(count => count <= linesOfPage)) return true
    if (this.#lines + lines > mostLinesInHighRows) return false
    this.#lines += lines
    return true
  }
}

/** Cuts the texts of cells, of which narrow columns make many lines, and divides rows that are too high. */
function cutTable(table: NodeJson, highRows: HighRows): void {
  const { attrs, content: rows = [] } = table
  const columns = (attrs?.colgroup ?? []) as readonly { readonly width?: unknown }[]
  const hasSpans = rows.some(row => row.content?.some(cell => Number(cell.attrs?.rowspan ?? 1) > 1))
  table.content = rows.flatMap(row => {
    const cells = (row.content ?? []).map((cell, column) => {
      const covered = columns.slice(column, column + Number(cell.attrs?.colspan ?? 1))
      const room = covered.reduce((sum, { width = pageWidth }) => sum + Number(width), 0)
      const width = Math.min(room || pageWidth, pageWidth)
      cutWithin(cell, width, highRows)
      return { blocks: cell.content ?? [], width }
    })
    const lines = cells.map(({ blocks, width }) =>
      blocks.reduce((sum, block) => sum + linesOf(block, width), 0),
    )
    if (hasSpans || highRows.take(lines)) return [row]
    return divideRow(
      row,
      cells.map(({ blocks, width }) => partsOf(blocks, width)),
    )
  })
}

/** Roughly how many lines a paragraph has. Other blocks count as one. */
function linesOf(block: NodeJson, width: number): number {
  const length = (block.content ?? []).reduce((sum, { text = '' }) => sum + text.length, 0)
  return Math.max(length / lineLengthOf(block, width), 1)
}

/** The blocks of a cell, as many together as have some ten lines. */
function partsOf(blocks: readonly NodeJson[], width: number): NodeJson[][] {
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

/** Several rows that look like one. */
function divideRow(row: NodeJson, parts: readonly (readonly NodeJson[][])[]): NodeJson[] {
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

/** Letters that a line has room for */
function lineLengthOf({ attrs, content = [] }: NodeJson, width: number): number {
  const indents = Number(attrs?.indentLeft ?? 0) + Number(attrs?.indentRight ?? 0)
  return Math.max((width - indents) / averageWidth(content), shortestLine)
}

/** Letters that the paragraph may have without being cut */
function longestOf(paragraph: NodeJson, width: number): number {
  return Math.min(longest, mostLines * lineLengthOf(paragraph, width))
}

/** px of a letter. One that is much larger than the others counts for itself alone. */
function averageWidth(inlines: readonly NodeJson[]): number {
  let [length, width] = [0, 0]
  for (const { text = '', marks } of inlines) {
    const size = Number(marks?.find(({ _ }) => _ === 'font_size')?.value ?? 0)
    length += text.length
    width += text.length * Math.max(letterWidth, size * widthPerPoint)
  }
  return length > 0 ? width / length : letterWidth
}
