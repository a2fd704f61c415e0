import { emuFromPx } from '../../../drawing/units.ts'
import type { SetText } from '../../../fitting/fittable-text.ts'
import { makeElement } from '../../../xml/make-element.ts'
import { replaceChildren } from '../../../xml/replace-children.ts'
import { childElement, childrenNamed, type XmlElement } from '../../../xml/xml-element.ts'
import type { Place } from '../place.ts'
import { readWritten, roomIn, setWritten } from './written-text.ts'

type Alignment = 'l' | 'ctr' | 'r'

/** By `draw:textarea-horizontal-align`. All other words have the text fill its shape. */
export const blockSides: ReadonlyMap<string, Alignment> = new Map([
  ['left', 'l'],
  ['center', 'ctr'],
  ['right', 'r'],
])

/** px that lines may be wider than they are measured */
const tolerance = 3

/** px that a text needs to have none of these lines broken */
export const widthOfLongest = (lines: SetText['lines']): number =>
  lines.reduce((most, line) => Math.max(most, line.width), 0) + tolerance

/**
 * A text that is narrower than its shape stands in it as one block, at the side that the shape names
 * (`draw:textarea-horizontal-align`). Within the block, each paragraph keeps its own alignment; a single line fills the
 * block anyway. `findPlace` gives the part of the shape that is free for text.
 */
export function placeLines(
  body: XmlElement,
  side: string | undefined,
  findPlace: () => Place,
): XmlElement {
  const algn = blockSides.get(side ?? '')
  const paragraphs = childrenNamed(body, 'a:p').map(paragraph => childElement(paragraph, 'a:pPr'))
  if (!algn || paragraphs.every(look => !look || look.attributes.algn === algn)) return body
  // Texts with hanging lines, as lists have them, keep the whole width of their shape.
  if (paragraphs.some(look => Number(look?.attributes.indent ?? 0) < 0)) return body
  const room = roomIn(body, findPlace())
  if (!room) return body
  const settings = childElement(body, 'a:bodyPr')!
  const isWrapped = settings.attributes.wrap !== 'none'
  const { lines } = setWritten(readWritten(body), isWrapped ? room.width : Number.MAX_SAFE_INTEGER)
  const spare = emuFromPx(room.width - widthOfLongest(lines))
  if (lines.length === 1 || (!isWrapped && spare <= 0)) return alignAll(body, algn)
  if (spare <= 0) return body
  const placed = narrowRoom(settings, algn, spare)
  return { ...body, children: body.children.map(child => (child === settings ? placed : child)) }
}

/** Widens the insets of an `a:bodyPr` by `spare` EMU in all, so that the narrower rest stands at the side of `algn`. */
export function narrowRoom(room: XmlElement, algn: Alignment, spare: number): XmlElement {
  const before = { l: 0, ctr: 0.5, r: 1 }[algn] * spare
  const { lIns = 0, rIns = 0 } = room.attributes
  const insets = {
    lIns: Math.round(Number(lIns) + before),
    rIns: Math.round(Number(rIns) + spare - before),
  }
  return makeElement(room.name, { ...room.attributes, ...insets }, room.children)
}

function alignAll(part: XmlElement, algn: string): XmlElement {
  if (part.name === 'a:pPr') {
    return makeElement(part.name, { ...part.attributes, algn }, part.children)
  }
  const isAround = part.name === 'a:p' || part.name === 'p:txBody'
  return isAround ? replaceChildren(part, child => alignAll(child, algn)) : part
}
