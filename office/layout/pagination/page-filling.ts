import { peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { drawColumnLines } from './columns/column-lines.ts'
import { findColumns } from './columns/find-columns.ts'
import { FillResult } from './filling/fit.ts'
import type { FillRecord } from './filling/space-filler.ts'
import { type FillingTools, PageInProgress } from './page-in-progress.ts'
import { getPageNote, setPageNote } from './page-notes.ts'
import type { SpaceCursor } from './space-cursor.ts'
import { chooseSection } from './steps/choose-section.ts'
import { cutToFit } from './steps/cut-to-fit.ts'
import { closeUp, findPageEnd } from './steps/find-page-end.ts'
import { findPlace } from './steps/find-place.ts'
import { settleBlock } from './steps/settle-block.ts'
import { enterColumns, enterNextColumn, leaveColumn } from './steps/switch-columns.ts'

/** What each step answers: what is to happen on the page next. */
type Next =
  | 'next block'
  | 'next column'
  /** The author ended this column by a break, so the next one keeps the space above its first block. */
  | 'next column after break'
  /** Drawings that float over the page part it into bands. Most pages have only one. */
  | 'next band'
  /** The same page from its top, around the drawings that have come to rest */
  | 'fill again'
  /** The same page from its top, with columns that end elsewhere: drawings may come to rest in other places, too */
  | 'fill columns again'
  | 'page is full'

/** Puts the next blocks on the page of the cursor until it is full. */
export class PageFilling {
  readonly #page: PageInProgress

  constructor(tools: FillingTools, cursor: SpaceCursor) {
    if (cursor.isAtTop) chooseSection(tools, cursor)
    this.#page = new PageInProgress(tools, cursor)
  }

  /** Tells whether the next page has other content than before. */
  fill(): boolean {
    this.#begin()
    let next: Next = 'next block'
    while (next !== 'page is full') next = this.#goOn(next)
    return this.#finish()
  }

  #goOn(next: Exclude<Next, 'page is full'>): Next {
    const page = this.#page
    switch (next) {
      case 'next block':
        return this.#placeNext()
      case 'next column':
        leaveColumn(page)
        enterNextColumn(page, 'full')
        return 'next block'
      case 'next column after break':
        enterNextColumn(page, 'break')
        return 'next block'
      case 'next band':
        return this.#enterNextBand()
      case 'fill again':
        page.tools.around.beginAgain(page.index)
        return this.#beginAgain()
      case 'fill columns again':
        this.#beginDrawings()
        return this.#beginAgain()
    }
  }

  /** The text may go on on a page that has some of it already. */
  #begin(): void {
    const { tools, index, cursor, columns } = this.#page
    if (!cursor.isAtTop) {
      columns.begin(cursor.top, 0)
      return
    }
    tools.builder.unsettledPages.forget(index)
    this.#beginDrawings()
    this.#beginText()
  }

  /** The text keeps clear of drawings in the page's header and footer from the start on. */
  #beginDrawings(): void {
    const { tools, index, setting } = this.#page
    const drawings = tools.paginator.getPageControl().getPageDrawings(index)
    tools.around.beginPage(index, drawings, setting.paper.paperTop)
  }

  /** Footnotes that go on from the page before take their room first. */
  #beginText(): void {
    const { cursor, columns, foot } = this.#page
    if (!cursor.space_info) return
    const taken = foot.begin(cursor.space_info.space)
    columns.begin(cursor.top, taken)
    cursor.reserve(taken)
  }

  #beginAgain(): Next {
    this.#page.cursor.returnToTop()
    this.#beginText()
    return 'next block'
  }

  /** All steps for one block. Where it begins or ends columns, only these change, and its turn comes again. */
  #placeNext(): Next {
    const page = this.#page
    const { cursor, columns } = page
    cursor.ensureContent()
    const block = cursor.dom
    // The text ends on the page, though it may reach over the page's end.
    if (!block && page.goesOnToNotedEnd) closeUp(page)
    if (!block || !cursor.space_info) return 'page is full'

    const section = page.hasBands ? undefined : findColumns(block)
    if (section !== columns.section) {
      enterColumns(page, block, section)
      return 'next block'
    }
    const place = findPlace(page, block)
    if (place.startsAgain) return 'fill again'
    const end = findPageEnd(page, block, place.down)
    page.endsAsNoted = end?.cutsBlock === true
    page.goesOnToNotedEnd = end?.cutsBlock === false
    if (page.endsAsNoted && peekRecord(block)?.node?.is('PageBreak')) closeUp(page)
    const filled = cutToFit(page, block, place, end)
    page.refused = filled.type === FillResult.NONE ? block : undefined
    if (!page.refused) settleBlock(page, filled.dom, place.down)
    return this.#findNext(block, filled)
  }

  #findNext(block: Element, { type, page_break }: FillRecord): Next {
    const page = this.#page
    const { columns, foot } = page
    if (columns.makeRoomForNotes()) return 'fill columns again'
    if (page_break) {
      const endsColumn = peekRecord(block)?.node?.attrs.endsColumn === true
      if (endsColumn && columns.hasNext) return 'next column after break'
      page.hasPageBreak = true
      return 'page is full'
    }
    if (type === FillResult.ALL) return 'next block'
    if (!columns.section) return 'next band'
    // What has no room in an empty column has none in the next one, which isn't higher.
    if (columns.hasNext && columns.hasBlocks) return 'next column'
    return !foot.goesOn && columns.grow() ? 'fill columns again' : 'next band'
  }

  /** Below the last band, what has no room goes to the next page, with what is kept with it. */
  #enterNextBand(): Next {
    const page = this.#page
    const { tools, index, cursor } = page
    if (page.endsAsNoted) closeUp(page)
    cursor.nextSpace()
    if (cursor.space_info) return 'next block'
    const leaving = page.takeRefusedBack()
    if (leaving.length > 1) page.changesNext = true
    return tools.around.endPage(index, leaving) ? 'fill again' : 'page is full'
  }

  #finish(): boolean {
    const page = this.#page
    const { cursor, foot, hasPageBreak, endsAsNoted } = page
    const element = page.tools.builder.getPageDOM(page.index)!
    // The next page may end elsewhere after one that its author ended, or saw end there.
    if (setPageNote(element, 'page_break', hasPageBreak)) page.changesNext = true
    if (setPageNote(element, 'ends_as_noted', endsAsNoted)) page.changesNext = true
    if (foot.finish()) page.changesNext = true
    this.#finishColumns(element)
    cursor.ensureContent()
    return page.changesNext || cursor.isOverflowing
  }

  #finishColumns(element: Element): void {
    const { tools, index, columns } = this.#page
    const { isUsed, lines } = columns
    const hadColumns = getPageNote(element, 'has_columns')
    setPageNote(element, 'has_columns', isUsed)
    if (!isUsed && !hadColumns) return
    const { left } = tools.paginator.getPageControl().getPageSettingPadding(index)
    drawColumnLines(tools.builder.getContainer(index), lines, left)
  }
}
