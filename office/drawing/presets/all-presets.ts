import { addPresetShapes } from './preset-shapes.ts'
import rarePresets from './rare-presets.txt?raw'

// For whoever can't wait for an outline: engines whose documents are changed, and readers of slides.
addPresetShapes(rarePresets)

export { getPresetShape, presetNames } from './preset-shapes.ts'
