import type { Matrix } from '#common/matrix.ts'
import type { Point } from '#common/point.ts'
import type { Outline } from '../outline.ts'
import { PlusReader } from './plus-reader.ts'

export interface PlusPath {
  readonly kind: 'path'
  readonly points: readonly Point[]
  /** One of `pathPoint` for each point */
  readonly kinds: readonly number[]
}

/** What a point is: the start of a figure, the end of a line or one of three points of a curve. The last may close the figure. */
export const pathPoint = { start: 0, line: 1, curve: 3, closes: 0x80 } as const
const kindBits = 7

/** Flag of a path whose kinds are stored in runs of two bytes: how many points, and their kind */
const hasRuns = 0x1000
const runLengthBits = 0x3f

/** A path inside another object, with its length before it. It may end with bytes that mean nothing. */
export function readInnerPath(reader: PlusReader): PlusPath {
  return readPath(new PlusReader(reader.bytes(reader.u32())))
}

export function readPath(reader: PlusReader): PlusPath {
  reader.skipVersion()
  const count = reader.u32()
  const flags = reader.u32()
  const points = reader.points(count, flags)
  if (!(flags & hasRuns))
    return { kind: 'path', points, kinds: reader.list(count, 1, () => reader.u8()) }
  const kinds: number[] = []
  while (kinds.length < count) {
    const length = reader.u8() & runLengthBits
    const kind = reader.u8()
    // Only damaged files have runs without points.
    for (let left = Math.max(length, 1); left > 0; left--) kinds.push(kind)
  }
  return { kind: 'path', points, kinds }
}

export function tracePath({ points, kinds }: PlusPath, outline: Outline, matrix: Matrix): void {
  for (let at = 0; at < points.length; at++) {
    const point = points[at]!
    const kind = kinds[at]! & kindBits
    if (kind === pathPoint.curve) {
      outline.curveTo(matrix, points.slice(at, at + 3))
      at += 2
    } else if (kind === pathPoint.start) outline.moveTo(matrix, point)
    else outline.lineTo(matrix, [point])
    if ((kinds[at] ?? 0) & pathPoint.closes) outline.close()
  }
}

/** A smooth line through points. */
interface Curve {
  readonly points: readonly Point[]
  /** how far it swings between them: 0 for straight lines */
  readonly tension: number
  readonly isClosed: boolean
  /** The part that is drawn: from which point on, and over how many pieces. The points around it bend it, too. */
  readonly part?: { readonly from: number; readonly pieces: number }
}

export function traceCurve(
  { points, tension, isClosed, part }: Curve,
  outline: Outline,
  matrix: Matrix,
): void {
  const count = points.length
  const last = isClosed ? count : count - 1
  const from = part?.from ?? 0
  const to = Math.min(last, from + (part?.pieces ?? last))
  if (count < 2 || from >= to) return
  const at = (index: number) =>
    isClosed ? points[(index + count) % count]! : points[Math.min(Math.max(index, 0), count - 1)]!
  const handle = (index: number, sign: number): Point => {
    const [point, former, next] = [at(index), at(index - 1), at(index + 1)]
    const share = (sign * tension) / 3
    return { x: point.x + (next.x - former.x) * share, y: point.y + (next.y - former.y) * share }
  }
  outline.moveTo(matrix, at(from))
  for (let index = from + 1; index <= to; index++) {
    outline.curveTo(matrix, [handle(index - 1, 1), handle(index, -1), at(index)])
  }
  if (isClosed) outline.close()
}
