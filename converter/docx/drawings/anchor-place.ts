import type { AnchoredDrawing, DrawingAnchor } from '../../drawing/placed-drawing.ts'
import type { Frame } from '../docx-source.ts'
import type { PageSetup } from '../sections/page-setup.ts'

type SideFrame = Pick<Frame, 'depth' | 'width' | 'margins' | 'aroundColumns'>

/** What a place is counted from, across or down. Lengths are px. */
interface Origin {
  readonly start: number
  readonly length: number
}

/** Whether the drawing has the same place across the page in whichever column its paragraph stands. */
export function isBesideColumns({ anchor }: AnchoredDrawing, { aroundColumns }: Frame): boolean {
  return aroundColumns !== undefined && !inColumn.has(anchor.horizontal.from)
}

const inColumn: ReadonlySet<string> = new Set(['column', 'character'])

/** px from the left edge of the text */
export function leftOf(
  { anchor, width }: AnchoredDrawing,
  page: PageSetup,
  frame: SideFrame,
): number {
  const { horizontal } = anchor
  return placeIn(originAcross(horizontal.from, page, frame), horizontal, width)
}

/** It begins at 0 where the text does: the margins and the whole page lie around that. */
function originAcross(
  from: DrawingAnchor['horizontal']['from'],
  page: PageSetup,
  frame: SideFrame,
): Origin {
  const { width, margins } = (!inColumn.has(from) && frame.aroundColumns) || frame
  const text = { start: 0, length: width }
  // In a cell or a box, everything counts from that.
  if (frame.depth > 0) return text
  const edge = page.left + (margins?.left ?? 0)
  switch (from) {
    case 'page':
      return { start: -edge, length: page.width }
    case 'leftMargin':
      return { start: -edge, length: edge }
    case 'rightMargin':
      return { start: width, length: page.width - edge - width }
    default:
      return text
  }
}

/** px that a footer of one line is high */
const footerLine = 16

/** px from the page's upper edge; undefined for a drawing that is placed by its paragraph */
export function topOnPage(
  { anchor, height }: AnchoredDrawing,
  page: PageSetup,
): number | undefined {
  const origin = originDown(anchor.vertical.from, page)
  return origin && placeIn(origin, anchor.vertical, height)
}

function originDown(from: DrawingAnchor['vertical']['from'], page: PageSetup): Origin | undefined {
  switch (from) {
    case 'paragraph':
    case 'line':
      return undefined
    case 'margin':
      return { start: page.top, length: page.contentHeight }
    case 'topMargin':
      return { start: 0, length: page.top }
    case 'bottomMargin': {
      // A footer that needs more than the margin pushes the text up.
      const textEnd = page.top + page.contentHeight
      const start = Math.min(textEnd, page.height - page.footer - footerLine)
      return { start, length: page.height - start }
    }
    default:
      return { start: 0, length: page.height }
  }
}

function placeIn(
  { start, length }: Origin,
  { align, offset, inset = 0 }: DrawingAnchor['horizontal'] | DrawingAnchor['vertical'],
  size: number,
): number {
  if (!align) return start + offset
  if (align === 'center') return start + (length - size - inset) / 2
  return align === 'right' || align === 'bottom' ? start + length - size - inset : start
}
