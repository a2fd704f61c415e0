import { LinePlugin } from './line.ts'

/** Lines show when their slide comes on the screen. */
export class PresentationLinePlugin extends LinePlugin {
  override bindEvents(): void {
    if (!this.pm.getPlugin('slide_view')) return
    this.bindEvent(this.pm, 'slideViewChange', () => this.scheduleHandleLineDisplay(true))
  }
}
