import type { Point } from '#common/point.ts'
import { innerPicture } from './inner-picture.ts'
import { type BitmapKind, readPattern, readPictBitmap } from './pict-bitmap.ts'
import type { PictPainter, PictShape, ShapeKind } from './pict-painter.ts'
import { PictReader } from './pict-reader.ts'

type Command = (picture: PictPainter, reader: PictReader) => void

/** For commands that change nothing that SVG could show: `length` bytes follow their number. */
const skip =
  (length: number): Command =>
  (_, reader) => {
    reader.bytes(length)
  }

/** By number. */
const commands: ReadonlyMap<number, Command> = new Map<number, Command>([
  [0x01, (picture, reader) => picture.clip(reader.sized().box())],
  [0x02, skip(8)], // pattern of the ground
  [0x05, skip(2)], // how texts mix with what is below
  [0x06, skip(4)], // room added to spaces
  [0x08, skip(2)], // how the pen mixes with what is below
  [0x10, skip(8)], // stretching of texts
  [0x11, skip(2)], // version
  [0x15, skip(2)], // fraction of the pen's place
  [0x16, skip(2)], // room added to other letters
  [0x1d, skip(6)], // colour of selected parts
  [0x1f, skip(6)], // colour for arithmetic mixing
  [0xa0, skip(2)], // short comment
  [0x0c00, readSpace],

  // Texts
  [0x03, (picture, reader) => picture.setFont({ family: picture.fonts.get(reader.u16()) ?? '' })],
  [0x04, setFace],
  [0x0d, (picture, reader) => picture.setFont({ height: -reader.u16() })],
  [0x2c, nameFont],
  [0x28, (picture, reader) => write(picture, reader, reader.point())],
  [0x29, (picture, reader) => write(picture, reader, moved(picture.textPlace, reader.u8(), 0))],
  [0x2a, (picture, reader) => write(picture, reader, moved(picture.textPlace, 0, reader.u8()))],
  [
    0x2b,
    (picture, reader) => write(picture, reader, moved(picture.textPlace, reader.u8(), reader.u8())),
  ],

  // Pen and colors
  [0x07, (picture, reader) => picture.take({ penWidth: widest(reader.point()) })],
  [0x09, (picture, reader) => picture.take({ penShare: shareOf(reader.bytes(8)) })],
  [0x0a, (picture, reader) => picture.take({ fillShare: shareOf(reader.bytes(8)) })],
  [0x12, (_, reader) => void readPattern(reader)], // pattern of the ground, in colours
  [0x13, (picture, reader) => picture.take({ penShare: shareOf(readPattern(reader)) })],
  [0x14, (picture, reader) => picture.take({ fillShare: shareOf(readPattern(reader)) })],
  [0x0b, (picture, reader) => picture.take({ corner: reader.point() })],
  [0x0c, (picture, reader) => picture.moveOrigin({ x: reader.i16(), y: reader.i16() })],
  [0x0e, (picture, reader) => picture.take({ ink: plainColor(reader.u32()) })],
  [0x0f, (picture, reader) => picture.take({ ground: plainColor(reader.u32()) })],
  [0x1a, (picture, reader) => picture.take({ ink: reader.color() })],
  [0x1b, (picture, reader) => picture.take({ ground: reader.color() })],

  // Lines
  [0x20, (picture, reader) => picture.line(reader.point(), reader.point())],
  [0x21, (picture, reader) => picture.line(picture.painter.state.position, reader.point())],
  [0x22, (picture, reader) => shortLine(picture, reader, reader.point())],
  [0x23, (picture, reader) => shortLine(picture, reader, picture.painter.state.position)],

  // Pictures
  [0x90, bitmap({ isDirect: false, hasRegion: false })],
  [0x91, bitmap({ isDirect: false, hasRegion: true })],
  [0x98, bitmap({ isDirect: false, hasRegion: false })],
  [0x99, bitmap({ isDirect: false, hasRegion: true })],
  [0x9a, bitmap({ isDirect: true, hasRegion: false })],
  [0x9b, bitmap({ isDirect: true, hasRegion: true })],
  [0x8200, drawPhoto],
])

export function runPictCommand(picture: PictPainter, reader: PictReader, number: number): void {
  const command = commands.get(number)
  if (command) command(picture, reader)
  else if (number >= firstOfShapes && number < endOfShapes) drawShape(picture, reader, number)
  else skipUnknown(reader, number)
}

const comment = 0xa1
/** Commands for shapes: 16 for each kind, of which the upper 8 repeat the last shape of that kind. */
const firstOfShapes = 0x30
const endOfShapes = 0x90
const repeatsShape = 8
const verbBits = 7

/** The format keeps numbers free for later commands. How long such a command is follows from the range of its number. */
function skipUnknown(reader: PictReader, number: number): void {
  // A comment has its kind before its length.
  if (number === comment) reader.u16()
  const isShort =
    (number >= 0x24 && number < 0x30) ||
    (number >= 0x92 && number < 0xa0) ||
    (number >= comment && number < 0xb0)
  if (isShort) reader.bytes(reader.u16())
  else if (number >= 0x100 && number < 0x8000) reader.bytes((number >> 8) * 2)
  else if (number >= 0x8100 || (number >= 0xd0 && number < 0x100)) reader.bytes(reader.u32())
}

/** Such pictures count in other units than their frame, which has 72 to the inch. */
const finePicture = 0xfffe

function readSpace(picture: PictPainter, reader: PictReader): void {
  const isFine = reader.u16() === finePicture
  reader.bytes(10) // unused, and the resolution
  const box = reader.box()
  reader.u32() // unused
  if (isFine && box.right > box.left && box.bottom > box.top) picture.takeFineSpace(box)
}

function setFace(picture: PictPainter, reader: PictReader): void {
  const face = reader.u8()
  picture.setFont({
    weight: face & 1 ? 700 : 400,
    isItalic: (face & 2) !== 0,
    isUnderlined: (face & 4) !== 0,
  })
}

function nameFont(picture: PictPainter, reader: PictReader): void {
  const content = new PictReader(reader.bytes(reader.u16()))
  const number = content.u16()
  const family = decode(content.bytes(content.u8()))
  picture.fonts.set(number, family)
  picture.setFont({ family })
}

function write(picture: PictPainter, reader: PictReader, at: Point): void {
  picture.write(decode(reader.bytes(reader.u8())), at)
}

function shortLine(picture: PictPainter, reader: PictReader, from: Point): void {
  picture.line(from, moved(from, reader.i8(), reader.i8()))
}

const shapeKinds: readonly ShapeKind[] = [
  'rectangle',
  'roundRectangle',
  'ellipse',
  'arc',
  'polygon',
  'region',
]

function drawShape(picture: PictPainter, reader: PictReader, number: number): void {
  const kind = shapeKinds[(number - firstOfShapes) >> 4]!
  const shape = number & repeatsShape ? picture.shapes.get(kind) : readShape(reader, kind)
  const angles = kind === 'arc' ? { start: reader.i16(), sweep: reader.i16() } : undefined
  if (!shape) return
  picture.shapes.set(kind, shape)
  picture.shape(kind, number & verbBits, shape, angles)
}

function readShape(reader: PictReader, kind: ShapeKind): PictShape {
  if (kind !== 'polygon' && kind !== 'region') return { box: reader.box() }
  const content = reader.sized()
  const box = content.box()
  const points: Point[] = []
  while (kind === 'polygon' && !content.isAtEnd) points.push(content.point())
  return { box, points }
}

function bitmap(kind: BitmapKind): Command {
  return (picture, reader) => {
    const { bitmap, source, target } = readPictBitmap(reader, kind)
    picture.painter.picture(bitmap, source, target, undefined)
  }
}

/** Draws a JPEG photo. It is found by its first bytes, as what stands between its place and the file has many forms. */
function drawPhoto(picture: PictPainter, reader: PictReader): void {
  const content = new PictReader(reader.bytes(reader.u32()))
  content.u16() // version
  // Three rows of three numbers, of which the last one has the place.
  const matrix = Array.from({ length: 9 }, () => content.fixed())
  const [across, down, x, y] = [matrix[0]!, matrix[4]!, matrix[6]!, matrix[7]!]
  content.bytes(14) // size and place of a mask, and how the photo mixes with what is below
  const { left, top, right, bottom } = content.box()
  const [width, height] = [right - left, bottom - top]
  const rest = content.bytes(content.length - content.at)
  const start = rest.findIndex(
    (byte, at) => byte === 0xff && rest[at + 1] === 0xd8 && rest[at + 2] === 0xff,
  )
  if (start < 0) return
  const file = innerPicture(rest.subarray(start), 'image/jpeg')
  picture.photo(
    { width, height, isBottomUp: false, file },
    { left: 0, top: 0, right: width, bottom: height },
    { left: x, top: y, right: x + width * across, bottom: y + height * down },
  )
}

const moved = ({ x, y }: Point, right: number, down: number): Point => ({
  x: x + right,
  y: y + down,
})

const widest = ({ x, y }: Point) => Math.max(x, y)

/** The share of points in a pattern of eight rows that have the ink. */
function shareOf(pattern: Uint8Array): number {
  let bits = 0
  for (const row of pattern) for (let bit = 0; bit < 8; bit++) bits += (row >> bit) & 1
  return bits / 64
}

/** The eight colors that the first such computers had. */
const plainColors: ReadonlyMap<number, string> = new Map([
  [30, '#ffffff'],
  [33, '#000000'],
  [69, '#ffff00'],
  [137, '#ff00ff'],
  [205, '#ff0000'],
  [273, '#00ffff'],
  [341, '#00ff00'],
  [409, '#0000ff'],
])

const plainColor = (number: number) => plainColors.get(number) ?? '#000000'

const decode = (bytes: Uint8Array) => new TextDecoder('macintosh').decode(bytes)
