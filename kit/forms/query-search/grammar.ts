/*
 * Finds out which words of a query are categories, operators, values, conjunctions and brackets,
 * and puts blocks of those kinds in place of the plain ones. A typed query goes through
 * `transformBlocks`, whose passes build on each other: an operator is sought only after a
 * category, a value only after an operator. A stored query is read block by block instead, where
 * an operator and a value need the block made before them. What the host answers is kept on the
 * blocks themselves, where later steps and the hints find it.
 */
import { replaceBlock } from './block-list.ts'
import { Block, Empty, isPlainWord, Unknown } from './blocks.ts'
import { Category, Operator, Value } from './clause-blocks.ts'
import {
  Bracket,
  CLOSE_BRACKET,
  CONJUNCTIONS_TITLE,
  Conjunction,
  isCloseBracket,
  isOpenBracket,
  OPEN_BRACKET,
} from './joining-blocks.ts'
import {
  type CategoryOption,
  type FetchOperators,
  type FetchValueTypes,
  isMeant,
  type MatchBy,
} from './query-options.ts'

/** A word chosen from the hints has a value, which must match, too; a typed one only has text. */
const matchModeOf = ({ value }: Block): MatchBy => (value === undefined ? 'title' : 'both')

/**
 * Gives the words of a query their roles, by what the host can search for. It keeps nothing of the
 * query: each pass goes through a whole linked list and replaces blocks in it.
 */
export class Grammar {
  categories: readonly CategoryOption[]
  readonly fetchOperators: FetchOperators
  readonly fetchValueTypes: FetchValueTypes

  constructor(
    categories: readonly CategoryOption[] | undefined,
    fetchOperators: FetchOperators,
    fetchValueTypes: FetchValueTypes,
  ) {
    // Without a list no plain word is taken for a category, and so none after it for an operator
    // or a value, until `setCategories` brings one.
    this.categories = categories ?? []
    this.fetchOperators = fetchOperators
    this.fetchValueTypes = fetchValueTypes
  }

  /**
   * Only later passes see the new list; blocks that have their roles already aren't looked at
   * again here.
   */
  setCategories(categories: readonly CategoryOption[]): void {
    this.categories = categories
  }

  /**
   * The order counts: a value may have the name of a category, and "and" only joins clauses, which
   * values end.
   */
  transformBlocks(blocks: Block[]): Block[] {
    this.transformCategories(blocks)
    this.transformOperators(blocks)
    this.transformValues(blocks)
    this.transformCloseBrackets(blocks)
    this.transformConjunctions(blocks)
    return this.transformOpenBrackets(blocks)
  }

  /**
   * The first option that fits wins. One with a `condition` is judged by that alone, so its title
   * and value don't count.
   */
  #findCategory(block: Block, matchBy: MatchBy): CategoryOption | undefined {
    return this.categories.find(option =>
      option.condition ? option.condition(block) : isMeant(option, block, matchBy),
    )
  }

  transformCategories(blocks: Block[]): Block[] {
    for (let i = 0; i < blocks.length; i += 1) {
      const block = blocks[i]
      if (!isPlainWord(block)) continue
      const option = this.#findCategory(block, matchModeOf(block))
      if (option) replaceBlock(blocks, block, new Category(block.pureText(), option))
    }
    return blocks
  }

  transformOperators(blocks: Block[]): Block[] {
    for (let i = 0; i < blocks.length; i += 1) {
      const category = blocks[i]
      if (!(category instanceof Category)) continue
      // Set even where no operator follows, since the hints offer these. If the host has no
      // answer, the list is empty.
      category.validOperators = this.fetchOperators(category) ?? []
      const next = category.getNextNonEmptyBlock()
      if (!isPlainWord(next)) continue
      const matchBy = matchModeOf(next)
      const option = category.validOperators.find(operator => isMeant(operator, next, matchBy))
      if (option) replaceBlock(blocks, next, new Operator(next.pureText(), category, option))
    }
    return blocks
  }

  transformValues(blocks: Block[]): Block[] {
    for (let i = 0; i < blocks.length; i += 1) {
      const operator = blocks[i]
      if (!(operator instanceof Operator)) continue
      // Must come before `isValidValueBlock`, which judges by these types.
      operator.setValidValueTypes(this.fetchValueTypes(operator))
      const next = operator.getNextNonEmptyBlock()
      // The first pass takes the second "a" of "a = a" for a category; here, after an operator, it
      // becomes a value after all.
      if (!(next instanceof Category) && !isPlainWord(next)) continue
      // What was taken for a category carries that one's value, not its own.
      const matchBy = next instanceof Category ? 'title' : matchModeOf(next)
      const match = operator.isValidValueBlock(next, matchBy)
      // Compared with `false` itself: any other result, even an empty one, is stored as the value.
      if (match === false) continue
      const value = new Value(next.pureText(), operator)
      value.setValue(match)
      replaceBlock(blocks, next, value)
    }
    return blocks
  }

  transformCloseBrackets(blocks: Block[]): Block[] {
    return this.#transformAfterClause(blocks, [CLOSE_BRACKET], text => new Bracket(text))
  }

  transformConjunctions(blocks: Block[]): Block[] {
    return this.#transformAfterClause(blocks, CONJUNCTIONS_TITLE, text => new Conjunction(text))
  }

  #transformAfterClause(
    blocks: Block[],
    words: readonly string[],
    create: (text: string) => Block,
  ): Block[] {
    for (let i = 0; i < blocks.length; i += 1) {
      // Read from the list at each step, so a bracket made a moment ago counts: in "a = 1 ) )" the
      // first one lets the second follow.
      const block = blocks[i]
      if (!(block instanceof Value) && !isCloseBracket(block)) continue
      const next = block?.getNextNonEmptyBlock()
      // Capitals matter: "And" stays a plain word.
      if (isPlainWord(next) && words.includes(next.pureText())) {
        replaceBlock(blocks, next, create(next.pureText()))
      }
    }
    return blocks
  }

  transformOpenBrackets(blocks: Block[]): Block[] {
    const [first] = blocks
    if (first?.text === OPEN_BRACKET) replaceBlock(blocks, first, new Bracket(OPEN_BRACKET))
    for (let i = 0; i < blocks.length; i += 1) {
      const block = blocks[i]
      // After a category, an operator or a value, "(" stays a plain word. In "( ( a" the first is
      // handled above and, now an open bracket, lets the second follow.
      const mayOpen = block instanceof Conjunction || isPlainWord(block) || isOpenBracket(block)
      const next = mayOpen ? block?.getNextNonEmptyBlock() : undefined
      if (isPlainWord(next) && next.text === OPEN_BRACKET) {
        replaceBlock(blocks, next, new Bracket(OPEN_BRACKET))
      }
    }
    return blocks
  }

  // The others make a single block, from a text or from what a stored query says of it.

  transformBlock(text: string): Block {
    return new Block(text)
  }

  transformEmpty(): Block {
    return new Empty(' ')
  }

  transformBracket(text: string): Block {
    return new Bracket(text)
  }

  transformConjunction(text: string): Block {
    return new Conjunction(text)
  }

  transformCategory(value: unknown): Block {
    // A `condition` takes a block, so the value is put into an empty one for the search.
    const probe = Object.assign(new Block(''), { value })
    const option = this.#findCategory(probe, 'value')
    if (!option) return new Unknown(asText(value))
    const category = new Category(option.title, option)
    // `transformOperator` looks among these when the next block is read.
    category.validOperators = this.fetchOperators(category) ?? []
    return category
  }

  /**
   * An operator is only known by its category: without one before it, or with a value that this
   * one doesn't offer, the block is unknown.
   */
  transformOperator(value: unknown, previous: Block): Block {
    const category = previous instanceof Category ? previous : undefined
    const option = category?.validOperators.find(operator => isMeant(operator, { value }, 'value'))
    return category && option
      ? new Operator(option.title, category, option)
      : new Unknown(asText(value))
  }

  transformValue(value: unknown, previous: Block): Block {
    if (!(previous instanceof Operator)) return new Unknown(asText(value))
    previous.setValidValueTypes(this.fetchValueTypes(previous))
    const text = asText(value)
    // A list of texts doesn't fit the constructor; the final text is written below, from the
    // match.
    const block = new Value(typeof text === 'string' ? text : '', previous)
    block.value = value
    const match = previous.isValidValueBlock(block, 'value')
    if (match === false) return new Unknown(text)
    block.setValue(match)
    // A stored "o" thus reads "open" again, by the title that the host has for it now.
    block.text = block.toText(match)
    return block
  }

  /** Notes in each category whether an operator and a value follow it (`validClause`). */
  verifyClause<List extends readonly Block[]>(blocks: List): List {
    for (const block of blocks) {
      if (!(block instanceof Category)) continue
      // Blanks between the words don't count. "a" and "a =" give false, "a = 1" gives true.
      const next = block.getNextNonEmptyBlock()
      block.validClause = next instanceof Operator && next.getNextNonEmptyBlock() instanceof Value
    }
    return blocks
  }
}

/**
 * Items become texts one by one: [1, 2] gives ["1", "2"]. A missing value does too: null gives
 * "null".
 */
function asText(value: unknown): string | readonly string[] {
  return Array.isArray(value) ? value.map(String) : String(value)
}
