import type { NodeJson } from '../../document-json.ts'
import type { LetterWidths } from '../../fonts/letter-widths.ts'
import { round } from '../../round.ts'
import { textBehindPoint } from '../../text-behind-point.ts'
import type { ParagraphProperties } from '../styles/paragraph-properties.ts'
import type { ParagraphContent } from '../text/paragraph-content.ts'

/**
 * The numbers of a table cell need no tabs to stand below each other, if its first stop is one for their points.
 * The engine knows stops where texts end: this one lies behind the digits and signs that follow the point. Lengths
 * are px. With `hasCommas`, numbers have commas for points.
 */
export function alignAtPoints(
  content: ParagraphContent,
  { tabs, decimalStops: [decimalStop] = [] }: ParagraphProperties,
  letters: LetterWidths,
  lineWidth: number,
  hasCommas: boolean,
): void {
  if (decimalStop === undefined || content.hasTabs || content.length === 0) return
  if (!tabs?.get(decimalStop)) return
  for (const stop of tabs.values()) if (stop && stop.pos < decimalStop) return
  const [nodes] = content.parts
  const text = nodes!.map(({ text = '' }) => text).join('')
  const behind = letters.ofText(textBehindPoint(text, hasCommas))
  content.parts[0] = [
    newTab(),
    ...nodes!.flatMap(node => (node.type === 'hard_break' ? [node, newTab()] : node)),
  ]
  content.hasTabs = true
  const pos = movedBy(behind, decimalStop, lineWidth)
  content.tabStops.push({ pos, type: 'right', leader: 'none' })
}

/**
 * Like `alignAtPoints`, where tabs lead to the stops. It is done in lines with a tab for each stop: only then is it plain which text stands
 * where.
 */
export function movePointStops(
  properties: ParagraphProperties,
  content: ParagraphContent,
  letters: LetterWidths,
  lineWidth: number,
  hasCommas: boolean,
): ParagraphProperties {
  const { tabs, decimalStops = [] } = properties
  const stops = Array.from(tabs?.values() ?? [])
    .filter(stop => stop !== null)
    .sort((a, b) => a.pos - b.pos)
  if (content.tabStops.length > 0 || !stops.some(({ pos }) => decimalStops.includes(pos)))
    return properties
  const behind = stops.map(() => 0)
  for (const line of linesOf(content.parts.flat())) {
    const [, ...texts] = line.split('\t')
    if (texts.length > 0 && texts.length !== stops.length) return properties
    for (const [at, text] of texts.entries()) {
      if (!decimalStops.includes(stops[at]!.pos)) continue
      behind[at] = Math.max(behind[at]!, letters.ofText(textBehindPoint(text, hasCommas)))
    }
  }
  const moved = new Map(tabs)
  for (const [at, stop] of stops.entries()) {
    const end = stops[at + 1]?.pos ?? lineWidth
    if (behind[at]) moved.set(stop.pos, { ...stop, pos: movedBy(behind[at], stop.pos, end) })
  }
  return { ...properties, tabs: moved }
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

const newTab = (): NodeJson => ({ type: 'tab' })
