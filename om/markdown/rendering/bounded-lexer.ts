import { Lexer, type Token, type TokensList } from 'marked'
import { BoundedTableRule } from './bounded-table-rule.ts'
import { withoutFootnotes } from './footnotes.ts'
import { UnspacedClosingRule, withUnspacedLetters } from './unspaced-emphasis.ts'

/** No text that is meant to be read goes deeper, and the lexer follows each level by recursion. */
const deepestLevel = 50

/** The part of the parser's rules for links that allows brackets in their words, as in `[see [1]](#notes)`. */
const innerBrackets = String.raw`\[(?:\\[\s\S]|[^\[\]\\])*\]`

/** Allows brackets within those brackets, too, as in `[write(text[, start[, end[, callback]]])](#write)`. */
const withDeeperBrackets = ({ source, flags }: RegExp): RegExp =>
  new RegExp(
    source.replace(innerBrackets, innerBrackets.replace('(?:', `(?:${innerBrackets}|`)),
    flags,
  )

/** Punctuation of Chinese and Japanese. An address without marks around it ends there. */
const wideSigns = '、。，；：！？（）【】《》〈〉「」『』“”…'

/**
 * Leaves what is nested deeper than `deepestLevel` as it is typed, and reads some marks as people write them. Only the
 * tokenizer's rules are replaced: with methods of our own the lexer leaves out its shortcuts, and a few thousand lines
 * would take it minutes. They are changed by their text: where a new version of the parser words one differently, nothing
 * is replaced, and the tests of what it was changed for fail.
 */
export class BoundedLexer extends Lexer {
  #level = 0

  constructor() {
    super({ gfm: true })
    const { rules } = this.tokenizer
    const table = new BoundedTableRule(rules.block.table)
    const block = { ...rules.block, table, def: withoutFootnotes(rules.block.def) }
    const inline = {
      ...rules.inline,
      link: withDeeperBrackets(rules.inline.link),
      reflink: withDeeperBrackets(rules.inline.reflink),
      punctuation: withUnspacedLetters(rules.inline.punctuation),
      emStrongRDelimAst: new UnspacedClosingRule(rules.inline.emStrongRDelimAst),
      // A single `~` strikes nothing out: texts of many languages have it between numbers, as in `5~10 kg, 3~5 kg`.
      delLDelim: new RegExp(rules.inline.delLDelim.source.replace('~~?', '~~'), 'u'),
      delRDelim: new UnspacedClosingRule(rules.inline.delRDelim),
      url: new RegExp(
        rules.inline.url.source
          // Texts without spaces go on right behind an address, as in `见 https://x.cn，然后`.
          .replace('[^\\s<]*', `[^\\s<${wideSigns}]*`)
          // What ends in a digit is no mail address, but a version: `react@18.2.0`.
          .replace('(@)', String.raw`$&(?![\w.-]*\d\.?(?![\w.-]))`),
      ),
    }
    this.tokenizer.rules = { ...rules, block, inline }
  }

  override blockTokens(
    source: string,
    tokens: TokensList = Object.assign([], { links: {} }),
    isParagraphCut?: boolean,
  ): TokensList {
    return this.#deeper(source, tokens, () => super.blockTokens(source, tokens, isParagraphCut))
  }

  override inlineTokens(source: string, tokens: Token[] = []): Token[] {
    return this.#deeper(source, tokens, () => super.inlineTokens(source, tokens))
  }

  /** Has `read` add to the tokens, unless the source is nested too deeply. */
  #deeper<List extends Token[]>(source: string, tokens: List, read: () => unknown): List {
    if (this.#level >= deepestLevel) {
      tokens.push({ type: 'text', raw: source, text: source })
      return tokens
    }
    this.#level += 1
    try {
      read()
    } finally {
      this.#level -= 1
    }
    return tokens
  }
}
