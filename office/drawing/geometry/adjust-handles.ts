import {
  type AdjustHandler,
  adjustHandleHandlers,
  type PlaceHandle,
} from './adjust-handle-handlers.ts'
import { createGuideData, type GeometryData } from './guides.ts'
import type { HandlePosition, PresetShapeDefinition } from './shape-definition.ts'

/** A point of a shape that can be dragged to change its form. */
export interface AdjustHandle extends HandlePosition {
  readonly handler: (x: number, y: number, data: GeometryData) => void
}

const keepShape: AdjustHandler = () => {}

export function getAdjustHandles(shape: PresetShapeDefinition): AdjustHandle[] {
  const handlers = adjustHandleHandlers.get(shape.name) ?? []
  return shape._getAdjustHandles().map(({ pos }, index) => {
    const handler = handlers[index] ?? keepShape
    const place: PlaceHandle = data => {
      const moved = createGuideData(data)
      shape.updateShapeGuides(moved)
      return pos(moved)
    }
    return { pos, handler: (x, y, data) => handler(x, y, data, place) }
  })
}
