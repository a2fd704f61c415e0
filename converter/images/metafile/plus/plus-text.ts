import { pxFromPt } from '#common/css-units.ts'
import { lineBreaks } from '#common/text/code-points.ts'
import type { MarkJson, NodeJson } from '../../../document-json.ts'
import { sizeMark } from '../../../fonts/size-mark.ts'
import { layOutText } from '../../../measuring/lay-out-text.ts'
import type { Box } from '../coordinates.ts'
import type { PlusReader } from './plus-reader.ts'

export interface PlusFont {
  readonly kind: 'font'
  readonly size: number
  /** the number of the unit that its size is in */
  readonly unit: number
  readonly family: string
  readonly isBold: boolean
  readonly isItalic: boolean
  readonly isUnderlined: boolean
  readonly isStruckOut: boolean
}

/** 0 at the left or top, 1 in the middle, 2 at the right or bottom */
type Alignment = 0 | 1 | 2

/** How a text lies in its box. */
export interface PlusTextFormat {
  readonly kind: 'format'
  readonly wraps: boolean
  readonly across: Alignment
  readonly down: Alignment
  /** of the letters' size */
  readonly margin: number
}

export const usualFormat: PlusTextFormat = {
  kind: 'format',
  wraps: true,
  across: 0,
  down: 0,
  margin: 1 / 6,
}

const staysOneLine = 0x1000

/** Bits of a font's style */
const bold = 1
const italic = 2
const underlined = 4
const struckOut = 8

export function readFont(reader: PlusReader): PlusFont {
  reader.skipVersion()
  const [size, unit, style] = [reader.f32(), reader.u32(), reader.i32()]
  reader.skip(1) // unused
  return {
    kind: 'font',
    size,
    unit,
    family: reader.text(reader.u32()),
    isBold: (style & bold) !== 0,
    isItalic: (style & italic) !== 0,
    isUnderlined: (style & underlined) !== 0,
    isStruckOut: (style & struckOut) !== 0,
  }
}

export function readTextFormat(reader: PlusReader): PlusTextFormat {
  reader.skipVersion()
  const wraps = !(reader.u32() & staysOneLine)
  reader.skip(1) // the language
  const [across, down] = [readAlignment(reader), readAlignment(reader)]
  reader.skip(4) // forms of digits, tab stops and marks of menus
  return { kind: 'format', wraps, across, down, margin: reader.f32() }
}

function readAlignment(reader: PlusReader): Alignment {
  const number = reader.u32()
  return number === 1 || number === 2 ? number : 0
}

export interface PlacedLine {
  readonly text: string
  /** of its baseline */
  readonly y: number
}

/** What decides where lines break */
type LineFont = Pick<PlusFont, 'family' | 'size' | 'isBold'>

/** Of lines in Arial, in terms of the letters' size: their height, and what of it is above the baseline */
const lineHeight = 1.15
const ascent = 0.905

/** The lines of a text in its box, which is endless where it has no size. */
export function placeLines(
  text: string,
  { top, left, right, bottom }: Box,
  font: LineFont,
  { wraps, down, margin }: PlusTextFormat,
): PlacedLine[] {
  const room = right - left - 2 * margin * font.size
  const lines = text
    .split(lineBreaks)
    .flatMap(line => (wraps && right > left ? wrapLine(line, room, font) : [line]))
  const height = lines.length * lineHeight * font.size
  const first = top + ((bottom - top - height) * down) / 2
  return lines.map((line, at) => ({
    text: line,
    y: first + (at * lineHeight + ascent) * font.size,
  }))
}

/** pt. Units may be inches, and nothing is measured in letters as small. */
const measuredSize = 75

/** What browsers measure differently doesn't break a line that its author saw whole. */
const leeway = 1.02

function wrapLine(line: string, room: number, { family, size, isBold }: LineFont): string[] {
  if (!line) return [line]
  const marks: MarkJson[] = [sizeMark(measuredSize), { _: 'font_family', value: family }]
  if (isBold) marks.push({ _: 'strong' })
  const text: NodeJson = { type: 'paragraph', content: [{ type: 'text', text: line, marks }] }
  const width = (leeway * room * pxFromPt(measuredSize)) / size
  const starts = layOutText([text], width).lines.map(({ offset }) => offset)
  return starts.map((start, index) => line.slice(start, starts[index + 1]))
}
