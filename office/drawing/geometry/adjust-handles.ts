import { adjustHandleHandlers } from './adjust-handle-handlers.ts'
import type { GeometryData } from './guides.ts'
import type { HandlePosition, PresetShapeDefinition } from './shape-definition.ts'

/** Writes the adjust values that put the handle at (x, y). The caller then works the guides out anew. */
export type AdjustHandler = (x: number, y: number, data: GeometryData) => void

/** A point of a shape that can be dragged to change its form. */
export interface AdjustHandle extends HandlePosition {
  readonly handler: AdjustHandler
}

const keepShape: AdjustHandler = () => {}

export function getAdjustHandles(shape: PresetShapeDefinition): AdjustHandle[] {
  const handlers = adjustHandleHandlers.get(shape.name) ?? []
  return shape._getAdjustHandles().map(({ pos }, index) => ({
    pos,
    handler: handlers[index] ?? keepShape,
  }))
}
