import { sortBy } from 'es-toolkit'
import { withoutSurplusMarks } from '#common/surplus-marks.ts'
import type { FootnoteReferenceJson, NodeJson } from './document-json.ts'
import { lineLengthOf } from './estimated-lines.ts'
import { divideRow, HighRows } from './high-rows.ts'
import { partsOnPages } from './parts-on-pages.ts'
import { isLongerThan, piecesOf } from './pieces-by-length.ts'
import { renumberSections } from './renumber-sections.ts'

/** Characters, some five dense pages. The engine lays out a paragraph in one go. */
const longest = 12_000
/** lines, where wide indents or large letters leave little room on each */
const mostLines = 400
/** px of a usual page between its margins */
const pageWidth = 600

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
  if (children.some((child, index) => child !== content[index])) {
    parent.content = putNotesBehindParts(children)
  }
  return children.length === content.length ? undefined : [...places, children.length]
}

/** The footnotes of a paragraph stand below it. Where it is cut, each goes below the part that refers to it. */
function putNotesBehindParts(blocks: NodeJson[]): NodeJson[] {
  const referring = new Map<unknown, number>()
  const addReferences = ({ attrs, content = [] }: NodeJson, index: number) => {
    const references = attrs?.footnotes as readonly FootnoteReferenceJson[] | undefined
    for (const { id } of references ?? []) referring.set(id, index)
    // Text boxes refer to footnotes, too.
    for (const child of content) addReferences(child, index)
  }
  for (const [index, block] of blocks.entries()) {
    if (block.type === 'paragraph') addReferences(block, index)
  }
  if (referring.size === 0) return blocks
  const placed = blocks.map((block, index) => {
    return { block, place: referring.get(block.attrs?.footnote) ?? index }
  })
  return sortBy(placed, ['place']).map(({ block }) => block)
}

function cutParagraph(paragraph: NodeJson, width: number): readonly NodeJson[] {
  return partsOnPages(paragraph).flatMap(part => {
    const limit = longestOf(part, width)
    return isLongerThan(part, limit) ? piecesOf(part, limit) : [part]
  })
}

/** Cuts the texts of cells, of which narrow columns make many lines, and divides rows that are too high. */
function cutTable(table: NodeJson, highRows: HighRows): void {
  const { attrs, content: rows = [] } = table
  const columns = (attrs?.colgroup ?? []) as readonly { readonly width?: unknown }[]
  const hasSpans = rows.some(row => row.content?.some(cell => Number(cell.attrs?.rowspan ?? 1) > 1))
  table.content = rows.flatMap(row => {
    // A row has a cell for every column: those that lie under a merged one are there, too.
    const cells = (row.content ?? []).map((cell, column) => {
      const covered = columns.slice(column, column + Number(cell.attrs?.colspan ?? 1))
      const room = covered.reduce((sum, { width = pageWidth }) => sum + Number(width), 0)
      const width = Math.min(room || pageWidth, pageWidth)
      cutWithin(cell, width, highRows)
      return { blocks: cell.content ?? [], width }
    })
    return hasSpans || highRows.take(cells) ? [row] : divideRow(row, cells)
  })
}

/** Letters that the paragraph may have without being cut */
function longestOf(paragraph: NodeJson, width: number): number {
  return Math.min(longest, mostLines * lineLengthOf(paragraph, width))
}
