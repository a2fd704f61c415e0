import { sumBy } from 'es-toolkit'
import { pxFromPt } from '#common/css-units.ts'
import { indentOfItem, singleLineHeight } from '#common/text/engine-measures.ts'
import type { NodeJson } from '../document-json.ts'
import { largestSize } from '../fonts/size-mark.ts'
import { widestWord } from '../measuring/lay-out-text.ts'
import { lineBoxOf } from '../node-attrs.ts'
import type { FittableText, SetText, TextRoom, Tightness } from './fittable-text.ts'

/*
 * Which texts give way to their room, how, by how much and why: in boxes of all formats, at the end of boxes that cut their
 * text off, in rows of tables on slides, and in diagrams.
 *
 * Its numbers hold for the words and titles of some 130 presentations that people made, and for the letters of usual fonts:
 * the test beside this file shows how. Those that are only chosen by eye say so.
 */

/**
 * What a text keeps to, and what gives way for that. One that can't keep to it even then didn't for its author, either, and
 * stays as it was (but see `givesAnyway`).
 */
export interface FittingRule {
  isFor(text: FittableText, set: SetText, room: TextRoom): boolean
  /** `before` is the text as it was without this rule. */
  isKept(set: SetText, room: TextRoom, before: SetText): boolean
  /** What gives way at most, in terms of what the file has. Close lines come first, the rest as little as it takes. */
  readonly gives: Partial<Tightness>
  /** whether all of that is given even where it isn't enough */
  readonly givesAnyway?: boolean
}

/**
 * The least share of their size to which letters shrink because another font stands in for theirs. It is as wide in usual
 * texts, and up to an eighth wider in single words and lines: what needs smaller letters was too long for its author, too. Of
 * 10,000 words in seven fonts, 199 of 200 need no more, and of 2000 lines nearly all.
 */
export const ofStandIns = 0.88

/**
 * The same for titles: 15 of 16 lines need no more. Smaller letters would put titles in one line that had two for their
 * authors.
 */
export const ofTitles = 0.96

/**
 * Programs differ by so much in how wide the same letters are. Boxes that were measured by a line of Calibri are 1 to 2 %
 * wider than that line is here.
 */
const ofSameFonts = 0.98

/**
 * The share of its size that a text keeps in a box that was measured by its lines and is too narrow for them in another font.
 * Boxes that would take more were never measured. Handwriting has the narrowest letters: a line of Freestyle Script, whose
 * box was measured, takes 0.65.
 */
export const leastOfMeasured = 0.6

/** For a text in its box. They are applied in this order, and each begins with what those before it have made tighter. */
export const boxRules: readonly FittingRule[] = [
  // A word that just fitted its line would be broken.
  {
    isFor: ({ hasStandIn }) => hasStandIn,
    isKept: hasWholeWords,
    gives: { letters: ofStandIns },
  },
  // Of a word that was broken for its author, too, the letters before a sign stay together, as in "LDAP/AD".
  {
    isFor: ({ hasStandIn }) => hasStandIn,
    isKept: hasWholeParts,
    gives: { letters: ofStandIns },
  },
  // Where the file says that the box was as high as its lines, no word was broken over two of them.
  {
    isFor: (text, set, room) => text.fit === 'fits' && text.hasStandIn && !isInBox(set, room),
    isKept: hasWholeWords,
    gives: { letters: leastOfMeasured },
  },
  // A paragraph whose lines would cover each other had only one.
  {
    isFor: ({ hasStandIn }) => hasStandIn,
    isKept: hasReadableLines,
    gives: { letters: ofStandIns },
  },
  // The last word of a title would stand alone. A longer one had two lines for its author, too.
  {
    isFor: (text, set) => text.hasStandIn && isLabel(text, set),
    isKept: hasWholeLines,
    gives: { letters: ofTitles },
  },
  // Nobody had to shrink a title for its box: where two lines don't fit in there, it had one.
  {
    isFor: (text, set) => text.fit === 'shrinks' && text.hasStandIn && isLabel(text, set),
    isKept: (set, room, before) =>
      isInBox(before, room) || (isInBox(set, room) && set.lines.length < before.lines.length),
    gives: { letters: ofStandIns },
  },
  // Lines are whole px high, and parts of px on many of them are a line. Closer ones make up for that.
  { isFor: (_, { lines }) => lines.length > 1, isKept: isInBox, gives: { hasCloseLines: true } },
  // Smaller letters can't be read: 18 pt become 5 pt. Programs stop at a quarter.
  {
    isFor: ({ fit }) => fit === 'shrinks',
    isKept: isInBox,
    gives: { hasCloseLines: true, letters: 0.3 },
    givesAnyway: true,
  },
  // A line more than its author saw is below the box.
  {
    isFor: hasLineTooMany,
    isKept: fitsInLines,
    gives: { hasCloseLines: true, letters: ofSameFonts },
  },
  {
    isFor: (text, set) => text.hasStandIn && hasLineTooMany(text, set),
    isKept: fitsInLines,
    gives: { hasCloseLines: true, letters: ofStandIns },
  },
  // Of a font that nobody knows, the box says how narrow it was: its author saw no label run over what is below.
  {
    isFor: (text, set) => text.hasUnknownFont === true && isLabel(text, set) && hasWholeWords(set),
    isKept: fitsInLines,
    gives: { hasCloseLines: true, letters: leastOfMeasured },
  },
  // Whoever wrote a text saw its last line on the page. To lose that is worse than smaller letters: by how
  // much was chosen by eye.
  { isFor: () => true, isKept: isOnPage, gives: { hasCloseLines: true, letters: 0.8 } },
]

/**
 * For a text whose box cuts it off: one that begins at the top of a box in a Word file. Where its end would cut
 * through the last line, the room around the text gives way first, which nobody misses, then that between its lines. If
 * that isn't enough, the box ends below the line.
 *
 * A line is mostly 1.15 times as high as the size of its letters: at 0.87 of that, it is as high as these.
 */
export const endRules: readonly FittingRule[] = [
  {
    isFor: (_, set, room) => endOf(set, room) === 'cut',
    isKept: isInWholeBox,
    gives: { lineHeight: 0.87 },
  },
]

/**
 * For a cell in a table that would run over what lies below it: a part of a px, or another font, gives the cell a
 * line more than its author saw. Smaller letters would differ from those of other cells, but hardly anybody sees that they
 * are closer to each other: at 18 pt, by 1 px at most. Arabic letters are joined, and can't be moved.
 */
export const rowRules: readonly FittingRule[] = [
  { isFor: hasLooseLetters, isKept: isInBox, gives: { tracking: ofSameFonts } },
  {
    isFor: text => text.hasStandIn && hasLooseLetters(text),
    isKept: isInBox,
    gives: { tracking: ofTitles },
  },
]

/**
 * Letters of diagrams whose file doesn't say how they were drawn are as large as their shapes have room for, in whole
 * points, and equally large in shapes of the same kind. Those whose author chose their size keep it, and get smaller only
 * where their lines need more than the whole shape: others also leave the room around them free. Nearly all layouts that
 * files bring along name these two sizes.
 */
export const diagramLetters = { largest: 65, smallest: 5 }

/**
 * Whether a text may have had fewer lines. Where the file doesn't say that it fits, its box may have been too low for its
 * author, too: only a title or a label is sure to be right in fewer lines.
 */
function hasLineTooMany(text: FittableText, set: SetText): boolean {
  return (text.fit === 'fits' || isLabel(text, set)) && !hasWholeLines(set)
}

/** Letters that its author wrote in a line. Whoever writes more writes a text: the longest of 815 titles has 97. */
const mostInLabel = 150

function isLabel({ fit }: FittableText, { paragraphs }: SetText): boolean {
  if (fit === 'grows' || paragraphs.length !== 1) return false
  const letters = sumBy(paragraphs[0]!.content ?? [], ({ text = '' }) => text.length)
  return letters <= mostInLabel * countOwnLines(paragraphs)
}

/** px, chosen by eye; nobody sees that a text or a table is too high by less */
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

function hasLooseLetters({ hasArabic }: FittableText): boolean {
  return !hasArabic
}

function isOnPage(
  { height }: SetText,
  { heightOnPage = Number.POSITIVE_INFINITY }: TextRoom,
): boolean {
  return height <= heightOnPage
}

/** px, chosen by eye, between a text and the edges of a box that is nearly too low for it */
export const leastInset = 2

/** Whether a text is in its box if nothing is kept free around it but that. */
export function isInWholeBox({ height }: SetText, room: TextRoom): boolean {
  const { above, below } = room.around ?? noRoom
  return height <= room.height + above + below - 2 * leastInset
}

const noRoom = { above: 0, below: 0 }

/** A line of which less than this share is in its box isn't missed: only the tips of tall letters are there. */
export const leastSeen = 0.3

/**
 * A line counts as whole when this share of its height is seen: half of what hangs below other letters, as in a "p", is in
 * it.
 */
export const wholeFrom = 0.9

/**
 * This share of a line's height reaches down to the middle of its small letters. Nobody can read a line of which less is
 * seen: such a rest is hidden.
 */
export const readFrom = 0.55

/** What the end of a box leaves of the last line of its text. */
export function endOf(
  { lines, height }: SetText,
  { height: room, around = noRoom }: TextRoom,
): 'whole' | 'cut' | 'hidden' {
  const line = lines.at(-1)?.height ?? 0
  const top = height - line
  if (top > room + around.below - leastSeen * line) return 'hidden'
  return top + wholeFrom * line <= room ? 'whole' : 'cut'
}

function hasWholeWords(set: SetText): boolean {
  return hasRoomFor(set, paragraph => paragraph)
}

/** Whether the letters between two signs have room in a line. */
function hasWholeParts(set: SetText): boolean {
  return hasRoomFor(set, paragraph => ({
    ...paragraph,
    content: paragraph.content?.map(node =>
      node.text ? { ...node, text: node.text.replace(/[^\p{L}\p{M}\p{N}]/gu, ' ') } : node,
    ),
  }))
}

/** Whether no word of what `read` makes of a paragraph is too wide for a line. */
function hasRoomFor(
  { paragraphs, lines, usual, width }: SetText,
  read: (paragraph: NodeJson) => NodeJson,
): boolean {
  // Looking for long words takes as long as breaking lines: only in paragraphs with a line that begins inside a word.
  const suspects = lines.flatMap(({ paragraph, node, offset }) => {
    const text = paragraphs[paragraph]!.content?.[node]?.text ?? ''
    return /[\p{L}\p{M}]$/u.test(text.slice(Math.max(0, offset - 2), offset)) ? [paragraph] : []
  })
  return Array.from(new Set(suspects), at => paragraphs[at]!).every(
    one => widestWord([read(one)], usual) <= lineWidth(one, width),
  )
}

/** px that a paragraph's lines have in a text of `width` px */
export function lineWidth({ attrs = {} }: NodeJson, width: number): number {
  const { listId, listLevel = 0, indentLeft = 0, indentRight = 0 } = attrs
  const marker = listId === undefined ? 0 : indentOfItem(Number(listLevel))
  return width - marker - Number(indentLeft) - Number(indentRight)
}

/** A share of the usual height of lines: in closer ones, even an "x" touches the "p" above it. */
const closest = 0.6

/** How high a paragraph's lines are, in usual ones */
function lineShareOf(node: NodeJson): number {
  const { attrs, content = [] } = node
  const box = lineBoxOf(node)
  if (!box) return Number(attrs?.lineHeight ?? 1)
  // Lines whose height the file says in points are as high for letters of any size.
  const size = box.size ?? largestSize(content)
  return size ? box.height / (singleLineHeight * pxFromPt(size)) : 1
}

function hasReadableLines({ paragraphs, lines }: SetText): boolean {
  const further = lines.filter(({ node, offset }) => node > 0 || offset > 0)
  return further.every(({ paragraph }) => {
    const one = paragraphs[paragraph]!
    // Its author may have ended lines by hand, however close they are.
    const isOwn = one.content?.some(({ type }) => type === 'hard_break')
    return isOwn || lineShareOf(one) >= closest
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
