import type { MultiSelection } from '#office/model/selection/multi-selection.ts'
import type { EditorPlugin } from '#office/view/core/plugin-host/editor-plugin.ts'
import type { EditorView } from '#office/view/core/view/editor-view.ts'
import { IndicatorMaker } from './indicator-maker.ts'
import type { IndicatorData, IndicatorOptions } from './indicator-options.ts'

export const IndicatorControlType = { SELECTION: 0, COLLAB: 1, DROP: 2, SPELLING: 3 } as const

export type IndicatorControlType = (typeof IndicatorControlType)[keyof typeof IndicatorControlType]

/** What of a selection is shown. */
export interface BoundSelection extends Pick<IndicatorData, 'update' | 'view_page'> {
  /** absent when nothing of it is */
  readonly sel?: MultiSelection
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
export abstract class IndicatorControl extends IndicatorMaker {
  abstract readonly controlType: IndicatorControlType
  /** the plugin that has this control and binds its listeners */
  readonly control: EditorPlugin

  constructor(view: EditorView, control: EditorPlugin) {
    super(view)
    this.control = control
  }

  bindEvents(): void {}

  /** Asks for what is drawn to be drawn again. */
  onTrigger(): void {}

  /**
   * The same for what depends on the pages in view, just before `draw`. It must not ask for another flush: that would
   * come here again, and so on for ever.
   */
  update(): void {}

  draw(): void {}

  onClear(): void {}

  /** Nothing for a selection of another document. */
  create(selection: MultiSelection, options: IndicatorOptions): IndicatorData | undefined {
    return this.isCurrent(selection) ? this._create(selection, options) : undefined
  }

  protected _create(selection: MultiSelection, options: IndicatorOptions): IndicatorData {
    const { sel, ...bound } = this.boundSelection(selection) ?? {}
    const indicator = sel && this.createIndicator(sel, options)
    return { ...bound, indicator, sel: selection, options }
  }

  /** Tells whoever asked for the indicator that it is in the page. */
  protected _draw(data: IndicatorData): void {
    data.options.onDraw?.(data)
  }

  protected _clear({ indicator }: IndicatorData): void {
    indicator?.clear()
  }

  boundSelection(selection: MultiSelection): BoundSelection | undefined {
    return selection.$editor ? { sel: selection, update: false } : undefined
  }

  /** Whether it may look different now that other pages are in view. */
  canUpdate({ sel, update }: IndicatorData): boolean {
    return Boolean(update) && this.isCurrent(sel)
  }

  protected isCurrent(selection: MultiSelection): boolean {
    return selection.doc === this.pm.doc
  }
}
