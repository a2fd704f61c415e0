import type { NodeJson } from '../../document-json.ts'
import { round } from '../../round.ts'
import type { ParagraphProperties } from '../styles/paragraph-properties.ts'
import type { ParagraphContent } from './paragraph-content.ts'

/** Three digits after a comma are thousands. */
const behindPoint = /(?:(?:\.|,(?!\d{3}\b))\d+)?\D*$/

/** Numbers and their units are shorter than this. */
const mostLetters = 40

/**
 * The numbers of a table cell need no tabs to stand below each other, if its first stop is one for their points.
 * The engine knows stops where texts end: this one lies behind the digits and signs that follow the point. Lengths
 * are px.
 */
export function alignAtPoints(
  content: ParagraphContent,
  { tabs, decimalStop }: ParagraphProperties,
  fontSize: number,
  lineWidth: number,
): void {
  if (decimalStop === undefined || content.hasTabs || content.width === 0) return
  if (!tabs?.get(decimalStop)) return
  for (const stop of tabs.values()) if (stop && stop.pos < decimalStop) return
  const [nodes] = content.parts
  const text = nodes!.map(({ text = '' }) => text).join('')
  const behind = widthBehindPoint(text.slice(-mostLetters)) * fontSize
  content.parts[0] = [
    tab,
    ...nodes!.flatMap(node => (node.type === 'hard_break' ? [node, tab] : node)),
  ]
  content.hasTabs = true
  const pos = round(Math.max(decimalStop, Math.min(decimalStop + behind, lineWidth)))
  content.tabStops.push({ pos, type: 'right', leader: 'none' })
}

/** In terms of the font's size. A text without digits ends at the stop. */
function widthBehindPoint(text: string): number {
  if (!/\d/.test(text)) return 0
  return [...behindPoint.exec(text)![0]].reduce((sum, letter) => sum + widthOf(letter), 0)
}

function widthOf(letter: string): number {
  if (/[\s.,'()]/.test(letter)) return 0.3
  if (letter === '%') return 0.85
  return /[A-Z€]/.test(letter) ? 0.65 : 0.53
}

const tab: NodeJson = { type: 'tab' }
