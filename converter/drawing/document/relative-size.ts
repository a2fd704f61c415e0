import { childElement, ownText, type XmlElement } from '../../xml/xml-element.ts'
import type { HorizontalOrigin, PageRoom, VerticalOrigin } from '../placed-drawing.ts'
import { shareUnit } from '../units.ts'
import { horizontalOrigins, lookUp, verticalOrigins } from './read-anchor.ts'

type Room<Origin extends string> = Partial<Record<Origin, (page: PageRoom) => number>>

// Shares of any other part of the page are taken of the room between the margins.
const widths: Room<HorizontalOrigin> = {
  page: page => page.width,
  leftMargin: page => page.left,
  rightMargin: page => page.width - page.left - page.contentWidth,
}
const heights: Room<VerticalOrigin> = {
  page: page => page.height,
  topMargin: page => page.top,
  bottomMargin: page => page.height - page.top - page.contentHeight,
}

/** px that a share of a part of the page is wide */
export function widthOnPage(page: PageRoom, from: HorizontalOrigin | undefined, share: number) {
  return share * ((from && widths[from]?.(page)) ?? page.contentWidth)
}

export function heightOnPage(page: PageRoom, from: VerticalOrigin | undefined, share: number) {
  return share * ((from && heights[from]?.(page)) ?? page.contentHeight)
}

interface RelativeSize {
  readonly width?: number
  readonly height?: number
}

/** What `wp:inline` or `wp:anchor` say in percent, in px. It wins over the size that was drawn last. */
export function readRelativeSize(frame: XmlElement, page: PageRoom): RelativeSize {
  const across = childElement(frame, 'wp14:sizeRelH')
  const down = childElement(frame, 'wp14:sizeRelV')
  const width = shareIn(across, 'wp14:pctWidth')
  const height = shareIn(down, 'wp14:pctHeight')
  return {
    ...(width && {
      width: widthOnPage(page, lookUp(horizontalOrigins, across?.attributes.relativeFrom), width),
    }),
    ...(height && {
      height: heightOnPage(page, lookUp(verticalOrigins, down?.attributes.relativeFrom), height),
    }),
  }
}

/** Undefined for 0, which stands for a size of its own. Shares are told in thousandths of a percent. */
function shareIn(element: XmlElement | undefined, name: string): number | undefined {
  const share = childElement(element, name)
  const value = share ? Number(ownText(share)) / shareUnit : 0
  return value > 0 ? Math.min(value, mostShare) : undefined
}

/** Larger shares of the page come from damaged files. */
export const mostShare = 10
