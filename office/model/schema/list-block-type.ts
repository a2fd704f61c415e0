import { own } from '#common/own.ts'
import type { Node } from '../nodes/node.ts'
import type { NodeType } from './node-type.ts'

/** What types of list paragraphs can do in addition to other types. */
export interface ListBlockType extends NodeType {
  /** the names of the attributes that make a paragraph a list item */
  readonly listAttrsList: readonly string[]
  /** px on each side of a marker's text */
  readonly listItemPadding: number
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

/** Null for what is in no list. */
export function listIdOf(node: Node): string | null {
  if (!isListBlockType(node.type)) return null
  const id = own(node.attrs, 'listId')
  return typeof id === 'string' ? id : null
}

/** 0 for what can't be in a list. */
export function listItemPaddingOf({ type }: Node): number {
  return isListBlockType(type) ? type.listItemPadding : 0
}

/** 0 for the outermost level. */
export function listLevelOf(node: Node): number {
  return node.getAttrValue<number>('listLevel') ?? 0
}
