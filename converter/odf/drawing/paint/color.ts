/*
 * Builds colour elements from a colour and an opacity, with solidFill wrapping what makeColor
 * returns.
 */
import { unitsFromShare } from '../../../drawing/units.ts'
import { makeElement } from '../../../xml/make-element.ts'
import type { XmlElement } from '../../../xml/xml-element.ts'

export function solidFill(color: string, opacity = 1): XmlElement {
  return makeElement('a:solidFill', {}, [makeColor(color, opacity)])
}

export function makeColor(color: string, opacity = 1): XmlElement {
  const alpha = makeElement('a:alpha', { val: unitsFromShare(opacity) })
  // The alpha child is added only below full opacity: 0.5 gets one, 1 leaves the colour without
  // children.
  return makeElement('a:srgbClr', { val: color }, opacity < 1 ? [alpha] : [])
}

export const clampShare = (share: number) => Math.min(1, Math.max(0, share))
