import type { BinaryView } from '../binary-view.ts'
import { option, type ShapeOptions } from './shape-options.ts'

/** The attributes of a shape that has an outline of its own. */
export function pathAttributes(options: ShapeOptions): Record<string, string> {
  const points = options.data(option.pathPoints)
  if (!points) return {}
  const path = writePath(readPoints(points), readParts(options.data(option.pathParts)))
  const left = options.number(option.pathLeft) ?? 0
  const top = options.number(option.pathTop) ?? 0
  const right = options.number(option.pathRight) ?? 21_600
  const bottom = options.number(option.pathBottom) ?? 21_600
  return { path, coordorigin: `${left},${top}`, coordsize: `${right - left},${bottom - top}` }
}

/** Points are counted, with their size; this one says that a point has two short numbers. */
const shortPoints = 0xfff0

function readPoints(view: BinaryView): string[] {
  const isShort = view.u16(4) === shortPoints || view.u16(4) === 4
  const size = isShort ? 4 : 8
  const count = Math.min(view.u16(0), Math.floor((view.length - 6) / size))
  return Array.from({ length: count }, (_, index) => {
    const at = 6 + index * size
    return isShort ? `${view.i16(at)},${view.i16(at + 2)}` : `${view.i32(at)},${view.i32(at + 4)}`
  })
}

interface PathPart {
  readonly command: string
  readonly count: number
}

/** by the part's three highest bits; the number of points that each takes */
const commands: readonly (readonly [command: string, points: number])[] = [
  ['l', 1],
  ['c', 3],
  ['m', 1],
  ['x', 0],
  ['e', 0],
]

function readParts(view: BinaryView | undefined): PathPart[] | undefined {
  if (!view) return undefined
  const count = Math.min(view.u16(0), Math.floor((view.length - 6) / 2))
  return Array.from({ length: count }, (_, index) => {
    const bits = view.u16(6 + index * 2)
    const [command, points] = commands[bits >> 13] ?? ['', 0]
    return { command, count: points * (command === 'm' ? 1 : bits & 0x1fff) }
  })
}

/** Points without parts are the corners of a closed outline. */
function writePath(points: readonly string[], parts: readonly PathPart[] | undefined): string {
  if (!parts) return `m${points[0] ?? '0,0'}l${points.slice(1).join(',')}xe`
  let path = ''
  let at = 0
  for (const { command, count } of parts) {
    if (command === '' || at + count > points.length) continue
    path += command + points.slice(at, at + count).join(',')
    at += count
  }
  return path
}
