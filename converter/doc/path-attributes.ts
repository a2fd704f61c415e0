import type { ShapeOptions } from '../art/shape-options.ts'
import { readShapePath } from '../art/shape-path.ts'

/** The attributes of a shape that has an outline of its own. */
export function pathAttributes(options: ShapeOptions): Record<string, string> {
  const outline = readShapePath(options)
  if (!outline) return {}
  const { left, top, width, height } = outline.space
  return {
    path: outline.path,
    coordorigin: `${left},${top}`,
    coordsize: `${width},${height}`,
  }
}
