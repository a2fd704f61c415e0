import type { NodeJson } from '../../document-json.ts'
import type { LetterWidths } from '../../fonts/letter-widths.ts'
import { round } from '../../round.ts'
import { textBehindPoint } from '../../text-behind-point.ts'
import type { ParagraphProperties } from '../styles/paragraph-properties.ts'
import type { ParagraphContent } from '../text/paragraph-content.ts'

/**
 * Aligns the numbers of a table cell at their decimal points, which needs no tabs if the cell's first stop is a decimal one.
 * The engine has no decimal stops: a right one takes its place, moved right by the width of what follows the point. Lengths
 * are px. With `hasCommas`, numbers have commas for points.
 */
export function alignAtPoints(
  content: ParagraphContent,
  { tabs, decimalStops: [decimalStop] = [] }: ParagraphProperties,
  letters: LetterWidths,
  lineWidth: number,
  hasCommas: boolean,
): void {
  if (decimalStop === undefined || content.hasTabs || content.letters.width === 0) return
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
  const pos = rightStopFor(decimalStop, behind, lineWidth)
  content.tabStops.push({ pos, type: 'right', leader: 'none' })
}

/**
 * Does the same for texts with tabs that lead to the stops. Each line must have a tab for each stop, or none: else it isn't
 * known which text stands at which stop.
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
    if (behind[at]) moved.set(stop.pos, { ...stop, pos: rightStopFor(stop.pos, behind[at], end) })
  }
  return { ...properties, tabs: moved }
}

/**
 * Where a right stop takes the place of the decimal one at `stop`: `behind` px further, as texts reach so far behind their
 * points, but not beyond `end`, where the line or the room before the next stop ends.
 */
function rightStopFor(stop: number, behind: number, end: number): number {
  return round(Math.max(stop, Math.min(stop + behind, end)))
}

function linesOf(nodes: readonly NodeJson[]): string[] {
  const signs: Readonly<Record<string, string>> = { tab: '\t', hard_break: '\n' }
  return nodes
    .map(({ type, text }) => text ?? signs[type] ?? '')
    .join('')
    .split('\n')
}

const newTab = (): NodeJson => ({ type: 'tab' })
