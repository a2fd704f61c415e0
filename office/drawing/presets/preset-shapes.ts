import {
  compilePoint,
  compileShapeDefinition,
  type PresetShapeDefinition,
} from '#office/drawing/geometry/shape-definition.ts'
import { readPresetHandles, readPresetText } from './preset-notation.ts'
import { presetTexts } from './preset-texts.ts'
import { type RarePresetName, rarePresetNames } from './rare-preset-names.ts'

export type PresetName = keyof typeof presetTexts | RarePresetName

/** The texts of all shapes that are loaded. The page loads the rare ones (`all-presets.ts`) only when it needs one. */
const texts = new Map<string, string>(Object.entries(presetTexts))

const rareNames: ReadonlySet<string> = new Set(rarePresetNames)
let readRarePresets: (() => string) | undefined

/** Compiled on first use: most documents draw a handful of the shapes. */
const compiled = new Map<string, PresetShapeDefinition>()

export const presetNames: readonly PresetName[] = [
  ...(Object.keys(presetTexts) as (keyof typeof presetTexts)[]),
  ...rarePresetNames,
]

/** Takes the rows of a table (`rare-presets.txt`). */
export function addPresetShapes(rows: string): void {
  for (const [name, text] of readPresetRows(rows)) texts.set(name, text)
}

/** For workers, which can't wait for a module: `read` gives the rows of the rare shapes when the first of them is met. */
export function readRarePresetsBy(read: () => string): void {
  readRarePresets = read
}

/** The texts of the presets by name. Each row of the table is a name, a space and such a text. */
export const readPresetRows = (rows: string): ReadonlyMap<string, string> =>
  new Map(Array.from(rows.matchAll(/^(\w+) (.+)$/gm), ([, name, text]) => [name!, text!]))

function findText(name: string): string | undefined {
  const text = texts.get(name)
  if (text !== undefined || !readRarePresets || !rareNames.has(name)) return text
  addPresetShapes(readRarePresets())
  readRarePresets = undefined
  return texts.get(name)
}

/** The preset of exactly this name, if it is there. */
export function getPresetShape(name: string): PresetShapeDefinition | undefined {
  const text = findText(name)
  if (text === undefined) return undefined
  let preset = compiled.get(name)
  if (!preset) {
    preset = compilePreset(name, text)
    compiled.set(name, preset)
  }
  return preset
}

function compilePreset(name: string, text: string): PresetShapeDefinition {
  const positions = readPresetHandles(text).map(point => ({ pos: compilePoint(point) }))
  return {
    ...compileShapeDefinition(name, readPresetText(text)),
    _getAdjustHandles: () => [...positions],
  }
}
