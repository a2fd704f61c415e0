import type { Point } from '../point.ts'
import { type Glyph, type Outline, type OutlinePoint, writeFont } from './write-font.ts'

/**
 * The usual Persian text fonts have Persian digits in the places of Latin ones, and most Persian texts are typed with the
 * latter. No device has such a font, so this draws the ten digits: each is a few strokes of a pen, which bend
 * towards the points between their ends. Points are "x,y", from the baseline up.
 */
const strokes = [
  ['195,270 285,189'],
  ['185,576 240,297 245,0'],
  ['110,576 165,297 170,0', '125,531 165,432 345,396 350,576'],
  ['85,576 140,297 145,0', '100,531 130,441 235,423 240,562', '240,540 255,436 375,414 385,576'],
  ['110,576 165,297 170,0', '155,396 290,378 410,396', '390,558 235,603 215,423 300,387'],
  ['235,518 60,288 50,4 225,-9 232,108', '190,576 330,423 430,207 415,4 245,-9 232,108'],
  ['390,554 165,621 150,387 385,405', '385,405 230,315 140,0'],
  ['70,576 190,297 222,0', '238,0 270,297 390,576'],
  ['70,0 190,279 222,576', '238,576 270,279 390,0'],
  ['335,396 90,351 70,603 320,621 335,297 380,0'],
]

const pens = { normal: 62, bold: 100 }
/** The dot of the zero is wider than the pen. */
const widerZero = 1.7

/**
 * The square of the sum of two normals, which is 4 where a stroke goes straight on and smaller the sharper it turns. In a
 * sharper turn than this, the sides would meet far from the stroke.
 */
const sharpestTurn = 0.5

/** of all digits, in 1/1000 of the font's size like all lengths here */
export const persianDigitWidth = 460

const fonts = new Map<keyof typeof pens, Uint8Array<ArrayBuffer>>()

export function drawPersianDigits(weight: keyof typeof pens): Uint8Array<ArrayBuffer> {
  let font = fonts.get(weight)
  if (!font) {
    const glyphs = strokes.map((lines, digit): Glyph => {
      const pen = pens[weight] * (digit === 0 ? widerZero : 1)
      return { width: persianDigitWidth, outlines: lines.map(line => outlineOf(line, pen)) }
    })
    font = writeFont('0'.charCodeAt(0), glyphs)
    fonts.set(weight, font)
  }
  return font
}

/** Around a stroke: along its one side, and back on the other. */
function outlineOf(stroke: string, pen: number): Outline {
  const points = stroke.split(' ').map(point => {
    const [x = 0, y = 0] = point.split(',').map(Number.parseFloat)
    return { x, y }
  })
  const sides: OutlinePoint[][] = [[], []]
  for (const [at, { x, y }] of points.entries()) {
    const before = points[at - 1]
    const after = points[at + 1]
    const ofLines = [before && normalOf(before, { x, y }), after && normalOf({ x, y }, after)]
    const normals = ofLines.filter(normal => normal !== undefined)
    const across = [0, 1].map(axis => normals.reduce((sum, normal) => sum + normal[axis]!, 0))
    // Where the stroke turns, its sides are further from its middle.
    const length =
      (pen / 2) * (normals.length / Math.max(sharpestTurn, across[0]! ** 2 + across[1]! ** 2))
    const isBend = normals.length === 2
    for (const [side, sign] of [1, -1].entries()) {
      const place = { x: x + sign * length * across[0]!, y: y + sign * length * across[1]! }
      sides[side]!.push({ ...place, isBend })
    }
  }
  return [...sides[0]!, ...sides[1]!.reverse()]
}

/** Of length 1, at a right angle to the line between two points */
function normalOf(from: Point, to: Point): readonly [x: number, y: number] {
  const length = Math.hypot(to.x - from.x, to.y - from.y)
  return [-(to.y - from.y) / length, (to.x - from.x) / length]
}
