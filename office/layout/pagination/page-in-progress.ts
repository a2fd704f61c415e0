import { nextSegment } from '#office/view/core/pm-element/segments.ts'
import { PageColumns } from './columns/page-columns.ts'
import type { TextAroundDrawings } from './drawings/text-around-drawings.ts'
import type { SpaceFiller } from './filling/space-filler.ts'
import type { Footnotes } from './footnotes/footnotes.ts'
import { PageFootnotes } from './footnotes/page-footnotes.ts'
import type { NotedPageEnds } from './noted-ends/noted-page-ends.ts'
import type { PageBuilder } from './page-builder.ts'
import { PageSetting } from './page-setting.ts'
import type { PaginatorPlugin } from './paginator-plugin.ts'
import type { SpaceCursor } from './space-cursor.ts'
import type { SpaceInfo } from './space-info.ts'

/** What serves one page after the other. */
export interface FillingTools {
  readonly builder: PageBuilder
  readonly paginator: PaginatorPlugin
  readonly spaceFiller: SpaceFiller
  readonly around: TextAroundDrawings
  readonly notedEnds: NotedPageEnds
  readonly footnotes: Footnotes
}

/** A page while it is being filled: first what is fixed for it, then all that changes on the way. */
export class PageInProgress {
  readonly tools: FillingTools
  readonly index: number
  readonly setting: PageSetting
  /** px that the page has for text and footnotes in all */
  readonly textHeight: number

  /**
   * Has the next block and the room for it (`space_info`), which never includes what footnotes take. In columns, that is
   * always `columns.space`.
   */
  readonly cursor: SpaceCursor
  readonly columns: PageColumns
  readonly foot: PageFootnotes
  /** the last block whose turn came, if no part of it had room. It is still to be placed. */
  refused: Element | undefined
  /** The next page has other content than before. */
  changesNext = false
  /** The author ended the page by a break. */
  hasPageBreak = false
  /** The page ends where its author saw it end: within the last block, or above it. */
  endsAsNoted = false
  /** The last block stands above such an end, whatever room the page has for it. */
  goesOnToNotedEnd = false

  /** The page's section has to be known: it tells how high the page is. */
  constructor(tools: FillingTools, cursor: SpaceCursor) {
    const { builder, paginator, footnotes, spaceFiller } = tools
    const index = cursor.space_index
    this.tools = tools
    this.index = index
    const before = index > 0 ? builder.getPageDOM(index - 1) : undefined
    const pages = paginator.getPageControl()
    this.setting = new PageSetting(pages, index, before)
    const height = pages.getPageContentHeight(index)
    this.cursor = cursor
    this.textHeight = height
    this.columns = new PageColumns(height)
    const text = builder.getContainer(index)
    this.foot = new PageFootnotes(footnotes, spaceFiller, { index, text, height })
  }

  /** Drawings that float over the page part it into bands. Such pages have no columns. */
  get hasBands(): boolean {
    return this.tools.builder.ensurePageBlocker(this.index).subpages.length > 1
  }

  /** Where the next block goes. There always is one while blocks are placed. */
  get band(): SpaceInfo {
    return this.cursor.space_info!
  }

  /** px from the top of the page's content to the next block */
  get top(): number {
    // The cursor counts what footnotes take as text above the block. The columns don't, but know nothing of bands.
    return this.hasBands ? this.cursor.top : this.columns.end
  }

  /** The refused block goes to the next column or page, with what is kept with it and their footnotes. Gives these blocks. */
  takeRefusedBack(): readonly Element[] {
    const leaving = this.refused ? this.cursor.takeKeptBack(this.refused) : []
    this.foot.leave(leaving)
    return leaving
  }

  /** Puts a block that was cut together again. Further pages lose what they had of it. */
  join(block: Element): void {
    this.noteJoined(this.tools.spaceFiller.join(block))
  }

  /** `joinedFrom` held the last segment of a block that was put together again. */
  noteJoined(joinedFrom: Element | null | undefined): void {
    if (joinedFrom)
      this.cursor.noteShortened(this.tools.paginator.findResidingPageIndex(joinedFrom))
  }

  /** The block, which may have been cut, gets other lines. */
  drawAgain(block: Element): void {
    if (nextSegment(block)) this.join(block)
    this.tools.builder.drawAgain(block)
  }
}
