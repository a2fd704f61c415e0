/*
 * Takes text selections whose start and end both lie directly in a `HolderParagraph`; one that
 * leaves such paragraphs at either end is refused.
 */
import { MultiTextSelection } from './multi-text-selection.ts'
import type { SingleSelection } from './single-selection.ts'
import { TextSelection } from './text-selection.ts'
import { UntouchableMixin } from './untouchable-selection.ts'

/** Text that tells what belongs in an empty placeholder. */
export class MultiHolderTextSelection extends UntouchableMixin(MultiTextSelection) {
  static override checkSelectionAvailable(selection: SingleSelection): boolean {
    return (
      selection instanceof TextSelection &&
      selection.$from.parent.is('HolderParagraph') &&
      selection.$to.parent.is('HolderParagraph')
    )
  }

  get isMultiHolderTextSelection(): boolean {
    return true
  }

  /**
   * Null means that there is no place for typing, whatever the base class would find.
   */
  override getTypableSelection(): null {
    return null
  }
}
