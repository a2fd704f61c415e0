import type { TabStopJson } from '../../document-json.ts'
import { round } from '../../round.ts'
import type { ParagraphProperties } from './paragraph-properties.ts'

/** px of an inch */
const usualDistance = 96
/** px that are filled with default stops behind a paragraph's own ones */
const reach = 20 * usualDistance
/** Default stops that are written at most, where they stand close */
const mostUsualStops = 60

/** A bullet or number that is a part of its paragraph's text, with a tab behind it: see `IndentWriter`. */
export interface WrittenMarker {
  readonly text: string
  /** px */
  readonly size: number
}

/** Behind a marker that fills its room, the text may begin at any of so many places per em. */
const placesOfEm = 12
/** Ems behind which no more such places are written: only damaged files have longer markers. */
const mostEms = 10

/**
 * The stops that are written for a paragraph. In a first line that hangs out, the place where the other lines begin is a
 * stop, too. Default stops are written out, as the engine's own ones lie elsewhere.
 * @param hasTabs whether the text has tabs of its own; else the only tab is the one behind the marker
 */
export function tabStopsFor(
  { tabs = [], left = 0, first = 0, tabDistance = usualDistance }: ParagraphProperties,
  hasTabs: boolean,
  /** px that the text's box keeps free at its left */
  margin: number,
  marker?: WrittenMarker,
): TabStopJson[] {
  const start: TabStopJson[] = first < 0 ? [{ pos: left, type: 'left' }] : []
  const own = [...tabs, ...start]
  // Stops behind the marker would catch the text's own tabs, too.
  const stops = hasTabs
    ? [...own, ...usualStops(own, tabDistance)]
    : [...start, ...(marker ? stopsBehind(marker, left, first) : [])]
  return stops
    .sort((a, b) => a.pos - b.pos)
    .map(stop => ({ ...stop, pos: round(stop.pos + margin) }))
}

/** Where the text may begin behind its marker */
function stopsBehind({ text, size }: WrittenMarker, left: number, first: number): TabStopJson[] {
  const distance = size / placesOfEm
  // The text stands behind it, also where each of its signs is as wide as an em.
  const end = left + first + Math.min(mostEms, text.length + 1) * size
  const stops: TabStopJson[] = []
  for (let pos = left + Math.max(first, 0) + distance; pos < end; pos += distance) {
    stops.push({ pos, type: 'left' })
  }
  return stops
}

/** The default stops, which begin behind a paragraph's own ones. */
function usualStops(own: readonly TabStopJson[], distance: number): TabStopJson[] {
  const last = Math.max(0, ...own.map(({ pos }) => pos))
  const reached = Math.floor(last / distance)
  const count = Math.min(mostUsualStops, Math.ceil(reach / distance))
  return Array.from({ length: count }, (_, at) => ({
    pos: (reached + at + 1) * distance,
    type: 'left',
  }))
}
