import type { MultiSelection } from '#office/model/selection/multi-selection.ts'
import type { EditorPlugin } from '#office/view/core/plugin-host/editor-plugin.ts'
import type { EditorView } from '#office/view/core/view/editor-view.ts'
import type { PageRange } from '#office/view/plugins/page-range.ts'
import type { Indicator } from './indicator.ts'
import type { IndicatorData, IndicatorOptions } from './indicator-options.ts'
import { SelectionIndicators } from './selection-indicators.ts'

export const IndicatorControlType = { SELECTION: 0, COLLAB: 1, DROP: 2, SPELLING: 3 } as const

export type IndicatorControlType = (typeof IndicatorControlType)[keyof typeof IndicatorControlType]

/** What of a selection is shown. */
export interface BoundSelection {
  readonly sel?: MultiSelection
  readonly update?: boolean
  readonly view_page?: PageRange
}

/** The view is asked to draw it with the next flush. */
export interface PendingIndicator {
  readonly sel?: MultiSelection
  readonly options?: IndicatorOptions
}

/**
 * Draws one kind of indicators. Whoever wants one triggers it, which only notes what is wanted; the plugin has
 * all controls draw after the flush, when the document is on the screen.
 */
export abstract class IndicatorControl extends SelectionIndicators {
  abstract readonly controlType: IndicatorControlType
  readonly control: EditorPlugin

  constructor(pm: EditorView, control: EditorPlugin) {
    super(pm)
    this.control = control
  }

  bindEvents(): void {}

  /** Draws again what stands there. */
  onTrigger(): void {}

  /** The same for what depends on the pages in view. */
  update(): void {}

  draw(): void {}

  onClear(): void {}

  create(selection: MultiSelection, options: IndicatorOptions): IndicatorData | undefined {
    if (selection.doc !== this.pm.doc) return undefined
    const { sel, ...bound } = this.boundSelection(selection) ?? {}
    const indicator = sel && this.createIndicator(sel, options)
    return { ...bound, indicator, sel: selection, options }
  }

  boundSelection(selection: MultiSelection): BoundSelection | undefined {
    return selection.$editor ? { sel: selection, update: false } : undefined
  }

  canUpdate({ sel, update }: IndicatorData): boolean {
    return Boolean(update) && this.isCurrent(sel)
  }

  protected isCurrent(selection: MultiSelection): boolean {
    return selection.doc === this.pm.doc
  }
}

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
    if (data && !pending && this.canUpdate(data)) this.request(data)
  }

  override draw(): void {
    const { pending } = this
    this.pending = undefined
    if (pending) this.drawPending(pending)
  }

  show(): void {
    this.getIndicator()?.show()
  }

  hide(): void {
    this.getIndicator()?.hide()
  }

  clear(): void {
    this.getIndicator()?.clear()
    this.data = undefined
    this.pending = undefined
  }

  override onClear(): void {
    this.clear()
  }
}
