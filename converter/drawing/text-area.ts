import type { Size } from '#common/size.ts'
import { DrawingGeometryInfo } from '#office/drawing/geometry/drawing-geometry-info.ts'
import { outlineConfig } from './document/drawing-config.ts'
import type { Box, Outline } from './figure.ts'

/** px that an outline leaves for text within its box */
export function textArea({ width, height }: Box, outline: Outline): Size {
  if (outline.type === 'rect') return { width, height }
  const config = { schema: 'shape', width, height, ...outlineConfig(outline) }
  const { w, h } = DrawingGeometryInfo.createFromShape(config)!.getTextRect()
  return { width: w, height: h }
}
