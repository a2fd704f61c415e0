import type { NodeJson } from '../../document-json.ts'
import { nodesOf } from '../../drawing/placed-drawing.ts'
import type { TabStop } from '../styles/paragraph-properties.ts'
import { type DrawingInLine, stopAt } from './drawing-places.ts'
import type { ParagraphContent } from './paragraph-content.ts'

/**
 * Headers are low: a logo must stand beside the words there, not above them. Puts the drawings into
 * the paragraph's own line where the words leave room, and gives the line's new alignment, or
 * undefined when there is no room.
 */
export function shareLine(
  content: ParagraphContent,
  row: readonly DrawingInLine[],
  align: string,
  width: number,
): string | undefined {
  const nodes = content.parts[0]!
  const hasOnlyText = nodes.every(({ type }) => type === 'text')
  if (!hasOnlyText || nodes.length === 0 || align === 'justify') return undefined
  const text = estimatedWidth(nodes, content.lineFont?.size ?? 11)
  const start = align === 'right' ? width - text : align === 'center' ? (width - text) / 2 : 0
  const before = row.filter(({ left, drawing }) => left + drawing.width <= start)
  const after = row.filter(({ left }) => left >= start + text)
  if (text > width || before.length + after.length < row.length) return undefined

  const line: NodeJson[] = []
  const add = (stop: TabStop, ...added: NodeJson[]) => {
    if (stop.pos > 0) {
      content.tabStops.push(stop)
      line.push({ type: 'tab' })
    }
    line.push(...added)
  }
  for (const place of before) add(stopAt(place), ...nodesOf(place.drawing))
  const type = align === 'right' || align === 'center' ? align : 'left'
  const pos = type === 'right' ? width : type === 'center' ? width / 2 : 0
  add({ pos, type, leader: 'none' }, ...nodes)
  for (const place of after) add(stopAt(place), ...nodesOf(place.drawing))
  content.parts[0] = line
  content.hasTabs = true
  return 'left'
}

/** px; rather too wide than too narrow */
function estimatedWidth(nodes: readonly NodeJson[], size: number): number {
  let letters = 0
  for (const { text = '' } of nodes) {
    for (const character of text) letters += character > '\u2e80' ? 1 : 0.6
  }
  return letters * (size / 0.75)
}
