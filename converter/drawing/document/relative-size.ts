import { childElement, ownText, type XmlElement } from '../../xml/xml-element.ts'
import type { HorizontalOrigin, PageRoom, VerticalOrigin } from '../placed-drawing.ts'
import { horizontalOrigins, lookUp, verticalOrigins } from './read-anchor.ts'

/** px that a share of a part of the page is wide; without a part it is the room between the margins. */
export function widthOnPage(page: PageRoom, from: HorizontalOrigin | undefined, share: number) {
  const right = page.width - page.left - page.contentWidth
  const room =
    from === 'page'
      ? page.width
      : from === 'leftMargin'
        ? page.left
        : from === 'rightMargin'
          ? right
          : page.contentWidth
  return room * share
}

export function heightOnPage(page: PageRoom, from: VerticalOrigin | undefined, share: number) {
  const bottom = page.height - page.top - page.contentHeight
  const room =
    from === 'page'
      ? page.height
      : from === 'topMargin'
        ? page.top
        : from === 'bottomMargin'
          ? bottom
          : page.contentHeight
  return room * share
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
  const value = share ? Number(ownText(share)) / 100_000 : 0
  return value > 0 ? Math.min(value, mostShare) : undefined
}

export const mostShare = 10
