import type { NodeJson } from '../../document-json.ts'
import type { DocxSource, Frame } from '../docx-source.ts'
import { alignAtPoints, movePointStops } from '../lines/decimal-stop.ts'
import { lettersInFont } from '../lines/letters-of.ts'
import { tabStopsFor } from '../lines/tab-stops.ts'
import type { GatheredParagraph } from './gathered-paragraph.ts'
import type { Attrs } from './paragraph-attrs.ts'
import type { ParagraphContent } from './paragraph-content.ts'

/**
 * The stops of a paragraph with tabs. In a table's cell, this changes its content first: numbers get tabs that lead to their
 * points, and an end that nobody sees goes (`dropUnseenEnd`).
 */
export function settleTabs(paragraph: GatheredParagraph, source: DocxSource): Attrs {
  const { content, properties, align, lineFont, frame } = paragraph
  const letters = lettersInFont(lineFont)
  const aligned = content.hasTabs
    ? movePointStops(properties, content, letters, frame.width, source.hasDecimalCommas)
    : properties
  if (frame.cell && align === 'left') {
    alignAtPoints(content, properties, letters, frame.width, source.hasDecimalCommas)
    const hasLeaders = [...(properties.tabs?.values() ?? [])].some(
      stop => stop && stop.leader !== 'none',
    )
    if (content.hasTabs && !hasLeaders) dropUnseenEnd(content)
  }
  if (!content.hasTabs) return {}
  const { tabStep } = source.settings
  return { tabStops: tabStopsFor(aligned, content, tabStep, frame, endOfPaper(frame, source)) }
}

/**
 * Scripts fill up the cells of amounts with tabs and blanks. They run out of the cell without a trace, and would take a line
 * of their own here.
 */
function dropUnseenEnd({ last }: ParagraphContent): void {
  const seen = last.findLastIndex(node => !isUnseen(node))
  const end = last.slice(seen + 1)
  if (seen >= 0 && end.some(({ type }) => type === 'tab')) last.splice(seen + 1)
}

/** Nothing of it is drawn, be it a line or a ground. */
const isUnseen = ({ type, text, marks = [] }: NodeJson): boolean =>
  (type === 'tab' || text?.trim() === '') &&
  marks.every(({ _ }) => ['font_size', 'font_family', 'color', 'strong', 'em'].includes(_))

/** px from where lines begin to the right edge of the paper, for text that a tab may lead into the margin */
function endOfPaper({ depth, margins }: Frame, { page, settings }: DocxSource): number {
  return depth > 0 || settings.keepsTabsInside ? 0 : page.width - page.left - (margins?.left ?? 0)
}
