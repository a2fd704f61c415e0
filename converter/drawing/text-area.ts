import type { Size } from '#common/size.ts'
import { DrawingGeometryInfo } from '#office/drawing/geometry/drawing-geometry-info.ts'
import { outlineConfig } from './document/drawing-config.ts'
import type { Box, Outline, Sides } from './figure.ts'

/** px that an outline leaves for text within its box */
export function textArea(box: Box, outline: Outline): Size {
  const { left, top, right, bottom } = textInsets(box, outline)
  return { width: box.width - left - right, height: box.height - top - bottom }
}

/** px that an outline keeps text away from the sides of its box. They are mirrored with it. */
export function textInsets({ width, height, flipH, flipV }: Box, outline: Outline): Sides {
  if (outline.type === 'rect') return { left: 0, top: 0, right: 0, bottom: 0 }
  const config = { schema: 'shape', width, height, ...outlineConfig(outline) }
  const { l, t, r, b } = DrawingGeometryInfo.createFromShape(config)!.getTextRect()
  const [left, right] = flipH ? [width - r, l] : [l, width - r]
  const [top, bottom] = flipV ? [height - b, t] : [t, height - b]
  return { left, top, right, bottom }
}
