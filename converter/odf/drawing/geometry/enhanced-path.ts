import type { Point } from '#common/point.ts'
import { positiveModulo } from '#common/positive-modulo.ts'
import { longestOutline } from '../../../drawing/drawing-limits.ts'
import { angleFromDegrees, wholeTurn } from '../../../drawing/units.ts'
import { type Arc, arcBetween, onEllipse, quarter } from '../../../drawing/vml/ellipse.ts'
import type { XmlElement } from '../../../xml/xml-element.ts'
import { OutlinePath, type ViewBox } from './outline-path.ts'

interface Command {
  /** how many numbers it takes, each time that it is repeated */
  readonly operands: number
  run(path: OutlinePath, numbers: readonly number[]): void
}

const tokens = /[A-Za-z]|\?[A-Za-z_]\w*|\$\d+|-?(?:\d+(?:\.\d*)?|\.\d+)(?:[eE][+-]?\d+)?/g

/**
 * Reads an outline such as "M 0 0 L 21600 0 ?f3 $0 Z N". `resolve` works out what stands `at` a place among the numbers
 * of a command: first comes an x, then a y, and so on. With `joinsArcs`, only the first of several arcs in a row begins
 * an outline of its own.
 */
export function readEnhancedPath(
  text: string,
  box: ViewBox,
  resolve: (operand: string, at: number) => number,
  joinsArcs = false,
): XmlElement[] {
  const path = new OutlinePath(box)
  let command: Command | undefined
  let name = ''
  let numbers: number[] = []
  for (const token of text.slice(0, longestOutline).match(tokens) ?? []) {
    if (/^[A-Za-z]$/.test(token)) {
      name = token
      command = commands.get(name)
      numbers = []
      if (command?.operands === 0) command.run(path, numbers)
      continue
    }
    numbers.push(resolve(token, numbers.length))
    if (!command || numbers.length < command.operands) continue
    command.run(path, numbers)
    numbers = []
    name = repeatedAs.get(name) ?? (joinsArcs ? arcsAfter.get(name) : undefined) ?? name
    command = commands.get(name)
  }
  path.finish()
  return path.paths
}

/** What a command's further numbers mean where it isn't the command itself. */
const repeatedAs: ReadonlyMap<string, string> = new Map([
  ['M', 'L'],
  ['X', 'Y'],
  ['Y', 'X'],
])
/** The same for arcs that go on from each other. */
const arcsAfter: ReadonlyMap<string, string> = new Map([
  ['B', 'A'],
  ['V', 'W'],
])

const pointAt = (numbers: readonly number[], at: number): Point => ({
  x: numbers[at]!,
  y: numbers[at + 1]!,
})

function drawArc(path: OutlinePath, arc: Arc, joins: boolean): void {
  const { radii, start, sweep } = arc
  const begin = onEllipse(arc, start)
  if (joins) path.lineTo(begin)
  else path.moveTo(begin)
  path.arcTo(radii, start, sweep, onEllipse(arc, start + sweep))
}

interface ArcStart {
  /** A line leads to the arc from where the outline was. Otherwise the arc begins a new one. */
  readonly joins: boolean
}

/** An arc by its centre and radii, from one angle to another one. */
const byAngles = ({ joins }: ArcStart): Command => ({
  operands: 6,
  run(path, [x = 0, y = 0, wR = 0, hR = 0, from = 0, to = 0]) {
    const start = angleFromDegrees(from)
    const sweep = angleFromDegrees(to - from)
    const isWhole = sweep !== 0 && sweep % wholeTurn === 0
    const turn = isWhole ? wholeTurn : positiveModulo(sweep, wholeTurn)
    const ellipse = { center: { x, y }, radii: { x: wR, y: hR } }
    drawArc(path, { ...ellipse, start, sweep: turn }, joins)
  },
})

/** An arc by the box of its ellipse and two points towards which it starts and ends. */
const byPoints = ({
  isClockwise,
  joins,
}: ArcStart & { readonly isClockwise: boolean }): Command => ({
  operands: 8,
  run: (path, numbers) => drawArc(path, arcBetween(numbers, isClockwise), joins),
})

const quarterFrom = (axis: 'x' | 'y'): Command => ({
  operands: 2,
  run: (path, numbers) => path.curveTo(...quarter(path.current, pointAt(numbers, 0), axis)),
})

const setting = (change: (path: OutlinePath) => void): Command => ({ operands: 0, run: change })

const shaded = (fill: OutlinePath['fill']): Command =>
  setting(path => {
    path.fill = fill
  })

const commands: ReadonlyMap<string, Command> = new Map<string, Command>([
  ['M', { operands: 2, run: (path, numbers) => path.moveTo(pointAt(numbers, 0)) }],
  ['L', { operands: 2, run: (path, numbers) => path.lineTo(pointAt(numbers, 0)) }],
  [
    'C',
    {
      operands: 6,
      run: (path, numbers) =>
        path.curveTo(pointAt(numbers, 0), pointAt(numbers, 2), pointAt(numbers, 4)),
    },
  ],
  [
    'Q',
    {
      operands: 4,
      run: (path, numbers) => path.quadTo(pointAt(numbers, 0), pointAt(numbers, 2)),
    },
  ],
  ['X', quarterFrom('x')],
  ['Y', quarterFrom('y')],
  ['T', byAngles({ joins: true })],
  ['U', byAngles({ joins: false })],
  ['A', byPoints({ isClockwise: false, joins: true })],
  ['B', byPoints({ isClockwise: false, joins: false })],
  ['W', byPoints({ isClockwise: true, joins: true })],
  ['V', byPoints({ isClockwise: true, joins: false })],
  [
    'G',
    {
      operands: 4,
      run(path, [wR = 0, hR = 0, start = 0, sweep = 0]) {
        const [from, turn] = [angleFromDegrees(start), angleFromDegrees(sweep)]
        const radii = { x: wR, y: hR }
        const begin = onEllipse({ center: { x: 0, y: 0 }, radii }, from)
        const center = { x: path.current.x - begin.x, y: path.current.y - begin.y }
        path.arcTo(radii, from, turn, onEllipse({ center, radii }, from + turn))
      },
    },
  ],
  ['Z', setting(path => path.close())],
  ['N', setting(path => path.finish())],
  ['F', shaded('none')],
  [
    'S',
    setting(path => {
      path.isStroked = false
    }),
  ],
  ['H', shaded('darken')],
  ['I', shaded('darkenLess')],
  ['J', shaded('lighten')],
  ['K', shaded('lightenLess')],
])
