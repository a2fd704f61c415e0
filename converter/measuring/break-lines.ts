/*
 * Breaks one paragraph into lines without a page. The attributes of the paragraph and its list
 * marker give the space of the first line and that of all later ones; a `TextLineBreaker` then
 * fills these with the items. Short texts first take a cheaper way, with unlimited room, whose
 * result counts only if every line clearly fits. Otherwise the same breaker runs again with the
 * real widths.
 */
import { sumBy } from 'es-toolkit'
import { readsRightToLeft } from '#common/text/characters/text-direction.ts'
import { indentOfItem, markerIndent } from '#common/text/engine-measures.ts'
import type { InlineItem } from '#common/text/lines/inline-items.ts'
import type { LineResult, LineSpaceRecord } from '#common/text/lines/line-results.ts'
import { fitWords, paragraphRules } from '#common/text/lines/paragraph-rules.ts'
import type { TabStop } from '#common/text/lines/tab-handler.ts'
import { TextLineBreaker } from '#common/text/lines/text-line-breaker.ts'
import { canvasMeasures } from '#common/text/measuring/canvas-measures.ts'
import type { NodeJson } from '../document-json.ts'
import type { PlacedItem } from './inline-items.ts'
import type { ListMarker } from './list-markers.ts'
import { measuredScripts, noteScripts } from './measured-scripts.ts'
import { engineFamilies, engineFontSize, type LineLook } from './usual-look.ts'

/**
 * `width` is the whole width, before indents and the marker are taken off.
 */
interface ParagraphRoom extends LineLook {
  readonly width: number
  readonly marker: ListMarker | undefined
}

/** px; a text of letters that are wider on average has several lines, most likely. */
const narrowLetter = 4

/** Of a line. Words measured together are wider or narrower than one by one, by less than what is left. */
const ample = 0.98

export function breakLines(
  node: NodeJson,
  placed: readonly PlacedItem[],
  room: ParagraphRoom,
): readonly LineResult[] {
  const { attrs = {} } = node
  const text = (node.content ?? []).map(({ text = '' }) => text).join('')
  noteScripts(text)
  const items = placed.map(({ item }) => item)
  // Whatever isn't text, such as a break or an object, counts as one letter.
  const letters = sumBy(items, item => (item.type === 'text' ? item.text.length : 1))
  const spaces = lineSpaces(attrs, text, room).map(space => fitWords(space, letters))
  // Index 0 is the first line; 1 and all above share the second space.
  const inRoom = (index: number) => spaces[Math.min(index, 1)]!
  // Switches count only where they are exactly `true`: a missing attribute leaves the default.
  const breaker = TextLineBreaker.create(items, {
    ...paragraphRules,
    hangingPoints: attrs.keepsPointsInside === true ? 'blank half' : 'whole',
    measures: canvasMeasures,
    scripts: measuredScripts.rules,
    keepsKoreanWords: attrs.keepsKoreanWords === true,
    narrowsSpaces: attrs.narrowsSpaces === true,
    defaultStyle: {
      fontSize: engineFontSize,
      fontFamily: engineFamilies(),
      lineHeight: room.lineHeight,
      hasScriptGaps: attrs.hasScriptGaps === true,
    },
    tabStops: (attrs.tabStops as readonly TabStop[] | undefined) ?? [],
    lineBox: room.lineBox,
  })
  const isWorthTrying = mayBeAmple(room.width, letters, items)
  const unbroken = isWorthTrying ? breakInAmpleRoom(breaker, inRoom) : undefined
  return unbroken ?? breaker.breakLines(inRoom)
}

/** What the first line has, and what all others have. */
function lineSpaces(
  attrs: NonNullable<NodeJson['attrs']>,
  text: string,
  { width, marker }: ParagraphRoom,
): readonly [LineSpaceRecord, LineSpaceRecord] {
  const px = (name: 'indentFirst' | 'indentLeft' | 'indentRight') => Number(attrs[name]) || 0
  // A direction that is set wins; only without one does the text itself decide.
  const isMirrored = attrs.direction
    ? attrs.direction === 'rtl'
    : readsRightToLeft(text, String(attrs.textAlign ?? 'left'))
  const listIndent = attrs.listId ? indentOfItem(Number(attrs.listLevel ?? 0)) : 0
  const left = px('indentLeft') + listIndent
  // `indentFirst` is measured from the same edge as `indentLeft`, so only the difference moves the
  // first line: 60 and 40 give 20, and a margin of 40 + 20 = 60. In lists the marker begins
  // further out by `markerIndent`.
  const shift = px('indentFirst') - px('indentLeft') - (attrs.listId ? markerIndent : 0)
  const right = px('indentRight')
  // The marker takes part of the first line, and its metrics count towards that line. Without a
  // measured one, `markerIndent` is its width.
  const filled = attrs.listId
    ? { ...marker?.metrics, width: marker?.width ?? markerIndent }
    : undefined
  // In mirrored paragraphs the first line begins at the right, so the shift belongs to that side.
  const margin = isMirrored ? ([left, right + shift] as const) : ([left + shift, right] as const)
  return [
    { width, margin, ...(filled && { filled }) },
    { width, margin: [left, right] },
  ]
}

/** Undefined where a line might not have the room after all. */
function breakInAmpleRoom(
  breaker: TextLineBreaker,
  inRoom: (index: number) => LineSpaceRecord,
): readonly LineResult[] | undefined {
  const unbroken = breaker.breakLinesInAmpleRoom(index => {
    return { ...inRoom(index), width: Number.POSITIVE_INFINITY }
  })
  // With a width of 600 and margins of 40 and 0, a line has to stay below 0.98 * 560 = 548.8 px. A
  // single wider line discards the whole result.
  const isAmple = unbroken.every(({ metrics }, index) => {
    const { width, margin: [start, end] = [0, 0] } = inRoom(index)
    return metrics.width < ample * (width - start - end)
  })
  return isAmple ? unbroken : undefined
}

/**
 * A cheap guess before anything is measured: in 600 px, 149 letters (596 px) are worth a try, 150
 * are not.
 */
function mayBeAmple(width: number, letters: number, items: readonly InlineItem[]): boolean {
  if (width === Number.POSITIVE_INFINITY) return true
  // A tab may take what its line has left.
  return letters * narrowLetter < width && items.every(({ type }) => type !== 'tab')
}
