/*
 * Shows a label through an indicator that is created on the first `show` and dropped when the
 * label hides, so the next `show` measures the objects anew. `show` and `hide` are arrow functions
 * because they are handed over as bare listeners.
 */
import {
  CollabCursorIndicator,
  labelDelay,
} from '#office/layout/viewer/indicators/cursor-indicators.ts'
import type { IndicatorOptions } from '#office/layout/viewer/indicators/indicator-options.ts'
import type { MultiFloatingSelection } from '#office/model/selection/multi-floating-selection.ts'
import { boundsOfObjects } from './bounds-of-objects.ts'

/** The name of a collaborator, at the corner of the objects that they have selected. */
export class ObjectLabel {
  readonly #selection: MultiFloatingSelection
  readonly #options: IndicatorOptions
  #indicator: CollabCursorIndicator | undefined

  constructor(selection: MultiFloatingSelection, options: IndicatorOptions) {
    this.#selection = selection
    this.#options = options
  }

  readonly show = (): void => {
    this.#indicator ??= this.#create()
    this.#indicator?.showLabel()
  }

  /** After a while when the pointer has left, else at once. */
  readonly hide = (event?: Event): void => {
    // A `mouseout` listener passes its event. When an outline is taken away, the handler is called
    // without one, and the label goes with it.
    if (event) this.#indicator?.delayHideLabel(labelDelay)
    else this.#indicator?.hideLabel()
  }

  clear(): void {
    this.#indicator?.clear()
    this.#indicator = undefined
  }

  #create(): CollabCursorIndicator | undefined {
    const container = this.#selection.$from().findNode('ContentContainer')
    const wrapper = container?.dom && container.type.getCursorWrapperDOM(container.dom)
    // Nothing is kept for a container that isn't drawn, so the next `show` tries again.
    if (!wrapper) return undefined
    const indicator = new CollabCursorIndicator()
    indicator.onLabelHide = () => this.clear()
    wrapper.append(indicator.addLabel({ ...this.#options, rect: boundsOfObjects(this.#selection) }))
    return indicator
  }
}
