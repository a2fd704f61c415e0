import type { Matrix } from '#common/matrix.ts'
import type { Point } from '#common/point.ts'
import { mixColors, type PaintColor, toShare } from '../../../drawing/color/paint-color.ts'
import type { GradientStop } from '../../../drawing/figure.ts'
import { type PlusBitmap, readImage } from './plus-image.ts'
import { readInnerPath } from './plus-path.ts'
import type { PlusReader } from './plus-reader.ts'

/** What areas are filled with and lines are drawn with. */
export type PlusBrush = PaintColor | PatternBrush | GradientBrush | PictureBrush

interface PatternBrush {
  readonly pattern: string
  readonly ink: PaintColor
  readonly ground: PaintColor
}

export interface GradientBrush {
  /** where the colours lie, in the brush's own units: from left to right, or from a centre outwards */
  readonly place:
    | { readonly left: number; readonly right: number }
    | { readonly center: Point; readonly radius: number }
  readonly stops: readonly GradientStop[]
  readonly spread: 'repeat' | 'reflect' | 'pad'
  readonly matrix: Matrix | undefined
}

interface PictureBrush {
  readonly picture: PlusBitmap
  readonly matrix: Matrix | undefined
}

/** Bits that tell what a brush has beside its colours. */
const hasPath = 1
const hasMatrix = 2
const hasColors = 4
const hasShares = 8

/** In the order of their numbers. */
const patterns =
  'horz vert dnDiag upDiag cross diagCross pct5 pct10 pct20 pct25 pct30 pct40 pct50 pct60 pct70 pct75 pct80 pct90 ltDnDiag ltUpDiag dkDnDiag dkUpDiag wdDnDiag wdUpDiag ltVert ltHorz narVert narHorz dkVert dkHorz dashDnDiag dashUpDiag dashHorz dashVert smConfetti lgConfetti zigZag wave diagBrick horzBrick weave plaid divot dotGrid dotDmnd shingle trellis sphere smGrid smCheck lgCheck openDmnd solidDmnd'.split(
    ' ',
  )

export function readBrush(reader: PlusReader): PlusBrush {
  reader.skipVersion()
  const read = kinds[reader.u32()]
  if (!read) throw new RangeError('A brush of no known kind.')
  return read(reader)
}

/** By their numbers. */
const kinds: readonly ((reader: PlusReader) => PlusBrush)[] = [
  reader => reader.color(),
  readPattern,
  readTexture,
  readRoundGradient,
  readLinearGradient,
]

function readPattern(reader: PlusReader): PatternBrush {
  const pattern = patterns[reader.u32()] ?? 'pct25'
  return { pattern, ink: reader.color(), ground: reader.color() }
}

function readTexture(reader: PlusReader): PictureBrush | PaintColor {
  const flags = reader.u32()
  reader.skip(1) // how it repeats
  const matrix = flags & hasMatrix ? reader.matrix() : undefined
  const picture = readImage(reader)
  // A metafile can't be repeated like a picture: what it would fill stays clear.
  return picture && 'file' in picture ? { matrix, picture } : { color: '#000000', opacity: 0 }
}

function readLinearGradient(reader: PlusReader): GradientBrush {
  const flags = reader.u32()
  const spread = spreadOf(reader.u32())
  const { left, right } = reader.box()
  const ends = [reader.color(), reader.color()] as const
  reader.skip(2) // unused
  const matrix = flags & hasMatrix ? reader.matrix() : undefined
  return {
    place: { left, right },
    stops: readStops(reader, flags, ends),
    spread,
    matrix,
  }
}

/** From the middle of an outline to its sides, which is shown as a circle around it. */
function readRoundGradient(reader: PlusReader): GradientBrush {
  const flags = reader.u32()
  reader.skip(1) // how it goes on outside
  const inner = reader.color()
  const center = reader.point()
  const [outer = inner] = reader.list(reader.u32(), 4, () => reader.color())
  const outline: readonly Point[] =
    flags & hasPath ? readInnerPath(reader).points : reader.points(reader.u32(), 0)
  const matrix = flags & hasMatrix ? reader.matrix() : undefined
  const stops = readStops(reader, flags, [outer, inner])
  const radius = outline.reduce(
    (most, { x, y }) => Math.max(most, Math.hypot(x - center.x, y - center.y)),
    0,
  )
  return {
    place: { center, radius },
    // Files count from the outline to the centre, SVG the other way.
    stops: stops.map(stop => ({ ...stop, at: 1 - stop.at })).reverse(),
    spread: 'pad',
    matrix,
  }
}

/** Either colours of its own, or shares of the last one, at places along the way. */
function readStops(
  reader: PlusReader,
  flags: number,
  [first, last]: readonly [PaintColor, PaintColor],
): GradientStop[] {
  if (!(flags & (hasColors | hasShares)))
    return [
      { ...first, at: 0 },
      { ...last, at: 1 },
    ]
  const places = reader.numbers(reader.u32())
  return flags & hasColors
    ? places.map(at => ({ at, ...reader.color() }))
    : places.map(at => ({ at, ...mixed(first, last, reader.f32()) }))
}

function mixed(first: PaintColor, last: PaintColor, told: number): PaintColor {
  const share = toShare(told)
  return mixColors([
    { ...first, weight: 1 - share },
    { ...last, weight: share },
  ])
}

/** 0 repeats the colours and 4 stops at the last one. The others turn them round, each in other directions. */
const spreadOf = (wrapping: number) =>
  wrapping === 0 ? 'repeat' : wrapping === 4 ? 'pad' : 'reflect'
