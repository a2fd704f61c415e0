import type { AttrsJson } from '../document-json.ts'
import { localChild } from '../xml/local-name.ts'
import { childElement, elements, type XmlElement } from '../xml/xml-element.ts'
import { isLying, readBox, uprightBox } from './box.ts'
import { placeDrawings } from './document/place-drawings.ts'
import { readAnchor } from './document/read-anchor.ts'
import { readRelativeSize } from './document/relative-size.ts'
import type { Box, Sides } from './figure.ts'
import type { DrawingAnchor, DrawingSurroundings, PlacedDrawing } from './placed-drawing.ts'
import { readAlternates, readGraphic } from './read-figures.ts'
import { readFlag, readPx } from './read-values.ts'
import { readVmlDrawings } from './vml/read-vml-drawings.ts'

/**
 * Reads what a run of text holds beside letters: `w:drawing`, `w:pict`, `w:object`, or alternates of
 * these. Several drawings may come of one, in the order in which they are painted.
 */
export function readDrawing(
  element: XmlElement,
  surroundings: DrawingSurroundings,
): PlacedDrawing[] {
  switch (element.name) {
    case 'w:drawing':
      return elements(element).flatMap(child => readFrame(child, surroundings))
    case 'w:pict':
    case 'w:object':
      return [
        ...readVmlDrawings(element, surroundings),
        ...elements(element).flatMap(child => readDrawing(child, surroundings)),
      ]
    case 'mc:AlternateContent':
      return readAlternates(element, surroundings, (alternate, own) =>
        elements(alternate).flatMap(child => readDrawing(child, own)),
      )
    default:
      return []
  }
}

function readFrame(frame: XmlElement, surroundings: DrawingSurroundings): PlacedDrawing[] {
  if (frame.name !== 'wp:inline' && frame.name !== 'wp:anchor') return []
  const properties = childElement(frame, 'wp:docPr')
  if (readFlag(properties?.attributes.hidden)) return []
  const size = childElement(frame, 'wp:extent')?.attributes
  const { width = readPx(size?.cx), height = readPx(size?.cy) } = readRelativeSize(
    frame,
    surroundings.page,
  )
  const box = uprightBox(width, height)
  const graphic = childElement(frame, 'a:graphic')
  const figures = readGraphic(graphic, surroundings, { box, depth: 0 })
  const turned = turnOf(graphic, box)
  // Files count the reach of a figure on its side from its box before it was turned: that says nothing of the turned one.
  const reach = isLying(turned.deg) ? undefined : readReach(frame)
  const stored = frame.name === 'wp:anchor' ? keepOff(readAnchor(frame), reach) : undefined
  const anchor =
    stored && isLying(turned.deg) && holdsPicture(graphic) ? asTurned(stored, box) : stored
  const [first, ...others] = placeDrawings(figures, turned, anchor, surroundings, reach)
  if (!first) return []
  const drawings = [withDescription(first, properties), ...others]
  const linkId = childElement(properties, 'a:hlinkClick')?.attributes['r:id']
  const link = surroundings.relationships.get(linkId ?? '')?.target
  return link ? drawings.map(drawing => ({ ...drawing, link })) : drawings
}

const holdsPicture = (graphic: XmlElement | undefined): boolean =>
  localChild(childElement(graphic, 'a:graphicData'), 'pic') !== undefined

/**
 * For a picture on its side, files give the place that its box had before it was turned. For shapes, it is that of the
 * turned box.
 */
function asTurned(anchor: DrawingAnchor, { width, height }: Box): DrawingAnchor {
  const { horizontal, vertical } = anchor
  const shift = (width - height) / 2
  return {
    ...anchor,
    horizontal: horizontal.align
      ? horizontal
      : { ...horizontal, offset: horizontal.offset + shift },
    vertical: vertical.align ? vertical : { ...vertical, offset: vertical.offset - shift },
  }
}

/** How far lines, shadows and corners reach beyond the frame. */
function readReach(frame: XmlElement): Sides {
  const { l, t, r, b } = childElement(frame, 'wp:effectExtent')?.attributes ?? {}
  const [left, top, right, bottom] = [l, t, r, b].map(side => Math.max(0, readPx(side)))
  return { left: left!, top: top!, right: right!, bottom: bottom! }
}

/** Keeps text away from what reaches out of the frame, too. */
function keepOff(anchor: DrawingAnchor, reach: Sides | undefined): DrawingAnchor {
  if (!reach) return anchor
  const { distance } = anchor
  return {
    ...anchor,
    distance: {
      left: distance.left + reach.left,
      top: distance.top + reach.top,
      right: distance.right + reach.right,
      bottom: distance.bottom + reach.bottom,
    },
  }
}

/** What a screen reader says of the drawing. */
function withDescription(
  drawing: PlacedDrawing,
  properties: XmlElement | undefined,
): PlacedDrawing {
  const alt = properties?.attributes.descr?.trim()
  const { node } = drawing
  if (!alt) return drawing
  const attrs: AttrsJson<'shape'> = { ...node.attrs, alt }
  return { ...drawing, node: { ...node, attrs } }
}

/** The frame, turned like the one figure or group that it holds. */
function turnOf(graphic: XmlElement | undefined, box: Box): Box {
  const data = childElement(graphic, 'a:graphicData')
  const figure = data && elements(data)[0]
  const properties = localChild(figure, 'spPr') ?? localChild(figure, 'grpSpPr')
  const turned = readBox(childElement(properties, 'a:xfrm'))
  return turned ? { ...box, deg: turned.deg } : box
}
