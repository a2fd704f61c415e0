import type { PlacedDrawing } from '../../drawing/placed-drawing.ts'
import type { Frame } from '../docx-source.ts'
import type { PageSetup } from '../sections/page-setup.ts'

/** Whether the drawing has the same place across the page in whichever column its paragraph stands. */
export function isBesideColumns({ anchor }: PlacedDrawing, { aroundColumns }: Frame): boolean {
  const from = anchor?.horizontal.from
  return aroundColumns !== undefined && from !== undefined && !inColumn.has(from)
}

const inColumn: ReadonlySet<string> = new Set(['column', 'character'])

/** px from the left edge of the text */
export function leftOf(
  { anchor, width }: PlacedDrawing,
  page: PageSetup,
  frame: Pick<Frame, 'depth' | 'width' | 'margins' | 'aroundColumns'>,
): number {
  if (!anchor) return 0
  const { from, align, offset } = anchor.horizontal
  const { depth } = frame
  const isInColumn = from === undefined || inColumn.has(from)
  const { width: textWidth, margins } = (!isInColumn && frame.aroundColumns) || frame
  const edge = page.left + (margins?.left ?? 0)
  // The margins and the whole page lie around the text, whose own left edge counts as 0. In a cell or a
  // box, everything counts from that.
  const [start, room] =
    depth > 0
      ? [0, textWidth]
      : from === 'page'
        ? [-edge, page.width]
        : from === 'leftMargin'
          ? [-edge, edge]
          : from === 'rightMargin'
            ? [textWidth, page.width - edge - textWidth]
            : [0, textWidth]
  if (align === 'center') return start + (room - width) / 2
  return align === 'right' ? start + room - width : start + (align ? 0 : offset)
}

/** px that a footer of one line is high */
const footerLine = 16

/** px from the page's upper edge; undefined for a drawing that is placed by its paragraph */
export function topOnPage({ anchor, height }: PlacedDrawing, page: PageSetup): number | undefined {
  if (!anchor) return undefined
  const { from, align, offset } = anchor.vertical
  if (from === 'paragraph' || from === 'line') return undefined
  const textEnd = page.top + page.contentHeight
  // A footer that needs more than the margin pushes the text up.
  const marginStart = Math.min(textEnd, page.height - page.footer - footerLine)
  const [start, room] =
    from === 'margin'
      ? [page.top, page.contentHeight]
      : from === 'topMargin'
        ? [0, page.top]
        : from === 'bottomMargin'
          ? [marginStart, page.height - marginStart]
          : [0, page.height]
  if (align === 'center') return start + (room - height) / 2
  return align === 'bottom' ? start + room - height : start + (align ? 0 : offset)
}
