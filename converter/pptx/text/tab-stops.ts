import { round } from '../../round.ts'
import type { ParagraphProperties, TabStopJson } from './paragraph-properties.ts'

/** px of an inch, the usual distance */
const step = 96
const stepCount = 20

/**
 * The stops that a paragraph's tabs can find. Where the text begins counts as one for a first line that
 * hangs out, and is the only one when no tab but that after its marker looks for any. The engine's own
 * stops lie elsewhere, so the usual ones are written out.
 */
export function tabStopsFor(
  { tabs = [], left = 0, first = 0 }: ParagraphProperties,
  hasTabs: boolean,
  /** px that the text's box keeps free at its left */
  margin: number,
): TabStopJson[] {
  const start: TabStopJson[] = first < 0 ? [{ pos: left, type: 'left' }] : []
  const stops = hasTabs ? [...tabs, ...start] : start
  if (hasTabs) {
    const last = Math.max(0, ...stops.map(({ pos }) => pos))
    const reached = Math.floor(last / step)
    for (let at = 1; at <= stepCount; at++) stops.push({ pos: (reached + at) * step, type: 'left' })
  }
  return stops
    .sort((a, b) => a.pos - b.pos)
    .map(stop => ({ ...stop, pos: round(stop.pos + margin) }))
}
