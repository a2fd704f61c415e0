import type { MarkSet } from '#office/model/marks/mark-set.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import { Indicator, IndicatorType } from './indicator.ts'
import { IndicatorControlType, type PendingIndicator } from './indicator-control.ts'
import type { IndicatorOptions } from './indicator-options.ts'
import { SingleIndicatorControl } from './single-indicator-control.ts'

/** Shows the view's own selection. */
export class SelectionIndicatorControl extends SingleIndicatorControl {
  readonly controlType = IndicatorControlType.SELECTION

  override bindEvents(): void {
    for (const event of ['activeMarkChange', 'selectionChange', 'draw'] as const) {
      this.control.bindEvent(this.pm, event, () => this.trigger())
    }
  }

  override initIndicator(isOverlay: boolean): Indicator {
    const { SELECTION_CURSOR, SELECTION_OVERLAY } = IndicatorType
    return Indicator.create(isOverlay ? SELECTION_OVERLAY : SELECTION_CURSOR)
  }

  /** At the view's own caret, which a viewer doesn't have, they may have been set for the next input. */
  override getCursorMarks($pos: ResolvedPos): MarkSet {
    const own = this.pm.currentSelection?.selection()
    return own?.empty && own.from === $pos.pos
      ? this.pm.getActiveMarks()
      : super.getCursorMarks($pos)
  }

  /** Options that were asked for before the next drawing add up. */
  trigger(options?: IndicatorOptions): void {
    const before = this.pending?.options
    this.request(options || before ? { options: { ...before, ...options } } : {})
  }

  /**
   * A listener that answers "beforeDrawSelection" keeps what is drawn. One that answers "drawingSelection" has drawn the
   * selection itself.
   */
  protected override drawPending({ options: given }: PendingIndicator): void {
    const view = this.pm
    const selection = view.multiSelection
    const options: IndicatorOptions = { extend_line_end: true, ...given }
    if (view.dispatchEvent('beforeDrawSelection', selection, options)) return
    this.erase()
    const isDrawn = view.dispatchEvent('drawingSelection', selection, options)
    if (!isDrawn) this.data = this.create(selection, options)
    view.dispatchEvent('drawSelection', selection, options)
    if (this.data) this._draw(this.data)
  }
}
