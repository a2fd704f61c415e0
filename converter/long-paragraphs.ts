import { withoutSurplusMarks } from '#common/surplus-marks.ts'
import type { AttrsJson, FootnoteReferenceJson, NodeJson } from './document-json.ts'

/** Characters, some five dense pages. The engine lays out a paragraph in one go. */
const longest = 12_000
/** lines, where wide indents or large letters leave little room on each */
const mostLines = 400
/** Letters. Hardly a line is shorter, whatever room there seems to be. */
const shortestLine = 3
/** Lines in all cells of a row, some four hundred pages of one column. The engine draws a row in one go. */
const mostLinesInRow = 20_000
/**
 * Lines in all rows that are higher than a page. What goes on on another page keeps its elements, some 4 KB for each
 * line, also where nobody sees it.
 */
const mostLinesInHighRows = 3 * mostLinesInRow
const linesOfPage = 60
/** Of the rows that others are divided into: they stay whole, and leave hardly a gap at the end of a page. */
const linesOfPart = 10
/** px of a usual page between its margins, and of a letter */
const pageWidth = 600
const letterWidth = 6
/** px that a letter is wide for each pt of its size: `letterWidth` is for 12 pt */
const widthPerPoint = 0.5
/** How many characters take as long as a node does beside its text. */
const textCost = 5
/** Also of tabs. A thousand drawings may be one figure, whose parts must not move. */
const objectCost = 12
/** In a paragraph that is cut anyway, smaller pieces leave the page more time. */
const cutObjectCost = 40
/** how far before the end of a piece a space is looked for */
const longestWord = 200
/** Of a piece that is so full, the next line that its author ended is the last one. */
const fullEnough = 3 / 4

/**
 * Cuts paragraphs that would stop the page while they are laid out, at spaces, into several that look
 * like one but for a short line at each cut. Texts lose the marks and signs that only take time.
 */
export function cutLongParagraphs(
  parent: NodeJson,
  width = pageWidth,
  rows = new HighRows(),
): void {
  const { content, text } = parent
  if (text !== undefined) parent.text = withoutSurplusMarks(text)
  if (!content) return
  let cut: NodeJson[] | undefined
  for (const [index, node] of content.entries()) {
    if (node.type === 'table') cutTable(node, rows)
    else cutLongParagraphs(node, width, rows)
    const limit = node.type === 'paragraph' ? longestOf(node, width) : Number.POSITIVE_INFINITY
    const isLong = isLongerThan(node, limit)
    if (isLong) cut ??= content.slice(0, index)
    if (isLong) for (const piece of piecesOf(node, limit)) cut!.push(piece)
    else cut?.push(node)
  }
  if (cut) parent.content = cut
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

/** Narrow columns make many lines of a text. */
function cutTable(table: NodeJson, highRows: HighRows): void {
  const { attrs, content: rows = [] } = table
  const columns = (attrs?.colgroup ?? []) as readonly { readonly width?: unknown }[]
  const hasSpans = rows.some(row => row.content?.some(cell => Number(cell.attrs?.rowspan ?? 1) > 1))
  table.content = rows.flatMap(row => {
    const cells = (row.content ?? []).map((cell, column) => {
      const covered = columns.slice(column, column + Number(cell.attrs?.colspan ?? 1))
      const room = covered.reduce((sum, { width = pageWidth }) => sum + Number(width), 0)
      const width = Math.min(room || pageWidth, pageWidth)
      cutLongParagraphs(cell, width, highRows)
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

function linesOf(block: NodeJson, width: number): number {
  const length = (block.content ?? []).reduce((sum, { text = '' }) => sum + text.length, 0)
  return Math.max(length / lineLengthOf(block, width), 1)
}

/** The blocks of a cell, as many together as have some ten lines. */
function partsOf(blocks: readonly NodeJson[], width: number): NodeJson[][] {
  const parts: NodeJson[][] = []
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

function lineLengthOf({ attrs, content = [] }: NodeJson, width: number): number {
  const indents = Number(attrs?.indentLeft ?? 0) + Number(attrs?.indentRight ?? 0)
  return Math.max((width - indents) / averageWidth(content), shortestLine)
}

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

function isLongerThan({ content = [] }: NodeJson, limit: number): boolean {
  let length = 0
  for (const { text } of content) {
    length += text === undefined ? objectCost : textCost + text.length
  }
  return length > limit
}

function piecesOf(node: NodeJson, limit: number): NodeJson[] {
  const { attrs = {}, content = [], ...paragraph } = node
  const pieces = cutInlines(content, limit)
  const {
    listId: _id,
    listLevel: _level,
    listMarks: _marks,
    headingId: _heading,
    ...others
  } = attrs
  const continued = { ...others, indentFirst: attrs.indentLeft ?? 0, paddingTop: 0 }
  return pieces.map(({ from, inlines }, index) => {
    const isLast = index === pieces.length - 1
    const to = isLast ? Number.POSITIVE_INFINITY : pieces[index + 1]!.from
    return {
      ...paragraph,
      attrs: {
        ...(index === 0 ? attrs : continued),
        ...placesWithin(attrs, from, to),
        ...(!isLast && { paddingBottom: 0 }),
      },
      content: inlines,
    }
  })
}

/** Places in a paragraph's text are counted from where the piece begins. */
function placesWithin(attrs: AttrsJson<'paragraph'>, from: number, to: number) {
  const pageStarts = attrs.pageStarts as readonly number[] | undefined
  const footnotes = attrs.footnotes as readonly FootnoteReferenceJson[] | undefined
  const isWithin = (at: number) => at >= from && at < to
  return {
    ...(pageStarts && { pageStarts: pageStarts.filter(isWithin).map(at => at - from) }),
    ...(footnotes && {
      footnotes: footnotes
        .filter(({ at }) => isWithin(at))
        .map(footnote => ({ ...footnote, at: footnote.at - from })),
    }),
  }
}

interface Piece {
  /** letters and other signs before it */
  readonly from: number
  readonly inlines: NodeJson[]
}

function cutInlines(inlines: readonly NodeJson[], limit: number): Piece[] {
  let piece: NodeJson[] = []
  const pieces: Piece[] = [{ from: 0, inlines: piece }]
  let room = limit
  let signs = 0
  const beginPiece = (from = signs) => {
    piece = []
    pieces.push({ from, inlines: piece })
    room = limit
  }
  for (const [index, inline] of inlines.entries()) {
    if (room <= 0) beginPiece()
    if (inline.text === undefined) {
      signs++
      room -= cutObjectCost
      const isFull = room < limit * (1 - fullEnough) && index < inlines.length - 1
      // The end of the piece ends the line, too.
      if (isFull && inline.type === 'hard_break') beginPiece()
      else piece.push(inline)
      continue
    }
    room -= textCost
    const { text } = inline
    let from = 0
    while (text.length - from > room) {
      const end = findCut(text, from, room)
      if (end > from) piece.push({ ...inline, text: text.slice(from, end) })
      from = end
      beginPiece(signs + from)
      room -= textCost
    }
    if (from < text.length) piece.push({ ...inline, text: text.slice(from) })
    room -= text.length - from
    signs += text.length
  }
  return pieces
}

/** Behind the last space near the end of the next `room` characters; within a word only where it must be. */
function findCut(text: string, from: number, room: number): number {
  const end = from + Math.max(room, 0)
  const start = Math.max(from, end - longestWord)
  const space = text.slice(start, end).lastIndexOf(' ')
  if (space >= 0) return start + space + 1
  if (room < longestWord) return from
  const isInsideCharacter = /[\udc00-\udfff]/.test(text.charAt(end))
  return isInsideCharacter ? end + 1 : end
}
