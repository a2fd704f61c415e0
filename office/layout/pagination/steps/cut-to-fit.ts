import { peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { nextSegment } from '#office/view/core/pm-element/segments.ts'
import { FillResult } from '../filling/fit.ts'
import type { FillRecord } from '../filling/space-filler.ts'
import type { NotedEnd } from '../noted-ends/find-noted-end.ts'
import type { PageInProgress } from '../page-in-progress.ts'
import { overhangOf } from '../unseen-lines.ts'
import type { PlaceForBlock } from './find-place.ts'

/** px that a block may reach beyond a noted end within it. No further line has room there. */
const lessThanLine = 2

/** Leaves as much of the block as there is room for in its place. */
export function cutToFit(
  page: PageInProgress,
  block: Element,
  { down, isTooHigh }: PlaceForBlock,
  end: NotedEnd | undefined,
): FillRecord {
  const { tools, cursor, textHeight } = page
  const { page_empty } = page.band
  const isBreak = peekRecord(block)?.node?.is('PageBreak') === true
  // With a noted end at its top, the block begins the next page.
  if (!isBreak && ((isTooHigh && !page_empty) || end?.top === 0))
    return { type: FillResult.NONE, dom: block, dirty: false }
  // Without text above the blocks that are kept with this one, it would have no more room on the next page either.
  const partsKept = () => !cursor.findKept().hasTextAbove
  const endsAnywhere = end?.cutsBlock === true
  const footnotes = tools.footnotes.of(block).size
  const options = { page_empty, partsKept, endsAnywhere, footnotes, textHeight }
  let room = end ? roomUpTo(end) : roomFor(page, block, down)
  const isCutWithNotes = footnotes > 0 && nextSegment(block) !== undefined
  // Where the page is to end elsewhere, the whole block says how it shares the page with its footnotes: parts stand higher.
  if (!end && isCutWithNotes && !tools.spaceFiller.isCutFor(block, room, options)) {
    page.changesNext = true
    page.join(block)
    room = roomFor(page, block, down)
  }
  const filled = tools.spaceFiller.fillPage(block, room, options)
  tools.notedEnds.noteCut(filled.dom, endsAnywhere ? end : undefined)
  page.noteJoined(filled.joinedFrom)
  if (filled.dirty) page.changesNext = true
  return filled
}

const roomUpTo = ({ space, cutsBlock }: NotedEnd): number =>
  cutsBlock ? space + lessThanLine : Number.POSITIVE_INFINITY

/** px that the block may take, so that its footnotes fit on the page, too. These stand below all columns, not just its own. */
function roomFor({ tools, band, columns, foot }: PageInProgress, block: Element, down: number) {
  const space = band.space - down
  const overhang = overhangOf(block, tools.spaceFiller)
  if (!columns.section) return foot.measures.findTextRoom(block, space, overhang)
  const room = foot.measures.findTextRoom(block, columns.spaceWithNotes - down, overhang)
  return Math.min(room, space + overhang)
}
