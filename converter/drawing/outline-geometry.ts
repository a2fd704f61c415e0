import type { Size } from '#common/size.ts'
import { DrawingGeometryInfo } from '#office/drawing/geometry/drawing-geometry-info.ts'
import { outlineConfig } from './document/drawing-config.ts'
import type { Outline } from './figure.ts'

/** What the engine makes of an outline in a box of that size. */
export function outlineGeometry(outline: Outline, { width, height }: Size): DrawingGeometryInfo {
  const config = { schema: 'shape', width, height, ...outlineConfig(outline) }
  // Only a config without a schema has no geometry.
  return DrawingGeometryInfo.createFromShape(config)!
}
