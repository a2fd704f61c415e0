import { sumBy } from 'es-toolkit'
import { cssFamilies } from '#common/fonts/css-families.ts'
import { readsRightToLeft } from '#common/text/characters/text-direction.ts'
import { indentOfItem, markerIndent, singleLineHeight } from '#common/text/engine-measures.ts'
import { findLineEnd, measureFrom } from '#common/text/lines/ending-spaces.ts'
import type { InlineItem } from '#common/text/lines/inline-items.ts'
import type { LineResult, LineSpaceRecord } from '#common/text/lines/line-results.ts'
import { fitWords, paragraphRules } from '#common/text/lines/paragraph-rules.ts'
import type { TabStop } from '#common/text/lines/tab-handler.ts'
import { TextLineBreaker } from '#common/text/lines/text-line-breaker.ts'
import { canvasMeasures } from '#common/text/measuring/canvas-measures.ts'
import type { NodeJson } from '../document-json.ts'
import { lineBoxOf } from '../node-attrs.ts'
import { itemsOf, type PlacedItem } from './inline-items.ts'
import { type ListMarker, ListMarkers } from './list-markers.ts'
import { measuredScripts, noteScripts } from './measured-scripts.ts'
import { engineLook, type LineLook, type UsualLook } from './usual-look.ts'

/** A line as the engine draws it; lengths are px. */
export interface DrawnLine {
  /** index among the paragraphs */
  readonly paragraph: number
  /** Where the line begins: index in the paragraph's content, and UTF-16 units before it in that node's text. */
  readonly node: number
  readonly offset: number
  /** px, as exact as a line box says it, or else whole */
  readonly height: number
  /** of what is seen in it, a list's marker included; spaces that hang over its end aren't */
  readonly width: number
}

export interface DrawnText {
  readonly lines: readonly DrawnLine[]
  /** px of all lines with the space above and below the paragraphs */
  readonly height: number
}

/** The lines that the engine draws of these paragraphs in a text of `width` px, which may be endless. */
export function layOutText(
  paragraphs: readonly NodeJson[],
  width: number,
  usual: UsualLook = engineLook,
): DrawnText {
  const markers = new ListMarkers(usual.lists)
  const lines: DrawnLine[] = []
  let height = 0
  for (const [paragraph, node] of paragraphs.entries()) {
    const look = lookOf(node, usual)
    const items = itemsOf(node, look)
    const lineLook = lineLookOf(node, look)
    const marker = markers.next(node, lineLook)
    const results = breakLines(node, items, { width, marker, ...lineLook })
    for (const { line, start } of withPlaces(results, items)) {
      const drawn = lineLook.lineBox ? line.metrics.height : Math.round(line.metrics.height)
      lines.push({ paragraph, ...start, height: drawn, width: seenWidth(line, items) })
      height += drawn
    }
    height += Number(node.attrs?.paddingTop ?? look.before ?? 0)
    height += Number(node.attrs?.paddingBottom ?? look.after ?? 0)
  }
  return { lines, height }
}

const engineFontSize = `${engineLook.font.size}pt`

/** The same list that texts in this font have (`itemsOf`): the canvas takes any other for a new font, which costs time. */
const engineFamilies = () => cssFamilies(String(engineLook.font.family))

/** px of the widest piece in which no line may end */
export function widestWord(paragraphs: readonly NodeJson[], usual: UsualLook = engineLook): number {
  let widest = 0
  for (const node of paragraphs) {
    const placed = itemsOf(node, lookOf(node, usual))
    const items = placed.map(({ item }) => item)
    const breaker = TextLineBreaker.create(items, {
      ...paragraphRules,
      overflowWrapType: 'normal',
      measures: canvasMeasures,
      scripts: measuredScripts.rules,
      defaultStyle: { fontSize: engineFontSize, fontFamily: engineFamilies() },
    })
    for (const line of breaker.breakLines(0)) widest = Math.max(widest, seenWidth(line, placed))
  }
  return widest
}

/** Of a paragraph, which may be a heading. */
export const lookOf = ({ attrs }: NodeJson, usual: UsualLook): UsualLook =>
  (attrs?.headingId ? usual.headings?.[Number(attrs.headingLevel ?? 0)] : undefined) ?? usual

/** A line height that the paragraph names itself counts over every box. */
function lineLookOf(node: NodeJson, look: UsualLook): LineLook {
  const { attrs } = node
  const box = lineBoxOf(node) ?? look.lineBox
  return {
    lineBox: attrs?.lineHeight === undefined ? box : undefined,
    lineHeight: singleLineHeight * Number(attrs?.lineHeight ?? 1),
  }
}

interface ParagraphRoom extends LineLook {
  readonly width: number
  readonly marker: ListMarker | undefined
}

/** px; a text of letters that are wider on average has several lines, most likely. */
const narrowLetter = 4

/** Of a line. Words measured together are wider or narrower than one by one, by less than what is left. */
const ample = 0.98

function breakLines(
  node: NodeJson,
  placed: readonly PlacedItem[],
  room: ParagraphRoom,
): readonly LineResult[] {
  const { attrs = {} } = node
  const text = (node.content ?? []).map(({ text = '' }) => text).join('')
  noteScripts(text)
  const items = placed.map(({ item }) => item)
  const letters = sumBy(items, item => (item.type === 'text' ? item.text.length : 1))
  const spaces = lineSpaces(attrs, text, room).map(space => fitWords(space, letters))
  const inRoom = (index: number) => spaces[Math.min(index, 1)]!
  const breaker = TextLineBreaker.create(items, {
    ...paragraphRules,
    hangsPoints: attrs.keepsPointsInside !== true,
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
  const isMirrored = attrs.direction
    ? attrs.direction === 'rtl'
    : readsRightToLeft(text, String(attrs.textAlign ?? 'left'))
  const listIndent = attrs.listId ? indentOfItem(Number(attrs.listLevel ?? 0)) : 0
  const left = px('indentLeft') + listIndent
  const shift = px('indentFirst') - px('indentLeft') - (attrs.listId ? markerIndent : 0)
  const right = px('indentRight')
  const filled = attrs.listId
    ? { ...marker?.metrics, width: marker?.width ?? markerIndent }
    : undefined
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
  const isAmple = unbroken.every(({ metrics }, index) => {
    const { width, margin: [start, end] = [0, 0] } = inRoom(index)
    return metrics.width < ample * (width - start - end)
  })
  return isAmple ? unbroken : undefined
}

function mayBeAmple(width: number, letters: number, items: readonly InlineItem[]): boolean {
  if (width === Number.POSITIVE_INFINITY) return true
  // A tab may take what its line has left.
  return letters * narrowLetter < width && items.every(({ type }) => type !== 'tab')
}

/** Each line with where it begins in the paragraph's content. */
function withPlaces(lines: readonly LineResult[], items: readonly PlacedItem[]) {
  let at = 0
  let from = 0
  return lines.map(line => {
    const lengthAt = () => {
      const item = items[at]?.item
      return item?.type === 'text' ? item.text.length : 1
    }
    while (at < items.length && from + lengthAt() <= line.from) {
      from += lengthAt()
      at++
    }
    const last = items.at(-1)
    const { node, offset } = items[at] ?? { node: (last?.node ?? -1) + 1, offset: 0 }
    return { line, start: { node, offset: items[at] ? offset + line.from - from : 0 } }
  })
}

function seenWidth({ inlines, metrics }: LineResult, placed: readonly PlacedItem[]): number {
  const { hanging } = findLineEnd(
    inlines.toReversed(),
    inline => inline,
    ({ item }) => isUnderlined(item, placed),
  )
  return hanging.reduce(
    (width, { inline, from }) => width - measureFrom(inline, from, canvasMeasures),
    metrics.width,
  )
}

const isUnderlined = (item: InlineItem, placed: readonly PlacedItem[]): boolean =>
  placed.find(({ item: one }) => one === item)?.isUnderlined ?? false
