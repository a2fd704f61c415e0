import { addPresetShapes } from './preset-shapes.ts'
import rarePresets from './rare-presets.txt?raw'

// Has the outlines of rare shapes, too. Pages load it with the first document that needs one. Engines that change documents
// have it at once, as any shape may be drawn there, and so have readers of presentations, most of which have such shapes.
addPresetShapes(rarePresets)

export { getPresetShape, presetNames } from './preset-shapes.ts'
