import { sum } from 'es-toolkit'
import type { TextColumn } from '#office/schema/containers/column-sections.ts'
import { findChildContainer } from '#office/view/core/pm-element/children.ts'
import { heightOf, peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { nextSegment, previousSegment } from '#office/view/core/pm-element/segments.ts'
import { heightDrawnFirst } from '../blocks-ahead.ts'

/** What stands in one column, such as a line. */
interface Piece {
  /** px above it, which a column's top leaves out */
  readonly space: number
  /** px */
  readonly height: number
  readonly beginsColumn: boolean
  /** px of a column in which it is as high; undefined where its height doesn't depend on that */
  readonly columnWidth: number | undefined
}

export interface Balancing {
  readonly columns: readonly TextColumn[]
  /** px: they can't be higher */
  readonly most: number
  /** as for paragraphs that don't say it themselves */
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
  const pieces: Piece[] = []
  let total = 0
  for (const piece of piecesOf(blocks, balancing)) {
    pieces.push(piece)
    total += piece.space + piece.height
    // Twice as much, as the spaces at the tops of columns are left out in the end.
    if (total > 2 * columns.length * most) return undefined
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

/** How high the highest column is, if all pieces have room. */
function fillColumns(
  pieces: readonly Piece[],
  columns: readonly TextColumn[],
  height: number,
): number | undefined {
  let column = 0
  let filled = 0
  let highest = 0
  for (const [index, piece] of pieces.entries()) {
    const isFirst = filled === 0 && index > 0
    const needed = filled + heightIn(columns[column]!, piece) + (isFirst ? 0 : piece.space)
    if (needed <= height && !piece.beginsColumn) {
      filled = needed
    } else {
      const next = columns[++column]
      if (!next) return undefined
      filled = heightIn(next, piece)
      if (filled > height) return undefined
    }
    highest = Math.max(highest, filled)
  }
  return highest
}

/** px, roughly: in a wider column the same text has fewer lines. */
const heightIn = ({ width }: TextColumn, { height, columnWidth = width }: Piece): number =>
  (height * columnWidth) / width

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
      beginsColumn = true
      continue
    }
    const padding = peekRecord(block)?.paddingHeight ?? [0, 0]
    const heights = node?.is('Paragraph')
      ? heightsOfLines(block, balancing)
      : heightsOfChildren(block)
    const columnWidth = node?.attrs.columnWidth as number | undefined
    for (const [index, height] of heights.entries()) {
      const space = index === 0 ? below + padding[0] : 0
      const piece: Piece = kept
        ? { ...kept, height: kept.height + space + height }
        : { space, height, beginsColumn, columnWidth }
      beginsColumn = false
      const isKept = index === heights.length - 1 && node?.attrs.keepWithNext === true
      kept = isKept ? piece : undefined
      if (!isKept) yield piece
    }
    below = padding[1]
  }
  if (kept) yield kept
}

/** The first lines of a paragraph stand together, and so do its last ones. */
function heightsOfLines(paragraph: Element, balancing: Balancing): number[] {
  balancing.provideContent(paragraph)
  const { attrs } = peekRecord(paragraph)!.node!
  const lines = linesDrawnFirst(paragraph, heightsOfChildren(paragraph))
  const together = (attrs.linesTogether as number | undefined) ?? balancing.linesTogether
  if (lines.length < 2 * together) return [sum(lines)]
  const last = lines.length - together
  return [sum(lines.slice(0, together)), ...lines.slice(together, last), sum(lines.slice(last))]
}

/** Before they were fitted to the columns where they stood last, and kept clear of the drawings there */
function linesDrawnFirst(paragraph: Element, drawn: readonly number[]): readonly number[] {
  const first = heightDrawnFirst(paragraph)
  if (first === undefined) return drawn
  const height = first - sum(peekRecord(paragraph)?.paddingHeight ?? [])
  // Heights in whole px may differ by less than one.
  if (Math.abs(height - sum(drawn)) < 1) return drawn
  const count = Math.max(1, Math.round(height / Math.max(Math.min(...drawn), 1)))
  return Array.from({ length: count }, () => height / count)
}

/** In all segments from this one on */
function heightsOfChildren(block: Element): number[] {
  const heights: number[] = []
  for (let at: Element | undefined = block; at; at = nextSegment(at)) {
    for (const child of findChildContainer(at)?.children ?? []) heights.push(heightOf(child))
  }
  return heights.length > 0 ? heights : [heightOf(block)]
}
