import { type BlockMark, deserializeMark, fillTemplate, serializeMark } from './block-mark.ts'
import {
  joinListText,
  MULTIPLE_BRACKET_PATTERN,
  MULTIPLE_DELIMETER,
  MULTIPLE_OPEN_BRACKET,
  needToQuoteIt,
  splitListText,
  trimQuote,
} from './list-text.ts'

export const markedSpan = (kind = '') =>
  `<span class="v-search-block${kind && ` v-search-block-${kind}`}" data-serialize="{serialize}">{}</span>`

/** One word of a query. As such it is a word that no rule has recognised. */
export class Block {
  type = 'block'
  /** As shown, without quotes around it */
  text: string | undefined
  /** What the server knows the text as */
  value: unknown
  withQuote = false

  /** Place in the list, and the neighbours there, once the list is linked */
  currentIndex = -1
  prevBlock: Block | undefined
  nextBlock: Block | undefined
  /** Its markup: "{}" stands for the text, "{serialize}" for the mark. */
  decorator = markedSpan()

  constructor(text?: string) {
    this.text = text
  }

  static needToQuoteIt(text: string): boolean {
    return needToQuoteIt(text)
  }

  static trimQuote(text: string): string {
    return trimQuote(text)
  }

  static toHtml(text: string, value?: unknown): string {
    return fillTemplate(markedSpan(), text, serializeMark(text, value))
  }

  static serialize(text: string, value?: unknown): string {
    return serializeMark(text, value)
  }

  static deserialize(mark: string): BlockMark | undefined {
    return deserializeMark(mark)
  }

  getType(): string {
    return this.type
  }

  // Three names that hosts call for the same text

  toDSL(): string {
    return this.text ?? ''
  }

  pureText(): string {
    return this.text ?? ''
  }

  finalizeText(): string {
    return this.text ?? ''
  }

  getValue(): unknown {
    return this.value
  }

  /** Characters that it takes in the editable area */
  length(): number {
    return this.pureText().length + (this.withQuote ? 2 : 0)
  }

  /** Only for blanks: a block has an element of its own, where brackets (`needToQuoteIt`) do no harm. */
  shouldHaveQuote(): boolean {
    return !this.isMultipleTexts() && this.pureText().includes(' ')
  }

  isMultipleTexts(): boolean {
    return MULTIPLE_BRACKET_PATTERN.test(this.pureText())
  }

  /** `trim` leaves out empty items; without `withQuote`, items lose all their quotation marks. */
  getMultipleTexts({ trim = true, withQuote = true } = {}): string[] {
    const items = splitListText(this.pureText()).filter(item => !trim || item)
    return withQuote ? items : items.map(item => item.replaceAll('"', ''))
  }

  toMultipleTexts(items: readonly string[], withBrackets = true): string {
    return joinListText(items, withBrackets)
  }

  /** The item at a place in the text, and the place within the item; [0, -1] behind the list. */
  findMultipleTextIndex(offset: number): [item: number, offset: number] {
    let start = MULTIPLE_OPEN_BRACKET.length
    for (const [index, item] of this.getMultipleTexts({ trim: false }).entries()) {
      const next = start + item.length + MULTIPLE_DELIMETER.length
      if (next > offset) return [index, offset - start]
      start = next
    }
    return [0, -1]
  }

  /** Takes empty items out of a list. True always, which hosts may ask for. */
  format(): true {
    if (this.isMultipleTexts()) this.text = joinListText(this.getMultipleTexts())
    return true
  }

  getDecoratedHtml(): string {
    const text = this.pureText()
    const shown = this.withQuote ? `"${text}"` : text
    return fillTemplate(this.decorator, shown, serializeMark(text, this.value))
  }

  getPreviousNonEmptyBlock(): Block | undefined {
    let block = this.prevBlock
    while (block instanceof Empty) block = block.prevBlock
    return block
  }

  getNextNonEmptyBlock(): Block | undefined {
    let block = this.nextBlock
    while (block instanceof Empty) block = block.nextBlock
    return block
  }
}

/** What a stored query says, and the host no longer knows */
export class Unknown extends Block {
  override type = 'unknown'

  constructor(text: string | readonly string[]) {
    super(typeof text === 'string' ? text : joinListText(text))
  }
}

/** White space between words */
export class Empty extends Block {
  static readonly HTMLToken = '&nbsp;'
  override type = 'empty'

  override shouldHaveQuote(): boolean {
    return false
  }

  override getDecoratedHtml(): string {
    return this.pureText().replace(/\s/g, Empty.HTMLToken)
  }
}

/** Anything but the white space between words */
export function isWord(block: Block | undefined): boolean {
  return block !== undefined && !(block instanceof Empty)
}

/** A word that no rule has recognised, yet or at all */
export function isPlainWord(block: Block | undefined): block is Block {
  return block?.type === 'block'
}
