import { cssFont, measuringContext } from '#common/measuring-context.ts'
import type { MarkJson, NodeJson } from '../document-json.ts'
import { markedSize } from './size-mark.ts'

/** The place in a paragraph's content where a line begins. */
export interface LineStart {
  /** index of the node that the line begins in */
  readonly node: number
  /** UTF-16 units before it in that node's text */
  readonly offset: number
}

/** The font of text that names none; its size is in pt. */
export interface UsualFont {
  readonly family: string
  readonly size: number
}

/** Words up to their hyphens, and the signs between which lines may break anywhere */
const unbroken =
  /[\u2e80-\u9fff\uac00-\ud7af\uf900-\uffef]|(?:[^\s\-\u2e80-\u9fff\uac00-\ud7af\uf900-\uffef]|-(?!\p{L}))+-?|-/gu

/**
 * Where the lines of a paragraph begin in `room` px, but for its first one, as far as widths alone tell. The first
 * line has `first` px less.
 */
export function lineStarts(
  content: readonly NodeJson[],
  room: number,
  usual: UsualFont,
  first = 0,
): LineStart[] {
  const context = measuringContext()
  const starts: LineStart[] = []
  let used = first
  let isEmpty = true
  const place = (width: number, node: number, offset = 0, length = 0) => {
    if (!isEmpty && used + width > room) {
      starts.push({ node, offset })
      used = 0
    }
    isEmpty = false
    // A word that is wider than the room goes on in the next line, with a letter at least.
    const cuts = width > room ? Math.min(Math.ceil(width / room), Math.max(1, length)) - 1 : 0
    for (let cut = 1; cut <= cuts; cut++) {
      starts.push({ node, offset: offset + Math.floor((length * cut) / (cuts + 1)) })
    }
    used += width - cuts * room
  }
  for (const [node, { type, attrs, text, marks = [] }] of content.entries()) {
    if (type === 'hard_break') {
      starts.push({ node: node + 1, offset: 0 })
      used = 0
      isEmpty = true
    }
    if (type === 'equation') place(Number(attrs?.width), node)
    if (!context || !text) continue
    context.font = fontOf(marks, usual)
    const spacing = spacingOf(marks)
    const space = context.measureText(' ').width + spacing
    let end = 0
    for (const { 0: word, index } of text.matchAll(unbroken)) {
      used += (index - end) * space
      end = index + word.length
      const width = context.measureText(word).width + word.length * spacing
      place(width, node, index, word.length)
    }
    used += (text.length - end) * space
  }
  return starts
}

/** px of the widest piece of a paragraph in which no line may end */
export function widestWord(content: readonly NodeJson[], usual: UsualFont): number {
  const context = measuringContext()
  let widest = 0
  for (const { text, marks = [] } of content) {
    if (!context || !text) continue
    context.font = fontOf(marks, usual)
    const spacing = spacingOf(marks)
    for (const [word] of text.matchAll(unbroken)) {
      widest = Math.max(widest, context.measureText(word).width + word.length * spacing)
    }
  }
  return widest
}

/** px of a text that stands in one line */
export function textWidth({ text = '', marks = [] }: NodeJson, usual: UsualFont): number {
  const context = measuringContext()
  if (!context || !text) return 0
  context.font = fontOf(marks, usual)
  return context.measureText(text).width + text.length * spacingOf(marks)
}

/** px between letters */
const spacingOf = (marks: readonly MarkJson[]): number =>
  Number(marks.find(({ _ }) => _ === 'letter_spacing')?.value ?? 0) / 0.75

function fontOf(marks: readonly MarkJson[], usual: UsualFont): string {
  const mark = (name: string) => marks.find(({ _ }) => _ === name)
  const px = (markedSize(marks) ?? usual.size) / 0.75
  const family = String(mark('font_family')?.value ?? usual.family)
  const strong = mark('strong')
  return `${strong && strong.value !== false ? 'bold ' : ''}${cssFont(px, family)}`
}
