/*
 * Draws a caret where a drop would land and keeps the own selection out of sight meanwhile.
 * `trigger` notes the wish, `drawPending` replaces the old caret with the new one, and `clear`
 * brings the own selection back. The control behind `ownSelection` goes on drawing by itself, so
 * the hiding is repeated with each `draw` for as long as there is a caret.
 */
import type { MultiSelection } from '#office/model/selection/multi-selection.ts'
import type { EditorPlugin } from '#office/view/core/plugin-host/editor-plugin.ts'
import type { EditorView } from '#office/view/core/view/editor-view.ts'
import { collapseToCaret } from './collapse-to-caret.ts'
import { Indicator, IndicatorType } from './indicator.ts'
import {
  type BoundSelection,
  IndicatorControlType,
  type PendingIndicator,
} from './indicator-control.ts'
import type { IndicatorOptions } from './indicator-options.ts'
import { SingleIndicatorControl } from './single-indicator-control.ts'

/** What gives way while something is dragged. */
interface OwnSelection {
  show(): void
  hide(): void
}

/** Shows where something that is dragged would land. */
export class DropIndicatorControl extends SingleIndicatorControl {
  readonly controlType = IndicatorControlType.DROP
  readonly #ownSelection: OwnSelection

  constructor(view: EditorView, control: EditorPlugin, ownSelection: OwnSelection) {
    super(view, control)
    this.#ownSelection = ownSelection
  }

  override initIndicator(): Indicator {
    return Indicator.create(IndicatorType.DROP_CURSOR)
  }

  override boundSelection(selection: MultiSelection): BoundSelection | undefined {
    return collapseToCaret(selection)
  }

  trigger(sel: MultiSelection, options: IndicatorOptions = {}): void {
    this.request({ sel, options })
  }

  /** Hides the own selection again, which is drawn anew whenever somebody changes the document. */
  override draw(): void {
    super.draw()
    if (this.data) this.#ownSelection.hide()
  }

  protected override drawPending({ sel, options = {} }: PendingIndicator): void {
    this.erase()
    this.#ownSelection.hide()
    // `create` gives nothing for a selection of another document. Then `onDraw` isn't called
    // either, though the own selection has been hidden all the same.
    this.data = sel && this.create(sel, options)
    if (this.data) this._draw(this.data)
  }

  override clear(keepsSelectionHidden = false): void {
    super.clear()
    // A caller that passes true has to see to it that the own selection comes back.
    if (!keepsSelectionHidden) this.#ownSelection.show()
  }
}
