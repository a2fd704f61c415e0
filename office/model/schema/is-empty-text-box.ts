import type { Node } from '../nodes/node.ts'
import { isListBlockType } from './list-block-type.ts'

/** positions: both ends of the text box and of one empty paragraph */
const emptySize = 4

/**
 * Whether a text box has nothing to point at: it must not keep the pointer from the drawing then. An empty item of a list
 * still has its number.
 */
export function isEmptyTextBox({ nodeSize, firstChild }: Node): boolean {
  if (nodeSize > emptySize) return false
  const type = firstChild?.type
  return !(type && isListBlockType(type) && type.isValidListBlock(firstChild))
}
