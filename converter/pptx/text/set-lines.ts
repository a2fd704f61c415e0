import { pxFromPt } from '#common/css-units.ts'
import type { NodeJson, SlideAttrsJson } from '../../document-json.ts'
import type { Sides } from '../../drawing/figure.ts'
import { type SetText, type Tightness, untightened } from '../../fitting/fittable-text.ts'
import { scaleLetters } from '../../fitting/scale-letters.ts'
import { seenHeight } from '../../fitting/set-text.ts'
import { drawnHeightIn, type FittedLine, fitLine } from '../../fonts/line-height.ts'
import { engineLook, layOutText } from '../../measuring/lay-out-text.ts'
import { round } from '../../round.ts'
import { holdLines } from './hold-lines.ts'
import type { Spacing } from './paragraph-properties.ts'

/** A text as it was read. How high its lines are, is said once it is known how tight they have to be. */
export interface UnsetText {
  readonly paragraphs: readonly NodeJson[]
  /** by paragraph */
  readonly looks: readonly LineLook[]
  readonly listMap: Record<string, unknown> | undefined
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
  /** the empty line that it ends with */
  readonly end: LineText | undefined
}

/** Sizes are in pt. */
export interface LineText {
  readonly font: string
  readonly size: number
  /** Programs draw shrunk letters in whole points, but not their lines. */
  readonly drawnSize: number
}

export interface SlideText extends SetText {
  readonly paragraphs: NodeJson[]
  /** px that the whole text has to stand lower than the engine puts it */
  readonly shift: number
}

/** On slides all fonts have equally high lines, in sizes of the text. */
const singleLine = 1.2
/** how much of that lies below the letters' feet */
const belowBaseline = 0.2
/** px that nobody sees below a line */
const leastLead = 1
/** of a single line, whatever the file says */
const leastShare = 0.1

/**
 * Files store how much closer their program set the lines of a text that it shrank. Lines that stand right
 * below a picture would slip under it if all of that counted, and others run into what follows if none did:
 * this share was found on such slides. A text that is too high without it takes it back. Where the deck itself has its lines
 * closer than single ones, as new ones do, all of it counts, in proportion.
 */
const unseenReduction = 0.07

/** px by which a line may be too high in a text that has no room to spare: dozens of them make no line. */
const unseenExcess = 0.1

const noMargins: Sides = { left: 0, right: 0, top: 0, bottom: 0 }

/** Says of each paragraph how high its lines are, and how far it is from the others. */
export function setLines(text: UnsetText, tightness: Tightness = untightened): SlideText {
  const { margins = noMargins, width } = text
  const usual = { ...engineLook, lists: text.listMap }
  let letters = scaleLetters(text.paragraphs, tightness.letters, usual)
  const layOut = (plans: readonly PlannedLines[]) => {
    const paragraphs = letters.map((one, at): NodeJson => {
      return { ...one, attrs: { ...one.attrs, lineHeight: plans[at]!.drawn.factor } }
    })
    const { lines } = layOutText(paragraphs, width, usual)
    return { plans, paragraphs, lines }
  }
  const planned = text.looks.map(look => planLines(look, text.reduction, tightness))
  let inLines = layOut(planned)
  const sizes = text.looks.map(({ line, text: { drawnSize } }) =>
    line && 'px' in line ? drawnSize * tightness.letters : undefined,
  )
  const held = sizes.some(Boolean) && holdLines(letters, inLines.lines, sizes)
  if (held) {
    letters = held
    inLines = layOut(planned)
  }
  const counts = letters.map(() => 0)
  for (const { paragraph } of inLines.lines) counts[paragraph]!++
  const hasOwnRoom = inLines.plans.map(({ lead }, at) => lead > 0 && counts[at] === 1)
  const { plans, paragraphs, lines } = hasOwnRoom.includes(true)
    ? layOut(inLines.plans.map((plan, at) => (hasOwnRoom[at] ? plan.single() : plan)))
    : inLines
  const shift = plans[0]?.shift ?? 0
  // A text can be lowered by no more than what the margin below it gives back.
  const raise = text.margins ? Math.max(0, shift - Math.max(0, margins.bottom)) : shift
  const paddings = padLines(plans, counts, margins, raise)
  const set = paragraphs.map(
    (paragraph, at): NodeJson => ({
      ...paragraph,
      attrs: { ...paragraph.attrs, ...paddings[at] },
    }),
  )
  return {
    paragraphs: set.length ? set : [{ type: 'paragraph' }],
    usual,
    width,
    lines,
    height: seenHeight(set, lines, usual),
    shift: text.margins ? 0 : shift,
  }
}

/**
 * The same of a paragraph that nobody sees, but others take after, in any size. Nothing is measured for it: each size of a
 * font takes browsers long.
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

/** px */
interface PlannedLines {
  readonly drawn: FittedLine
  /** as its author saw it */
  readonly height: number
  /** by which it is higher than a single line. All of that belongs above the letters. */
  readonly lead: number
  /** The same for a paragraph of one line: as space above it, `lead` leaves none below. */
  readonly single: () => PlannedLines
  /** that space */
  readonly room: number
  /** how much lower its letters have to stand */
  readonly shift: number
  readonly before: number
  readonly after: number
  /** by which an empty last line is too high: the engine draws it in proportion to the others */
  readonly endExcess: number
}

/** px */
interface Padding {
  readonly paddingTop: number
  paddingBottom: number
}

/** Gives each paragraph the space that has its lines stand where their author saw them. */
function padLines(
  plans: readonly PlannedLines[],
  lineCounts: readonly number[],
  margins: Sides,
  raise: number,
): readonly Padding[] {
  const paddings: Padding[] = []
  // px that what follows would stand lower than its spacing says: lines are moved to their baselines and are whole px.
  let offset = raise
  for (const [at, { drawn, height, room, shift, before, after, endExcess }] of plans.entries()) {
    const previous = paddings.at(-1)
    // Nothing keeps a text from the sides of its box but the box itself.
    const above = room + (previous ? before : margins.top)
    const wanted = above + shift - offset
    const paddingTop = Math.max(0, wanted)
    // What the space above a paragraph can't give back, the one below its predecessor does.
    const closer = previous ? Math.min(previous.paddingBottom, paddingTop - wanted) : 0
    if (previous) previous.paddingBottom = round(previous.paddingBottom - closer)
    const excess = drawn.height - height
    // Lines that are too low leave room that nobody misses.
    offset += paddingTop - closer - above + (excess > 0 ? excess * lineCounts[at]! : excess)
    const isLast = at === plans.length - 1
    const rest = margins.bottom - offset + raise
    offset += endExcess
    paddings.push({
      // What the bottom margin can't give back, the top doesn't take.
      paddingTop: round(isLast ? Math.max(0, paddingTop + Math.min(0, rest)) : paddingTop),
      paddingBottom: isLast ? round(Math.max(0, rest)) : after,
    })
  }
  return paddings
}

function planLines(
  lineLook: LineLook,
  reduction: number,
  tightness: Tightness,
  room = 0,
): PlannedLines {
  const { text, line, foot = belowBaseline, end, ...look } = lineLook
  const { letters, hasCloseLines } = tightness
  const size = text.drawnSize * letters
  const closer = Math.max(0, hasCloseLines ? reduction : reduction - unseenReduction)
  // Distances that the file says in points would else take the room that smaller letters make.
  const ofPoints = hasCloseLines ? letters : 1
  const heightOf = (one: LineText): number => {
    if (line && 'px' in line) return line.px * ofPoints * (1 - closer)
    const own = line?.share ?? 1
    const share = Math.max(leastShare, own < 1 ? own * (1 - reduction) : own - closer)
    return pxFromPt(one.size * letters) * singleLine * share
  }
  const height = round(Math.max(1, heightOf(text)))
  const nearest = fitLine(height, size, text.font)
  const isLowered = hasCloseLines && nearest.height > height + unseenExcess
  const drawn = isLowered ? fitLine(Math.floor(height), size, text.font) : nearest
  const excess = height - pxFromPt(text.size * letters) * singleLine
  const lead = excess >= leastLead ? round(excess) : 0
  return {
    drawn,
    height,
    lead,
    single: () => planLines({ ...lineLook, line: undefined }, 0, tightness, lead),
    room,
    shift: height - pxFromPt(foot * size) - drawn.ascent,
    before: spaceOf(look.before, size, ofPoints),
    after: spaceOf(look.after, size, ofPoints),
    endExcess: end
      ? drawnHeightIn(end.font, drawn.factor, end.drawnSize * letters) - heightOf(end)
      : 0,
  }
}

/** px above or below a text of that many pt */
function spaceOf(spacing: Spacing | undefined, size: number, ofPoints = 1): number {
  if (!spacing) return 0
  return round(
    'px' in spacing ? spacing.px * ofPoints : pxFromPt(spacing.share * singleLine * size),
  )
}
