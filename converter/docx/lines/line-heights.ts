import type { LineBox } from '#common/text/lines/line-box.ts'
import { baselineBelowMiddle, middleLine, roundBox } from '../../fonts/line-box.ts'
import { round } from '../../round.ts'
import type { DocxSource } from '../docx-source.ts'
import { pictureLine } from '../drawings/picture-line.ts'
import type { ParagraphProperties } from '../styles/paragraph-properties.ts'
import type { GatheredParagraph } from '../text/gathered-paragraph.ts'
import { spacedLine } from './spaced-line.ts'

/** Line spacing (leading): how high a paragraph's lines are, and where in them the baseline is. */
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
  const height =
    inFile - (frame.lines?.lower(inFile, content.linesIn(frame.width), spaceBelow(properties)) ?? 0)
  const single = spacedLine(font.lineHeight, undefined, grid)
  const rule = line?.rule ?? 'multiple'
  // What spacing adds to a line is below its letters in word processors. Where the file says the height itself, what that
  // has more is above them.
  const middle =
    rule === 'multiple'
      ? Math.min(height, single) / 2
      : height - Math.min(height, font.lineHeight) / 2
  const box = {
    height,
    baseline: middle + baselineBelowMiddle(font),
    ...(rule === 'multiple' && height > single && { spacing: height - single }),
  }
  if (rule === 'exact') return roundBox(box)
  const room = rule === 'multiple' ? single : height
  const hasRoom = grid !== undefined || rule === 'atLeast'
  const size = Math.max(
    hasRoom ? round((font.size * room) / font.lineHeight) : font.size,
    content.largestIn(font),
  )
  // Where lines have room for larger letters, smaller ones don't make them lower. Nor do raised ones: the captions below the
  // blanks of forms have lines of their own.
  const isLeast = hasRoom || size > font.size || content.hasOnlyScriptsBelow(font)
  return roundBox({ ...box, size, ...(isLeast && { isLeast }) })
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
