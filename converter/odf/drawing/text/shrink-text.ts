import { cssFont, measuringContext } from '#common/measuring-context.ts'
import { drawnFont } from '../../../fonts/drawn-font.ts'
import { makeElement } from '../../../xml/make-element.ts'
import {
  childElement,
  childrenNamed,
  elements,
  ownText,
  type XmlElement,
} from '../../../xml/xml-element.ts'
import type { Place } from '../place.ts'

/** How high lines are, in sizes of the text, and how wide letters are that can't be measured. */
const lineHeight = 1.2
const letterWidth = 0.43
/** No word is longer; measuring one without end takes seconds. */
const longestWord = 1000
const emuPerPoint = 12_700
const usualSize = 18
const smallest = 0.3
const step = 0.05
/** A text that hardly fits isn't worth a guess. */
const tolerance = 1.06

/**
 * Some frames shrink their text until it fits, but files don't tell by how much. `body` is `p:txBody`.
 */
export function shrinkText(body: XmlElement, { width, height }: Place): XmlElement {
  const room = childElement(body, 'a:bodyPr')
  if (!room) return body
  const inset = (name: string) => Number(room.attributes[name] ?? 0)
  const columns = Math.max(1, inset('numCol'))
  const lineWidth = lineWidthIn(room, width)
  const space = ((height - inset('tIns') - inset('bIns')) / emuPerPoint) * columns * tolerance
  if (lineWidth <= 0 || space <= 0) return body
  const paragraphs = childrenNamed(body, 'a:p').map(readExtent)
  const heightAt = (scale: number) =>
    paragraphs.reduce((sum, paragraph) => sum + paragraphHeight(paragraph, lineWidth, scale), 0)
  let scale = 1
  while (scale > smallest && heightAt(scale) > space) scale -= step
  if (scale === 1) return body
  const fit = makeElement('a:normAutofit', { fontScale: Math.round(scale * 100_000) })
  const children = body.children.map(child =>
    child === room ? { ...room, children: [...room.children, fit] } : child,
  )
  return { ...body, children }
}

/** pt that a line has in a shape of that width. `room` is `a:bodyPr`. */
function lineWidthIn(room: XmlElement, width: number): number {
  const inset = (name: string) => Number(room.attributes[name] ?? 0)
  const columns = Math.max(1, inset('numCol'))
  const gaps = inset('spcCol') * (columns - 1)
  return (width - inset('lIns') - inset('rIns') - gaps) / columns / emuPerPoint
}

/** Whether the text is one line in a shape of that width. */
export function isSingleLine(body: XmlElement, { width }: Place): boolean {
  const room = childElement(body, 'a:bodyPr')
  const [paragraph, ...others] = childrenNamed(body, 'a:p')
  if (!room || !paragraph || others.length > 0) return false
  const { lines, indent } = readExtent(paragraph)
  const lineWidth = lineWidthIn(room, width) - indent
  return lines.length === 1 && lineWidth > 0 && countLines(lines[0]!, lineWidth) === 1
}

/** pt */
interface Word {
  /** the white space before it; a line ends only there */
  readonly gap: number
  readonly width: number
}

interface Extent {
  /** what stands between two line breaks */
  readonly lines: readonly (readonly Word[])[]
  /** pt, of the largest text */
  readonly size: number
  /** pt from the sides, above and below */
  readonly indent: number
  readonly spacing: number
  /** of a line, in usual lines */
  readonly line: number
}

function readExtent(paragraph: XmlElement): Extent {
  const look = childElement(paragraph, 'a:pPr')
  const lines: Word[][] = [[]]
  let size = 0
  for (const run of elements(paragraph)) {
    if (run.name === 'a:br') lines.push([])
    const text = childElement(run, 'a:t')
    if (run.name !== 'a:r' || !text) continue
    const own = childElement(run, 'a:rPr')
    for (const word of measureWords(ownText(text), own)) lines.at(-1)!.push(word)
    size = Math.max(size, sizeOf(own))
  }
  const points = (name: string) => {
    const value = childElement(childElement(look, name), 'a:spcPts')?.attributes.val
    return Number(value ?? 0) / 100
  }
  const line = childElement(childElement(look, 'a:lnSpc'), 'a:spcPct')?.attributes.val
  return {
    lines,
    line: Number(line ?? 100_000) / 100_000,
    size: size || sizeOf(childElement(paragraph, 'a:endParaRPr')),
    indent: Number(look?.attributes.marL ?? 0) / emuPerPoint,
    spacing: points('a:spcBef') + points('a:spcAft'),
  }
}

const sizeOf = (look: XmlElement | undefined) =>
  Number(look?.attributes.sz ?? usualSize * 100) / 100

function measureWords(text: string, look: XmlElement | undefined): Word[] {
  const size = sizeOf(look)
  const context = measuringContext()
  const font = drawnFont(childElement(look, 'a:latin')?.attributes.typeface ?? '')
  if (context) context.font = `${look?.attributes.b === '1' ? 'bold ' : ''}${cssFont(size, font)}`
  const widthOf = (part: string) =>
    context && part.length < longestWord
      ? context.measureText(part).width
      : part.length * size * letterWidth
  return Array.from(text.matchAll(/(\s*)(\S*)/g), ([, gap = '', word = '']) => ({
    gap: widthOf(gap),
    width: widthOf(word),
  }))
}

function paragraphHeight(
  { lines, size, indent, spacing, line }: Extent,
  width: number,
  scale: number,
): number {
  const room = Math.max(width - indent, size) / scale
  const count = lines.reduce((sum, words) => sum + countLines(words, room), 0)
  return count * size * lineHeight * line * scale + spacing
}

function countLines(words: readonly Word[], room: number): number {
  let [count, used] = [1, 0]
  for (const { gap, width } of words) {
    const isBroken = gap > 0 && used + gap + width > room
    if (isBroken) count += 1
    used = isBroken ? width : used + gap + width
    // Lines of East Asian texts end anywhere.
    const more = Math.max(0, Math.ceil(used / room) - 1)
    count += more
    used -= more * room
  }
  return count
}
