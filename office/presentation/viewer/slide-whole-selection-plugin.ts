/*
 * Fits the selection of a whole document to slides: it tells how many elements there are to
 * select, and which slides lie at the top and bottom of the scroller's view.
 */
import type { SelectedEnds } from '#common/copying/whole-selection.ts'
import { WholeSelectionPlugin } from '#office/layout/viewer/copying/whole-selection-plugin.ts'
import { findElementAt } from '#office/layout/viewer/element-at-height.ts'
import { slideClass } from './slide-class.ts'

export class SlideWholeSelectionPlugin extends WholeSelectionPlugin {
  readonly #scroll = this.pm.getPlugin('scroll')!
  /**
   * A live collection, so slides drawn later are in it without another query.
   */
  readonly #slides = this.pm.content.getElementsByClassName(slideClass)

  protected override countElements(): number {
    // Masters and layouts are on the page, too. Without slides, there are no ends to select.
    if (this.#slides.length === 0) return 0
    return this.pm.content.getElementsByTagName('*').length
  }

  protected override findEndsInView(): SelectedEnds {
    const { top, bottom } = this.#scroll.getScrollerRect(this.#scroll.getDefaultScrollerInfo().dom)
    const slides = this.#slides
    // Needs at least one slide, since an empty collection has no element to return.
    const findSlide = (y: number) => slides[findElementAt(y, slides.length, at => slides[at]!)]!
    return [findSlide(top), findSlide(bottom)]
  }
}
