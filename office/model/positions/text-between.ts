import type {
  NodeParent,
  NodeWalkOptions,
  TextOptions,
  TextTestOptions,
} from '../nodes/installed-members.ts'
import { isText } from '../nodes/is-text.ts'
import type { Node } from '../nodes/node.ts'
import { InlineType } from '../schema/inline-types.ts'
import { isListBlockType, listLevelOf } from '../schema/list-block-type.ts'
import { visitNodesInside } from './walk-nodes.ts'

const textWalk: NodeWalkOptions = { skipInlineContent: true, overrideRoot: true }

/** The text of an inline node as far as it lies in the range. */
function inlineText(node: Node, pos: number, from: number, to: number): string {
  if (isText(node)) return node.text.slice(Math.max(from - pos, 0), to - pos)
  return node.type instanceof InlineType ? node.type.getAltText(node) : ''
}

/** Puts a text together while the nodes of a range are visited. */
class TextWriter {
  text = ''
  readonly #options: TextOptions
  readonly #replacements: Replacements
  #isFirstBlock = true
  #isAtBlockStart = true

  constructor(options: TextOptions) {
    this.#options = options
    this.#replacements = replacementsFor(options)
  }

  add(text: string): void {
    if (!text) return
    this.text += text
    this.#isAtBlockStart = false
  }

  /** `text` is the part of the node's text that lies in the range. */
  addInline(node: Node, text: string): void {
    const { inlineSeparator, endOfLine, tabText } = this.#replacements
    const { keepInlineSize } = this.#options
    // An equation is a single position, but its text has many characters.
    const isTextKept = !keepInlineSize || node.isText || text.length === node.nodeSize
    // Breaks and tabs are nodes of their own, so there is one at most.
    const replaced = text.replace('\n', () => endOfLine).replace('\t', () => tabText)
    if (isTextKept && replaced) this.add(replaced)
    else this.add(inlineSeparator.repeat(keepInlineSize ? node.nodeSize : 1))
  }

  startBlock(): void {
    if (this.#isFirstBlock) {
      this.#isFirstBlock = false
    } else if (!this.#isAtBlockStart || this.#options.forceSeparateBlock) {
      this.text += this.#options.blockSeparator ?? ''
      this.#isAtBlockStart = true
    }
  }
}

/** The plain text of a range, as search, the clipboard and comments want it. */
export function textBetween(
  container: NodeParent,
  from: number,
  to: number,
  options: TextOptions,
): string {
  if (from === to) return ''
  const { prependListItem } = options
  const writer = new TextWriter(options)
  const visit = (node: Node, pos: number) => {
    if (node.isInline) {
      writer.addInline(node, inlineText(node, pos, from, to))
    } else if (node.isTextblock) {
      writer.startBlock()
      if (prependListItem && pos >= from) writer.add(listMarker(node, prependListItem))
    }
  }
  visitNodesInside(container, from, to, visit, textWalk)
  return writer.text
}

/** What stands before the text of a list paragraph; empty for others. */
function listMarker(node: Node, options: NonNullable<TextOptions['prependListItem']>): string {
  const { type } = node
  if (!isListBlockType(type) || !type.isValidListBlock(node)) return ''
  const { listItemIndentText: indent = '\t' } = typeof options === 'object' ? options : {}
  return `${indent.repeat(listLevelOf(node))}${type.getListText(node)}\t`
}

/** What stands for nodes without text, and for breaks and tabs. */
interface Replacements {
  readonly inlineSeparator: string
  readonly endOfLine: string
  readonly tabText: string
}

function replacementsFor(options: TextOptions): Replacements {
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
