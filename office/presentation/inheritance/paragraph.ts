import type { Node } from '#office/model/nodes/node.ts'
import { clearInheritFlag } from '#office/model/state/inherit-flag.ts'
import { emptyObject } from '#office/model/values/empty.ts'
import type { PresentationState } from '../state/presentation-state.ts'
import type { SlideUpdates } from '../state/register-updates.ts'
import { inheritValues } from './inherited-values.ts'

/** What the types of paragraphs say about their place among the levels of a holder */
interface LeveledType {
  getInheritedLevel(node: Node): number
}

const paragraphKeys = ['text_marks_json', 'text_marks', 'css_attrs', 'indent_attrs', 'tab_attrs']

/** Paragraphs outside holders inherit nothing. */
export const heirParagraph: SlideUpdates = {
  UPDATE_START: { find_inherited_paragraph: inheritFromLevel },
  UPDATE_END: { clear_inherited_paragraph: clearInheritFlag },
}

/** Stores what the paragraph has from its level in the holder. Answers, as all updates, what has to be done about it. */
function inheritFromLevel(node: Node, state: PresentationState): number {
  const level = (node.type as typeof node.type & LeveledType).getInheritedLevel(node)
  const inherited = state.getInheritedHolderParagraphItem(level)
  return inheritValues(node, inherited?.state ?? emptyObject, paragraphKeys)
}
