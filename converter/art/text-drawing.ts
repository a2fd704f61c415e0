import type { DrawingAnchor } from '../drawing/placed-drawing.ts'
import { unitsFromShare } from '../drawing/units.ts'
import { alignInset, mayOverlap, staysInText } from '../own-attributes.ts'
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import { pictureElement } from './paint-elements.ts'

/** Where a drawing stands across or down the page, with the words of modern files. */
export interface AnchorSide {
  readonly from: string
  /** wins over the offset */
  readonly align: string | undefined
  /** EMU */
  readonly offset: number
  /** EMU by which the room in which it is aligned ends before its right or lower edge */
  readonly inset?: number
}

/** How text keeps out of the way of a drawing, by the names of modern files */
export type TextWrap = 'Square' | 'Tight' | 'Through' | 'TopAndBottom' | 'None'

export type TextSide = NonNullable<DrawingAnchor['textSide']>

export interface TextAnchor {
  readonly horizontal: AnchorSide
  readonly vertical: AnchorSide
  readonly wrap: TextWrap
  /** Undefined where text stands at both sides, or at none. */
  readonly textSide: TextSide | undefined
  readonly isBehindText: boolean
  /** It can't stand in the margin below the text. */
  readonly isKeptInText?: boolean
  /** It stays at its place, whatever else is there. */
  readonly mayOverlap?: boolean
  readonly order: number
  /** EMU kept free around the drawing */
  readonly distance: Readonly<Record<'top' | 'right' | 'bottom' | 'left', number>>
}

/**
 * `w:drawing`: a shape, picture or group among the text, with its size in EMU. Without an anchor it stands
 * in its line like a letter.
 */
export function textDrawing(
  figure: XmlElement,
  { width, height }: { readonly width: number; readonly height: number },
  anchor?: TextAnchor,
): XmlElement {
  const content = [
    makeElement('wp:extent', { cx: Math.round(width), cy: Math.round(height) }),
    makeElement('a:graphic', {}, [makeElement('a:graphicData', {}, [figure])]),
  ]
  if (!anchor) return makeElement('w:drawing', {}, [makeElement('wp:inline', {}, content)])
  const { horizontal, vertical, wrap, textSide, isBehindText, order, distance } = anchor
  const attributes = {
    behindDoc: isBehindText ? 1 : 0,
    relativeHeight: order,
    distT: distance.top,
    distB: distance.bottom,
    distL: distance.left,
    distR: distance.right,
    [staysInText]: anchor.isKeptInText ? 1 : undefined,
    [mayOverlap]: anchor.mayOverlap ? 1 : undefined,
  }
  const frame = makeElement('wp:anchor', attributes, [
    sideElement('wp:positionH', horizontal),
    sideElement('wp:positionV', vertical),
    makeElement(`wp:wrap${wrap}`, { wrapText: textSide }),
    ...content,
  ])
  return makeElement('w:drawing', {}, [frame])
}

/** A picture in a line, by the id of its relationship. `crop` has the shares that are cut away at its four sides. */
export function linePicture(
  id: string,
  size: { readonly width: number; readonly height: number },
  crop: Readonly<Partial<Record<'l' | 't' | 'r' | 'b', number>>> = {},
): XmlElement {
  const cut = Object.entries(crop).map(([side, share]) => [side, unitsFromShare(share)])
  const picture = pictureElement('pic:blipFill', id, [
    makeElement('a:srcRect', Object.fromEntries(cut)),
  ])
  return textDrawing(makeElement('pic:pic', {}, [picture]), size)
}

function sideElement(name: string, { from, align, offset, inset }: AnchorSide): XmlElement {
  const place = align
    ? makeElement('wp:align', {}, [align])
    : makeElement('wp:posOffset', {}, [String(Math.round(offset))])
  const attributes = { relativeFrom: from, [alignInset]: (align && inset) || undefined }
  return makeElement(name, attributes, [place])
}
