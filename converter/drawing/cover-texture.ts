import { childElement, type XmlElement } from '../xml/xml-element.ts'
import type { ColorSource } from './color/read-color.ts'
import { type Fill, isPicture } from './figure.ts'
import { findFill, readPaint } from './read-fill.ts'

/** of a paint that hides what is below it: rounding leaves mixed colours a little below 1 */
const leastOpacity = 0.99

/**
 * The fill with the colours that `a:fillOverlay` among a shape's effects lays over it. Under them, little is seen of a
 * texture: they are drawn alone.
 */
export function coverTexture(
  fill: Fill,
  effects: XmlElement | undefined,
  source: ColorSource,
): Fill {
  if (!isPicture(fill) || !fill.tiles) return fill
  const overlay = childElement(effects, 'a:fillOverlay')
  if (!/^(?:over|mult)$/.test(overlay?.attributes.blend ?? '')) return fill
  const paint = readPaint(findFill(overlay), source)
  // The texture shows through transparent colours. Without it, what is behind the shape would.
  return paint && paint.opacity > leastOpacity ? paint : fill
}
