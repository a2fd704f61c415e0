import { round } from '../../round.ts'
import type { Frame } from '../docx-source.ts'
import type { ParagraphProperties } from '../styles/paragraph-properties.ts'
import type { TabStop } from '../styles/tab-stops.ts'
import type { ParagraphContent } from '../text/paragraph-content.ts'

/** Enough for the widest page, as default stops are mostly half an inch apart */
const mostDefaultStops = 64

/** px; text may begin in the page's margin, but no further out than this */
const farthestOut = 1000

/** px by which a cell's lines may be shorter than `width`, as its borders take their share */
const lineEndRoom = 2

/**
 * All stops that a paragraph's tabs can find. The engine's own default stops lie elsewhere, so the
 * file's are written out; and the text's edge counts as a stop for a first line that hangs out. Up to `outermost` px
 * they may lie beyond the line.
 */
export function tabStopsFor(
  properties: ParagraphProperties,
  content: ParagraphContent,
  step: number,
  { width, margins }: Frame,
  outermost = 0,
): TabStop[] {
  const { start = 0, end = 0, firstLine = 0, rightToLeft } = properties
  const { markerStop } = content
  const byPlace = ownStops(properties, content, width, outermost)
  const addLeft = (pos: number) => {
    const place = round(pos)
    if (!byPlace.has(place)) byPlace.set(place, { pos: place, type: 'left', leader: 'none' })
  }
  if (firstLine < 0) addLeft(start)
  if (markerStop !== undefined) addLeft(markerStop)
  const last = Math.max(0, ...byPlace.keys())
  const first = Math.max(Math.min(start, start + firstLine), -farthestOut)
  for (const pos of defaultPlaces(first, last, width, step)) addLeft(pos)
  const stopsInOrder = [...byPlace.values()]
    .filter(({ pos }) => markerStop === undefined || pos >= round(markerStop))
    .sort((a, b) => a.pos - b.pos)
  // The engine counts from the left also where lines begin at the right. Most tabs are in the first line.
  const shift = (margins?.left ?? 0) + (rightToLeft ? end - start - firstLine : 0)
  return shift === 0
    ? stopsInOrder
    : stopsInOrder.map(stop => ({ ...stop, pos: round(stop.pos + shift) }))
}

/** The stops that the paragraph or its tabs ask for, by their places. */
function ownStops(
  { tabs, end = 0 }: ParagraphProperties,
  { tabStops }: ParagraphContent,
  width: number,
  outermost: number,
): Map<number, TabStop> {
  const byPlace = new Map<number, TabStop>()
  // Tabs that know their own places don't end at the paragraph's stops before them.
  const stops = tabStops.length > 0 ? tabStops : [...(tabs?.values() ?? [])]
  // A tab that doesn't fit would take its leader to the next line, so it ends with its own one.
  const lineEnd = Math.max(width - end - lineEndRoom, 1)
  for (const stop of stops) {
    if (!stop) continue
    const pos = stop.type === 'left' ? Math.min(stop.pos, lineEnd) : stop.pos
    if (pos !== stop.pos) byPlace.set(pos, { ...stop, pos: round(pos) })
    else byPlace.set(pos, pos > width && pos <= outermost ? { ...stop, reachesOut: true } : stop)
  }
  return byPlace
}

/** The places of default stops, every `step` px: down to the paragraph's `first` letter, and up from its `last` own stop. */
function defaultPlaces(first: number, last: number, width: number, step: number): number[] {
  // Of very close stops only every so many is written out, as each paragraph has them all.
  const stride = step * Math.max(Math.ceil(width / step / mostDefaultStops), 1)
  const places: number[] = []
  for (let pos = 0; pos > first; pos -= stride) places.push(pos)
  // With one beyond the line: a tab up to there goes to the next line, where the engine's own would still have room.
  for (let pos = (Math.floor(last / stride) + 1) * stride; pos < width + stride; pos += stride) {
    places.push(pos)
  }
  return places
}
