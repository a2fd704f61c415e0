import { maxBy, sum } from 'es-toolkit'
import type { TextColumn } from '#office/schema/containers/column-sections.ts'
import { peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { previousSegment } from '#office/view/core/pm-element/segments.ts'
import { BlockAhead, linesDrawnFirst } from '../blocks-ahead.ts'
import { isKeptWithNext } from '../filling/kept-with-next.ts'
import { heightToRepeat } from '../filling/repeated-heading.ts'

/** What stands in one column, such as a line. */
interface Piece {
  /** px above it, which are left out at the top of every column but the first */
  readonly space: number
  /** px */
  readonly height: number
  /** px that a column takes above it where it comes first: the heading of its table */
  readonly heading: number
  readonly beginsColumn: boolean
  /** px: how wide the column is in which it has this height; undefined where the width doesn't matter */
  readonly columnWidth: number | undefined
}

export interface Balancing {
  readonly columns: readonly TextColumn[]
  /** px: they can't be higher */
  readonly most: number
  /** how many of a paragraph's first lines, and of its last ones, stand together if it doesn't say so itself */
  readonly linesTogether: number
  readonly provideContent: (element: Element) => void
}

/** px: nobody sees less */
const precision = 0.5

/**
 * The least height, in px, at which the columns take all blocks. Undefined where they don't do so at the most. What it is
 * worked out from is close to what the columns do, so these may need a little more.
 */
export function findBalancedHeight(
  blocks: Iterable<Element>,
  balancing: Balancing,
): number | undefined {
  const { columns, most } = balancing
  const enough = heightOfTooMuch(balancing)
  const widest = maxBy(columns, ({ width }) => width)
  const pieces: Piece[] = []
  let total = 0
  for (const piece of piecesOf(blocks, balancing)) {
    pieces.push(piece)
    // At least: text that was measured in a narrow column may need a fraction of that height.
    total += piece.space + (widest ? heightIn(widest, piece) : piece.height)
    if (total > enough) return undefined
  }
  let highest = fillColumns(pieces, columns, most)
  if (highest === undefined) return undefined
  let low = 0
  while (highest - low > precision) {
    const middle: number = (low + highest) / 2
    const needed = fillColumns(pieces, columns, middle)
    if (needed === undefined) low = middle
    else highest = needed
  }
  return highest
}

/**
 * px of text that the columns can't take. Twice as much, as the spaces at their tops are left out in the end. Heights count as
 * they were measured: text from a column less than half as wide as these may be given up though it fits.
 */
const heightOfTooMuch = ({ columns, most }: Balancing): number => 2 * columns.length * most

/** How high the highest column is, if all pieces have room. */
function fillColumns(
  pieces: readonly Piece[],
  columns: readonly TextColumn[],
  height: number,
): number | undefined {
  let column = 0
  let filled = 0
  let highest = 0
  for (const piece of pieces) {
    // Also below pieces without height
    const isAtTop = column > 0 && filled === 0
    const needed = filled + heightIn(columns[column]!, piece) + (isAtTop ? 0 : piece.space)
    if (needed <= height && !piece.beginsColumn) {
      filled = needed
    } else {
      const next = columns[++column]
      if (!next) return undefined
      filled = heightIn(next, piece) + piece.heading
      if (filled > height) return undefined
    }
    highest = Math.max(highest, filled)
  }
  return highest
}

/** px, roughly: in a wider column the same text has fewer lines. */
const heightIn = ({ width }: TextColumn, { height, columnWidth = width }: Piece): number =>
  (height * columnWidth) / width

/** What a piece is made of. */
interface Part {
  /** px */
  readonly height: number
  /** px, as in a piece */
  readonly heading?: number
  /** It is to stand in the column of the next one. */
  readonly isKept?: boolean
}

function* piecesOf(blocks: Iterable<Element>, balancing: Balancing): Generator<Piece, void> {
  /** what the next piece is to stand with */
  let kept: Piece | undefined
  let below = 0
  let beginsColumn = false
  let isFirst = true
  for (const block of blocks) {
    // All segments are looked at with the first one.
    const isSeen = !isFirst && previousSegment(block) !== undefined
    isFirst = false
    if (isSeen) continue
    const node = peekRecord(block)?.node
    if (node?.is('PageBreak')) {
      // What is kept with the next block stays above the break all the same.
      if (kept) yield kept
      kept = undefined
      beginsColumn = true
      continue
    }
    const padding = peekRecord(block)?.paddingHeight ?? [0, 0]
    const columnWidth = node?.attrs.columnWidth as number | undefined
    for (const [index, part] of partsOf(block, balancing).entries()) {
      const { height, heading = 0, isKept } = part
      const space = index === 0 ? below + padding[0] : 0
      // No column has room for all of them together.
      if (kept && kept.height + space + height > balancing.most) {
        yield kept
        kept = undefined
      }
      const piece: Piece = kept
        ? { ...kept, height: kept.height + space + height }
        : { space, height, heading, beginsColumn, columnWidth }
      beginsColumn = false
      kept = isKept ? piece : undefined
      if (!isKept) yield piece
    }
    below = padding[1]
  }
  if (kept) yield kept
}

function partsOf(block: Element, balancing: Balancing): Part[] {
  const node = peekRecord(block)?.node
  const isKept = isKeptWithNext(node)
  if (node?.is('Table')) return rowsOf(block, isKept, balancing)
  if (!node?.is('Paragraph')) return [{ height: peekRecord(block)?.contentHeight ?? 0 }]
  const heights = heightsOfLinesTogether(block, balancing)
  return heights.map((height, index) => ({
    height,
    isKept: isKept && index === heights.length - 1,
  }))
}

function rowsOf(table: Element, isKept: boolean, balancing: Balancing): Part[] {
  const repeated = heightToRepeat(table)
  const enough = heightOfTooMuch(balancing)
  const rows: BlockAhead[] = []
  let total = 0
  for (const row of BlockAhead.asDrawn(table).rows()) {
    rows.push(row)
    total += row.height
    if (total > enough) break
  }
  return rows.map(({ node, height }, index) => ({
    height,
    heading: index > 0 ? repeated : 0,
    isKept: index < rows.length - 1 ? isKeptWithNext(node) : isKept,
  }))
}

/** The first lines of a paragraph stand together, and so do its last ones. */
function heightsOfLinesTogether(paragraph: Element, balancing: Balancing): number[] {
  balancing.provideContent(paragraph)
  const { attrs } = peekRecord(paragraph)!.node!
  // As they were before they were fitted to a column, and kept clear of the drawings there.
  const lines = linesDrawnFirst(paragraph).map(({ height }) => height)
  const together = (attrs.linesTogether as number | undefined) ?? balancing.linesTogether
  if (lines.length < 2 * together) return [sum(lines)]
  const last = lines.length - together
  return [sum(lines.slice(0, together)), ...lines.slice(together, last), sum(lines.slice(last))]
}
