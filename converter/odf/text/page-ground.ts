import { textDrawing } from '../../art/text-drawing.ts'
import { noLine } from '../../drawing/color/no-paint.ts'
import { emuFromTwips } from '../../drawing/units.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { DrawingParts } from '../drawing/drawing-parts.ts'
import { presetGeometry } from '../drawing/geometry/preset-geometry.ts'
import { makeFill } from '../drawing/paint/fill.ts'
import { type Place, transformElement } from '../drawing/place.ts'
import { readColor, readEmu } from '../lengths.ts'
import type { OdfStyles } from '../odf-styles.ts'
import type { Properties } from '../properties.ts'
import { sideOf } from '../side-of.ts'
import { layoutOf, pageLook } from './page-masters.ts'
import { usualHeight, usualMargin, usualWidth } from './page-size.ts'

/** Six hex digits; undefined for pages without a colour. */
export const pageColor = (page: XmlElement | undefined, styles: OdfStyles): string | undefined =>
  readColor(pageLook(page, styles).get('fo:background-color'))

const known = new WeakMap<OdfStyles, boolean>()

/** Modern files have one colour for all of their pages. */
function hasOneColor(styles: OdfStyles): boolean {
  let hasOne = known.get(styles)
  if (hasOne === undefined) {
    const colors = styles.listAll('style:master-page').map(page => pageColor(page, styles))
    hasOne = new Set(colors).size <= 1
    known.set(styles, hasOne)
  }
  return hasOne
}

/** What fills the page. Undefined for a colour that all pages have, as the whole text has that, and for no fill. */
function readFill(page: XmlElement, styles: OdfStyles): Properties | undefined {
  const properties = pageLook(page, styles)
  const kind = properties.get('draw:fill')
  if (/^(?:bitmap|gradient|hatch)$/.test(kind ?? '')) return properties
  return (kind ? undefined : readPicture(page, styles)) ?? readOwnColor(page, styles)
}

function readOwnColor(page: XmlElement, styles: OdfStyles): Properties | undefined {
  const color = pageColor(page, styles)
  if (!color || hasOneColor(styles)) return undefined
  return new Map([
    ['draw:fill', 'solid'],
    ['draw:fill-color', `#${color}`],
  ])
}

/** The picture behind a page, as older programs write it */
function readPicture(page: XmlElement, styles: OdfStyles): Properties | undefined {
  const path = ['style:page-layout-properties', 'style:background-image']
  const image = styles.findIn('style:page-layout', layoutOf(page), path)?.attributes
  const picture = image?.['xlink:href']
  if (!picture) return undefined
  return new Map([
    ['draw:fill', 'bitmap'],
    ['xlink:href', picture],
    ['style:repeat', image['style:repeat'] ?? 'repeat'],
    ['draw:fill-image-ref-point', image['style:position'] ?? 'top left'],
  ])
}

const papers = new WeakMap<OdfStyles, string | undefined>()

/** The colour of all pages. Undefined where they differ, or are filled with more than a colour. */
export function paperColor(styles: OdfStyles): string | undefined {
  if (!papers.has(styles)) {
    const pages = styles.listAll('style:master-page')
    const isPlain = hasOneColor(styles) && !pages.some(page => hasPageGround(page, styles))
    const [first] = pages
    papers.set(styles, isPlain ? (pageColor(first, styles) ?? 'ffffff') : undefined)
  }
  return papers.get(styles)
}

export const hasPageGround = (page: XmlElement | undefined, styles: OdfStyles): boolean =>
  page !== undefined && readFill(page, styles) !== undefined

/**
 * A run with a rectangle that fills a whole page behind its text. It belongs in the page's header: modern files have no
 * other way to fill single pages.
 */
export function makePageGround(
  page: XmlElement,
  styles: OdfStyles,
  parts: DrawingParts,
): XmlElement | undefined {
  const fill = readFill(page, styles)
  if (!fill) return undefined
  const place = placeOn(page, styles)
  const { x, y } = place
  const figure = makeElement('p:sp', {}, [
    makeElement('p:spPr', {}, [
      transformElement(place),
      presetGeometry('rect'),
      makeFill(fill, styles, parts, 'frame', place),
      noLine,
    ]),
  ])
  const drawing = textDrawing(figure, place, {
    horizontal: { from: 'page', align: undefined, offset: x },
    vertical: { from: 'page', align: undefined, offset: y },
    wrap: 'None',
    textSide: undefined,
    isBehindText: true,
    order: 0,
    distance: { top: 0, right: 0, bottom: 0, left: 0 },
  })
  return makeElement('w:r', {}, [drawing])
}

/** What is filled of a page. Older programs leave its margins free, newer ones only around a single picture. */
function placeOn(page: XmlElement, styles: OdfStyles): Place {
  const properties = pageLook(page, styles)
  const size = {
    width: readEmu(properties.get('fo:page-width')) ?? emuFromTwips(usualWidth),
    height: readEmu(properties.get('fo:page-height')) ?? emuFromTwips(usualHeight),
  }
  const look = styles.propertiesOf('drawing-page', page.attributes['draw:style-name'])
  const isSingle = /^(?:stretch|no-repeat)$/.test(properties.get('style:repeat') ?? '')
  const isWhole = properties.has('draw:fill') && !isSingle
  if (isWhole || look.get('draw:background-size') === 'full') {
    return { x: 0, y: 0, ...size, turn: 0 }
  }
  const margin = (side: string) =>
    readEmu(sideOf(properties, 'fo:margin', side)) ?? emuFromTwips(usualMargin)
  const [x, y] = [margin('left'), margin('top')]
  return {
    x,
    y,
    width: size.width - x - margin('right'),
    height: size.height - y - margin('bottom'),
    turn: 0,
  }
}
