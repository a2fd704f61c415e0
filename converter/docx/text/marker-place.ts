import { pxFromPt } from '#common/css-units.ts'
import { cssFont, measuringContext } from '#common/measuring-context.ts'
import { placeMarker } from '#common/text/lines/marker-room.ts'
import type { MarkJson, NodeJson } from '../../document-json.ts'
import { markerPadding } from '../../measuring/list-markers.ts'
import { markerRoom } from '../numbering/list-map.ts'
import type { NumberingLevel } from '../numbering/numbering-definitions.ts'
import type { ParagraphProperties } from '../styles/paragraph-properties.ts'
import { type ParagraphContent, textStart } from './paragraph-content.ts'
import type { LineFont } from './run-formats.ts'

/** px that the engine leaves between a Roman number, which it aligns to the right, and the text */
const romanGap = 15

/** px that a marker may stand before its place so that its text keeps its own */
const mostShift = 12

/** What stands before the text of a list's paragraph. */
export interface Marker {
  readonly level: NumberingLevel
  /** those that it may show, of its own level and of all above */
  readonly numbers: readonly number[]
  readonly font: LineFont
  readonly marks: readonly MarkJson[]
}

/**
 * The engine puts a marker 30 px before the text. One that hangs further out begins where it should,
 * and a tab leads from it to the text. Returns how far the first line's text begins from the others.
 */
export function alignAfterMarker(
  content: ParagraphContent,
  marker: Marker,
  properties: ParagraphProperties,
  tabStep: number,
): number {
  const { firstLine = 0 } = properties
  const { alignsRight, follower, gap } = marker.level
  if (gap !== undefined && follower === 'tab' && !alignsRight) {
    const width = markerWidth(marker)
    const toText = width + gap
    if (toText > -firstLine) return firstLine + keepGap(content, marker, properties, width, toText)
  }
  if (firstLine < 0 && firstLine > -markerRoom - 4) return 0
  if (firstLine < 0) {
    if (follower === 'tab') addTab(content, marker)
    return firstLine + markerRoom
  }
  const room = standingRoom(marker)
  if (follower !== 'tab') return firstLine + room
  const start = (properties.start ?? 0) + firstLine
  const toText = nextStop(start + markerWidth(marker), properties, tabStep) - start
  if (toText > room) addTab(content, marker)
  return firstLine + (toText < room && toText > room - mostShift ? toText : room)
}

/** Text that begins `toText` px from its marker. Gives where it begins without a tab. */
function keepGap(
  content: ParagraphContent,
  marker: Marker,
  { start = 0, firstLine = 0 }: ParagraphProperties,
  width: number,
  toText: number,
): number {
  const place = { indent: markerRoom, rightSpace: 0, isAlignedRight: false }
  const { textBoxRight } = placeMarker(width + 2 * markerPadding, place)
  if (toText > textBoxRight) {
    addTab(content, marker)
    content.markerStop = start + firstLine + toText
  }
  return Math.min(markerRoom, Math.max(toText, markerRoom - mostShift))
}

/** The ground of a marker goes on up to the text. */
function addTab(content: ParagraphContent, { marks: all }: Marker): void {
  const marks = all.filter(({ _ }) => _ === 'background_color')
  const tab: NodeJson = marks.length > 0 ? { type: 'tab', marks } : { type: 'tab' }
  content.parts[textStart(content.parts)]?.unshift(tab)
  content.hasTabs = true
}

/** The px from the text's edge at which a tab from `place` ends. */
function nextStop(place: number, { tabs }: ParagraphProperties, step: number): number {
  const own = Array.from(tabs?.values() ?? [], stop => stop?.pos ?? 0)
  const next = Math.min(...own.filter(pos => pos > place))
  return Number.isFinite(next) ? next : (Math.floor(place / step) + 1) * step
}

/** px from the start of a marker that doesn't hang to the text: a long Roman one would reach out of the page. */
function standingRoom(marker: Marker): number {
  const { alignsRight, format } = marker.level
  if (alignsRight || !format.endsWith('Roman')) return markerRoom
  return Math.max(markerRoom, markerWidth(marker) + romanGap)
}

/** px; letters and Roman numbers are taken to be of usual length. */
function markerWidth({ level: { format, text }, numbers, font }: Marker): number {
  const context = measuringContext()
  if (!context) return 0
  context.font = cssFont(pxFromPt(font.size), font.name)
  const usual = format.endsWith('Roman') ? 'II' : '1'
  const shown = text.replace(/%(\d)/g, (_, level) =>
    format === 'decimal' ? String(numbers[level - 1] ?? usual) : usual,
  )
  return context.measureText(shown).width
}
