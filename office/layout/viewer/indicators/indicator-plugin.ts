/*
 * Owns the controls that draw indicators and decides when they do. In an editor, each flush of the
 * view queues a drawing: if the page is up to date by then, the controls first update what depends
 * on the pages in view, then draw, and an event tells listeners that it is done. If it isn't,
 * another flush is asked for, which leads back here. The spelling control stands apart from this
 * cycle and makes its indicators on request.
 */
import type { MultiSelection } from '#office/model/selection/multi-selection.ts'
import { EditorPlugin } from '#office/view/core/plugin-host/editor-plugin.ts'
import type { PluginName } from '#office/view/core/plugin-host/view-plugins.ts'
import type { EditorView } from '#office/view/core/view/editor-view.ts'
import { indicatorClass } from './class-names.ts'
import { CollabIndicatorControl } from './collab-control.ts'
import { DropIndicatorControl } from './drop-control.ts'
import type { Indicator } from './indicator.ts'
import type { IndicatorControl } from './indicator-control.ts'
import type { IndicatorOptions } from './indicator-options.ts'
import { SelectionIndicatorControl } from './selection-control.ts'
import { SpellingIndicatorControl } from './spelling-control.ts'
// These register the classes that controls have `Indicator.create` make.
import './cursor-indicators.ts'
import './overlay-indicators.ts'
import './indicators.css'

/**
 * Adds the name `indicator` to the typed list of the view's plugins; nothing of it exists at run
 * time.
 */
declare module '#office/view/core/plugin-host/view-plugins.ts' {
  interface ViewPlugins {
    readonly indicator: IndicatorPlugin
  }
}

/**
 * Marks selections with elements over the content. An editor's are drawn after each flush. A viewer shows
 * none, but has its highlights made here.
 */
export class IndicatorPlugin extends EditorPlugin {
  static override readonly pluginName = 'indicator'
  static override readonly pluginDependency: readonly PluginName[] = ['hidden_region', 'draw']

  readonly #selection: SelectionIndicatorControl
  readonly #collab: CollabIndicatorControl
  readonly #drop: DropIndicatorControl
  readonly #spelling: SpellingIndicatorControl
  /**
   * Once set, it stays so for the life of the plugin.
   */
  #followsPages = false

  constructor(view: EditorView, options: object) {
    super(view, options)
    // The selection control has to be first, because `createDropControl` hands it on. An override
    // of these methods runs before the fields of its own class are set.
    this.#selection = this.createSelectionControl()
    this.#collab = this.createCollabControl()
    this.#drop = this.createDropControl()
    this.#spelling = this.createSpellingControl()
  }

  protected createSelectionControl(): SelectionIndicatorControl {
    return new SelectionIndicatorControl(this.pm, this)
  }

  protected createCollabControl(): CollabIndicatorControl {
    return new CollabIndicatorControl(this.pm, this)
  }

  protected createDropControl(): DropIndicatorControl {
    return new DropIndicatorControl(this.pm, this, this.#selection)
  }

  protected createSpellingControl(): SpellingIndicatorControl {
    return new SpellingIndicatorControl(this.pm, this)
  }

  override bindEvents(): void {
    if (this.pm.getMode() !== 'editor') return
    this.#selection.bindEvents()
    // The microtask lets the code that dispatched the event finish first. The document may have
    // changed by the time it runs, which is why `#drawAfterFlush` checks again.
    this.bindEvent(this.pm, 'flush', () => queueMicrotask(() => this.#drawAfterFlush()))
  }

  #drawAfterFlush(): void {
    if (this.pm.isViewSync()) this.drawIndicator()
    else this.pm.ensureFlush({ skipCurrentFlush: true })
  }

  override destroy(): void {
    super.destroy()
    // The spelling control isn't among the drawn ones and has to be added here to be cleared.
    for (const control of [...this.drawnControls, this.#spelling]) control.onClear()
  }

  /**
   * The order counts: the drop control hides the own selection in its `draw`, which must come
   * after the selection control has drawn it.
   */
  protected get drawnControls(): readonly IndicatorControl[] {
    return [this.#selection, this.#collab, this.#drop]
  }

  getSelectionControl(): SelectionIndicatorControl {
    return this.#selection
  }

  getCollabControl(): CollabIndicatorControl {
    return this.#collab
  }

  getDropControl(): DropIndicatorControl {
    return this.#drop
  }

  getSpellingControl(): SpellingIndicatorControl {
    return this.#spelling
  }

  /**
   * From now on, what depends on the pages in view is looked at again with each drawing. Unless `ensuresOperation` is
   * false, the view is also made to draw.
   */
  triggerUpdateIndicator(ensuresOperation = true): void {
    // With `ensuresOperation` false, the check waits for whatever drawing comes next.
    this.#followsPages = true
    if (ensuresOperation) this.pm.ensureOperation()
  }

  drawIndicator(): void {
    // All updates come before the first `draw`, so what they ask for can still be drawn in this
    // same round.
    if (this.#followsPages) for (const control of this.drawnControls) control.update()
    for (const control of this.drawnControls) control.draw()
    this.pm.dispatchEvent('drawIndicator')
  }

  clearIndicators(element: Element): void {
    // Takes the elements out of the page only; the controls keep their data and are not told.
    for (const indicator of element.querySelectorAll(`.${indicatorClass}`)) indicator.remove()
  }

  createSpelling(selection: MultiSelection, options: IndicatorOptions = {}): Indicator | undefined {
    // Goes past `create`, so a selection of another document isn't sorted out here. The plugin
    // keeps no hold of the result, and clearing it is up to the caller.
    return this.#spelling.createIndicator(selection, options)
  }
}
