import { alignInset, mayOverlap, staysInText } from '../../own-attributes.ts'
import {
  childElement,
  childrenNamed,
  elements,
  ownText,
  type XmlElement,
} from '../../xml/xml-element.ts'
import type { DrawingAnchor, HorizontalOrigin, VerticalOrigin } from '../placed-drawing.ts'
import { readFlag, readInteger, readPx } from '../read-values.ts'

/* What a file has at the inner or outer side of pages changes sides with each of them. Here it stays as on the first. */

export const horizontalOrigins: ReadonlyMap<string, HorizontalOrigin> = new Map([
  ['page', 'page'],
  ['leftMargin', 'leftMargin'],
  ['rightMargin', 'rightMargin'],
  ['insideMargin', 'leftMargin'],
  ['outsideMargin', 'rightMargin'],
  ['margin', 'margin'],
  ['character', 'character'],
])

export const verticalOrigins: ReadonlyMap<string, VerticalOrigin> = new Map([
  ['page', 'page'],
  ['topMargin', 'topMargin'],
  ['bottomMargin', 'bottomMargin'],
  ['insideMargin', 'topMargin'],
  ['outsideMargin', 'bottomMargin'],
  ['margin', 'margin'],
  ['line', 'line'],
])

const horizontalAligns = new Map([
  ['left', 'left'],
  ['inside', 'left'],
  ['center', 'center'],
  ['right', 'right'],
  ['outside', 'right'],
] as const)

const verticalAligns = new Map([
  ['top', 'top'],
  ['inside', 'top'],
  ['center', 'center'],
  ['bottom', 'bottom'],
  ['outside', 'bottom'],
] as const)

/** Looks up a word from a file, which may be missing or unknown. */
export function lookUp<T>(table: ReadonlyMap<string, T>, word: string | undefined): T | undefined {
  return word === undefined ? undefined : table.get(word)
}

/** With any other word, text is on both sides. Only our readers of other formats write "roomy". */
const textSides = new Map([
  ['left', 'left'],
  ['right', 'right'],
  ['largest', 'largest'],
  ['roomy', 'roomy'],
] as const)

export const findTextSide = (word?: string) => lookUp(textSides, word)
export const findHorizontalAlign = (word?: string) => lookUp(horizontalAligns, word)
export const findVerticalAlign = (word?: string) => lookUp(verticalAligns, word)

/** Reads `wp:anchor`. */
export function readAnchor(anchor: XmlElement): DrawingAnchor {
  const { attributes } = anchor
  const isPlain = readFlag(attributes.simplePos)
  const point = childElement(anchor, 'wp:simplePos')?.attributes
  const wrap = elements(anchor).find(({ name }) => /^wp:wrap(?:Square|Tight|Through)$/.test(name))
  const overlapsText = childElement(anchor, 'wp:wrapNone') !== undefined
  const across = readPosition(anchor, 'wp:positionH')
  const down = readPosition(anchor, 'wp:positionV')
  return {
    horizontal: isPlain
      ? { from: 'page', offset: readPx(point?.x) }
      : {
          from: lookUp(horizontalOrigins, across.from) ?? 'column',
          offset: across.offset,
          align: findHorizontalAlign(across.align),
          inset: across.inset,
        },
    vertical: isPlain
      ? { from: 'page', offset: readPx(point?.y) }
      : {
          from: lookUp(verticalOrigins, down.from) ?? 'paragraph',
          offset: down.offset,
          align: findVerticalAlign(down.align),
          inset: down.inset,
        },
    overlapsText,
    flowsBeside: wrap !== undefined,
    textSide: findTextSide(wrap?.attributes.wrapText),
    // No text is before what it flows around, whatever the file says.
    behindText: overlapsText && readFlag(attributes.behindDoc),
    // Only our readers of other formats write these two, and `alignInset`.
    staysInText: staysInText in attributes,
    mayOverlap: mayOverlap in attributes,
    order: readInteger(attributes.relativeHeight),
    distance: {
      top: readPx(attributes.distT),
      right: readPx(attributes.distR),
      bottom: readPx(attributes.distB),
      left: readPx(attributes.distL),
    },
  }
}

/**
 * A position in percent has one in EMU beside it, among the alternates. That may count from another part of the page, so
 * it is taken as a whole.
 */
function readPosition(anchor: XmlElement, name: string) {
  const alternates = childrenNamed(anchor, 'mc:AlternateContent')
    .flatMap(elements)
    .flatMap(elements)
  const positions = [...elements(anchor), ...alternates].filter(element => element.name === name)
  const isPlain = (position: XmlElement) =>
    ['wp:posOffset', 'wp:align'].some(part => childElement(position, part))
  const position = positions.find(isPlain) ?? positions[0]
  const inset = position?.attributes[alignInset]
  const text = (part: string) => {
    const found = childElement(position, part)
    return found && ownText(found).trim()
  }
  return {
    from: position?.attributes.relativeFrom,
    offset: readPx(text('wp:posOffset')),
    align: text('wp:align'),
    inset: inset ? readPx(inset) : undefined,
  }
}
