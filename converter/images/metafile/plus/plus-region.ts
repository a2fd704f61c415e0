import type { Matrix } from '#common/matrix.ts'
import type { Box } from '../coordinates.ts'
import { everywhere, Outline } from '../outline.ts'
import type { SvgDrawing } from '../svg-drawing.ts'
import { type PlusPath, readInnerPath, tracePath } from './plus-path.ts'
import type { PlusReader } from './plus-reader.ts'

/**
 * How an area comes together with the one before it, by number. "one" is what lies in one of them but not in both, "without"
 * the one before without the new one, and "only" the new one without that before.
 */
const meetings = ['replace', 'both', 'either', 'one', 'without', 'only'] as const

export type Meeting = (typeof meetings)[number]

/** An area, which others may make up. */
export type PlusRegion = ShapeRegion | MadeRegion

interface ShapeRegion {
  readonly kind: 'region'
  readonly shape: Box | PlusPath | 'nothing' | 'everything'
}

interface MadeRegion {
  readonly kind: 'region'
  readonly meeting: Meeting
  readonly first: PlusRegion
  readonly second: PlusRegion
}

const box = 0x1000_0000
const path = 0x1000_0001
const nothing = 0x1000_0002
/** Regions that are joined from others are followed by recursion. */
const deepest = 50

export function readRegion(reader: PlusReader): PlusRegion {
  reader.skipVersion()
  reader.skip(1) // how many areas make it up
  return readNode(reader, 0)
}

function readNode(reader: PlusReader, depth: number): PlusRegion {
  const type = reader.u32()
  const meeting = meetings[type]
  if (meeting && type > 0) {
    if (depth > deepest) throw new RangeError('A region without end.')
    const first = readNode(reader, depth + 1)
    return { kind: 'region', meeting, first, second: readNode(reader, depth + 1) }
  }
  if (type === box) return { kind: 'region', shape: reader.box() }
  if (type === path) return { kind: 'region', shape: readInnerPath(reader) }
  return { kind: 'region', shape: type === nothing ? 'nothing' : 'everything' }
}

export const meetingOf = (number: number): Meeting => meetings[number] ?? 'replace'

/**
 * Gives the reference to what is left of an earlier clip: without `region`, or else only in it. What the other meetings
 * add to that is up to whoever asks. `units` leads from the region's coordinates to those of the drawing.
 */
export function meetClip(
  drawing: SvgDrawing,
  clip: string | undefined,
  meeting: Meeting,
  region: PlusRegion,
  units: Matrix,
): string | undefined {
  if (meeting === 'without') {
    return drawing.defineClip(everywhere + drawArea(drawing, region, units), 'evenodd', clip)
  }
  return clipTo(drawing, clip, region, units)
}

function clipTo(
  drawing: SvgDrawing,
  inside: string | undefined,
  region: PlusRegion,
  units: Matrix,
): string | undefined {
  if ('shape' in region || region.meeting === 'either' || region.meeting === 'one') {
    return drawing.defineClip(drawArea(drawing, region, units), 'nonzero', inside)
  }
  const { meeting, first, second } = region
  const [kept, other] = meeting === 'only' ? [second, first] : [first, second]
  const rest = meeting === 'only' ? 'without' : meeting
  return meetClip(drawing, clipTo(drawing, inside, kept, units), rest, other, units)
}

/** Counted each time: a clip is only written once, but browsers cut it out wherever it is set. */
function drawArea(drawing: SvgDrawing, region: PlusRegion, units: Matrix): string {
  const path = outlineOf(region, units)
  drawing.count(path)
  return path
}

/** The path around all that belongs to it. Of an area that others cut, it goes around all. */
function outlineOf(region: PlusRegion, units: Matrix): string {
  if ('meeting' in region) {
    const { meeting, first, second } = region
    if (meeting === 'only') return outlineOf(second, units)
    const isSum = meeting === 'either' || meeting === 'one'
    return outlineOf(first, units) + (isSum ? outlineOf(second, units) : '')
  }
  const { shape } = region
  if (shape === 'everything') return everywhere
  if (shape === 'nothing') return 'M0 0'
  const outline = new Outline()
  if ('points' in shape) tracePath(shape, outline, units)
  else outline.rectangle(units, shape)
  return outline.text
}
