import { type GrowingSides, growingSides } from '../../growing-box.ts'
import { makeElement } from '../../xml/make-element.ts'
import { childElement, isElement, type XmlElement } from '../../xml/xml-element.ts'
import { readPt, readShare } from '../lengths.ts'
import type { OdfStyles, Properties } from '../odf-styles.ts'
import { pageWidth, textWidth } from './page-size.ts'

/** pt; nothing that is smaller is drawn at all */
const leastSize = 1
/** share that lengths of the same file differ by */
const rounding = 0.02

/**
 * A frame that grows with its text has only the size that it has at least. It is measured when its text is read, so its
 * box says which of its sides grow.
 */
export function withLeastSize(frame: XmlElement, styles: OdfStyles): XmlElement {
  if (frame.name === 'draw:g') {
    const find = (child: XmlElement | string) =>
      isElement(child) ? withLeastSize(child, styles) : child
    return { ...frame, children: frame.children.map(find) }
  }
  const { attributes } = frame
  const look = styles.propertiesOf('graphic', attributes['draw:style-name'])
  if (growsWithText(frame, look)) {
    const height = `${Math.max(leastSize, leastHeight(look) ?? readPt(attributes['svg:height']) ?? 0)}pt`
    return { ...frame, attributes: { ...attributes, 'svg:height': height, [growingSides]: 'down' } }
  }
  const box = childElement(frame, 'draw:text-box')
  if (!box) return frame
  const least = box.attributes['fo:min-height']
  // A text that goes on in the next frame needs no more room in this one.
  if (box.attributes['draw:chain-next-name']) {
    return { ...frame, attributes: { 'svg:height': least ?? `${leastSize}pt`, ...attributes } }
  }
  const isFixed = attributes['svg:height'] !== undefined && least === undefined
  const growsDown = !isFixed || look.get('draw:auto-grow-height') === 'true'
  const growsAcross = attributes['svg:width'] === undefined
  if (!growsDown && !growsAcross) return frame
  const sizeOf = (...lengths: (string | undefined)[]) =>
    `${Math.max(leastSize, ...lengths.map(length => readPt(length) ?? 0))}pt`
  const sides: GrowingSides = growsDown && growsAcross ? 'both' : growsDown ? 'down' : 'across'
  const growing = { [growingSides]: sides }
  return {
    ...frame,
    attributes: {
      ...attributes,
      'svg:width': attributes['svg:width'] ?? sizeOf(box.attributes['fo:min-width']),
      'svg:height': sizeOf(attributes['svg:height'], least),
    },
    children: frame.children.map(child =>
      child === box ? { ...box, attributes: { ...box.attributes, ...growing } } : child,
    ),
  }
}

/** pt that the box of a text keeps without it; undefined where its style says nothing of it */
function leastHeight(look: Properties): number | undefined {
  const least = readPt(look.get('fo:min-height'))
  const padding = (side: string) =>
    readPt(look.get(`frame:padding-${side}`) ?? look.get('frame:padding')) ?? 0
  return least === undefined ? undefined : least + padding('top') + padding('bottom')
}

/** Boxes of other programs become shapes, which may have next to no height of their own. */
function growsWithText(shape: XmlElement, look: Properties): boolean {
  const type = childElement(shape, 'draw:enhanced-geometry')?.attributes['draw:type']
  const isBox = shape.name === 'draw:custom-shape' && /^(?:ooxml-rect|rectangle)$/.test(type ?? '')
  return isBox && look.get('draw:auto-grow-height') === 'true'
}

/**
 * A frame may have a share of the room between the margins. Office programs write the same length beside that, scripts
 * the picture's own size, which may be wider than the page. Shapes beside the text have a share of the whole page.
 */
export function withSharedSize(frame: XmlElement, styles: OdfStyles): XmlElement {
  const { attributes } = frame
  const share = readShare(attributes['style:rel-width'])
  const width = readPt(attributes['svg:width'])
  const height = readPt(attributes['svg:height'])
  if (!share || !width || !height) return frame
  const isShape = frame.name !== 'draw:frame'
  if (isShape && attributes['text:anchor-type'] === 'as-char') return frame
  const scale = (share * (isShape ? pageWidth(styles) : textWidth(styles))) / 20 / width
  // In a cell, the room is narrower.
  if (Math.abs(scale - 1) < rounding || (scale > 1 && !isShape)) return frame
  const isScaled = /^scale/.test(attributes['style:rel-height'] ?? '')
  const size = {
    'svg:width': `${width * scale}pt`,
    'svg:height': `${isScaled ? height * scale : height}pt`,
  }
  return { ...frame, attributes: { ...attributes, ...size } }
}

/** `room` is the `wps:bodyPr` of a frame with this text. */
export function withGrowth(room: XmlElement, { attributes }: XmlElement): XmlElement {
  const sides = attributes[growingSides]
  if (!sides) return room
  return {
    ...room,
    children: [...room.children, makeElement('a:spAutoFit', { [growingSides]: sides })],
  }
}
