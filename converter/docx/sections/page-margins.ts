import { pxFromTwips } from '../../drawing/units.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { readTwips } from '../property-values.ts'
import { readPaper } from './paper.ts'

/** Twips, where a section doesn't say them */
const usualMargins = {
  left: 1440,
  right: 1440,
  top: 1440,
  bottom: 1440,
  header: 720,
  footer: 720,
  gutter: 0,
}

type MarginSide = keyof typeof usualMargins

export type TextSide = 'left' | 'top' | 'right' | 'bottom'

/** Twips between the paper's edge and the text. Where pages are bound, they are wider by the gutter. */
export function roomBeside(
  side: TextSide,
  section: XmlElement | undefined,
  { gutterSide }: { readonly gutterSide: 'left' | 'top' },
): number {
  return marginOf(section, side) + (side === gutterSide ? marginOf(section, 'gutter') : 0)
}

/** Twips */
function marginOf(section: XmlElement | undefined, side: MarginSide): number {
  return Math.abs(ownMargin(section, side) ?? usualMargins[side])
}

/** Whether the margin keeps its size, however high the header or footer in it is. */
export function isExactMargin(section: XmlElement | undefined, side: 'top' | 'bottom'): boolean {
  return (ownMargin(section, side) ?? 0) < 0
}

function ownMargin(section: XmlElement | undefined, side: MarginSide): number | undefined {
  return readTwips(childElement(section, 'w:pgMar')?.attributes[`w:${side}`])
}

/**
 * px between the paper's edge and a section's headers or footers. Like the margins, it takes up the difference to the usual
 * paper: those that reach into the text leave it the room that the file has for it.
 */
export function distanceOf(section: XmlElement | undefined, type: 'header' | 'footer'): number {
  const { extra } = readPaper(section)
  return pxFromTwips(Math.max(0, marginOf(section, type) + extra.height / 2))
}

/** Spreads `extra` over both margins and leaves at least a third of the paper to the text. */
export function fitMargins(
  before: number,
  after: number,
  extra: number,
  paper: number,
): [before: number, after: number] {
  const first = Math.max(0, before + extra / 2)
  const second = Math.max(0, after + extra / 2)
  const scale = Math.min(1, (paper * 2) / 3 / Math.max(first + second, 1))
  return [first * scale, second * scale]
}
