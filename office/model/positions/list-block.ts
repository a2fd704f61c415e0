import type { Node } from '../nodes/node.ts'
import type { NodeType } from '../schema/node-type.ts'

/** What types of list paragraphs can do in addition to other types. */
export interface ListBlockType extends NodeType {
  /** the names of the attributes that make a paragraph a list item */
  readonly listAttrsList: readonly string[]
  /** Whether the paragraph really stands in a list. */
  isValidListBlock(node: Node): boolean
  /** The number or bullet before the text. */
  getListText(node: Node): string
  /**
   * The type that draws list elements around copied list paragraphs. Documents have no nodes of it: their lists are plain
   * paragraphs.
   */
  getPseudoListType(): NodeType
}

export function isListBlockType(type: NodeType): type is ListBlockType {
  return type.is('ListBlock')
}
