/*
 * Keeps one mark in two states: `pending` is what was asked for, `data` what is drawn. A request
 * waits for the next `draw`, which hands it to `drawPending` of the subclass. What is drawn can
 * itself be asked for again, but never in place of a newer request.
 */
import type { Indicator } from './indicator.ts'
import { IndicatorControl, type PendingIndicator } from './indicator-control.ts'
import type { IndicatorData } from './indicator-options.ts'

/** A control with a single indicator. */
export abstract class SingleIndicatorControl extends IndicatorControl {
  protected data: IndicatorData | undefined
  protected pending: PendingIndicator | undefined

  protected abstract drawPending(pending: PendingIndicator): void

  getIndicatorData(): IndicatorData | undefined {
    return this.data
  }

  getIndicator(): Indicator | undefined {
    return this.data?.indicator
  }

  protected request(pending: PendingIndicator): void {
    this.pending = pending
    this.pm.ensureOperation()
  }

  override onTrigger(): void {
    const { data, pending } = this
    if (data && !pending && this.isCurrent(data.sel)) this.request(data)
  }

  override update(): void {
    const { data, pending } = this
    if (data && !pending && this.canUpdate(data)) this.pending = data
  }

  override draw(): void {
    const { pending } = this
    // Emptied before the drawing, so that what a listener asks for meanwhile stays for the next
    // one.
    this.pending = undefined
    if (pending) this.drawPending(pending)
  }

  show(): void {
    this.getIndicator()?.show()
  }

  hide(): void {
    this.getIndicator()?.hide()
  }

  /**
   * Unlike `erase`, this also drops the request that waits, or the mark would come back with the
   * next drawing.
   */
  clear(): void {
    this.erase()
    this.pending = undefined
  }

  /** Removes what is drawn, and keeps what is pending: a listener may have asked for it meanwhile. */
  protected erase(): void {
    if (this.data) this._clear(this.data)
    this.data = undefined
  }

  override onClear(): void {
    this.clear()
  }
}
