import { sortBy, sum, sumBy } from 'es-toolkit'
import { pxFromPt } from '#common/css-units.ts'
import { singleLineHeight } from '#common/text/engine-measures.ts'
import type { MarkJson, NodeJson } from '../../document-json.ts'
import { diagramLetters } from '../../fitting/fitting-rules.ts'
import { sizeMark } from '../../fonts/size-mark.ts'
import { layOutText, widestWord } from '../../measuring/lay-out-text.ts'
import {
  type DiagramParagraph,
  type DiagramText,
  drawnSize,
  indentOf,
  insetsFor,
  largestIn,
  runsUpright,
} from './diagram-text.ts'
import type { Room } from './placed-shape.ts'
import { text as look } from './proportions.ts'

/** px that a text needs in a shape of that width */
export function heightOf(text: DiagramText, size: number, width: number): number {
  const { across, down } = insetsFor(size, text)
  const paragraphs = text.paragraphs.map(paragraph => toMeasured(paragraph, size * paragraph.scale))
  const { lines } = layOutText(paragraphs, Math.max(1, width - 2 * across))
  const ems = text.paragraphs.map(paragraph =>
    pxFromPt(largestIn(paragraph, size * paragraph.scale)),
  )
  // The engine gives small letters higher lines by itself, but slides say how high all lines are.
  const ofLines = sumBy(lines, ({ paragraph }) => singleLineHeight * look.line * ems[paragraph]!)
  return ofLines + look.gap * sum(ems.slice(0, -1)) + 2 * down
}

/** The largest size, in pt, that `fits`, as all smaller ones do then; the smallest of all where none does. */
export function findLargestSize(
  fits: (size: number) => boolean,
  upTo = diagramLetters.largest,
): number {
  let least = diagramLetters.smallest
  let most = upTo
  while (least < most) {
    const size = Math.ceil((least + most) / 2)
    if (fits(size)) least = size
    else most = size - 1
  }
  return least
}

/** The least width of a letter, on average, in terms of its size. In usual texts it is half of the size. */
const leastOfLetter = 0.2

/** Whether a text fits a shape without being broken within a word. */
export function fitsShape(text: DiagramText, size: number, width: number, height: number): boolean {
  // Measuring takes long where a shape has far more letters than it could hold.
  if (leastArea(text, size) > width * height) return false
  const room = width - 2 * insetsFor(size, text).across
  const hasRoom = text.paragraphs.every(paragraph => {
    const own = size * paragraph.scale
    return widestWord([toMeasured(paragraph, own)]) + indentOf(paragraph, own) <= room
  })
  return hasRoom && heightOf(text, size, width) <= height
}

/** A text and the room that its shape has for it. */
export interface TextInShape {
  readonly text: DiagramText
  readonly width: number
  readonly height: number
}

/** px that the lines of a text may be long, and all of them together high: in upright text, they run along the shape's height. */
export const roomForLines = ({ text, width, height }: TextInShape) =>
  runsUpright(text) ? { length: height, depth: width } : { length: width, depth: height }

/** The room for a text in a box with round corners. */
export function insideRound(text: DiagramText, { width, height }: Room): TextInShape {
  const corners = 2 * look.corner * Math.min(width, height)
  return { text, width: width - corners, height: height - corners }
}

/**
 * The sizes, in pt, of texts in the same place of their shapes. They are equally large, but for those whose author chose
 * another size.
 */
export function fitTogether(texts: readonly TextInShape[]): number[] {
  /** by the size that the author chose */
  const sizes = new Map<number | undefined, number>()
  // The longest come first, so that most of the others only have to be tried in the size that is right.
  for (const shape of sortBy(texts, [one => -lengthOf(one.text)])) {
    const { text } = shape
    const { length, depth } = roomForLines(shape)
    const own = ownSize(text)
    // A text keeps the size that its author chose as long as its lines are in the shape, even where they need all of it.
    const fits = (size: number) => {
      const spared = own && size >= own ? 2 * insetsFor(size, text).down : 0
      return fitsShape(text, size, length, depth + spared)
    }
    const common = sizes.get(own) ?? diagramLetters.largest
    sizes.set(own, fits(common) ? common : findLargestSize(fits, common - 1))
  }
  return texts.map(({ text }) => sizes.get(ownSize(text))!)
}

/** The largest size that the author chose; undefined where some letters have none of their own. */
function ownSize({ paragraphs }: DiagramText): number | undefined {
  const runs = paragraphs.flatMap(paragraph => paragraph.runs)
  if (runs.some(({ size }) => !size)) return undefined
  return runs.reduce((largest, { size = 0 }) => Math.max(largest, size), 0) || undefined
}

/** px² that the letters of a text take at least */
export const leastArea = ({ paragraphs }: DiagramText, size: number): number =>
  sumBy(paragraphs, ({ runs, scale }) =>
    sumBy(runs, run => {
      return run.text.length * leastOfLetter * pxFromPt(drawnSize(run.size, size * scale)) ** 2
    }),
  )

const lengthOf = ({ paragraphs }: DiagramText): number =>
  sumBy(paragraphs, ({ runs }) => sumBy(runs, ({ text }) => text.length))

/** A paragraph as its lines are measured. */
function toMeasured(paragraph: DiagramParagraph, size: number): NodeJson {
  const { runs } = paragraph
  const content = runs.map(({ text, font, isBold, size: own }): NodeJson => {
    const marks: MarkJson[] = [sizeMark(drawnSize(own, size)), { _: 'font_family', value: font }]
    return { type: 'text', text, marks: isBold ? [...marks, { _: 'strong' }] : marks }
  })
  const indent = indentOf(paragraph, largestIn(paragraph, size))
  return { type: 'paragraph', attrs: { indentLeft: indent, indentFirst: indent }, content }
}
