import type { NodeJson } from '../../document-json.ts'
import { nodesOf, type PlacedDrawing } from '../../drawing/placed-drawing.ts'
import type { DocxSource, Frame, Story } from '../docx-source.ts'
import { round } from '../property-values.ts'
import type { PageSetup } from '../sections/page-setup.ts'
import type { TabStop } from '../styles/paragraph-properties.ts'
import type { SideDrawing } from '../text-beside-drawing.ts'

/** Drawings up to this height stand in a line without tearing it from its neighbours. */
const smallHeight = 32

/** px between a drawing's place on the page and a paragraph that may as well hold it */
const nearby = 50

/** px by which people miss the edge when they move a drawing there by hand */
const edgeTolerance = 20

/** A drawing with a line, or a part of one, to itself. */
export interface DrawingInLine {
  readonly drawing: PlacedDrawing
  /** px from the left edge of the text */
  readonly left: number
  /** px below the paragraph that it belongs to, or from the page's edge */
  readonly top: number
}

/**
 * Text never stands beside a placed drawing: it keeps out of the drawing's whole band. So only what
 * has a place on the page is placed there, small signs go into the line, and all else gets lines of
 * its own above the paragraph that it belongs to, as far from the margin as in the file.
 */
export function placeAside(
  drawings: readonly PlacedDrawing[],
  source: DocxSource,
  story: Story,
  frame: Frame,
): { inLine: NodeJson[]; rows: DrawingInLine[][] } {
  const inLine: NodeJson[] = []
  const own: PlacedDrawing[] = []
  for (const drawing of drawings) {
    if (isBackdrop(drawing)) continue
    const placed = placeOnPage(drawing, source, story, frame)
    if (placed) source.floating.push(...placed)
    else if (drawing.height <= smallHeight && drawing.width < frame.width / 2) {
      inLine.push(...nodesOf(drawing))
    } else own.push(drawing)
  }
  return { inLine, rows: stackRows(own, source, frame) }
}

/** A coloured area behind the text; with the text beside it, it would be an empty box. */
function isBackdrop(drawing: PlacedDrawing): boolean {
  const { anchor, height } = drawing
  return (anchor?.behindText ?? false) && height > smallHeight && !showsContent(drawing)
}

/** Whether there is more to a drawing than lines and areas. */
export function showsContent(drawing: PlacedDrawing): boolean {
  return nodesOf(drawing).some(hasVisibleContent)
}

function hasVisibleContent(node: NodeJson): boolean {
  if (node.type === 'text' || node.type === 'picture' || node.type === 'chart') return true
  return node.content?.some(hasVisibleContent) ?? false
}

/** Undefined unless the file tells where on its page the drawing is, and that is within the text's area. */
function placeOnPage(
  drawing: PlacedDrawing,
  { page }: DocxSource,
  { pages }: Story,
  frame: Frame,
): NodeJson[] | undefined {
  const { anchor, height } = drawing
  if (!anchor || !pages || !frame.isBody || drawing.node.type === 'chart') return undefined
  if (height > page.contentHeight * 0.6) return undefined
  const { from, align, offset } = anchor.vertical
  if (from !== 'page' && from !== 'margin') return undefined
  const area = from === 'page' ? page.height : page.contentHeight
  const aligned = { top: 0, center: (area - height) / 2, bottom: area - height }
  const top = (align ? aligned[align] : offset) - (from === 'page' ? page.top : 0)
  if (top < 0 || top + height > page.contentHeight) return undefined
  if (standsBesideText(drawing) && Math.abs(top - pages.filled) < nearby) return undefined
  const left = page.left + leftOf(drawing, page, frame)
  // What floats holds no marks.
  return nodesOf(drawing).map(({ marks: _marks, ...node }) => {
    const config = node.attrs?.config as Record<string, unknown>
    const placed = {
      ...config,
      ...noPadding,
      alignment: 'break',
      left: round(left + Number(config.left ?? 0)),
      top: round(pages.index * page.contentHeight + top + Number(config.top ?? 0)),
      order: anchor.order,
    }
    return { ...node, attrs: { ...node.attrs, config: placed } }
  })
}

const noPadding = { paddingLeft: 0, paddingTop: 0, paddingRight: 0, paddingBottom: 0 }

/** px from the left edge of the text */
function leftOf({ anchor, width }: PlacedDrawing, page: PageSetup, frame: Frame): number {
  const horizontal = anchor?.horizontal
  if (!horizontal) return 0
  const { from, align, offset } = horizontal
  // The margins and the whole page lie around the text, whose own left edge counts as 0.
  const [start, room] =
    from === 'page'
      ? [-page.left, page.width]
      : from === 'leftMargin'
        ? [-page.left, page.left]
        : from === 'rightMargin'
          ? [page.contentWidth, page.width - page.left - page.contentWidth]
          : [0, frame.width]
  if (align === 'center') return start + (room - width) / 2
  return align === 'right' ? start + room - width : start + (align ? 0 : offset)
}

/** Drawings that stand beside each other share a line, the others follow from top to bottom. */
function stackRows(
  drawings: readonly PlacedDrawing[],
  source: DocxSource,
  frame: Frame,
): DrawingInLine[][] {
  const boxes = drawings.map(drawing => {
    const left = Math.min(leftOf(drawing, source.page, frame), frame.width - drawing.width)
    return { drawing, left: Math.max(0, left), top: drawing.anchor?.vertical.offset ?? 0 }
  })
  boxes.sort((a, b) => a.top - b.top)
  const rows: DrawingInLine[][] = []
  for (const box of boxes) {
    const row = rows.at(-1)
    if (row?.every(other => isBeside(box, other))) row.push(box)
    else rows.push([box])
  }
  for (const row of rows) row.sort((a, b) => a.left - b.left)
  return rows
}

function isBeside(box: DrawingInLine, other: DrawingInLine): boolean {
  const isLower = box.top >= other.top + other.drawing.height / 2
  const [first, second] = box.left < other.left ? [box, other] : [other, box]
  return !isLower && second.left >= first.left + first.drawing.width - 1
}

/** Nobody lays a photo over words: one that might hide text stands where its lines are short. */
function standsBesideText({ anchor, node }: PlacedDrawing): boolean {
  if (!anchor || anchor.behindText) return false
  return anchor.flowsBeside || (anchor.overlapsText && node.type === 'picture')
}

/** The only drawing of a paragraph, if it stands at the edge of lines `width` px wide and leaves room in them. */
export function sideDrawing(
  rows: readonly (readonly DrawingInLine[])[],
  width: number,
): SideDrawing | undefined {
  const [place, ...others] = rows.flat()
  if (!place || others.length > 0 || !standsBesideText(place.drawing)) return undefined
  const { drawing, left } = place
  const right = width - left - drawing.width
  if (drawing.width > width * 0.6 || Math.min(left, right) > edgeTolerance) return undefined
  return {
    line: drawingLine([{ ...place, left: 0 }]),
    side: left < right ? 'left' : 'right',
    width: drawing.width,
    height: drawing.height,
  }
}

/** A line that holds nothing but drawings. */
export function drawingLine(row: readonly DrawingInLine[]): NodeJson {
  const indent = round(row[0]?.left ?? 0)
  const attrs: Record<string, unknown> = { lineHeight: 1, paddingTop: 0, paddingBottom: 0 }
  if (indent > 0) Object.assign(attrs, { indentLeft: indent, indentFirst: indent })
  const others = row.slice(1)
  if (others.length > 0) attrs.tabStops = others.map(stopAt)
  const content = row.flatMap(({ drawing }, index) =>
    index === 0 ? nodesOf(drawing) : [{ type: 'tab' }, ...nodesOf(drawing)],
  )
  return { type: 'paragraph', attrs, content }
}

/** The tab stop at which a drawing in the middle of a line begins. */
export function stopAt({ left }: DrawingInLine): TabStop {
  return { pos: round(left), type: 'left', leader: 'none' }
}
