import { htmlOf, linkBlocks } from './block-list.ts'
import { deserializeMark } from './block-mark.ts'
import { Block, Empty } from './blocks.ts'
import type { Grammar } from './grammar.ts'
import { parseTokens, type QueryToken, shouldQuote, toTextDecode } from './tokenizer.ts'

/** One block in a form that a host can store */
export interface BrieflyBlock {
  readonly type: string
  readonly value: unknown
}

/**
 * Reads the blocks of a query from where they stand: the editable area, or a stored query. It can be used
 * as it is: "abstract" is only part of the name that hosts know.
 */
export class AbstractBlockFactory {
  readonly grammar: Grammar

  constructor(grammar: Grammar) {
    this.grammar = grammar
  }

  /** A token without its quotes, and whether it had any: hosts know it by this name. */
  shouldQuote(text: string): QueryToken {
    return shouldQuote(text)
  }

  parseTokens(text: string): QueryToken[] {
    return parseTokens(text)
  }

  /** `parseTokens` for a text out of the area, to which browsers add blanks and line breaks of their own. */
  toTokens(text: string): QueryToken[] {
    return parseTokens(toTextDecode(text))
  }

  toTokensByElement(element: Element): QueryToken[] {
    const tokens = this.toTokens(element.textContent ?? '')
    const mark = deserializeMark(element.getAttribute('data-serialize') ?? '')
    if (!mark) return tokens
    const value = readValue(mark.value)
    const marked = shouldQuote(mark.text ?? '').text
    // What has been typed into the element since isn't what the value stands for.
    return tokens.map(token => (token.text === marked ? { ...token, value } : token))
  }

  createTokens(root: Element): QueryToken[] {
    return [...root.childNodes].flatMap(node =>
      node instanceof Element
        ? this.toTokensByElement(node)
        : this.toTokens(node.textContent ?? ''),
    )
  }

  generateBlocksByTokens(tokens: readonly QueryToken[]): Block[] {
    const blocks = tokens.map(({ text, withQuote, value }) =>
      text.trim() ? Object.assign(new Block(text), { withQuote, value }) : new Empty(text),
    )
    return linkBlocks(blocks)
  }

  createBlocks(root: Element): Block[] {
    return this.grammar.transformBlocks(this.generateBlocksByTokens(this.createTokens(root)))
  }

  createBlocksByBrieflyBlocks(briefs: readonly BrieflyBlock[]): Block[] {
    let previous: Block | undefined
    const blocks = briefs.map(brief => {
      const block = this.#createByBrief(brief, previous)
      block.withQuote = block.shouldHaveQuote()
      if (!(block instanceof Empty)) previous = block
      return block
    })
    return linkBlocks(blocks)
  }

  #createByBrief({ type, value }: BrieflyBlock, previous: Block | undefined): Block {
    const { grammar } = this
    if (type === 'empty') return grammar.transformEmpty()
    if (type === 'bracket') return grammar.transformBracket(String(value))
    if (type === 'conjunction') return grammar.transformConjunction(String(value))
    if (type === 'category') return grammar.transformCategory(value)
    if (type === 'operator' && previous) return grammar.transformOperator(value, previous)
    if (type === 'value' && previous) return grammar.transformValue(value, previous)
    return grammar.transformBlock(String(value))
  }

  toHtml(blocks: readonly Block[]): string {
    return htmlOf(blocks)
  }

  /** Hosts expect the text also in place of the values 0 and false; `isMeant` finds their options by it. */
  toBrieflyBlocks(blocks: readonly Block[]): BrieflyBlock[] {
    return blocks.map(({ type, value, text }) => ({ type, value: value || text || '' }))
  }
}

/** A mark carries lists as their JSON text, and hosts may store records like that. */
function readValue(value: unknown): unknown {
  if (typeof value !== 'string') return value
  try {
    const parsed: unknown = JSON.parse(value)
    return typeof parsed === 'object' && parsed !== null ? parsed : value
  } catch {
    return value
  }
}
