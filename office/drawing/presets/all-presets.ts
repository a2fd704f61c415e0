import { addPresetShapes } from './preset-shapes.ts'
import { rarePresetTexts } from './rare-preset-texts.ts'

// For whoever can't wait for an outline: the readers of files, and engines whose documents are changed.
addPresetShapes(rarePresetTexts)

export { getPresetShape, presetNames, readPresetText } from './preset-shapes.ts'
