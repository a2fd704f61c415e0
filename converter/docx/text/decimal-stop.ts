import type { NodeJson } from '../../document-json.ts'
import { round } from '../../round.ts'
import type { ParagraphProperties } from '../styles/paragraph-properties.ts'
import type { ParagraphContent } from './paragraph-content.ts'

/** in terms of the font's size */
const digitWidth = 0.53
const pointWidth = 0.27

/** Three digits after a comma are thousands. */
const fraction = /(?:\.|,(?!\d{3}\b))(\d+)\D*$/

/**
 * The numbers of a table cell need no tabs to stand below each other, if its first stop is one for their points.
 * The engine knows stops where texts end: this one lies behind the digits. `fontSize` is px.
 */
export function alignAtPoints(
  content: ParagraphContent,
  { tabs, decimalStop }: ParagraphProperties,
  fontSize: number,
): void {
  if (decimalStop === undefined || content.hasTabs || content.width === 0) return
  const stops = [...(tabs?.values() ?? [])].flatMap(stop => stop?.pos ?? [])
  if (Math.min(...stops) !== decimalStop) return
  const [nodes] = content.parts
  const digits = fraction.exec(nodes!.map(({ text = '' }) => text).join(''))?.[1]?.length
  const behind = digits ? (pointWidth + digits * digitWidth) * fontSize : 0
  content.parts[0] = [
    tab,
    ...nodes!.flatMap(node => (node.type === 'hard_break' ? [node, tab] : node)),
  ]
  content.hasTabs = true
  content.tabStops.push({ pos: round(decimalStop + behind), type: 'right', leader: 'none' })
}

const tab: NodeJson = { type: 'tab' }
