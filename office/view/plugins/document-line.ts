import { LinePlugin } from './line.ts'
import { covers, type PageRange } from './page-range.ts'

/** Lines show when their page comes on the screen. */
export class DocumentLinePlugin extends LinePlugin {
  override bindEvents(): void {
    if (!this.pm.getPlugin('page_display')) return
    this.bindEvent(this.pm, 'pageViewChange', this.onPageViewChange, this)
  }

  onPageViewChange(view: PageRange, old: PageRange): void {
    if (!covers(old, view)) this.scheduleHandleLineDisplay(true)
  }
}
