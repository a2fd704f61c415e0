import { pxFromPt } from '#common/css-units.ts'
import type { LineBox } from '#common/text/lines/line-box.ts'
import type { NodeJson, SlideAttrsJson } from '../../document-json.ts'
import type { Sides } from '../../drawing/figure.ts'
import { type SetText, type Tightness, untightened } from '../../fitting/fittable-text.ts'
import { scaleLetters } from '../../fitting/scale-letters.ts'
import { seenHeight } from '../../fitting/set-text.ts'
import { roundBox } from '../../fonts/line-box.ts'
import { layOutText } from '../../measuring/lay-out-text.ts'
import { engineLook } from '../../measuring/usual-look.ts'
import { round } from '../../round.ts'
import type { Spacing } from './paragraph-properties.ts'
import type { ListMap } from './text-columns.ts'

/** A text as it was read. Its lines get their heights later, when it is fitted to its box. */
export interface UnsetText {
  readonly paragraphs: readonly NodeJson[]
  /** by paragraph */
  readonly looks: readonly LineLook[]
  readonly listMap: ListMap | undefined
  /** px that the text itself has to keep free around it; nothing for one in a box that does */
  readonly margins: Sides | undefined
  /** px that lines have */
  readonly width: number
  /** the share of its height by which the author's program set each line closer, to fit the box */
  readonly reduction: number
}

/** What the file says of a paragraph's lines. */
export interface LineLook {
  /** the text that makes them as high as they are */
  readonly text: LineText
  readonly line: Spacing | undefined
  /** what of a line is below the letters' feet, in sizes of the text */
  readonly foot: number | undefined
  readonly before: Spacing | undefined
  readonly after: Spacing | undefined
}

/** Sizes are in pt. */
export interface LineText {
  readonly size: number
  /** Programs draw shrunk letters in whole points, but not their lines. */
  readonly drawnSize: number
}

export interface SlideText extends SetText {
  readonly paragraphs: NodeJson[]
}

/** On slides all fonts have equally high lines, in sizes of the text. */
const singleLine = 1.2
/** how much of that lies below the letters' feet */
const belowBaseline = 0.2
/** of a single line, whatever the file says */
const leastShare = 0.1

/**
 * How much of the stored line reduction is left out, as a share of a line, unless the text is too high without it.
 * With all of the reduction, lines right below a picture slip under it; with none, texts run into what follows: the
 * value was found on such slides. Lines that the deck has closer than single ones get the whole reduction, as a
 * factor.
 */
const unseenReduction = 0.07

export const noMargins: Sides = { left: 0, right: 0, top: 0, bottom: 0 }

/** Says of each paragraph how high its lines are, and how far it is from the others. */
export function setLines(text: UnsetText, tightness: Tightness = untightened): SlideText {
  const { looks, reduction, margins = noMargins, width } = text
  const usual = { ...engineLook, lists: text.listMap }
  const last = looks.length - 1
  const paragraphs = scaleLetters(text.paragraphs, tightness.letters, usual).map(
    (paragraph, at): NodeJson => {
      const { lineBox, before, after } = planLines(looks[at]!, reduction, tightness)
      // Above the first paragraph and below the last, only the margins of the box count.
      const paddingTop = round(Math.max(0, at === 0 ? margins.top : before))
      const paddingBottom = round(Math.max(0, at === last ? margins.bottom : after))
      return { ...paragraph, attrs: { ...paragraph.attrs, lineBox, paddingTop, paddingBottom } }
    },
  )
  const { lines } = layOutText(paragraphs, width, usual)
  return {
    paragraphs: paragraphs.length ? paragraphs : [{ type: 'paragraph' }],
    usual,
    width,
    lines,
    height: seenHeight(paragraphs, lines, usual),
  }
}

/**
 * The line spacing of a layout's own paragraph, which nobody sees, but slides inherit in any size. Nothing is
 * measured for it, as browsers take long for each size of a font.
 */
export function plainSpacing({
  text: { drawnSize },
  line,
  before,
  after,
}: LineLook): SlideAttrsJson<'paragraph'> {
  const share = line && 'px' in line ? line.px / (pxFromPt(drawnSize) * singleLine) : line?.share
  return {
    lineHeight: round(Math.max(leastShare, share ?? 1)),
    paddingTop: spaceOf(before, drawnSize),
    paddingBottom: spaceOf(after, drawnSize),
  }
}

interface PlannedLines {
  readonly lineBox: LineBox
  /** px */
  readonly before: number
  readonly after: number
}

function planLines(
  { text, line, foot = belowBaseline, before, after }: LineLook,
  reduction: number,
  { letters, hasCloseLines }: Tightness,
): PlannedLines {
  const size = text.drawnSize * letters
  const closer = Math.max(0, hasCloseLines ? reduction : reduction - unseenReduction)
  // Distances in points shrink with the letters: else they would take the room that is won.
  const pointScale = hasCloseLines ? letters : 1
  const isInPoints = line !== undefined && 'px' in line
  const own = isInPoints ? 1 : (line?.share ?? 1)
  const share = Math.max(leastShare, own < 1 ? own * (1 - reduction) : own - closer)
  const height = isInPoints
    ? line.px * pointScale * (1 - closer)
    : pxFromPt(text.size * letters) * singleLine * share
  // All that a line is higher than its letters is above them.
  const box = { height, baseline: height - pxFromPt(foot * size) }
  return {
    lineBox: roundBox(isInPoints ? box : { ...box, size: round(size) }),
    before: spaceOf(before, size, pointScale),
    after: spaceOf(after, size, pointScale),
  }
}

/** px above or below a text of that many pt */
function spaceOf(spacing: Spacing | undefined, size: number, pointScale = 1): number {
  if (!spacing) return 0
  return round(
    'px' in spacing ? spacing.px * pointScale : pxFromPt(spacing.share * singleLine * size),
  )
}
