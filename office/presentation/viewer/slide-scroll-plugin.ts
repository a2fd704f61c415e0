import { ScrollPlugin } from '#office/layout/viewer/scroll/scroll-plugin.ts'
import type { MultiSelection } from '#office/model/selection/multi-selection.ts'

export class SlideScrollPlugin extends ScrollPlugin {
  /** What holds all slides has no place of its own, and editors show selected slides in a list. */
  override isSelectionScrollable(selection: MultiSelection): boolean {
    if (selection.is('SlideContainer')) return false
    if (selection.is('Slide')) return this.pm.getMode() !== 'editor'
    return super.isSelectionScrollable(selection)
  }
}
