import type { Node } from '#office/model/nodes/node.ts'
import { clearInheritFlag } from '#office/model/state/inherit-flag.ts'
import { StateUpdater } from '#office/model/state/state-updater.ts'
import { emptyArray } from '#office/model/values/empty.ts'
import { TextBlockNode } from '../floating/box-nodes.ts'
import type { PresentationState } from '../state/presentation-state.ts'
import type { SlideUpdates } from '../state/register-updates.ts'
import { inheritedSource, inheritValues } from './inherited-values.ts'

// A holder inherits from another one: where its text stands, its lists, and how each of their levels looks.

const textBlockKeys = ['vertical_align', 'padding', 'placeholderText', 'ol_configs', 'ul_configs']

export class HolderTextBlockNode extends TextBlockNode {
  /** The paragraphs that say how the list levels of heirs look, in order. */
  getHolderParagraphNodes(): readonly Node[] {
    return this.getContent()
  }
}

/**
 * Of holders on layouts and slides, which inherit. These updates have to run before "set_list_info", which works out the
 * lists of the text from what they find: `holder-text-blocks.ts` sees to that.
 */
export const heirTextBlock: SlideUpdates = {
  UPDATE_START: { find_inherited_holder_text_block: findInheritedTextBlock },
  UPDATE_END: { clear_inherited_holder_text_block: clearInheritedTextBlock },
}

/** Of holders on masters and layouts, which others inherit from. */
export const sourceTextBlock: SlideUpdates = {
  INHERITED_START: { find_inherit_holder_text_block: markHeirs },
  INHERITED_END: {
    clear_inherit_holder_text_block: (_node, state) => state.setInheritHolderTextBlock(),
  },
}

function findInheritedTextBlock(node: Node, state: PresentationState): number {
  const textBlock = state.getInheritedHolderShape()?.child(0)
  state.setInheritedHolderTextBlock(textBlock)
  state.setInheritedHolderParagraphArr(
    (textBlock as HolderTextBlockNode | undefined)?.getHolderParagraphNodes(),
  )
  return inheritValues(node, inheritedSource(node, textBlock), textBlockKeys)
}

function clearInheritedTextBlock(node: Node, state: PresentationState): void {
  state.setInheritedHolderTextBlock()
  state.setInheritedHolderParagraphArr()
  clearInheritFlag(node)
}

/** Marks the heirs even if only a paragraph has changed, because paragraphs inherit by level. */
function markHeirs(_node: Node, state: PresentationState): number {
  const heirs = (state.getInheritHolderShape() ?? emptyArray).map(shape => shape.child(0))
  state.setInheritHolderTextBlock(heirs)
  return StateUpdater.markInheritNodesPath(heirs)
}
