import type { GuideOperand } from '#office/drawing/geometry/guides.ts'
import type { OperandPoint } from '#office/drawing/geometry/path-commands.ts'
import {
  type CommandDefinition,
  compilePoint,
  compileShapeDefinition,
  type GeometryDefinition,
  type PathDefinition,
  type PathFill,
  type PresetShapeDefinition,
} from '#office/drawing/geometry/shape-definition.ts'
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
  const positions = readSections(text).handles.map(([x, y]) => ({
    pos: compilePoint(readPoint(x, y)),
  }))
  return {
    ...compileShapeDefinition(name, readPresetText(text)),
    _getAdjustHandles: () => [...positions],
  }
}

/** Reads a shape in the notation of the preset table, without its handles. */
export function readPresetText(text: string): GeometryDefinition {
  const { adjusts, guides, sites, rect, paths } = readSections(text)
  return {
    adjustValueList: adjusts.map(([name = '', value]) => ({ name, fmla: `val ${value}` })),
    shapeGuideList: guides.map(([name = '', ...formula]) => ({ name, fmla: formula.join(' ') })),
    connectionList: sites.map(([ang, x, y]) => ({ ang: readOperand(ang), pos: readPoint(x, y) })),
    rect: rect.map(([l, t, r, b]) => ({
      l: readOperand(l),
      t: readOperand(t),
      r: readOperand(r),
      b: readOperand(b),
    }))[0],
    pathList: paths.map(readPath),
  }
}

/** The sections of a shape, each a list of items in words. */
function readSections(text: string) {
  const sections = text.split('|').map(readItems)
  const [adjusts = [], guides = [], handles = [], sites = [], rect = [], paths = []] = sections
  return { adjusts, guides, handles, sites, rect, paths }
}

const readItems = (section: string): string[][] =>
  section ? section.split(',').map(item => item.split(' ')) : []

function readOperand(text = ''): GuideOperand {
  const number = Number(text)
  return Number.isNaN(number) ? text : number
}

const readPoint = (x?: string, y?: string): OperandPoint => ({
  x: readOperand(x),
  y: readOperand(y),
})

/** The size of a path's own coordinate space, such as "43200x43200" */
const spaceSize = /^(\d+)x(\d+)$/

/** The commands by letter, with how many operands each takes. */
const commands = new Map<string, [action: string, operands: number]>([
  ['M', ['moveTo', 2]],
  ['L', ['lnTo', 2]],
  ['Q', ['quadBezTo', 4]],
  ['C', ['cubicBezTo', 6]],
  ['A', ['arcTo', 4]],
  ['Z', ['close', 0]],
])

function readPath(words: readonly string[]): PathDefinition {
  const start = words.indexOf('M')
  const head = words.slice(0, start)
  const space = head.map(word => spaceSize.exec(word)).find(Boolean)
  const fill = head.find(word => word !== 'unstroked' && !spaceSize.test(word))
  const paths: CommandDefinition[] = []
  for (let at = start; at < words.length; ) {
    const [action, count] = commands.get(words[at]!)!
    paths.push(readCommand(action, words.slice(at + 1, at + 1 + count)))
    at += 1 + count
  }
  return {
    stroke: !head.includes('unstroked'),
    fill: fill as PathFill | undefined,
    w: Number(space?.[1] ?? 0),
    h: Number(space?.[2] ?? 0),
    paths,
  }
}

function readCommand(action: string, operands: readonly string[]): CommandDefinition {
  if (action === 'arcTo') {
    const [wR, hR, stAng, swAng] = operands
    return {
      action,
      arcAttrs: {
        wR: readOperand(wR),
        hR: readOperand(hR),
        stAng: readOperand(stAng),
        swAng: readOperand(swAng),
      },
    }
  }
  const points: OperandPoint[] = []
  for (let at = 0; at < operands.length; at += 2)
    points.push(readPoint(operands[at], operands[at + 1]))
  return { action, points, point: points[0] }
}
