import { iterateGraphemes, plainLetters } from '#common/text/graphemes.ts'
import { measureText } from '../measure-text.ts'
import { getFontHeight } from '../plot-style.ts'
import type { TextOptions } from './text-options.ts'

export function getTextWidth(text: string, style: TextOptions): number {
  const font = `${style.fontStyle} ${style.fontWeight} ${style.fontSize}px ${style.fontFamily}`
  return measureText(text, font).width
}

/** px of the widest of these texts, 0 without any */
export function getWidest(texts: readonly string[], style: TextOptions): number {
  let widest = 0
  for (const text of texts) widest = Math.max(widest, getTextWidth(text, style))
  return widest
}

/** px of the widest word in these texts */
export const getWidestWord = (texts: readonly string[], style: TextOptions): number =>
  getWidest(
    texts.flatMap(text => text.split(/\s/)),
    style,
  )

export function countLines(text: string, style: TextOptions, width: number): number {
  return breakLines(text, style, width).length
}

/**
 * The lines of a text that breaks between words, and inside those wider than a line. The chart library
 * breaks too early: on a slow device it takes all letters to be as wide as an "a".
 */
export function breakLines(text: string, style: TextOptions, width: number): string[] {
  const paragraphs = String(text).split('\n')
  return width > 0 ? paragraphs.flatMap(line => breakParagraph(line, style, width)) : paragraphs
}

/** How many lines have room above each other, at least one. */
export const countRows = (height: number, { fontSize }: TextOptions): number =>
  Math.max(1, Math.floor(height / getFontHeight(fontSize)) || 1)

/** A text that goes on beyond its room says so. */
export function cutLines(lines: readonly string[], most: number): readonly string[] {
  if (lines.length <= most) return lines
  return [...lines.slice(0, most - 1), `${lines[most - 1]!.trimEnd()}…`]
}

/** With the signs that belong to them: by itself, a vowel of an Indian script would be drawn beside a dotted circle. */
function listLetters(text: string): string[] {
  if (plainLetters.test(text)) return [...text]
  return Array.from(iterateGraphemes(text), ({ index, length }) =>
    text.slice(index, index + length),
  )
}

function breakParagraph(text: string, style: TextOptions, width: number): string[] {
  const lines: string[] = []
  let line = ''
  let end = 0
  const add = (piece: string, pieceWidth: number) => {
    if (end > 0 && end + pieceWidth > width) {
      lines.push(line)
      line = ''
      end = 0
    }
    line += piece
    end += pieceWidth
  }
  const addPart = (part: string) => {
    const partWidth = getTextWidth(part, style)
    if (partWidth <= width) add(part, partWidth)
    else for (const letter of listLetters(part)) add(letter, getTextWidth(letter, style))
  }
  for (const word of text.split(/(?<= )/)) {
    const wordWidth = getTextWidth(word.trimEnd(), style)
    if (wordWidth <= width) add(word, getTextWidth(word, style))
    else for (const part of word.split(/(?<=-)/)) addPart(part)
  }
  return [...lines, line]
}
