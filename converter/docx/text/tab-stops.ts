import { round } from '../../round.ts'
import type { Frame } from '../docx-source.ts'
import type { ParagraphProperties, TabStop } from '../styles/paragraph-properties.ts'
import type { ParagraphContent } from './paragraph-content.ts'

const mostDefaultStops = 64

/**
 * All stops that a paragraph's tabs can find. The engine's own default stops lie elsewhere, so the
 * file's are written out; and the text's edge counts as a stop for a first line that hangs out.
 */
export function tabStopsFor(
  { tabs, start = 0, firstLine = 0 }: ParagraphProperties,
  { tabStops }: ParagraphContent,
  step: number,
  { width, margins }: Frame,
): TabStop[] {
  const byPlace = new Map<number, TabStop>()
  const left = (pos: number) => {
    const place = round(pos)
    if (!byPlace.has(place)) byPlace.set(place, { pos: place, type: 'left', leader: 'none' })
  }
  // Tabs that know their own places don't end at the paragraph's stops before them.
  const stops = tabStops.length > 0 ? tabStops : [...(tabs?.values() ?? [])]
  for (const stop of stops) if (stop) byPlace.set(stop.pos, stop)
  if (firstLine < 0) left(start)
  const last = Math.max(0, ...byPlace.keys())
  // Text may begin in the page's margin.
  const outermost = Math.max(Math.min(start, start + firstLine), -1000)
  // Of very close stops only every so many is written out, as each paragraph has them all.
  const stride = step * Math.max(Math.ceil(width / step / mostDefaultStops), 1)
  for (let pos = 0; pos > outermost; pos -= stride) left(pos)
  for (let pos = (Math.floor(last / stride) + 1) * stride; pos < width; pos += stride) left(pos)
  const stopsInOrder = [...byPlace.values()].sort((a, b) => a.pos - b.pos)
  const shift = margins?.left ?? 0
  return shift === 0 ? stopsInOrder : stopsInOrder.map(stop => ({ ...stop, pos: stop.pos + shift }))
}
