import { type GrowingSides, growingSides } from '../../own-attributes.ts'
import { makeElement } from '../../xml/make-element.ts'
import { replaceChildren } from '../../xml/replace-children.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { readPt, readShare, twipsPerPt } from '../lengths.ts'
import type { OdfStyles } from '../odf-styles.ts'
import type { Properties } from '../properties.ts'
import { sideOf } from '../side-of.ts'
import { pageWidth, textWidth } from './page-size.ts'

/** pt; nothing that is smaller is drawn at all */
const leastSize = 1
/** Lengths that mean the same may differ by this share. */
const rounding = 0.02

/**
 * A frame that grows with its text has only the size that it has at least. It is measured when its text is read, so its
 * box says which of its sides grow.
 */
export function withLeastSize(frame: XmlElement, styles: OdfStyles): XmlElement {
  if (frame.name === 'draw:g') return replaceChildren(frame, child => withLeastSize(child, styles))
  const look = styles.propertiesOf('graphic', frame.attributes['draw:style-name'])
  if (growsWithText(frame, look)) return withLeastHeight(frame, look)
  const box = childElement(frame, 'draw:text-box')
  return box ? withBoxSize(frame, box, look) : frame
}

function withLeastHeight(shape: XmlElement, look: Properties): XmlElement {
  const { attributes } = shape
  const height = Math.max(leastSize, leastHeight(look) ?? readPt(attributes['svg:height']) ?? 0)
  return {
    ...shape,
    attributes: { ...attributes, 'svg:height': `${height}pt`, [growingSides]: 'down' },
  }
}

function withBoxSize(frame: XmlElement, box: XmlElement, look: Properties): XmlElement {
  const { attributes } = frame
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
  const sized = replaceChildren(frame, child =>
    child === box ? { ...box, attributes: { ...box.attributes, ...growing } } : child,
  )
  return {
    ...sized,
    attributes: {
      ...attributes,
      'svg:width': attributes['svg:width'] ?? sizeOf(box.attributes['fo:min-width']),
      'svg:height': sizeOf(attributes['svg:height'], least),
    },
  }
}

/** pt that a box has without any text. Undefined where its style says nothing of it. */
function leastHeight(look: Properties): number | undefined {
  const least = readPt(look.get('fo:min-height'))
  const padding = (side: string) => readPt(sideOf(look, 'frame:padding', side)) ?? 0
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
  const room = (isShape ? pageWidth(styles) : textWidth(styles)) / twipsPerPt
  const scale = (share * room) / width
  // A frame in a cell has a share of the cell, which is narrower than the page's text: so frames never get wider.
  if (Math.abs(scale - 1) < rounding || (scale > 1 && !isShape)) return frame
  const isScaled = /^scale/.test(attributes['style:rel-height'] ?? '')
  const size = {
    'svg:width': `${width * scale}pt`,
    'svg:height': `${isScaled ? height * scale : height}pt`,
  }
  return { ...frame, attributes: { ...attributes, ...size } }
}

/** Has `room`, a `wps:bodyPr`, say which sides grow. `source` is the box or shape that `withLeastSize` marked. */
export function withGrowth(room: XmlElement, source: XmlElement): XmlElement {
  const sides = source.attributes[growingSides]
  if (!sides) return room
  return {
    ...room,
    children: [...room.children, makeElement('a:spAutoFit', { [growingSides]: sides })],
  }
}
