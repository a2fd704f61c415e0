/*
 * Times how long all presets take to be created and drawn, each round at a width that no earlier
 * round had.
 */
import { bench } from 'vitest'
import { DrawingGeometryInfo } from '#office/drawing/geometry/drawing-geometry-info.ts'
import { shapeTypeOfPreset } from '#office/drawing/geometry/shape-types.ts'
import { presetNames } from './all-presets.ts'

const types = presetNames.map(shapeTypeOfPreset)
let width = 100

bench('all 158 shapes at a new size', () => {
  width += 1
  for (const type of types)
    DrawingGeometryInfo.createFromShape({ schema: 'shape', type, width })!.drawPathAttrs()
})
