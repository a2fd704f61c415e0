import type {
  NodeParent,
  NodeWalkOptions,
  TextOptions,
  TextTestOptions,
} from '../nodes/installed-members.ts'
import { isText } from '../nodes/is-text.ts'
import type { Node } from '../nodes/node.ts'
import { InlineType } from '../schema/inline-types.ts'
import { isListBlockType } from './list-block.ts'
import { visitNodesInside } from './walk-nodes.ts'

const textWalk: NodeWalkOptions = { skipInlineContent: true, overrideRoot: true }

/** The text of an inline node as far as it lies in the range. */
function inlineText(node: Node, pos: number, from: number, to: number): string {
  if (isText(node)) return node.text.slice(Math.max(from - pos, 0), to - pos)
  return node.type instanceof InlineType ? node.type.getAltText(node) : ''
}

/** The plain text of a range, as search, the clipboard and comments want it. */
export function textBetween(
  container: NodeParent,
  from: number,
  to: number,
  options: TextOptions,
): string {
  if (from === to) return ''
  const { blockSeparator = '', prependListItem, forceSeparateBlock, keepInlineSize } = options
  const { inlineSeparator, endOfLine, tabText } = replacements(options)
  let text = ''
  let isFirstBlock = true
  let isAtBlockStart = true

  const addInline = (node: Node, pos: number) => {
    // Breaks and tabs are nodes of their own, so there is one at most.
    const found = inlineText(node, pos, from, to)
      .replace('\n', () => endOfLine)
      .replace('\t', () => tabText)
    const added = found || inlineSeparator.repeat(keepInlineSize ? node.nodeSize : 1)
    if (!added) return
    text += added
    isAtBlockStart = false
  }

  const startBlock = (node: Node, pos: number) => {
    if (isFirstBlock) {
      isFirstBlock = false
    } else if (!isAtBlockStart || forceSeparateBlock) {
      text += blockSeparator
      isAtBlockStart = true
    }
    const marker = prependListItem && pos >= from ? listMarker(node, prependListItem) : ''
    if (!marker) return
    text += marker
    isAtBlockStart = false
  }

  const visit = (node: Node, pos: number) => {
    if (node.isInline) addInline(node, pos)
    else if (node.isTextblock) startBlock(node, pos)
  }
  visitNodesInside(container, from, to, visit, textWalk)
  return text
}

/** What stands before the text of a list paragraph; empty for others. */
function listMarker(node: Node, options: NonNullable<TextOptions['prependListItem']>): string {
  const { type } = node
  if (!isListBlockType(type) || !type.isValidListBlock(node)) return ''
  const { listItemIndentText: indent = '\t' } = typeof options === 'object' ? options : {}
  const level = node.getAttrValue<number>('listLevel') ?? 0
  return `${indent.repeat(level)}${type.getListText(node)}\t`
}

function replacements(options: TextOptions) {
  const { inlineSeparator = '', endOfLine = '\n', tabText = '\t' } = options
  if (!options.keepInlineSize) return { inlineSeparator, endOfLine, tabText }
  return {
    inlineSeparator: inlineSeparator.charAt(0) || ' ',
    endOfLine: endOfLine.length === 1 ? endOfLine : '\n',
    tabText: tabText.length === 1 ? tabText : '\t',
  }
}

export function containsTextBetween(
  container: NodeParent,
  from: number,
  to: number,
  options: TextTestOptions,
): boolean {
  if (from === to) return false
  const { includeBlockSeparator, includeInlineObject, ignoreWhiteSpace } = options
  let isFirstBlock = true
  const visit = (node: Node, pos: number) => {
    if (node.isInline) {
      const text = inlineText(node, pos, from, to)
      if (text) return !ignoreWhiteSpace || text.trim() !== ''
      return includeInlineObject === true
    }
    if (!node.isTextblock) return undefined
    if (!isFirstBlock && includeBlockSeparator) return true
    isFirstBlock = false
    return undefined
  }
  return visitNodesInside(container, from, to, visit, textWalk) === true
}
