import { sum } from 'es-toolkit'
import { pxFromPt } from '#common/css-units.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import type { DocxSource } from '../docx-source.ts'
import { wholeNumber } from '../property-values.ts'
import { type Border, readBorder } from '../styles/borders.ts'
import { type LinesAndGaps, readUnequalLines } from '../styles/unequal-lines.ts'
import type { PageKind } from './decoration-references.ts'
import type { PageSetup } from './page-setup.ts'

const sides = ['top', 'right', 'bottom', 'left'] as const
export type Side = (typeof sides)[number]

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
