import { sum } from 'es-toolkit'
import { pxFromPt } from '#common/css-units.ts'
import { randomId } from '#common/random-id.ts'
import { customGeometryType } from '#office/drawing/geometry/shape-types.ts'
import type { AttrsJson, DrawingJson, NodeJson } from '../../document-json.ts'
import { round } from '../../round.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import type { DocxSource } from '../docx-source.ts'
import { mostLayers } from '../drawings/drawing-places.ts'
import { flatParagraph } from '../flat-paragraph.ts'
import { wholeNumber } from '../property-values.ts'
import { type Border, readBorder } from '../styles/borders.ts'
import { type LinesAndGaps, readUnequalLines } from '../styles/unequal-lines.ts'
import type { PageKind } from './decoration-references.ts'
import type { PageSetup } from './page-setup.ts'

const sides = ['top', 'right', 'bottom', 'left'] as const
type Side = (typeof sides)[number]

/** px from the paper's edge to a header or footer. One that begins closer has no room for text. */
const leastDistance = 12

/** pt; word processors take no more between the lines and the text, or the paper's edge */
const farthest = 31

/** Lines around the page. */
export interface PageBorders {
  /** Nothing on the page covers them. */
  readonly isInFront: boolean
  /** of the first side that has one: all are drawn alike */
  readonly look: Border
  readonly lines: LinesAndGaps
  readonly drawn: readonly Side[]
  /** px from the paper's upper left corner to the middle of the lines */
  readonly left: number
  readonly top: number
  readonly width: number
  readonly height: number
}

/** Lays them over the pages that show this header or footer: they are a drawing at its start. */
export function addPageBorders(
  decoration: NodeJson,
  borders: PageBorders,
  { page }: DocxSource,
): void {
  const content = decoration.content ?? []
  const first = content[0]?.type === 'paragraph' ? content[0] : flatParagraph()
  if (first !== content[0]) content.unshift(first)
  first.content = [...drawBorders(borders, page.left), ...(first.content ?? [])]
  decoration.content = content
}

/** The borders that the section draws around its pages of one kind. */
export function readPageBorders(
  section: XmlElement | undefined,
  kind: PageKind,
  page: PageSetup,
  { palette, settings }: DocxSource,
): PageBorders | undefined {
  const element = childElement(section, 'w:pgBorders')
  const display = element?.attributes['w:display']
  if (display === 'firstPage' && kind !== 'cover') return undefined
  if (display === 'notFirstPage' && kind === 'cover') return undefined
  const bySide = new Map(
    sides.flatMap(side => {
      const line = readBorder(element, `w:${side}`, palette)
      return line && line.width > 0 ? [[side, line] as const] : []
    }),
  )
  const [first] = bySide
  if (!element || !first) return undefined
  const [firstSide, look] = first
  const linesAndGaps =
    readUnequalLines(element, firstSide) ??
    (look.style === 'double' ? Array.from({ length: 3 }, () => look.width / 3) : [look.width])
  const isFromPage = element.attributes['w:offsetFrom'] === 'page'
  const toText = distancesToText(page, settings)
  /** px from the paper's edge to the middle of the line */
  const edge = (side: Side) => {
    const points = wholeNumber(childElement(element, `w:${side}`)?.attributes['w:space']) ?? 0
    const space = pxFromPt(Math.min(Math.max(points, 0), farthest))
    const half = sum(linesAndGaps) / 2
    return isFromPage ? space + half : Math.max(half, toText[side] - space - half)
  }
  const [left, top] = [edge('left'), edge('top')]
  return {
    isInFront: element.attributes['w:zOrder'] !== 'back',
    look,
    lines: linesAndGaps,
    drawn: [...bySide.keys()],
    left,
    top,
    width: page.width - left - edge('right'),
    height: page.height - top - edge('bottom'),
  }
}

/** px from the paper's edges to what the lines surround: the text, with the header and footer where these are to be inside */
function distancesToText(
  page: PageSetup,
  { bordersSurround }: DocxSource['settings'],
): Readonly<Record<Side, number>> {
  const hasHeader = bordersSurround.header && page.header >= leastDistance
  const hasFooter = bordersSurround.footer && page.footer >= leastDistance
  const bottom = page.height - page.top - page.contentHeight
  return {
    top: hasHeader ? Math.min(page.header, page.top) : page.top,
    right: page.width - page.left - page.contentWidth,
    bottom: hasFooter ? Math.min(page.footer, bottom) : bottom,
    left: page.left,
  }
}

/** A drawing for the lines of each width. It counts from `textStart`, px from the paper's left edge. */
function drawBorders(borders: PageBorders, textStart: number): NodeJson[] {
  const { lines } = borders
  const shifts = new Map<number, number[]>()
  let start = -sum(lines) / 2
  for (const [at, width] of lines.entries()) {
    const isGap = at % 2 === 1
    if (!isGap) shifts.set(width, [...(shifts.get(width) ?? []), start + width / 2])
    start += width
  }
  return Array.from(shifts, ([stroke, ofStroke]) => drawLines(borders, stroke, ofStroke, textStart))
}

/** `shifts` are px from the middle of all lines, inwards. */
function drawLines(
  { isInFront, look, drawn, left, top, width, height }: PageBorders,
  stroke: number,
  shifts: readonly number[],
  textStart: number,
): NodeJson {
  const [w, h] = [round(width), round(height)]
  const paths = shifts.flatMap(shift => pathsAt(shift, drawn, w, h))
  /** how long a dash and the gap after it are, in terms of the line's width */
  const dash = look.style === 'dashed' ? 3 : look.style === 'dotted' ? 1 : 0
  const config: DrawingJson = {
    type: customGeometryType,
    custGeomDefinition: { pathList: [{ w, h, fill: 'none', paths }] },
    width: w,
    height: h,
    fill: 'none',
    paddingLeft: 0,
    paddingTop: 0,
    paddingRight: 0,
    paddingBottom: 0,
    stroke: look.color,
    'stroke-width': round(stroke),
    'stroke-linecap': dash ? undefined : 'square',
    'stroke-dasharray': dash ? `${dash * stroke} ${dash * stroke}` : undefined,
    alignment: 'over-page',
    left: round(left - textStart),
    top: round(top),
    order: isInFront ? mostLayers : -1,
  }
  return {
    type: 'connector',
    attrs: { id: randomId(), config } satisfies AttrsJson<'connector'>,
  }
}

/** The lines at these sides of a box of `width` px by `height` px, moved inwards by `shift` px. */
function pathsAt(shift: number, drawn: readonly Side[], width: number, height: number) {
  const [start, right, bottom] = [round(shift), round(width - shift), round(height - shift)]
  const corners = {
    top: [start, start, right, start],
    right: [right, start, right, bottom],
    bottom: [right, bottom, start, bottom],
    left: [start, bottom, start, start],
  } as const
  return drawn.flatMap(side => {
    const [x1, y1, x2, y2] = corners[side]
    return [
      { action: 'moveTo', point: { x: x1, y: y1 } },
      { action: 'lnTo', point: { x: x2, y: y2 } },
    ]
  })
}
