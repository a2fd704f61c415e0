import { childElement, type XmlElement } from '../xml/xml-element.ts'
import type { ColorSource } from './color/read-color.ts'
import { type Fill, isPicture } from './figure.ts'
import { findFill, readPaint } from './read-fill.ts'

/** of a paint that hides what is below it: rounding leaves mixed colours a little below 1 */
const leastOpacity = 0.99

/**
 * A shape's effects may lay colours over its fill (`a:fillOverlay`). Little is seen of a texture below them, so they take
 * its place. All other fills stay as they are.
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
