/*
 * Builds colour elements for writing: the fill wraps what `makeColor` returns, which can also be
 * used alone.
 */
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { unitsFromShare } from '../units.ts'

/** `a:solidFill`, as modern files write it. `color` is "rrggbb". */
export function solidFill(color: string, opacity = 1): XmlElement {
  return makeElement('a:solidFill', {}, [makeColor(color, opacity)])
}

export function makeColor(color: string, opacity = 1): XmlElement {
  const alpha = makeElement('a:alpha', { val: unitsFromShare(opacity) })
  // Without `a:alpha` a colour counts as opaque, so full opacity needs none.
  return makeElement('a:srgbClr', { val: color }, opacity < 1 ? [alpha] : [])
}
