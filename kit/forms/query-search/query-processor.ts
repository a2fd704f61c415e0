import { joinEmptyToken, linkBlocks } from './block-list.ts'
import { type Block, Empty, isPlainWord } from './blocks.ts'
import { Category, Operator, Value } from './clause-blocks.ts'
import type { Grammar } from './grammar.ts'
import { Bracket, Conjunction, isCloseBracket, isOpenBracket } from './joining-blocks.ts'

/** How words are searched for that belong to no clause */
export interface UnknownBlockBehavior {
  readonly category: string
  readonly operator: string
  readonly conjunction: string
}

export interface DefaultConjunction {
  readonly conjunctionType: string
}

/** A clause (an operator over a category and a value) or a conjunction over two of these */
export interface QueryNode {
  readonly block: Block
  readonly left?: QueryNode
  readonly right?: QueryNode
}

/** False for a query that makes no sense; an empty record where nothing is asked. */
export type ParseResult = QueryNode | Readonly<Record<string, never>> | false

function precedenceOf(block: Block): number {
  if (block instanceof Operator) return 3
  if (!(block instanceof Conjunction)) return 0
  return block.isAnd() ? 2 : 1
}

const endsClause = (block: Block | undefined) => block instanceof Value || isCloseBracket(block)
const isLeaf = ({ block }: QueryNode) => block instanceof Category || block instanceof Value

/** Completes what a person has left out, and makes a tree of the query. */
export class DSLProcessor {
  readonly grammar: Grammar
  readonly unknownBlockBehavior: UnknownBlockBehavior
  readonly defaultConjunction: DefaultConjunction

  constructor(
    grammar: Grammar,
    unknownBlockBehavior: UnknownBlockBehavior,
    defaultConjunction: DefaultConjunction,
  ) {
    this.grammar = grammar
    this.unknownBlockBehavior = unknownBlockBehavior
    this.defaultConjunction = defaultConjunction
  }

  patchMissingBlocks(blocks: readonly Block[]): Block[] {
    return joinEmptyToken(this.patchConjunctionBlocks(this.patchOperatorBlocks(blocks)))
  }

  /** `status open` means `status = open`. */
  patchOperatorBlocks(blocks: readonly Block[]): Block[] {
    return this.#insertAfter(blocks, block => {
      if (!(block instanceof Category) || !isPlainWord(block.getNextNonEmptyBlock())) return []
      const [option] = block.validOperators
      const operator = new Operator(option?.title ?? '', block, option)
      operator.withQuote = operator.shouldHaveQuote()
      return [operator]
    })
  }

  patchConjunctionBlocks(blocks: readonly Block[]): Block[] {
    return this.#insertAfter(blocks, block => {
      if (!endsClause(block) || !(block.getNextNonEmptyBlock() instanceof Category)) return []
      return [new Conjunction(this.defaultConjunction.conjunctionType)]
    })
  }

  #insertAfter(blocks: readonly Block[], missing: (block: Block) => readonly Block[]): Block[] {
    const patched = blocks.flatMap(block => [block, ...missing(block)])
    return this.grammar.transformBlocks(linkBlocks(patched))
  }

  /** Words of no clause become clauses of their own. The list is not linked anew. */
  translateUnknownBlocks(blocks: readonly Block[]): Block[] {
    const { category, operator, conjunction } = this.unknownBlockBehavior
    return blocks.flatMap(block => {
      if (!isPlainWord(block)) return [block]
      const next = block.getNextNonEmptyBlock()
      const isFollowed = next instanceof Category || isOpenBracket(next) || isPlainWord(next)
      const keyword = new Category(category)
      const comparison = new Operator(operator, keyword)
      return [
        ...(endsClause(block.getPreviousNonEmptyBlock()) ? [new Conjunction(conjunction)] : []),
        ...[keyword, comparison, new Value(block.pureText(), comparison)],
        ...(isFollowed ? [new Conjunction(conjunction)] : []),
      ]
    })
  }

  /** Each operator and conjunction after what it joins; only brackets that never close remain. */
  toPostfix(blocks: readonly Block[]): Block[] {
    const output: Block[] = []
    const waiting: Block[] = []
    const release = (isDue: (block: Block) => boolean) => {
      for (let top = waiting.at(-1); top && isDue(top); top = waiting.at(-1)) {
        output.push(top)
        waiting.pop()
      }
    }
    for (const block of blocks) {
      if (block instanceof Empty) continue
      if (isOpenBracket(block)) {
        waiting.push(block)
      } else if (isCloseBracket(block)) {
        release(top => !isOpenBracket(top))
        waiting.pop()
      } else if (block instanceof Operator || block instanceof Conjunction) {
        release(top => precedenceOf(top) >= precedenceOf(block))
        waiting.push(block)
      } else {
        output.push(block)
      }
    }
    release(() => true)
    return output
  }

  /** With `translate`, words that belong to no clause are searched for, too; without it they are left out. */
  parse(blocks: readonly Block[], translate = true): ParseResult {
    this.grammar.verifyClause(blocks)
    const postfix = this.toPostfix(translate ? this.translateUnknownBlocks(blocks) : blocks)
    if (postfix.length === 0) return {}
    const nodes: QueryNode[] = []
    for (const block of postfix) {
      if (block instanceof Bracket) return false
      if (block instanceof Operator || block instanceof Conjunction) {
        const right = nodes.pop()
        const left = nodes.pop()
        if (!left || !right) return false
        const joinsLeaves = block instanceof Operator
        if (isLeaf(left) !== joinsLeaves || isLeaf(right) !== joinsLeaves) return false
        nodes.push({ block, left, right })
      } else if (isLeaf({ block })) {
        nodes.push({ block })
      }
      // Any other word is left out, and the clause that it should have been part of isn't one.
    }
    const [root] = nodes
    return root && nodes.length === 1 && !isLeaf(root) ? root : false
  }
}
