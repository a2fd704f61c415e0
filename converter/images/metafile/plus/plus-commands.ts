import { identity, type Matrix } from '#common/matrix.ts'
import type { Point } from '#common/point.ts'
import type { Box } from '../coordinates.ts'
import { lettersOfGlyphs } from '../glyph-letters.ts'
import type { PlusBrush } from './plus-brush.ts'
import type { PlusObjects } from './plus-objects.ts'
import type { PlusPainter, Trace } from './plus-painter.ts'
import { traceCurve, tracePath } from './plus-path.ts'
import type { PlusReader } from './plus-reader.ts'
import { meetingOf, type PlusRegion } from './plus-region.ts'
import { usualFormat } from './plus-text.ts'

/** What a command is carried out with. */
export interface PlusRecord {
  readonly flags: number
  readonly data: PlusReader
  readonly painter: PlusPainter
  readonly objects: PlusObjects
}

type Command = (record: PlusRecord) => void

/** Bits of the flags, which mean other things in other records. The lower byte is the number of an object. */
const isColor = 0x8000
const isClosed = 0x2000
const comesLast = 0x2000

/** By record type. Of those that are missing here, only 0x4035 could be seen, which moves the area that may be painted on. */
export const plusCommands: ReadonlyMap<number, Command> = new Map<number, Command>([
  [0x4001, readHeader],

  // Areas
  [0x4009, ({ painter, data }) => painter.clear(data.color())],
  [0x400a, fillEach(readBoxes)],
  [0x400c, fillEach(({ data, flags }) => [traceLines(data.points(data.u32(), flags), true)])],
  [0x400e, fillEach(readEllipse)],
  [0x4010, fillEach(record => [readArc(record, 'pie')])],
  [0x4013, fillRegion],
  [0x4014, fillPath],
  [0x4016, fillEach(readClosedCurve)],

  // Lines
  [0x400b, strokeEach(readBoxes)],
  [0x400d, strokeEach(readLines)],
  [0x400f, strokeEach(readEllipse)],
  [0x4011, strokeEach(record => [readArc(record, 'pie')])],
  [0x4012, strokeEach(record => [readArc(record, 'open')])],
  [0x4015, drawPath],
  [0x4017, strokeEach(readClosedCurve)],
  [0x4018, strokeEach(readPartOfCurve)],
  [0x4019, strokeEach(readBeziers)],

  // Pictures and texts
  [0x401a, drawImage(({ data, flags }) => cornersOf(data.box(flags)))],
  [0x401b, drawImage(({ data, flags }) => data.points(data.u32(), flags))],
  [0x401c, drawText],
  [0x4036, drawLetters],

  // State
  [0x4025, ({ painter, data }) => painter.save(data.u32())],
  [0x4026, ({ painter, data }) => painter.restore(data.u32())],
  [0x4027, beginContainer],
  [0x4028, ({ painter, data }) => painter.beginContainer(data.u32(), identity)],
  [0x4029, ({ painter, data }) => painter.restore(data.u32())],
  [0x402a, ({ painter, data }) => painter.setWorld(data.matrix())],
  [0x402b, ({ painter }) => painter.setWorld(identity)],
  [0x402c, changeWorld(data => data.matrix())],
  [0x402d, changeWorld(data => [1, 0, 0, 1, data.f32(), data.f32()])],
  [0x402e, changeWorld(data => [data.f32(), 0, 0, data.f32(), 0, 0])],
  [0x402f, changeWorld(data => turnOf(data.f32()))],
  [0x4030, ({ painter, data, flags }) => painter.setPage(flags & 0xff, data.f32())],

  // The area that may be painted on
  [0x4031, ({ painter }) => painter.endClip()],
  [0x4032, record => clip(record, { kind: 'region', shape: record.data.box() })],
  [
    0x4033,
    record => clip(record, { kind: 'region', shape: record.objects.find(record.flags, 'path') }),
  ],
  [0x4034, record => clip(record, record.objects.find(record.flags, 'region'))],
])

function readHeader({ painter, data }: PlusRecord): void {
  data.skipVersion()
  data.skip(1) // what kind of device it was
  painter.setResolution(data.u32())
}

function clip({ painter, flags }: PlusRecord, region: PlusRegion): void {
  painter.clip(meetingOf((flags >> 8) & 0xf), region)
}

function changeWorld(read: (data: PlusReader) => Matrix): Command {
  return ({ painter, data, flags }) => painter.changeWorld(read(data), (flags & comesLast) !== 0)
}

function turnOf(degrees: number): Matrix {
  const angle = (degrees * Math.PI) / 180
  const [sin, cos] = [Math.sin(angle), Math.cos(angle)]
  return [cos, sin, -sin, cos, 0, 0]
}

/** What lies in one box of the container is drawn in another one around it. */
function beginContainer({ painter, data }: PlusRecord): void {
  const [to, from] = [data.box(), data.box()]
  const across = (to.right - to.left) / (from.right - from.left)
  const down = (to.bottom - to.top) / (from.bottom - from.top)
  const change: Matrix = [
    across,
    0,
    0,
    down,
    to.left - from.left * across,
    to.top - from.top * down,
  ]
  painter.beginContainer(data.u32(), Number.isFinite(across * down) ? change : identity)
}

function readBrush({ data, flags, objects }: PlusRecord): PlusBrush {
  return flags & isColor ? data.color() : objects.find(data.u32(), 'brush').brush
}

function fillEach(read: (record: PlusRecord) => readonly Trace[]): Command {
  return record => {
    // The brush stands before the shapes.
    const brush = readBrush(record)
    for (const trace of read(record)) record.painter.fill(trace, brush)
  }
}

function strokeEach(read: (record: PlusRecord) => readonly Trace[]): Command {
  return record => {
    const pen = record.objects.find(record.flags, 'pen')
    for (const trace of read(record)) record.painter.stroke(trace, pen)
  }
}

const traceBox =
  (box: Box): Trace =>
  (outline, units) =>
    outline.rectangle(units, box)

const traceEllipse =
  (box: Box): Trace =>
  (outline, units) =>
    outline.ellipse(units, box)

const traceLines =
  (points: readonly Point[], isClosed: boolean): Trace =>
  (outline, units) => {
    const [first, ...others] = points
    if (!first) return
    outline.moveTo(units, first)
    outline.lineTo(units, others)
    if (isClosed) outline.close()
  }

function readBoxes({ data, flags }: PlusRecord): Trace[] {
  return data.boxes(data.u32(), flags).map(traceBox)
}

function readEllipse({ data, flags }: PlusRecord): Trace[] {
  return [traceEllipse(data.box(flags))]
}

function readClosedCurve({ data, flags }: PlusRecord): Trace[] {
  const tension = data.f32()
  const points = data.points(data.u32(), flags)
  return [(outline, units) => traceCurve({ points, tension, isClosed: true }, outline, units)]
}

/** The angles are where the arc begins and how far it goes on from there, clockwise. */
function readArc({ data, flags }: PlusRecord, end: 'pie' | 'open'): Trace {
  const [from, sweep] = [data.f32(), data.f32()]
  const box = data.box(flags)
  if (Math.abs(sweep) >= 360) return traceEllipse(box)
  if (sweep === 0) return () => {}
  const [x, y] = [(box.left + box.right) / 2, (box.top + box.bottom) / 2]
  const at = (degrees: number): Point => {
    const angle = (degrees * Math.PI) / 180
    return { x: x + Math.cos(angle), y: y + Math.sin(angle) }
  }
  return (outline, units) =>
    void outline.arc(units, box, at(from), at(from + sweep), sweep > 0, end)
}

function readLines({ data, flags }: PlusRecord): Trace[] {
  return [traceLines(data.points(data.u32(), flags), (flags & isClosed) !== 0)]
}

function readBeziers({ data, flags }: PlusRecord): Trace[] {
  const [first, ...others] = data.points(data.u32(), flags)
  if (!first) return []
  return [
    (outline, units) => {
      outline.moveTo(units, first)
      outline.curveTo(units, others)
    },
  ]
}

function readPartOfCurve({ data, flags }: PlusRecord): Trace[] {
  const tension = data.f32()
  const part = { from: data.u32(), pieces: data.u32() }
  const points = data.points(data.u32(), flags)
  return [
    (outline, units) => traceCurve({ points, tension, isClosed: false, part }, outline, units),
  ]
}

function fillRegion(record: PlusRecord): void {
  const { painter, objects, flags } = record
  painter.fillRegion(objects.find(flags, 'region'), readBrush(record))
}

function fillPath(record: PlusRecord): void {
  const path = record.objects.find(record.flags, 'path')
  record.painter.fill((outline, units) => tracePath(path, outline, units), readBrush(record))
}

function drawPath({ painter, data, flags, objects }: PlusRecord): void {
  const path = objects.find(flags, 'path')
  const pen = objects.find(data.u32(), 'pen')
  painter.stroke((outline, units) => tracePath(path, outline, units), pen)
}

function drawImage(readCorners: (record: PlusRecord) => readonly Point[]): Command {
  return record => {
    const { painter, data, flags, objects } = record
    const image = objects.find(flags, 'image')
    data.skip(2) // changes of its colours, and the unit of the part that is shown
    const source = data.box()
    painter.picture(image, source, readCorners(record))
  }
}

const cornersOf = ({ left, top, right, bottom }: Box): Point[] => [
  { x: left, y: top },
  { x: right, y: top },
  { x: left, y: bottom },
]

function drawText(record: PlusRecord): void {
  const { painter, data, flags, objects } = record
  const font = objects.find(flags, 'font')
  const brush = readBrush(record)
  const format = objects.findOr(data.u32(), 'format', usualFormat)
  const length = data.u32()
  const box = data.box()
  painter.text(data.text(length), box, font, brush, format)
}

/** Bits that tell how letters are stored. */
const areLetters = 1
const followFirst = 4

function drawLetters(record: PlusRecord): void {
  const { painter, data, flags, objects } = record
  const font = objects.find(flags, 'font')
  const brush = readBrush(record)
  const options = data.u32()
  const hasMatrix = data.u32() !== 0
  const count = data.u32()
  const stored = data.text(count)
  const text = options & areLetters ? stored : lettersOfGlyphs(stored, font.family)
  if (text === undefined) return
  const places = data.points(options & followFirst ? 1 : count, 0)
  painter.letters(text, places, font, brush, hasMatrix ? data.matrix() : identity)
}
