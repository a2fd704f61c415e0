import type { GuideOperand } from '#office/drawing/geometry/guides.ts'
import type { OperandPoint } from '#office/drawing/geometry/path-commands.ts'
import type {
  CommandDefinition,
  GeometryDefinition,
  PathDefinition,
  PathFill,
} from '#office/drawing/geometry/stored-outline.ts'

// The notation is described in `preset-texts.ts`.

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

/** Where the adjust handles of such a shape are. */
export function readPresetHandles(text: string): readonly OperandPoint[] {
  return readSections(text).handles.map(([x, y]) => readPoint(x, y))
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
  // Curves take `points`, "moveTo" and "lnTo" the single `point`.
  return { action, points, point: points[0] }
}
