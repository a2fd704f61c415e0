import type { Size } from '#common/size.ts'
import type { Box, Outline, Sides } from './figure.ts'
import { outlineGeometry } from './outline-geometry.ts'

/** px that an outline leaves for text within its box */
export function textArea(box: Box, outline: Outline): Size {
  const { left, top, right, bottom } = textInsets(box, outline)
  return { width: box.width - left - right, height: box.height - top - bottom }
}

/** px that an outline keeps text away from the sides of its box. In a mirrored shape, the sides are, too. */
export function textInsets({ width, height, flipH, flipV }: Box, outline: Outline): Sides {
  if (outline.type === 'rect') return { left: 0, top: 0, right: 0, bottom: 0 }
  const { l, t, r, b } = outlineGeometry(outline, { width, height }).getTextRect()
  const [left, right] = flipH ? [width - r, l] : [l, width - r]
  const [top, bottom] = flipV ? [height - b, t] : [t, height - b]
  return { left, top, right, bottom }
}
