import { isList } from '#common/is-list.ts'
import { dateFormats, isValidDateString } from '#kit/controls/dates/formats.ts'
import { isNumberLike } from '#kit/core/lengths.ts'
import { type BlockMark, deserializeMark, fillTemplate, serializeMark } from './block-mark.ts'
import {
  joinListText,
  MULTIPLE_BRACKET_PATTERN,
  MULTIPLE_DELIMETER,
  MULTIPLE_OPEN_BRACKET,
  needToQuoteIt,
  quoteIfNeeded,
  splitListText,
  trimQuote,
} from './list-text.ts'
import {
  type CategoryOption,
  isMeant,
  type MatchBy,
  type OperatorOption,
  type ValueOption,
  type ValueTypeInfo,
  type ValueTypes,
} from './query-options.ts'

const markedSpan = (kind = '') =>
  `<span class="v-search-block${kind && ` v-search-block-${kind}`}" data-serialize="{serialize}">{}</span>`
const plainSpan = (kind: string) => `<span class="v-search-block v-search-block-${kind}">{}</span>`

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

/** What to search in */
export class Category extends Block {
  override type = 'category'
  override decorator = markedSpan('category')
  readonly categoryProp: CategoryOption | undefined
  validOperators: readonly OperatorOption[] = []
  /** An operator and a value follow. */
  validClause = false

  constructor(text: string, option?: CategoryOption) {
    super(text)
    this.categoryProp = option
    this.value = option?.value || text
  }
}

/** How to compare */
export class Operator extends Block {
  override type = 'operator'
  override decorator = markedSpan('operator')
  readonly relativeCategory: Category
  readonly operatorProp: OperatorOption | undefined
  validValueType: string | undefined
  validValueInfo: ValueTypeInfo = {}

  constructor(text: string, category: Category, option?: OperatorOption) {
    super(text)
    this.relativeCategory = category
    this.operatorProp = option
    this.value = option?.value || text
  }

  setValidValueTypes(types: ValueTypes | undefined): void {
    if (typeof types === 'string') {
      this.validValueType = types
    } else if (typeof types === 'function') {
      this.validValueType = 'function'
      this.validValueInfo = { validFunc: types }
    } else if (isList(types)) {
      this.validValueType = 'array'
      this.validValueInfo = { validValues: [...types] }
    } else if (types) {
      this.validValueType = types.type
      this.validValueInfo = types.info ?? {}
    }
  }

  needListValueType(): boolean {
    return this.validValueType === 'array' || this.validValueType === 'multiple'
  }

  needDateValueType(): boolean {
    return this.validValueType === 'date'
  }

  /** What the block stands for; false where the operator doesn't accept it. */
  isValidValueBlock(block: Block, matchBy: MatchBy = 'title'): ValueMatch | false {
    const text = block.pureText()
    const { validValues, validFunc, dateFormat } = this.validValueInfo
    switch (this.validValueType) {
      case 'string':
        return text
      case 'number':
        return isNumberLike(text) && text
      case 'date': {
        const isKnown = dateFormats.some(known => known === dateFormat)
        return isKnown && isValidDateString(text, dateFormat) && text
      }
      case 'array':
        return (
          !validValues || (validValues.find(option => isMeant(option, block, matchBy)) ?? false)
        )
      case 'function':
        return validFunc?.(block) === true && text
      case 'multiple':
        return validValues ? findOptions(validValues, block, matchBy) : false
      default:
        return false
    }
  }
}

/** A text, the records of the host that it names, or true for anything. */
export type ValueMatch = string | true | ValueOption | readonly ValueOption[]

/** The values of a list belong to its items in order, empty ones left out. A typed item has none. */
function findOptions(
  options: readonly ValueOption[],
  block: Block,
  matchBy: MatchBy,
): readonly ValueOption[] | false {
  const values = isList(block.value) ? block.value : []
  const titles = new Map(options.map(({ title }) => [quoteIfNeeded(title), title]))
  // A title may hold quotation marks of its own, as 5" does; others were only typed around a word.
  const texts = block.getMultipleTexts().map(item => titles.get(item) ?? item.replaceAll('"', ''))
  const items =
    matchBy === 'value'
      ? values.map(value => ({ text: undefined, value }))
      : // Lists are stored as JSON, which has null for undefined.
        texts.map((text, index) => ({ text, value: values[index] ?? undefined }))
  const found = items.flatMap(item => {
    const itemMatch = item.value === undefined ? 'title' : matchBy
    return options.find(option => isMeant(option, item, itemMatch)) ?? []
  })
  return items.length > 0 && found.length === items.length ? found : false
}

/** What to compare with */
export class Value extends Block {
  override type = 'value'
  override decorator = markedSpan('value')
  readonly relativeOperator: Operator
  readonly relativeCategory: Category
  /** The host's record that the text names, if it names one */
  valueCase: ValueOption | undefined
  /** The records that the items of a list name */
  valueCases: readonly ValueOption[] | undefined

  constructor(text: string, operator: Operator) {
    super(text)
    this.relativeOperator = operator
    this.relativeCategory = operator.relativeCategory
  }

  toText(match: ValueMatch): string {
    if (typeof match === 'string') return match
    if (match === true) return this.pureText()
    if (isList(match)) {
      return joinListText(match.map(({ title }) => quoteIfNeeded(title)))
    }
    return match.title
  }

  /** Where anything is accepted, there is no value beside the text. */
  setValue(match: ValueMatch): void {
    if (match === true) return
    if (typeof match === 'string') {
      this.value = match
    } else if (isList(match)) {
      this.valueCases = match
      this.value = match.map(({ value }) => value)
    } else {
      this.valueCase = match
      this.value = match.value
    }
  }
}

export const CONJUNCTIONS_TITLE = ['and', 'or'] as const

export class Conjunction extends Block {
  override type = 'conjunction'
  override decorator = plainSpan('conjunction')

  constructor(text: string) {
    super(text)
    this.value = text
  }

  isAnd(): boolean {
    return this.text === 'and'
  }

  isOr(): boolean {
    return this.text === 'or'
  }
}

export const OPEN_BRACKET = '('
export const CLOSE_BRACKET = ')'
export const BRACKET_TOKEN = [OPEN_BRACKET, CLOSE_BRACKET] as const

export class Bracket extends Block {
  override type = 'bracket'
  override decorator = plainSpan('bracket')

  constructor(text: string) {
    super(text)
    this.value = text
  }

  isOpen(): boolean {
    return this.text === OPEN_BRACKET
  }

  isClose(): boolean {
    return this.text === CLOSE_BRACKET
  }
}

export function getBracketToken(kind?: 'open' | 'close'): readonly string[] {
  if (kind === 'open') return [OPEN_BRACKET]
  return kind === 'close' ? [CLOSE_BRACKET] : BRACKET_TOKEN
}

export function isOpenBracket(block: Block | undefined): boolean {
  return block instanceof Bracket && block.isOpen()
}

export function isCloseBracket(block: Block | undefined): boolean {
  return block instanceof Bracket && block.isClose()
}

/** Anything but the white space between words */
export function isWord(block: Block | undefined): boolean {
  return block !== undefined && !(block instanceof Empty)
}

/** A word that no rule has recognised, yet or at all */
export function isPlainWord(block: Block | undefined): block is Block {
  return block?.type === 'block'
}
