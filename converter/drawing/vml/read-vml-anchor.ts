/*
 * Turns the style and wrap element of a shape into its place on the page: what it is measured
 * from, how far off it stands, and how text runs around or over it. Sizes told as shares of the
 * page come from `relativeSize`, whose result the caller spreads over the stored box before it
 * passes that box to `readVmlAnchor`. Both use the same two maps of origins, so a change to these
 * affects position and size alike.
 */
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import {
  findHorizontalAlign,
  findTextSide,
  findVerticalAlign,
  lookUp,
} from '../document/read-anchor.ts'
import { heightOnPage, mostShare, widthOnPage } from '../document/relative-size.ts'
import type { Box } from '../figure.ts'
import type {
  DrawingAnchor,
  HorizontalOrigin,
  PageRoom,
  VerticalOrigin,
} from '../placed-drawing.ts'
import { readVmlLength } from './read-vml-values.ts'
import { readStyle, type VmlStyle } from './style.ts'

// Inner and outer margins change sides with each page. Here they stay as on the first.
const horizontalOrigins: ReadonlyMap<string, HorizontalOrigin> = new Map([
  ['page', 'page'],
  ['left-margin-area', 'leftMargin'],
  ['right-margin-area', 'rightMargin'],
  ['inner-margin-area', 'leftMargin'],
  ['outer-margin-area', 'rightMargin'],
  ['margin', 'margin'],
  ['char', 'character'],
])

const verticalOrigins: ReadonlyMap<string, VerticalOrigin> = new Map([
  ['page', 'page'],
  ['top-margin-area', 'topMargin'],
  ['bottom-margin-area', 'bottomMargin'],
  ['inner-margin-area', 'topMargin'],
  ['outer-margin-area', 'bottomMargin'],
  ['margin', 'margin'],
  ['line', 'line'],
])

/** px of what is told in tenths of a percent; 0 stands for the size in the style. */
export function relativeSize(
  shape: XmlElement,
  page: PageRoom,
): { width?: number; height?: number } {
  const style = readStyle(shape)
  // A missing or unreadable percentage becomes 0, and a share above `mostShare` is cut down to it.
  // "500" gives 0.5.
  const share = (name: string) =>
    Math.min((Number(style.get(`mso-${name}-percent`)) || 0) / 1000, mostShare)
  const [width, height] = [share('width'), share('height')]
  const across = lookUp(horizontalOrigins, style.get('mso-width-relative')) ?? 'page'
  const down = lookUp(verticalOrigins, style.get('mso-height-relative')) ?? 'page'
  // A side without a positive share has no key at all: an undefined one would wipe out the stored
  // width or height when the caller spreads this over the box.
  return {
    ...(width > 0 && { width: widthOnPage(page, across, width) }),
    ...(height > 0 && { height: heightOnPage(page, down, height) }),
  }
}

/** Undefined for a shape that stands in the line. */
export function readVmlAnchor(shape: XmlElement, box: Box): DrawingAnchor | undefined {
  const style = readStyle(shape)
  if (style.get('position') !== 'absolute') return undefined
  const wrap = childElement(shape, 'w10:wrap')
  // A shape without a wrap element counts as "none". With "topAndBottom" both this and
  // `flowsBeside` are false.
  const overlapsText = (wrap?.attributes.type ?? 'none') === 'none'
  // What doesn't start with a number, such as "auto", gives 0. Only a negative order can put the
  // shape behind the text.
  const order = Number.parseInt(style.get('z-index') ?? '0', 10) || 0
  /** `missing` is what the format has where a shape says nothing. */
  const distance = (side: string, missing: string) =>
    readVmlLength(style.get(`mso-wrap-distance-${side}`) ?? missing)
  return {
    horizontal: {
      from: readOrigin(style, 'horizontal', horizontalOrigins) ?? 'column',
      offset: box.left,
      align: findHorizontalAlign(style.get('mso-position-horizontal')),
    },
    vertical: {
      from: readOrigin(style, 'vertical', verticalOrigins) ?? 'paragraph',
      offset: box.top,
      align: findVerticalAlign(style.get('mso-position-vertical')),
    },
    overlapsText,
    flowsBeside: /^(?:square|tight|through)$/.test(wrap?.attributes.type ?? ''),
    textSide: findTextSide(wrap?.attributes.side),
    behindText: overlapsText && order < 0,
    order,
    distance: {
      top: distance('top', '0'),
      right: distance('right', '9pt'),
      bottom: distance('bottom', '0'),
      left: distance('left', '9pt'),
    },
  }
}

const readOrigin = <T>(style: VmlStyle, axis: string, origins: ReadonlyMap<string, T>) =>
  lookUp(origins, style.get(`mso-position-${axis}-relative`))
