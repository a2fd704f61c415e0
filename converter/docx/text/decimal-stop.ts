import type { NodeJson } from '../../document-json.ts'
import type { LetterWidths } from '../../fonts/letter-widths.ts'
import { round } from '../../round.ts'
import { textBehindPoint } from '../../text-behind-point.ts'
import type { ParagraphProperties } from '../styles/paragraph-properties.ts'
import type { ParagraphContent } from './paragraph-content.ts'

/**
 * The numbers of a table cell need no tabs to stand below each other, if its first stop is one for their points.
 * The engine knows stops where texts end: this one lies behind the digits and signs that follow the point. Lengths
 * are px.
 */
export function alignAtPoints(
  content: ParagraphContent,
  { tabs, decimalStop }: ParagraphProperties,
  letters: LetterWidths,
  lineWidth: number,
): void {
  if (decimalStop === undefined || content.hasTabs || content.length === 0) return
  if (!tabs?.get(decimalStop)) return
  for (const stop of tabs.values()) if (stop && stop.pos < decimalStop) return
  const [nodes] = content.parts
  const text = nodes!.map(({ text = '' }) => text).join('')
  const behind = letters.ofText(textBehindPoint(text))
  content.parts[0] = [
    tab,
    ...nodes!.flatMap(node => (node.type === 'hard_break' ? [node, tab] : node)),
  ]
  content.hasTabs = true
  const pos = movedBy(behind, decimalStop, lineWidth)
  content.tabStops.push({ pos, type: 'right', leader: 'none' })
}

/**
 * The same where tabs lead there. It is done for a last stop alone, and in lines with a tab for each stop: only
 * then is it plain which text stands there.
 */
export function movePointStop(
  properties: ParagraphProperties,
  content: ParagraphContent,
  letters: LetterWidths,
  lineWidth: number,
): ParagraphProperties {
  const { tabs, decimalStop } = properties
  const stop = decimalStop === undefined ? undefined : tabs?.get(decimalStop)
  const own = Array.from(tabs?.values() ?? []).filter(Boolean)
  if (!stop || content.tabStops.length > 0 || own.some(other => other!.pos > stop.pos))
    return properties
  let behind = 0
  for (const line of linesOf(content.parts.flat())) {
    const texts = line.split('\t')
    if (texts.length === 1) continue
    if (texts.length - 1 !== own.length) return properties
    behind = Math.max(behind, letters.ofText(textBehindPoint(texts.at(-1)!)))
  }
  const moved = { ...stop, pos: movedBy(behind, stop.pos, lineWidth) }
  return { ...properties, tabs: new Map(tabs).set(stop.pos, moved) }
}

/** Where a stop is whose texts end so many px behind it, but not beyond the line. */
function movedBy(behind: number, stop: number, lineWidth: number): number {
  return round(Math.max(stop, Math.min(stop + behind, lineWidth)))
}

function linesOf(nodes: readonly NodeJson[]): string[] {
  const signs: Readonly<Record<string, string>> = { tab: '\t', hard_break: '\n' }
  return nodes
    .map(({ type, text }) => text ?? signs[type] ?? '')
    .join('')
    .split('\n')
}

const tab: NodeJson = { type: 'tab' }
