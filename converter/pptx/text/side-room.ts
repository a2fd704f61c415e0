import type { NodeJson } from '../../document-json.ts'
import type { SetText } from '../../fitting/fittable-text.ts'

/** px that fonts may differ by at either side */
const slack = 1

/**
 * px at either side of a text that stands in the middle of its room as a whole, however its lines are aligned. A text
 * with lines that wrap fills its room.
 */
export function sideRoom({ paragraphs, lines, width }: SetText): number {
  const content = paragraphs.flatMap(paragraph => paragraph.content ?? [])
  const breaks = content.filter(({ type }) => type === 'hard_break').length
  // Only the engine knows how wide the page's number is.
  if (content.some(({ type }) => type === 'page_number')) return 0
  if (lines.length > paragraphs.length + breaks) return 0
  const widest = Math.max(
    0,
    ...lines.map(line => line.width + indentsOf(paragraphs[line.paragraph]!)),
  )
  return Math.max(0, (width - widest) / 2 - slack)
}

const indentsOf = ({ attrs }: NodeJson): number =>
  (Number(attrs?.indentLeft) || 0) + (Number(attrs?.indentRight) || 0)
