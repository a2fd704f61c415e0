/*
 * Takes text selections that start directly in a `StyleParagraph` and collapses each text
 * selection before it is held, so the kind keeps carets, not stretches of text.
 */
import type { MutableSelectionOptions } from './multi-selection.ts'
import { MultiTextSelection } from './multi-text-selection.ts'
import type { SingleSelection } from './single-selection.ts'
import { TextSelection } from './text-selection.ts'
import { UntouchableMixin } from './untouchable-selection.ts'

/** Text in the previews of styles. */
export class MultiCustomTextSelection extends UntouchableMixin(MultiTextSelection) {
  static override checkSelectionAvailable(selection: SingleSelection): boolean {
    return selection instanceof TextSelection && selection.$from.parent.is('StyleParagraph')
  }

  static override filterSelections(
    selections: readonly SingleSelection[],
    options: MutableSelectionOptions,
  ): readonly SingleSelection[] {
    // Collapsing comes after the inherited filter, so that filter still judges the selections by
    // their full ranges.
    const filtered = super.filterSelections(selections, options)
    return filtered.map(selection =>
      selection instanceof TextSelection ? selection.collapse() : selection,
    )
  }

  get isMultiCustomTextSelection(): boolean {
    return true
  }
}
