import type { BinaryView } from '../container/binary-view.ts'
import { listHeadSize, longestList, shortPairs } from './number-list.ts'
import { option, pathKinds } from './option-numbers.ts'
import { type ArtBox, arc, type Shape, shapeParts } from './shape.ts'
import { readGuides } from './shape-guides.ts'
import type { ShapeOptions } from './shape-options.ts'

/** An outline that the shape brings along, in a space of its own. */
export interface ShapePath {
  readonly space: ArtBox
  /** with the letters that older drawings have for lines and curves, such as "m0,0l21600,0,0,21600xe" */
  readonly path: string
}

/** Undefined for a shape without one, and for one that is damaged. */
export function readShapePath({ preset, options }: ShapeForm): ShapePath | undefined {
  const stored = options.data(option.pathPoints)
  if (!stored || stored.length <= listHeadSize) return undefined
  const points = readPoints(stored, readGuides(options))
  if (!points) return undefined
  const parts = options.data(option.pathParts)
  // Some files have an empty list.
  const hasParts = parts !== undefined && parts.length >= listHeadSize
  const path = hasParts ? writeParts(points, parts) : joinPoints(preset, points, options)
  return path === undefined ? undefined : { space: readSpace(options, points), path }
}

type ShapeForm = Pick<Shape, 'preset' | 'options'>

type Point = readonly [x: number, y: number]

/** A coordinate from here on is the result of the guide with that number. */
const firstGuide = 0x8000_0000

/** Undefined where some follow guides that the file has left out or cut. */
function readPoints(view: BinaryView, guides: readonly number[]): Point[] | undefined {
  // The size of short pairs may also be there as it is.
  const isShort = view.u16(4) === shortPairs || view.u16(4) === 4
  const size = isShort ? 4 : 8
  const count = Math.min(view.u16(0), Math.floor((view.length - listHeadSize) / size))
  let isWhole = true
  const long = (at: number) => {
    const guide = view.u32(at) - firstGuide
    const length = guides[guide] ?? view.i32(at)
    // Negative coordinates have the highest bit set, too, but would be guides of much higher numbers.
    if (Number.isNaN(length) || (guide >= guides.length && guide < longestList)) isWhole = false
    return length
  }
  const points = Array.from({ length: count }, (_, index): Point => {
    const at = listHeadSize + index * size
    return isShort ? [view.i16(at), view.i16(at + 2)] : [long(at), long(at + 4)]
  })
  return isWhole ? points : undefined
}

/** A path without a space fills the shape. */
function readSpace(options: ShapeOptions, points: readonly Point[]): ArtBox {
  const left = options.number(option.pathLeft) ?? 0
  const top = options.number(option.pathTop) ?? 0
  const right = options.number(option.pathRight) ?? shapeParts
  const bottom = options.number(option.pathBottom) ?? shapeParts
  const reach = (side: 0 | 1) => points.reduce((most, point) => Math.max(most, point[side]), 1)
  return {
    left,
    top,
    width: right > left ? right - left : reach(0) - left,
    height: bottom > top ? bottom - top : reach(1) - top,
  }
}

/** By the three highest bits of a part: its letter, and how many points one step takes. */
const steps = [
  ['l', 1],
  ['c', 3],
  ['m', 1],
  ['x', 0],
  ['e', 0],
] as const

const special = 5
/** By the bits that follow. Those that are missing say how a person may edit the outline. */
const specialLetters = [undefined, 'ae', 'al', 'at', 'ar', 'wa', 'wr', 'qx', 'qy', 'qb', 'nf', 'ns']

/** Undefined when the parts don't take up the points, so that nobody knows which belong together. */
function writeParts(points: readonly Point[], parts: BinaryView): string | undefined {
  const count = Math.min(parts.u16(0), Math.floor((parts.length - listHeadSize) / 2))
  let path = ''
  let used = 0
  for (let index = 0; index < count; index++) {
    const bits = parts.u16(listHeadSize + index * 2)
    const kind = bits >> 13
    const [letter, size] =
      kind === special
        ? [specialLetters[(bits >> 8) & 31], bits & 255]
        : [steps[kind]?.[0], sizeOf(kind, bits & 0x1fff)]
    if (letter === undefined) continue
    path += letter + points.slice(used, used + size).join()
    used += size
  }
  return used === points.length ? path : undefined
}

function sizeOf(kind: number, count: number): number {
  const [letter, size] = steps[kind] ?? ['', 0]
  return letter === 'm' ? 1 : size * count
}

/** Two arcs of four points, the second one with its centre: it is the area that can be filled. */
const pointsOfArc = 9

/** For points without `pathParts`, which would say how to join them. */
function joinPoints(preset: number, points: readonly Point[], options: ShapeOptions): string {
  if (preset === arc && points.length === pointsOfArc) {
    return `wr${points.slice(0, 4).join()}nfewr${points.slice(4, 8).join()}l${points[8]}nsxe`
  }
  return joinAll(points, options.number(option.pathKind) ?? pathKinds.closedLines)
}

function joinAll([first, ...others]: readonly Point[], kind: number): string {
  const { openLines, openCurves, closedCurves } = pathKinds
  const letter = kind === openCurves || kind === closedCurves ? 'c' : 'l'
  const end = kind === openLines || kind === openCurves ? 'e' : 'xe'
  return `m${first ?? '0,0'}${letter}${others.join()}${end}`
}
