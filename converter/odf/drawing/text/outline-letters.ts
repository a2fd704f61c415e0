import { solidFill } from '../../../drawing/color/solid-fill.ts'
import { emuFromPt } from '../../../drawing/units.ts'
import { makeElement } from '../../../xml/make-element.ts'
import { childElement, elements, type XmlElement } from '../../../xml/xml-element.ts'
import type { Properties } from '../../properties.ts'

const thinLine = emuFromPt(0.5)

/**
 * Letters seen by their edges are white inside, with a line in their own colour. `look` is `a:rPr` or the like.
 * Charts must not have it: without the line, which they don't draw, white letters would be lost.
 */
export function outlineLetters(look: XmlElement, properties: Properties): XmlElement {
  const fill = childElement(look, 'a:solidFill')
  const color = childElement(fill, 'a:srgbClr')?.attributes.val
  if (!color || !isOutlined(properties, color)) return look
  const line = solidFill(color)
  const others = elements(look).filter(child => child !== fill)
  return makeElement(look.name, look.attributes, [
    makeElement('a:ln', { w: thinLine }, [line]),
    solidFill('ffffff'),
    ...others,
    childElement(look, 'a:uFill') ? undefined : makeElement('a:uFill', {}, [line]),
  ])
}

/** Raised and sunken letters have a shade at their edges; only black ones turn white. */
function isOutlined(properties: Properties, color: string): boolean {
  if (properties.get('style:text-outline') === 'true') return true
  return color === '000000' && (properties.get('style:font-relief') ?? 'none') !== 'none'
}
