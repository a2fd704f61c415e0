import { measuringContext } from '#common/measuring-context.ts'
import type { NodeJson } from '../../document-json.ts'
import { countLines } from './count-lines.ts'

/** px that fonts may differ by at either side */
const slack = 1

/** px; narrower lines count as this wide */
const narrowest = 10
/** px. Nobody reads a line that long: it comes from a broken file. */
const widest = 1e6

/**
 * px at either side of a text that stands in the middle of its room as a whole, however its lines are aligned. A text
 * with lines that wrap fills its room.
 */
export function sideRoom(paragraphs: readonly NodeJson[], width: number): number {
  const content = paragraphs.flatMap(paragraph => paragraph.content ?? [])
  // Nobody knows here how wide a tab or a page's number is.
  const isUnknown = content.some(({ type }) => type === 'tab' || type === 'page_number')
  if (!measuringContext() || isUnknown || !(width < widest)) return 0
  const lines = paragraphs.length + content.filter(({ type }) => type === 'hard_break').length
  const fits = (room: number) =>
    paragraphs.reduce((sum, paragraph) => sum + countLines(paragraph, room), 0) <= lines
  if (!fits(width)) return 0
  let [tooNarrow, enough] = [narrowest, width]
  while (enough - tooNarrow > 1) {
    const middle = (tooNarrow + enough) / 2
    if (fits(middle)) enough = middle
    else tooNarrow = middle
  }
  return Math.max(0, (width - enough) / 2 - slack)
}
