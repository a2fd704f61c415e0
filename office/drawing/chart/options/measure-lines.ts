import { measureText } from '../measure-text.ts'
import type { TextOptions } from './text-style.ts'

export function getTextWidth(text: string, style: TextOptions): number {
  const font = `${style.fontStyle} ${style.fontWeight} ${style.fontSize}px ${style.fontFamily}`
  return measureText(text, font).width
}

/** How many lines a text takes when it breaks between words, and inside those wider than a line. */
export function countLines(text: string, style: TextOptions, width: number): number {
  if (width <= 0) return 1
  let lines = 0
  for (const paragraph of String(text).split('\n')) {
    lines++
    let end = 0
    for (const word of paragraph.split(/(?<= )/)) {
      const wordWidth = getTextWidth(word, style)
      if (end > 0 && end + wordWidth > width) {
        lines++
        end = 0
      }
      lines += Math.floor(wordWidth / width)
      end += wordWidth % width
    }
  }
  return lines
}
