import type { Point } from '../math/point.ts'
import { createGuideData, type GeometryData } from './guides.ts'
import type { HandlePosition, PresetShapeDefinition } from './shape-definition.ts'

/** Gives a handle's place for these adjust values. The guides in the data may still be those for others. */
export type PlaceHandle = (data: Readonly<GeometryData>) => Point

/** Writes the adjust values that put the handle at (x, y). The caller then works the guides out anew. */
export type AdjustHandler = (x: number, y: number, data: GeometryData, place: PlaceHandle) => void

/** A point of a shape that can be dragged to change its form. */
export interface AdjustHandle extends HandlePosition {
  readonly handler: (x: number, y: number, data: GeometryData) => void
}

/** By preset name, in the order of its handles. Dragging the handles of shapes that aren't here does nothing. */
const handlers = new Map<string, readonly AdjustHandler[]>()

/** For engines whose documents are changed (`adjust-handle-handlers.ts`). */
export function addAdjustHandlers(added: ReadonlyMap<string, readonly AdjustHandler[]>): void {
  for (const [name, list] of added) handlers.set(name, list)
}

export function getAdjustHandles(shape: PresetShapeDefinition): AdjustHandle[] {
  return shape._getAdjustHandles().map(({ pos }, index) => {
    const place: PlaceHandle = data => {
      const moved = createGuideData(data)
      shape.updateShapeGuides(moved)
      return pos(moved)
    }
    return { pos, handler: (x, y, data) => handlers.get(shape.name)?.[index]?.(x, y, data, place) }
  })
}
