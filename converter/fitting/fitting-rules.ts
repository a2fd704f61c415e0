import { sumBy } from 'es-toolkit'
import { markerIndent } from '#common/text/lines/marker-room.ts'
import type { NodeJson } from '../document-json.ts'
import { widestWord } from '../measuring/lay-out-text.ts'
import type { FittableText, SetText, TextRoom } from './fittable-text.ts'

/** What a text keeps to, and what gives way for that. One that still can't keep to it didn't for its author, either. */
export interface FittingRule {
  isFor(text: FittableText, set: SetText): boolean
  /** `before` is the text as it was without this rule. */
  isKept(set: SetText, room: TextRoom, before: SetText): boolean
  /** whether lines may come closer */
  readonly lines: boolean
  /** the share of their size that letters keep at least */
  readonly letters: number
  /** whether they get as small as that even where it isn't enough */
  readonly isSure?: boolean
}

/**
 * Fonts that stand in for others are as wide in usual texts. Single words and lines are up to an eighth wider: what needs
 * smaller letters was too long for its author, too.
 */
const ofStandIns = 0.88

/** Programs differ by so much in how wide the same letters are. */
const ofSameFonts = 0.98

/** In this order: what one has made tighter stays so. */
export const fittingRules: readonly FittingRule[] = [
  // A word that just fitted its line would be broken.
  {
    isFor: ({ hasStandIn }) => hasStandIn,
    isKept: hasWholeWords,
    lines: false,
    letters: ofStandIns,
  },
  // Lines would cover each other: their paragraph had only one.
  {
    isFor: ({ hasStandIn }) => hasStandIn,
    isKept: hasReadableLines,
    lines: false,
    letters: ofStandIns,
  },
  // The last word of a title would stand alone. A longer one had two lines for its author, too.
  {
    isFor: (text, set) => text.hasStandIn && isLabel(text, set),
    isKept: hasWholeLines,
    lines: false,
    letters: 0.96,
  },
  // Nobody had to shrink a title for its box: where two lines don't fit in there, it had one.
  {
    isFor: (text, set) => text.fit === 'shrinks' && text.hasStandIn && isLabel(text, set),
    isKept: (set, room, before) =>
      isInBox(before, room) || (isInBox(set, room) && set.lines.length < before.lines.length),
    lines: false,
    letters: ofStandIns,
  },
  // Lines are whole px high, and parts of px on many of them are a line. Closer ones make up for that.
  { isFor: (_, { lines }) => lines.length > 1, isKept: isInBox, lines: true, letters: 1 },
  // Smaller letters can't be read.
  {
    isFor: ({ fit }) => fit === 'shrinks',
    isKept: isInBox,
    lines: true,
    letters: 0.3,
    isSure: true,
  },
  // A line more than its author saw is below the box.
  { isFor: hasLineTooMany, isKept: fitsInLines, lines: true, letters: ofSameFonts },
  {
    isFor: (text, set) => text.hasStandIn && hasLineTooMany(text, set),
    isKept: fitsInLines,
    lines: true,
    letters: ofStandIns,
  },
  // Whoever wrote a text saw its last line on the page. To lose that is worse than smaller letters.
  { isFor: () => true, isKept: isOnPage, lines: true, letters: 0.8 },
]

/**
 * Whether a text may have had fewer lines. Where the file doesn't say that it fits, its box may have been too low for its
 * author, too: only a title or a label is sure to be right in fewer lines.
 */
function hasLineTooMany(text: FittableText, set: SetText): boolean {
  return (text.fit === 'fits' || isLabel(text, set)) && !hasWholeLines(set)
}

/** Letters that its author wrote in a line. Whoever writes more writes a text. */
const mostInLabel = 150

function isLabel({ fit }: FittableText, { paragraphs }: SetText): boolean {
  if (fit === 'grows' || paragraphs.length !== 1) return false
  const letters = sumBy(paragraphs[0]!.content ?? [], ({ text = '' }) => text.length)
  return letters <= mostInLabel * countOwnLines(paragraphs)
}

/** px; nobody sees that a text or a table is too high by less */
export const leastExcess = 4

function isInBox({ height }: SetText, room: TextRoom): boolean {
  return height <= room.height + leastExcess
}

/** Nobody misses a line of which half is in the box. Smaller letters alone, in as many lines, are no gain. */
function fitsInLines(set: SetText, room: TextRoom, before: SetText): boolean {
  const { lines, height } = set
  if (set !== before && lines.length >= before.lines.length) return false
  return height <= room.height + (lines.at(-1)?.height ?? 0) / 2
}

function isOnPage(
  { height }: SetText,
  { heightOnPage = Number.POSITIVE_INFINITY }: TextRoom,
): boolean {
  return height <= heightOnPage
}

function hasWholeWords({ paragraphs, lines, usual, width }: SetText): boolean {
  // Looking for long words takes as long as breaking lines: only where one begins behind a letter.
  const suspects = lines.flatMap(({ paragraph, node, offset }) => {
    const text = paragraphs[paragraph]!.content?.[node]?.text ?? ''
    return /[\p{L}\p{M}]$/u.test(text.slice(Math.max(0, offset - 2), offset)) ? [paragraph] : []
  })
  return Array.from(new Set(suspects), at => paragraphs[at]!).every(
    one => widestWord([one], usual) <= lineWidth(one, width),
  )
}

/** px that a paragraph's lines have in a text of `width` px */
export function lineWidth({ attrs = {} }: NodeJson, width: number): number {
  const { listId, listLevel = 0, indentLeft = 0, indentRight = 0 } = attrs
  const marker = listId === undefined ? 0 : markerIndent * (Number(listLevel) + 1)
  return width - marker - Number(indentLeft) - Number(indentRight)
}

/** Of usual lines; letters stand on those above them in closer ones. */
const closest = 0.6

function hasReadableLines({ paragraphs, lines }: SetText): boolean {
  const further = lines.filter(({ node, offset }) => node > 0 || offset > 0)
  return further.every(({ paragraph }) => {
    const { attrs, content = [] } = paragraphs[paragraph]!
    // Its author may have ended lines by hand, however close they are.
    const isOwn = content.some(({ type }) => type === 'hard_break')
    return isOwn || Number(attrs?.lineHeight ?? 1) >= closest
  })
}

/** Whether all lines end where their author ended them. */
function hasWholeLines({ paragraphs, lines }: SetText): boolean {
  return lines.length <= countOwnLines(paragraphs)
}

function countOwnLines(paragraphs: readonly NodeJson[]): number {
  const content = paragraphs.flatMap(paragraph => paragraph.content ?? [])
  return paragraphs.length + content.filter(({ type }) => type === 'hard_break').length
}
