import { readAtOnce } from '#common/waiting/read-at-once.ts'
import { readPresetRows, readRarePresetsBy } from '#office/drawing/presets/preset-shapes.ts'
import rarePresetsUrl from '#office/drawing/presets/rare-presets.txt?url'
import extraPresetsUrl from './extra-presets.txt?url'

/*
 * Most texts and sheets have no other shapes than boxes, lines and the like. The outlines of all others come when the first
 * one is met, for which its reader can't wait.
 */

readRarePresetsBy(() => readRows(rarePresetsUrl))

let extraPresets: ReadonlyMap<string, string> | undefined

/**
 * Preset shapes of office files for which the engine has no shape type, in the notation of its table of presets
 * (`preset-notation.ts`). They have no handles: nothing drags them.
 */
export function findExtraPreset(name: string): string | undefined {
  extraPresets ??= readPresetRows(readRows(extraPresetsUrl))
  return extraPresets.get(name)
}

/** Empty where the file can't be read: then boxes stand for the shapes. */
function readRows(url: string): string {
  try {
    return readAtOnce(url)
  } catch (error) {
    console.warn('The outlines of rarer shapes are missing.', error)
    return ''
  }
}
