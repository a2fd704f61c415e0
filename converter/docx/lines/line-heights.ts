import { pxFromPt } from '#common/css-units.ts'
import { findFont } from '#common/fonts/font-table.ts'
import type { LineBox } from '#common/text/lines/line-box.ts'
import { baselineBelowMiddle, middleLine, roundBox } from '../../fonts/line-box.ts'
import { round } from '../../round.ts'
import type { DocxSource } from '../docx-source.ts'
import { pictureLine } from '../drawings/picture-line.ts'
import type { ParagraphProperties } from '../styles/paragraph-properties.ts'
import type { LineSpacing } from '../styles/paragraph-spacing.ts'
import type { GatheredParagraph } from '../text/gathered-paragraph.ts'
import type { ParagraphContent } from '../text/paragraph-content.ts'
import type { LineFont } from '../text/run-format.ts'
import { spacedLine } from './spaced-line.ts'

/**
 * Line spacing (leading): how high a paragraph's lines are, and where in them the baseline is. To be called once for each
 * paragraph, as the cell around it adds up the heights (`frame.lines`).
 */
export function lineBoxOf(paragraph: GatheredParagraph, source: DocxSource): LineBox {
  const { content, properties, lineFont: font, frame } = paragraph
  const { line } = properties
  const grid = gridOf(paragraph, source)
  // Rows of tables are no higher than their pictures need.
  const pictures = pictureLine(
    content.parts,
    middleLine(font.lineHeight, font),
    line,
    frame.cell ? undefined : grid,
  )
  if (pictures) return roundBox(pictures)
  const inFile = spacedLine(font.lineHeight, line, grid)
  // Cells may have a line that is a pixel less high, see `CellLines`. Only they count lines: that measures the text, which
  // takes long for whole documents.
  const saved = frame.lines
    ? frame.lines.addParagraph(inFile, content.letters.linesIn(frame.width), spaceBelow(properties))
    : 0
  const height = inFile - saved
  const belowMiddle = baselineBelowMiddle(font)
  if (line && line.rule !== 'multiple') {
    // Where the file says the height itself, word processors leave what the letters don't need of it above them.
    const middle = height - Math.min(height, font.lineHeight) / 2
    const box = { height, baseline: middle + belowMiddle }
    return roundBox(
      line.rule === 'exact' ? box : { ...box, ...lettersInLine(content, font, height) },
    )
  }
  // What spacing adds to a line is below its letters.
  const single = spacedLine(font.lineHeight, undefined, grid)
  return roundBox({
    height,
    baseline: Math.min(height, single) / 2 + belowMiddle,
    ...(height > single && { spacing: height - single }),
    ...(!grid && content.refersToNotes && { rise: riseForNumbers(font, line) }),
    ...lettersInLine(content, font, grid === undefined ? undefined : single),
  })
}

/** Which letters the line is high enough for. `room` is the px that it has, where these may be more than `font` needs. */
function lettersInLine(
  content: ParagraphContent,
  font: LineFont,
  room: number | undefined,
): Pick<LineBox, 'size' | 'isLeast'> {
  const own = room === undefined ? font.size : round((font.size * room) / font.lineHeight)
  const size = Math.max(own, content.letters.largestIn(font))
  // Where lines have room for larger letters, smaller ones don't make them lower. Nor do raised ones: the captions below the
  // blanks of forms have lines of their own.
  const isLeast =
    room !== undefined || size > font.size || content.letters.hasOnlyScriptsBelow(font)
  return { size, ...(isLeast && { isLeast }) }
}

/** How large office programs draw the numbers of notes, and how far above the line, in terms of the other letters' size. */
const raisedSize = 0.65
const raisedBy = 1 / 3

/** px that these make a line higher: they reach above letters that are much lower than their size. */
function riseForNumbers({ name, size, lineHeight }: LineFont, line: LineSpacing | undefined) {
  const ascent = (findFont(name)?.ascent ?? 1000) / 1000
  const above = Math.max(0, raisedBy + (raisedSize - 1) * ascent) * pxFromPt(size)
  return spacedLine(lineHeight + above, line) - spacedLine(lineHeight, line)
}

const spaceBelow = ({ after = 0, contextualSpacing }: ParagraphProperties): number =>
  contextualSpacing ? 0 : after

/** px between the lines of its section, where the paragraph keeps to them */
export function gridOf(
  { properties, frame }: GatheredParagraph,
  { settings }: DocxSource,
): number | undefined {
  const hasGrid = properties.snapsToGrid !== false && (!frame.cell || settings.hasGridInCells)
  return hasGrid ? frame.grid?.lines : undefined
}
