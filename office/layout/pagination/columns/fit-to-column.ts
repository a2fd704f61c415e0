import type { Node } from '#office/model/nodes/node.ts'
import type { TextColumn } from '#office/schema/containers/column-sections.ts'
import { peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { previousSegment } from '#office/view/core/pm-element/segments.ts'
import { firstLineOf } from '../../lines/element-results.ts'
import type { EndRoom, ParagraphRooms } from '../../lines/paragraph-rooms.ts'
import { BlockAhead } from '../blocks-ahead.ts'
import { fits } from '../filling/fit.ts'

/** Where the next lines of a paragraph come to stand; all heights are px. */
export interface LineColumns {
  readonly columns: readonly TextColumn[]
  readonly column: TextColumn
  /** what is left of the column for them */
  readonly space: number
  /** of the further columns on this page */
  readonly height: number
  /** of the columns on the next pages */
  readonly pageHeight: number
  /** Nothing but the heights of the lines decides where the columns end. */
  readonly hasLinesOnly: boolean
}

/**
 * Where the columns of a section have different widths, lines are as long as the one is wide in which they come to stand. To
 * break a long paragraph anew for each column would take very long, so its lines are broken for the next columns, too, and
 * stay so where these begin as expected.
 */
export function fitToColumn(
  block: Element,
  place: LineColumns,
  rooms: ParagraphRooms,
  drawAgain: () => void,
): void {
  const node = peekRecord(block)?.node
  const meant = node && meantWidth(node)
  if (!meant) return
  const firstLine = (previousSegment(block) && firstLineOf(block)) || 0
  const px = meant - place.column.width
  const isFitted = () => {
    const known = rooms.getEndRooms(node)
    const own = known.findLast(each => each.firstLine <= firstLine)?.px ?? 0
    const next = known.find(each => each.firstLine > firstLine)
    return own === px && (!next || endsAsExpected(block, next.firstLine - firstLine, place))
  }
  if (isFitted()) return
  const above = rooms.getEndRooms(node).filter(each => each.firstLine < firstLine)
  const own = (above.at(-1)?.px ?? 0) === px ? above : [...above, { firstLine, px }]
  const further = place.hasLinesOnly ? expectColumns(block, place, firstLine, meant) : []
  rooms.setEndRooms(node, [...own, ...further])
  drawAgain()
  if (further.length === 0 || isFitted()) return
  rooms.setEndRooms(node, own)
  drawAgain()
}

/** px: its indents are made for a column as wide as this. */
const meantWidth = (node: Node): number | undefined =>
  node.is('Paragraph') ? (node.attrs.columnWidth as number | undefined) : undefined

/** Lines that a paragraph keeps together at most, if it may go on in another column at all */
const mostTogether = 2

/**
 * Whether the block's lines behind the first `count`, which are broken for the next column, do go there: this one has no room
 * for them, and they are too many to be kept with those before, however wide the next column is. A block without such lines
 * is right in any case.
 */
function endsAsExpected(block: Element, count: number, place: LineColumns): boolean {
  if (!place.hasLinesOnly) return false
  const heights = heightsOfLines(block)
  if (heights.length <= count) return true
  if (heights.length - count <= fewLines(place)) return false
  const height = heights.slice(0, count + 1).reduce((sum, each) => sum + each, 0)
  return !fits(height, place.space)
}

/** From which lines on the paragraph will stand in further columns. Nothing where its lines differ in height. */
function expectColumns(
  block: Element,
  place: LineColumns,
  firstLine: number,
  meant: number,
): EndRoom[] {
  const { columns, column, space, pageHeight } = place
  const heights = heightsOfLines(block)
  const [lineHeight = 0] = heights
  const countIn = (height: number) => {
    const count = Math.floor(height / lineHeight)
    return fits((count + 1) * lineHeight, height) ? count + 1 : count
  }
  const first = countIn(space)
  const isEven = heights.every(height => height === lineHeight)
  if (!isEven || first < mostTogether || heights.length - first <= fewLines(place)) return []
  const rooms: EndRoom[] = []
  // Narrower columns make more lines of the same text.
  const most = heights.length * widthRatio(place)
  let { height } = place
  let index = columns.indexOf(column)
  for (let count = first; count < most; count += Math.max(countIn(height), 1)) {
    index = (index + 1) % columns.length
    if (index === 0) height = pageHeight
    rooms.push({ firstLine: firstLine + count, px: meant - columns[index]!.width })
  }
  return rooms
}

/** So many lines may be few enough in a wider column to be kept together there. */
const fewLines = (place: LineColumns): number => (mostTogether + 1) * widthRatio(place)

const heightsOfLines = (block: Element): number[] =>
  [...BlockAhead.inPlace(block).lines()].map(({ height }) => height)

/** How many times as many lines a text has in the narrowest column as in the widest one */
function widthRatio({ columns }: LineColumns): number {
  const widths = columns.map(({ width }) => width)
  return Math.max(...widths) / Math.min(...widths)
}
