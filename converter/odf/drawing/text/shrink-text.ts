import { cssFont, measuringContext } from '#common/measuring-context.ts'
import { drawnFont } from '../../../fonts/drawn-font.ts'
import { makeElement } from '../../../xml/make-element.ts'
import {
  childElement,
  childrenNamed,
  elements,
  isElement,
  ownText,
  type XmlElement,
} from '../../../xml/xml-element.ts'
import type { Place } from '../place.ts'

/** How high lines are, in sizes of the text, and how wide letters are that can't be measured. */
const lineHeight = 1.2
const letterWidth = 0.43
/** No word is longer; measuring one without end takes seconds. */
const longestWord = 1000
/** pt that a line has which never wraps */
const endlessLine = 1e6
const emuPerPoint = 12_700
const usualSize = 18
const smallest = 0.3
const step = 0.01
/** A text that hardly fits isn't worth a guess. */
const tolerance = 1.01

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
  const all = childrenNamed(body, 'a:p').map(readExtent)
  // Nobody misses the empty lines below a text.
  const paragraphs = all.slice(0, all.findLastIndex(hasWords) + 1)
  const heightAt = (scale: number) =>
    paragraphs.reduce(
      (sum, paragraph) =>
        sum + linesHeight(paragraph, lineWidth, scale) + paragraph.spacing * scale,
      -(paragraphs.at(-1)?.below ?? 0) * scale,
    )
  let scale = 1
  while (scale > smallest && heightAt(scale) > space) scale -= step
  if (scale === 1) return body
  // Its sizes are those that it ends up with, which needn't be whole points.
  const fit = makeElement('a:normAutofit', { fontScale: 100_000 })
  const children = scaleText(body, scale).children.map(child =>
    child === room ? { ...room, children: [...room.children, fit] } : child,
  )
  return { ...body, children }
}

/** Changes the size of all letters, and of the spaces between paragraphs. `body` is `p:txBody`. */
export function scaleText(body: XmlElement, scale: number): XmlElement {
  const children = body.children.map(child => (isElement(child) ? resize(child, scale) : child))
  return { ...body, children }
}

function resize(element: XmlElement, scale: number): XmlElement {
  const { name, attributes } = element
  if (name === 'a:spcPts') {
    return makeElement(name, { val: Math.round(Number(attributes.val) * scale) })
  }
  if (runLooks.has(name)) {
    const sz = String(Math.round(sizeOf(element) * scale * 100))
    return { ...element, attributes: { ...attributes, sz } }
  }
  return resizedParts.has(name) ? scaleText(element, scale) : element
}

const runLooks = new Set(['a:rPr', 'a:endParaRPr'])
const resizedParts = new Set(['a:p', 'a:pPr', 'a:spcBef', 'a:spcAft', 'a:r', 'a:br', 'a:fld'])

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
  return lines.length === 1 && lineWidth > 0 && countLines(lines[0]!.words, lineWidth) === 1
}

/**
 * EMU that a text and its margins are high in a shape of that width, with lines of `line` sizes of their text;
 * 0 for one in columns or from top to bottom.
 */
export function textHeight(body: XmlElement, { width }: Place, line: number): number {
  const room = childElement(body, 'a:bodyPr')
  if (!room || room.attributes.vert || Number(room.attributes.numCol ?? 1) > 1) return 0
  const lineWidth = room.attributes.wrap === 'none' ? endlessLine : lineWidthIn(room, width)
  if (lineWidth <= 0) return 0
  const height = childrenNamed(body, 'a:p')
    .map(readExtent)
    .reduce((sum, extent) => {
      const lines = (linesHeight(extent, lineWidth, 1) / lineHeight) * line
      return sum + lines + extent.spacing
    }, 0)
  const margins = Number(room.attributes.tIns ?? 0) + Number(room.attributes.bIns ?? 0)
  return height * emuPerPoint + margins
}

/** pt */
interface Word {
  /** the white space before it; a line ends only there */
  readonly gap: number
  readonly width: number
}

/** What stands between two line breaks. */
interface Line {
  readonly words: Word[]
  /** pt, of the largest text */
  size: number
}

interface Extent {
  readonly lines: readonly Line[]
  /** pt from the side */
  readonly indent: number
  /** pt above and below */
  readonly spacing: number
  readonly below: number
  /** of a line, in usual lines */
  readonly line: number
}

const hasWords = ({ lines }: Extent) => lines.some(({ words }) => words.length > 0)

function readExtent(paragraph: XmlElement): Extent {
  const look = childElement(paragraph, 'a:pPr')
  const lines: Line[] = [{ words: [], size: 0 }]
  for (const run of elements(paragraph)) {
    const own = childElement(run, 'a:rPr')
    const line = lines.at(-1)!
    if (run.name === 'a:br') {
      line.size ||= sizeOf(own)
      lines.push({ words: [], size: 0 })
    }
    const text = childElement(run, 'a:t')
    if (run.name !== 'a:r' || !text) continue
    for (const word of measureWords(ownText(text), own)) line.words.push(word)
    line.size = Math.max(line.size, sizeOf(own))
  }
  lines.at(-1)!.size ||= sizeOf(childElement(paragraph, 'a:endParaRPr'))
  const points = (name: string) => {
    const value = childElement(childElement(look, name), 'a:spcPts')?.attributes.val
    return Number(value ?? 0) / 100
  }
  const line = childElement(childElement(look, 'a:lnSpc'), 'a:spcPct')?.attributes.val
  const below = points('a:spcAft')
  return {
    lines,
    line: Number(line ?? 100_000) / 100_000,
    indent: Number(look?.attributes.marL ?? 0) / emuPerPoint,
    spacing: points('a:spcBef') + below,
    below,
  }
}

const sizeOf = (look: XmlElement | undefined) =>
  Number(look?.attributes.sz ?? usualSize * 100) / 100

function measureWords(text: string, look: XmlElement | undefined): Word[] {
  const size = sizeOf(look)
  const context = measuringContext()
  const font = drawnFont(childElement(look, 'a:latin')?.attributes.typeface ?? '')
  const weight = look?.attributes.b === '1' ? 'bold ' : ''
  // As large as the page draws it: other sizes have letters of other widths.
  if (context) context.font = `${weight}${cssFont(size / 0.75, font)}`
  const widthOf = (part: string) =>
    context && part.length < longestWord
      ? context.measureText(part).width * 0.75
      : part.length * size * letterWidth
  return Array.from(text.matchAll(/(\s*)(\S*)/g), ([, gap = '', word = '']) => ({
    gap: widthOf(gap),
    width: widthOf(word),
  }))
}

/** pt */
function linesHeight({ lines, indent, line }: Extent, width: number, scale: number): number {
  return lines.reduce((sum, { words, size }) => {
    const room = Math.max(width - indent, size) / scale
    return sum + countLines(words, room) * size * lineHeight * line * scale
  }, 0)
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
