/*
 * Keeps one caret per collaborator in two maps: what is drawn, and what waits to be drawn.
 * `trigger` puts a selection among the waiting ones and asks the view for an operation, and
 * `update` adds drawn carets that can be renewed. `draw` then empties the waiting map and replaces
 * the carets one by one.
 */
import type { MultiSelection } from '#office/model/selection/multi-selection.ts'
import { collapseToCaret } from './collapse-to-caret.ts'
import { CollabCursorIndicator } from './cursor-indicators.ts'
import { Indicator, IndicatorType } from './indicator.ts'
import {
  type BoundSelection,
  IndicatorControl,
  IndicatorControlType,
  type PendingIndicator,
} from './indicator-control.ts'
import type { IndicatorData, IndicatorOptions } from './indicator-options.ts'

type CollabId = string | number

/** Shows the carets of all who edit the document together. */
export class CollabIndicatorControl extends IndicatorControl {
  readonly controlType = IndicatorControlType.COLLAB
  readonly #data = new Map<CollabId, IndicatorData>()
  readonly #pending = new Map<CollabId, Required<PendingIndicator>>()

  override initIndicator(): Indicator {
    return Indicator.create(IndicatorType.COLLAB_CURSOR)
  }

  override boundSelection(selection: MultiSelection): BoundSelection | undefined {
    return collapseToCaret(selection)
  }

  getIndicatorData(id: CollabId): IndicatorData | undefined {
    return this.#data.get(id)
  }

  getIndicator(id: CollabId): CollabCursorIndicator | undefined {
    const indicator = this.#data.get(id)?.indicator
    return indicator instanceof CollabCursorIndicator ? indicator : undefined
  }

  trigger(id: CollabId, sel: MultiSelection, options: IndicatorOptions = {}): void {
    // A second call for the same id before the next draw replaces the first, so only the latest
    // selection is shown.
    this.#pending.set(id, { sel, options })
    this.pm.ensureOperation()
  }

  override onTrigger(): void {
    for (const [id, { sel, options }] of this.#data) {
      // A waiting selection is newer than the drawn one and must not be overwritten by it.
      if (!this.#pending.has(id) && this.isCurrent(sel)) this.trigger(id, sel, options)
    }
  }

  override update(): void {
    for (const [id, data] of this.#data) {
      if (!this.#pending.has(id) && this.canUpdate(data)) this.#pending.set(id, data)
    }
  }

  override draw(): void {
    const pending = [...this.#pending]
    // Emptied before drawing, so that what is triggered meanwhile stays for the next draw.
    this.#pending.clear()
    for (const [id, { sel, options }] of pending) this.#drawOne(id, sel, options)
  }

  #drawOne(id: CollabId, selection: MultiSelection, options: IndicatorOptions): void {
    const old = this.getIndicator(id)
    const data = this.create(selection, options)
    // Before the old one is cleared, which ends the time for which its name still shows.
    if (old && data?.indicator instanceof CollabCursorIndicator) data.indicator.syncLabelState(old)
    // Runs even if no new indicator could be created, so that a stale caret doesn't stay behind.
    this.#erase(id)
    if (!data) return
    this.#data.set(id, data)
    this._draw(data)
  }

  clear(id: CollabId): void {
    this.#erase(id)
    // Otherwise the next draw would bring the caret back.
    this.#pending.delete(id)
  }

  /** Removes what is drawn, and keeps what is pending: `onDraw` of another one may have asked for it. */
  #erase(id: CollabId): void {
    const data = this.#data.get(id)
    if (data) this._clear(data)
    this.#data.delete(id)
  }

  override onClear(): void {
    // The ids are copied first, as `clear` deletes from both maps; clearing an id twice does no
    // harm.
    for (const id of [...this.#data.keys(), ...this.#pending.keys()]) this.clear(id)
  }

  show(id: CollabId): void {
    this.getIndicator(id)?.show()
  }

  hide(id: CollabId): void {
    this.getIndicator(id)?.hide()
  }

  showLabel(id: CollabId): void {
    this.getIndicator(id)?.showLabel()
  }

  hideLabel(id: CollabId): void {
    this.getIndicator(id)?.hideLabel()
  }

  delayHideLabel(id: CollabId, ms: number): void {
    this.getIndicator(id)?.delayHideLabel(ms)
  }
}
