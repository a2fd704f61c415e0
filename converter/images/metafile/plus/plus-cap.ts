import { identity } from '#common/matrix.ts'
import { Outline } from '../outline.ts'
import type { SvgDrawing } from '../svg-drawing.ts'
import { type PlusPath, pathPoint, readInnerPath, tracePath } from './plus-path.ts'
import type { PlusReader } from './plus-reader.ts'

/** What stands at the end of a line, in widths of the line: it ends at the origin and goes upwards there. */
export type PlusCap = PlusPath

const triangle = (width: number, height: number): PlusCap => ({
  kind: 'path',
  points: [
    { x: 0, y: 0 },
    { x: -width / 2, y: -height },
    { x: width / 2, y: -height },
  ],
  kinds: [pathPoint.start, pathPoint.line, pathPoint.line | pathPoint.closes],
})

const arrow = 0x14
/** Twice as wide as its line, with three sides that are nearly as long as each other */
const usualArrow = triangle(2, 1.75)
const hasFilling = 1
/** Arrows have less. */
const mostPoints = 100

/** Undefined for ends that are no wider than their line. */
export function plainCap(number: number | undefined): PlusCap | undefined {
  return number === arrow ? usualArrow : undefined
}

/** One that the file describes itself. */
export function readCap(reader: PlusReader): PlusCap | undefined {
  reader.skipVersion()
  const isArrow = reader.u32() === 1
  if (isArrow) return triangle(reader.f32(), reader.f32())
  const flags = reader.u32()
  // How its lines are drawn, and two points that mean nothing.
  reader.bytes(44)
  if (!(flags & hasFilling)) return undefined
  const cap = readInnerPath(reader)
  return cap.points.length > mostPoints ? undefined : cap
}

/** The reference by which a line has the cap at its end. `paint` fills it. */
export function defineCap(cap: PlusCap, paint: string, drawing: SvgDrawing): string {
  const outline = new Outline()
  tracePath(cap, outline, identity)
  return drawing.define(
    id =>
      `<marker id="${id}" orient="auto-start-reverse" overflow="visible"><path d="${outline.text}" transform="rotate(-90)" fill="${paint}"/></marker>`,
  )
}
