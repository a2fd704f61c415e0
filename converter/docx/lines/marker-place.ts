import { clamp } from 'es-toolkit'
import { markerIndent, markerPadding, markerSpace } from '#common/text/engine-measures.ts'
import { placeMarker } from '#common/text/lines/marker-room.ts'
import type { NodeJson } from '../../document-json.ts'
import { round } from '../../round.ts'
import { isBesideText, type NumberingLevel } from '../numbering/numbering-level.ts'
import type { ParagraphProperties } from '../styles/paragraph-properties.ts'
import { type ParagraphContent, textStart } from '../text/paragraph-content.ts'
import { type Marker, markerWidth } from './marker-width.ts'

interface MarkerPlace {
  /** px from where the other lines begin to the text of the first one */
  readonly firstLine: number
  /** px that the marker stands further right than the engine would have it */
  readonly shift: number
}

/** px that a marker may stand further right than in the file, so that no tab has to lead from it to its text */
const mostBehind = 4

/** px that the letters' widths may be off together */
const measuringError = 0.5

/**
 * The engine puts a marker `markerIndent` px before the text, further if it is longer, and one that is aligned to the right
 * ends some px before it. Where the text is further away, the marker stands in its place, and a tab leads from it to the
 * text.
 */
export function alignAfterMarker(
  content: ParagraphContent,
  marker: Marker,
  properties: ParagraphProperties,
  tabStep: number,
): MarkerPlace {
  const width = markerWidth(marker)
  if (isBesideText(marker.level)) {
    return { firstLine: (properties.firstLine ?? 0) + width + markerPadding, shift: 0 }
  }
  const firstLine = placeText(content, marker, width, properties, tabStep)
  if (marker.level.alignsRight) return { firstLine, shift: 0 }
  const wanted = markerIndent - markerPadding + (properties.firstLine ?? 0) - firstLine
  return { firstLine, shift: round(clamp(wanted, 0, Math.max(0, roomFor(width) - width))) }
}

/** px from where the other lines begin to the text of the first one. Adds a tab to `content` if one has to lead there. */
function placeText(
  content: ParagraphContent,
  marker: Marker,
  markerWidth: number,
  properties: ParagraphProperties,
  tabStep: number,
): number {
  const { alignsRight, follower, gap, room: ownRoom } = marker.level
  const { start = 0, firstLine = 0 } = properties
  const width = alignsRight ? 0 : markerWidth
  // px from the marker's place to where the engine puts the text by itself.
  const room = alignsRight ? markerSpace.document + markerPadding : roomFor(width)
  // px from there to where it is told that the text begins: behind a long marker, it moves the text on.
  const indent = alignsRight ? room : markerIndent - markerPadding
  // Where the marker hangs out by less than that, its text begins where the other lines do.
  if (follower !== 'tab') return firstLine < 0 && firstLine > -indent ? 0 : firstLine + indent

  // Lists of old programs keep a gap behind the number. They have no tab there that could lead to where the other lines begin.
  const behindGap = gap === undefined || alignsRight ? 0 : Math.max(width + gap, ownRoom ?? 0)
  const keepsGap = behindGap > (ownRoom === undefined ? Math.max(0, -firstLine) : 0)
  const toText = keepsGap ? behindGap : distanceToText(width, properties, tabStep)
  if (toText > room + mostBehind) {
    addTab(content, marker)
    if (keepsGap) content.markerStop = start + firstLine + toText
    return firstLine + indent
  }
  return firstLine + indent + toText - room
}

/** The ground of a marker goes on up to the text. */
function addTab(content: ParagraphContent, { marks: all }: Marker): void {
  const marks = all.filter(({ _ }) => _ === 'background_color')
  const tab: NodeJson = marks.length > 0 ? { type: 'tab', marks } : { type: 'tab' }
  content.addBefore(textStart(content.parts), [tab])
  content.hasTabs = true
}

/** px from the place of a marker to the stop at which a tab behind it ends */
function distanceToText(
  width: number,
  { tabs, start = 0, firstLine = 0 }: ParagraphProperties,
  step: number,
): number {
  const place = start + firstLine
  const end = place + Math.max(width - measuringError, measuringError)
  const own = [...(tabs?.values() ?? [])].flatMap(stop => (stop ? [stop.pos] : []))
  // The other lines' edge is a stop for a first line that hangs out.
  if (firstLine < 0) own.push(start)
  const next = Math.min(...own.filter(pos => pos > end))
  return (Number.isFinite(next) ? next : (Math.floor(end / step) + 1) * step) - place
}

/** px between a marker that is aligned to the right and the text, if it is less than usual */
export function narrowSpace(
  level: NumberingLevel,
  properties: ParagraphProperties,
  tabStep: number,
): number | undefined {
  if (isBesideText(level)) return 0
  const { alignsRight, follower } = level
  if (!alignsRight || follower !== 'tab') return undefined
  const space = distanceToText(0, properties, tabStep) - markerPadding
  return space < markerSpace.document ? Math.max(0, space) : undefined
}

/** px from the first letter of a marker to the text */
function roomFor(width: number): number {
  const place = { indent: markerIndent, rightSpace: markerSpace.document, isAlignedRight: false }
  return placeMarker(width + 2 * markerPadding, place).textBoxRight - markerPadding
}
