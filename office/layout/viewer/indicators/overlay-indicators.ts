/*
 * Marks that cover an area with one box for each rectangle, either plain for the selection or
 * filled with a pattern for spelling. Loading the module registers both classes, without which
 * `Indicator.create` throws for their types.
 */
import { type AddOptions, createFilledSvg, Indicator, IndicatorType } from './indicator.ts'
import type { IndicatorOptions } from './indicator-options.ts'

/**
 * The fill below and the pattern that the spelling control renders meet by this id.
 */
export const spellingPatternId = 'DocEngine-indicator-overlay-spelling-style-pattern'

export class OverlayIndicator extends Indicator {
  static override readonly indicatorType = 'overlay'

  protected override create(_options: IndicatorOptions): HTMLElement {
    return this.createElement()
  }

  /**
   * Sets all four values, as the element may be a reused one with an old place. From `left` 10 to
   * `right` 50 gives a width of 40px.
   */
  protected override setup({ style }: HTMLElement, { rect }: AddOptions): void {
    style.left = `${rect.left}px`
    style.top = `${rect.top}px`
    style.width = `${rect.right - rect.left}px`
    style.height = `${rect.bottom - rect.top}px`
  }
}

export class SelectionOverlayIndicator extends OverlayIndicator {
  static override readonly indicatorName = 'selection'
}

export class SpellingOverlayIndicator extends OverlayIndicator {
  static override readonly indicatorName = 'spelling'

  protected override create(): HTMLElement {
    const element = this.createElement()
    element.append(createFilledSvg(this.className, `url(#${spellingPatternId})`))
    return element
  }
}

Indicator.register(IndicatorType.SELECTION_OVERLAY, SelectionOverlayIndicator)
Indicator.register(IndicatorType.SPELLING_OVERLAY, SpellingOverlayIndicator)
