import { loadPatiently } from '#common/load-patiently.ts'
import { readAtOnce } from '#common/read-at-once.ts'
import {
  addPresetShapes,
  readPresetRows,
  readRarePresetsBy,
} from '#office/drawing/presets/preset-shapes.ts'
import rarePresetsUrl from '#office/drawing/presets/rare-presets.txt?url'
import extraPresetsUrl from './extra-presets.txt?url'

/*
 * Most texts and sheets have no other shapes than boxes, lines and the like. The outlines of all others come when the first
 * one is met, for which its reader can't wait.
 */

readRarePresetsBy(() => readRows(rarePresetsUrl))

/** Decks mostly have some of the rarer ones. To be awaited before one is read. */
export async function loadRarePresets(): Promise<void> {
  try {
    const response = await loadPatiently(() => fetch(rarePresetsUrl))
    if (response.ok) addPresetShapes(await response.text())
  } catch {
    // They are asked for again with the first such shape.
  }
}

let extraPresets: ReadonlyMap<string, string> | undefined

/**
 * Preset shapes of office files that the shapes of drawings lack, in the notation of the preset table.
 * They have no handles: nothing drags them.
 */
export function findExtraPreset(name: string): string | undefined {
  extraPresets ??= readPresetRows(readRows(extraPresetsUrl))
  return extraPresets.get(name)
}

/** None where they can't be had: boxes stand for the shapes. */
function readRows(url: string): string {
  try {
    return readAtOnce(url)
  } catch (error) {
    console.warn('The outlines of rarer shapes are missing.', error)
    return ''
  }
}
