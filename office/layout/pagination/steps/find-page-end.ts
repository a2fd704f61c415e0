import { moveCloser } from '../noted-ends/closer-blocks.ts'
import type { NotedEnd } from '../noted-ends/find-noted-end.ts'
import type { PageInProgress } from '../page-in-progress.ts'
import { lastSeen, unseenBelow } from '../unseen-lines.ts'

/** Where the page is to end, if its author saw it end there. The block stands `down` px below the last one. */
export function findPageEnd(
  page: PageInProgress,
  block: Element,
  down: number,
): NotedEnd | undefined {
  const { tools, index, setting, textHeight, cursor, columns, foot } = page
  if (page.hasBands || columns.isUsed) return undefined
  const { builder, around, notedEnds } = tools
  const last = cursor.lastPlaced
  const room = {
    page: index,
    space: page.band.space - down,
    textHeight,
    margin: setting.paper.footerTop - textHeight,
    last,
    ahead: () => cursor.blocksAhead(),
    isInStep: setting.isInStep,
    drawingsEnd: around.bottomOf(index),
    footnotes: foot.measures,
  }
  return notedEnds.find(block, room, {
    join: cut => {
      page.changesNext = true
      page.join(cut)
    },
    drawAgain: paragraph => {
      page.changesNext = true
      builder.drawAgain(paragraph)
    },
    fillAgain: isKnown => builder.unsettledPages.add(index, last, isKnown),
  })
}

/** Moves the blocks together where they reach over the page's end, though their author saw them above it. */
export function closeUp({ tools, index, cursor, band }: PageInProgress): void {
  const last = cursor.lastPlaced
  if (!last) return
  const over = -band.space - unseenBelow(last)
  moveCloser({ last: lastSeen(last), drawingsEnd: tools.around.bottomOf(index) }, over)
}
