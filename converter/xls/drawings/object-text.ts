import { solidFill } from '../../drawing/color/solid-fill.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { colorOf } from '../colors.ts'
import type { FontRecord } from '../font-record.ts'
import type { FontedText, RecordReader } from '../record-reader.ts'
import type { WorkbookGlobals } from '../workbook-globals.ts'

export interface ObjectText extends FontedText {
  /** bits that tell where the text stands in its shape */
  readonly flags: number
}

/** bytes of a place in the text and the font from there on; half of them are unused */
const runSize = 8
/** How a text is aligned, by the three bits that its flags have for each direction */
const across = [undefined, 'l', 'ctr', 'r', 'just', 'just', undefined, 'dist']
const down = [undefined, 't', 'ctr', 'b', 'just']
const acrossShift = 1
const downShift = 4
const placeMask = 7

/** Undefined for an empty one. */
export function readObjectText(record: RecordReader): ObjectText | undefined {
  const flags = record.u16()
  // the rotation, and unused bytes
  record.skip(8)
  const length = record.u16()
  const runCount = Math.floor(record.u16() / runSize)
  if (length === 0) return undefined
  // Text and fonts stand in the next parts of the record.
  record.skip(record.leftInPart)
  const text = record.text(length)
  const runs: [number, number][] = []
  // The last one only tells where the text ends.
  for (let index = 0; index < runCount - 1; index++) {
    runs.push([record.u16(), record.u16()])
    record.skip(runSize / 2)
  }
  record.skip(runSize)
  return { text, flags, runs }
}

interface TextPiece {
  readonly text: string
  /** its number; undefined for the usual one */
  readonly font: number | undefined
}

export function fontOfPiece(
  { font }: TextPiece,
  { fonts }: WorkbookGlobals,
): FontRecord | undefined {
  return font === undefined ? undefined : fonts[font]
}

/** The lines of a text, each in pieces of one font. */
export function listLines({ text, runs }: ObjectText): TextPiece[][] {
  const lines: TextPiece[][] = [[]]
  let from = 0
  for (const [index, [, font]] of (runs.length ? runs : [[0, undefined] as const]).entries()) {
    const end = Math.max(from, runs[index + 1]?.[0] ?? text.length)
    for (const [line, words] of text.slice(from, end).split('\n').entries()) {
      if (line > 0) lines.push([])
      if (words) lines.at(-1)!.push({ text: words, font })
    }
    from = end
  }
  return lines
}

/** EMU between a text and the edges of its shape: 0.03 inches, less than in modern files that say nothing of it */
const inset = 27_432

/** `xdr:txBody` */
export function textElement(text: ObjectText, globals: WorkbookGlobals): XmlElement {
  const algn = across[(text.flags >> acrossShift) & placeMask]
  const paragraphs = listLines(text).map(pieces =>
    makeElement('a:p', {}, [
      makeElement('a:pPr', { algn }),
      ...pieces.map(piece => runElement(piece.text, fontOfPiece(piece, globals), globals)),
    ]),
  )
  return makeElement('xdr:txBody', {}, [
    makeElement('a:bodyPr', {
      anchor: down[(text.flags >> downShift) & placeMask],
      lIns: inset,
      tIns: inset,
    }),
    ...paragraphs,
  ])
}

function runElement(
  text: string,
  font: FontRecord | undefined,
  globals: WorkbookGlobals,
): XmlElement {
  const look = font && fontElement('a:rPr', font, colorOf(font.color, globals))
  return makeElement('a:r', {}, [look, makeElement('a:t', {}, [text])])
}

/** `color` is "rrggbb". */
export function fontElement(name: string, font: FontRecord, color: string): XmlElement {
  return makeElement(
    name,
    {
      sz: Math.round(font.size * 100),
      b: font.isBold ? 1 : 0,
      i: font.isItalic ? 1 : 0,
      u: font.isUnderlined ? 'sng' : undefined,
      strike: font.isStruck ? 'sngStrike' : undefined,
    },
    [solidFill(color), makeElement('a:latin', { typeface: font.name })],
  )
}
