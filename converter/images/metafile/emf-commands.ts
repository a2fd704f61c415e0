import { combined, identity } from '#common/matrix.ts'
import type { Point } from '#common/point.ts'
import { fromTop, withoutGround } from './bitmap.ts'
import { type BlendMode, blendModes, mixingOf } from './blending.ts'
import { type Corner, colorOf } from './color-course.ts'
import { type Box, ratioOf } from './coordinates.ts'
import type { EmfRecord, NumberLength } from './emf-record.ts'
import { emfRecordType as types } from './emf-record-type.ts'
import { lettersOfGlyphs } from './glyph-letters.ts'
import type { ArcEnd } from './outline.ts'
import type { ClipMeeting, Painter } from './painter.ts'
import { readPatternDots } from './pattern-dots.ts'
import { readTextAlign } from './text-align.ts'
import { readTextOptions } from './text-options.ts'
import { brushOf, noBrush, standInOf } from './tools.ts'

type Command = (painter: Painter, record: EmfRecord) => void

/**
 * By record type. Types that are missing here are rare, or change nothing that SVG could show. Places count bytes from the
 * record's start: its content begins at 8.
 */
export const emfCommands: ReadonlyMap<number, Command> = new Map<number, Command>([
  // Coordinates
  [types.windowSize, (painter, record) => painter.setMapping({ windowSize: record.point(8) })],
  [types.windowOrigin, (painter, record) => painter.setMapping({ windowOrigin: record.point(8) })],
  [types.viewportSize, (painter, record) => painter.setMapping({ viewportSize: record.point(8) })],
  [
    types.viewportOrigin,
    (painter, record) => painter.setMapping({ viewportOrigin: record.point(8) }),
  ],
  [types.mappingMode, (painter, record) => painter.setMapping({ mode: record.u32(8) })],
  [types.scaleViewport, (painter, record) => scale(painter, record, 'viewportSize')],
  [types.scaleWindow, (painter, record) => scale(painter, record, 'windowSize')],
  [types.setWorld, (painter, record) => painter.setMapping({ world: record.matrix(8) })],
  [types.changeWorld, changeWorld],

  // State
  [types.groundMode, (painter, record) => painter.set({ isOpaque: record.u32(8) === 2 })],
  [
    types.fillRule,
    (painter, record) => painter.set({ fillRule: record.u32(8) === 2 ? 'nonzero' : 'evenodd' }),
  ],
  [types.drawingMode, (painter, record) => painter.set({ mixing: mixingOf(record.u32(8)) })],
  [types.textAlign, (painter, record) => painter.set({ textAlign: readTextAlign(record.u32(8)) })],
  [types.textColor, (painter, record) => painter.set({ textColor: record.color(8) })],
  [types.groundColor, (painter, record) => painter.set({ backgroundColor: record.color(8) })],
  [types.save, painter => painter.save()],
  [types.restore, (painter, record) => painter.restore(record.i32(8))],
  [types.arcDirection, (painter, record) => painter.set({ isClockwise: record.u32(8) === 2 })],

  // Tools
  [types.selectTool, (painter, record) => painter.select(record.u32(8))],
  [types.createPen, createPen],
  [types.createBrush, createBrush],
  [types.deleteTool, (painter, record) => painter.tools.delete(record.u32(8))],
  [types.createFont, createFont],
  [types.createDottedBrush, createDottedBrush],
  [types.createPatternBrush, createPatternBrush],
  [types.createExtendedPen, createExtendedPen],

  // Lines and areas, with long and with short numbers
  [types.curves, (painter, record) => painter.curves(pointsOf(record, 'long'))],
  [types.shortCurves, (painter, record) => painter.curves(pointsOf(record, 'short'))],
  [types.polygon, (painter, record) => painter.polygons([pointsOf(record, 'long')])],
  [types.shortPolygon, (painter, record) => painter.polygons([pointsOf(record, 'short')])],
  [types.polyline, (painter, record) => painter.manyLines([pointsOf(record, 'long')])],
  [types.shortPolyline, (painter, record) => painter.manyLines([pointsOf(record, 'short')])],
  [types.curvesTo, (painter, record) => painter.curvesTo(pointsOf(record, 'long'))],
  [types.shortCurvesTo, (painter, record) => painter.curvesTo(pointsOf(record, 'short'))],
  [types.linesTo, (painter, record) => painter.linesTo(pointsOf(record, 'long'))],
  [types.shortLinesTo, (painter, record) => painter.linesTo(pointsOf(record, 'short'))],
  [types.polylines, (painter, record) => painter.manyLines(listsOf(record, 'long'))],
  [types.shortPolylines, (painter, record) => painter.manyLines(listsOf(record, 'short'))],
  [types.polygons, (painter, record) => painter.polygons(listsOf(record, 'long'))],
  [types.shortPolygons, (painter, record) => painter.polygons(listsOf(record, 'short'))],
  [types.moveTo, (painter, record) => painter.moveTo(record.point(8))],
  [types.lineTo, (painter, record) => painter.linesTo([record.point(8)])],
  [types.ellipse, (painter, record) => painter.ellipse(record.box(8))],
  [types.rectangle, (painter, record) => painter.rectangle(record.box(8))],
  [
    types.roundRectangle,
    (painter, record) => painter.roundRectangle(record.box(8), record.point(24)),
  ],
  [types.arc, (painter, record) => arc(painter, record, 'open')],
  [types.chord, (painter, record) => arc(painter, record, 'chord')],
  [types.pie, (painter, record) => arc(painter, record, 'pie')],
  [
    types.arcTo,
    (painter, record) => painter.arcTo(record.box(8), record.point(24), record.point(32)),
  ],
  [types.fillRegion, (painter, record) => fillRegion(painter, record)],
  [types.paintRegion, (painter, record) => painter.fillBoxes(record.region(28))],
  [types.gradients, fillGradients],

  // Paths
  [types.beginPath, painter => painter.beginPath()],
  [types.endPath, painter => painter.endPath()],
  [types.closeFigure, painter => painter.closeFigure()],
  [types.fillPath, painter => painter.paintPath({ isFilled: true, isStroked: false })],
  [types.fillAndStrokePath, painter => painter.paintPath({ isFilled: true, isStroked: true })],
  [types.strokePath, painter => painter.paintPath({ isFilled: false, isStroked: true })],
  [types.abortPath, painter => painter.abortPath()],

  // The area that may be painted on
  [types.clipOutBox, (painter, record) => painter.clipToBox(record.box(8), 'without')],
  [types.clipToBox, (painter, record) => painter.clipToBox(record.box(8))],
  [types.clipToPath, (painter, record) => painter.clipToPath(meetingOf(record.u32(8)))],
  [types.clipToRegion, clipToRegion],

  // Texts
  [types.latinText, (painter, record) => writeText(painter, record, 'latin')],
  [types.text, (painter, record) => writeText(painter, record, 'utf16')],
  [types.smallText, writeSmallText],

  // Pictures
  // The places of a box are those of its corner and its size.
  [types.copiedBitmap, (painter, record) => drawCopied(painter, record, record.boxOfSize(44, 32))],
  [
    types.stretchedCopy,
    (painter, record) => drawCopied(painter, record, record.boxOfSize(44, 100)),
  ],
  // Begins like the record of a plain copy. The mask behind that isn't read: the picture is drawn whole.
  [types.maskedCopy, (painter, record) => drawCopied(painter, record, record.boxOfSize(44, 32))],
  [types.copyWithoutGround, drawWithoutGround],
  [types.transparentCopy, drawTransparent],
  [types.storedBitmap, (painter, record) => drawStored(painter, record, record.boxOfSize(24, 40))],
  [
    types.stretchedBitmap,
    (painter, record) => {
      drawStored(painter, record, record.boxOfSize(24, 72), blendModes.get(record.u32(68)))
    },
  ],
])

/** By mode, from 1 on. The third, either area but not both, is rare, and taken for the second. */
const meetings: readonly ClipMeeting[] = ['both', 'either', 'either', 'without', 'replace']
const meetingOf = (mode: number): ClipMeeting => meetings[mode - 1] ?? 'either'

function scale(painter: Painter, record: EmfRecord, key: 'windowSize' | 'viewportSize'): void {
  painter.scale(key, {
    x: ratioOf(record.i32(8), record.i32(12)),
    y: ratioOf(record.i32(16), record.i32(20)),
  })
}

function changeWorld(painter: Painter, record: EmfRecord): void {
  const { world } = painter.state.mapping
  const change = record.matrix(8)
  // by mode, from 1 on
  const results = [identity, combined(world, change), combined(change, world), change]
  painter.setMapping({ world: results[record.u32(32) - 1] ?? world })
}

function createPen(painter: Painter, record: EmfRecord): void {
  painter.tools.set(record.u32(8), {
    kind: 'pen',
    style: record.u32(12),
    width: record.i32(16),
    color: record.color(24),
  })
}

const hasOwnDashes = 7
const mostDashes = 16

function createExtendedPen(painter: Painter, record: EmfRecord): void {
  const style = record.u32(28)
  const count = (style & 0xf) === hasOwnDashes ? Math.min(record.u32(48), mostDashes) : 0
  const dashes = Array.from({ length: count }, (_, at) => record.u32(52 + at * 4))
  painter.tools.set(record.u32(8), {
    kind: 'pen',
    style,
    width: record.u32(32),
    color: record.color(40),
    ...(dashes.some(length => length > 0) && { dashes }),
  })
}

function createBrush(painter: Painter, record: EmfRecord): void {
  painter.tools.set(record.u32(8), brushOf(record.u32(12), record.color(16), record.u32(20)))
}

function createPatternBrush(painter: Painter, record: EmfRecord): void {
  const tile = record.bitmap(16)
  painter.tools.set(record.u32(8), tile ? { kind: 'brush', color: null, tile } : noBrush)
}

function createDottedBrush(painter: Painter, record: EmfRecord): void {
  const dots = readPatternDots(
    record.bytes(record.u32(16), record.u32(20)),
    record.bytes(record.u32(24), record.u32(28)),
  )
  if (dots) painter.tools.set(record.u32(8), { kind: 'brush', color: null, dots })
  else createPatternBrush(painter, record)
}

function createFont(painter: Painter, record: EmfRecord): void {
  const family = record.utf16(40, 32).split('\0', 1)[0]!
  painter.tools.set(record.u32(8), {
    kind: 'font',
    height: record.i32(12),
    width: record.i32(16),
    escapement: record.i32(20),
    weight: record.i32(28),
    isItalic: record.u8(32) !== 0,
    isUnderlined: record.u8(33) !== 0,
    isStruckOut: record.u8(34) !== 0,
    charset: record.u8(35),
    standIn: standInOf(family, record.u8(39)),
    family,
  })
}

function pointsOf(record: EmfRecord, numbers: NumberLength): Point[] {
  return record.points(28, record.u32(24), numbers)
}

function listsOf(record: EmfRecord, numbers: NumberLength): Point[][] {
  const count = record.u32(24)
  const all = record.points(32 + count * 4, record.u32(28), numbers)
  let from = 0
  return Array.from({ length: count }, (_, index) => {
    const to = from + record.u32(32 + index * 4)
    const points = all.slice(from, to)
    from = to
    return points
  })
}

function fillRegion(painter: Painter, record: EmfRecord): void {
  const brush = painter.tools.find(record.u32(28))
  if (brush?.kind === 'brush') painter.fillBoxes(record.region(32), brush)
}

function arc(painter: Painter, record: EmfRecord, kind: ArcEnd): void {
  painter.arc(record.box(8), record.point(24), record.point(32), kind)
}

/** Modes of gradients; 0 is for boxes whose colours run to the right. */
const downwards = 1
const triangles = 2
/** bytes: a place and a colour */
const cornerSize = 16

/** Boxes between two corners each, or triangles: a list of all corners, and then the numbers of each area's. */
function fillGradients(painter: Painter, record: EmfRecord): void {
  const mode = record.u32(32)
  const corners = 36
  const areas = corners + record.u32(24) * cornerSize
  const cornerAt = (place: number) => corners + record.u32(place) * cornerSize
  for (let index = 0; index < record.u32(28); index++) {
    if (mode === triangles) {
      const corner = (number: number): Corner => {
        const at = cornerAt(areas + index * 12 + number * 4)
        return { ...record.point(at), color: cornerColor(record, at) }
      }
      painter.fillTriangle([corner(0), corner(1), corner(2)])
      continue
    }
    const from = cornerAt(areas + index * 8)
    const to = cornerAt(areas + index * 8 + 4)
    const { x, y } = record.point(from)
    const { x: right, y: bottom } = record.point(to)
    const box = { left: x, top: y, right, bottom }
    const [first, last] = [from, to].map(at => colorOf(cornerColor(record, at)))
    painter.fillGradient(box, mode === downwards, first!, last!)
  }
}

/** Each part has two bytes, of which the higher one is enough. */
const cornerColor = (record: EmfRecord, at: number): Corner['color'] => [
  record.u8(at + 9),
  record.u8(at + 11),
  record.u8(at + 13),
]

function clipToRegion(painter: Painter, record: EmfRecord): void {
  // Without a region, everything may be painted on again.
  if (record.u32(8) === 0) painter.set({ clip: undefined })
  else painter.clipToRegion(record.region(16), meetingOf(record.u32(12)))
}

/** Bits of a text's options, beside those that `readTextOptions` knows */
const holdsGlyphs = 0x10
const hasHeights = 0x2000
const hasNoBox = 0x100
const hasBytes = 0x200

function writeText(painter: Painter, record: EmfRecord, encoding: 'latin' | 'utf16'): void {
  const count = record.u32(44)
  const options = record.u32(52)
  const at = record.u32(48)
  const stored = encoding === 'utf16' ? record.utf16(at, count) : latinText(record.bytes(at, count))
  const text = readLetters(stored, options, painter)
  if (text === undefined) return
  const distances = record.u32(72)
  // Some also say how far each letter is below the last one.
  const step = options & hasHeights ? 8 : 4
  const hasDistances = distances > 0 && distances + count * step <= record.size
  painter.text(text, record.point(36), {
    advances: hasDistances
      ? Array.from({ length: count }, (_, index) => record.i32(distances + index * step))
      : [],
    box: record.box(56),
    ...readTextOptions(options),
  })
}

function writeSmallText(painter: Painter, record: EmfRecord): void {
  const count = record.u32(16)
  const options = record.u32(20)
  const at = options & hasNoBox ? 36 : 52
  const stored = options & hasBytes ? latinText(record.bytes(at, count)) : record.utf16(at, count)
  const text = readLetters(stored, options, painter)
  if (text !== undefined) painter.text(text, record.point(8), {})
}

/** Undefined for numbers of letters' shapes in a font that nobody knows. */
function readLetters(stored: string, options: number, painter: Painter): string | undefined {
  return options & holdsGlyphs ? lettersOfGlyphs(stored, painter.state.font.family) : stored
}

function latinText(bytes: Uint8Array): string {
  return new TextDecoder('windows-1252').decode(bytes)
}

/** A copy of a part of another device: its picture counts from the top. */
function drawCopied(painter: Painter, record: EmfRecord, source: Box): void {
  const target = record.boxOfSize(24)
  const operation = record.u32(40)
  const bitmap = record.bitmap(84)
  if (bitmap) painter.picture(bitmap, source, target, blendModes.get(operation))
  else painter.fillByOperation(operation, target)
}

function drawTransparent(painter: Painter, record: EmfRecord): void {
  const opacity = record.u8(42) / 255
  const hasOpacities = record.u8(43) === 1
  const bitmap = record.bitmap(84, hasOpacities)
  if (!bitmap) return
  painter.picture(bitmap, record.boxOfSize(44, 100), record.boxOfSize(24), undefined, opacity)
}

/** One colour of the picture, which stands where other copies have their operation, is seen through. */
function drawWithoutGround(painter: Painter, record: EmfRecord): void {
  const bitmap = record.bitmap(84)
  if (!bitmap) return
  const shown = withoutGround(bitmap, record.u32(40))
  painter.picture(shown, record.boxOfSize(44, 100), record.boxOfSize(24), undefined)
}

function drawStored(painter: Painter, record: EmfRecord, target: Box, blending?: BlendMode): void {
  const bitmap = record.bitmap(48)
  if (bitmap) painter.picture(bitmap, fromTop(record.boxOfSize(32), bitmap), target, blending)
}
