import { parseStringToDate } from '#kit/controls/dates/formats.ts'
import { type Block, Unknown } from './blocks.ts'
import type { Selection } from './caret.ts'
import { Category, Operator } from './clause-blocks.ts'
import { CONJUNCTIONS_TITLE, Conjunction } from './joining-blocks.ts'
import { trimQuote } from './list-text.ts'
import {
  type CategoryOption,
  type HintOptions,
  type OperatorOption,
  type QueryOption,
  usualPriority,
} from './query-options.ts'
import type { BlockInfo } from './replaced-text.ts'

/** A word that is offered, with what its `QueryOption` says of it */
export interface HintTitle {
  readonly display: string
  readonly value: unknown
  /** What it would be in the query, such as "operator" */
  readonly blockType: string
  readonly prompt?: string | undefined
  readonly useSlot?: boolean | undefined
  readonly priority?: number
  readonly grouping?: HintOptions['grouping']
  readonly hintObj?: HintOptions | undefined
  readonly autoPatch?: string | undefined
}

/** What may stand at the caret */
export interface QueryHint {
  readonly showHint: boolean
  /** "multiple": what is chosen becomes an item of a list. */
  readonly type: 'list' | 'multiple' | 'date'
  /** What is typed already of the word at the caret */
  readonly prefixText: string
  /** The heading of the list, in English whatever the language */
  readonly searchTitle: string
  readonly block?: Block | undefined
  readonly prevBlock?: Block | undefined
  readonly data: {
    readonly titles: readonly HintTitle[]
    readonly date?: { readonly current: Date; readonly dateFormat: string }
  }
  /** Set where there are more titles than may be shown: only `num` rows are, and a hint that there are more */
  readonly limit?: { readonly showHint: true; readonly num: number }
}

export interface HintInfo {
  /** Rows that are shown at most */
  readonly limit?: number | false
}

/** Works out what to offer, from the block at the caret and the one before it. */
export class HintHandler {
  readonly selection: Pick<Selection, 'getCurrentBlockInfo'>
  categories: readonly CategoryOption[]
  info: HintInfo

  constructor(
    selection: Pick<Selection, 'getCurrentBlockInfo'>,
    categories: readonly CategoryOption[],
    info: HintInfo,
  ) {
    this.selection = selection
    this.categories = categories
    this.info = info
  }

  setCategories(categories: readonly CategoryOption[]): void {
    this.categories = categories
  }

  /** The hint at the caret, also where nothing is to be shown: `showHint` says so. */
  shouldHint(blocks: readonly Block[]): QueryHint {
    const [current] = this.selection.getCurrentBlockInfo(blocks)
    const prefixText = current ? prefixAt(current) : ''
    const start: QueryHint = {
      showHint: false,
      type: current?.block.isMultipleTexts() ? 'multiple' : 'list',
      prefixText,
      searchTitle: 'Search Criteria',
      block: current?.block,
      prevBlock: current?.block.getPreviousNonEmptyBlock(),
      data: { titles: [] },
    }
    const hint = { ...start, ...this.#offer(current, prefixText, start.prevBlock) }
    const { limit } = this.info
    if (typeof limit !== 'number' || hint.data.titles.length <= limit) return hint
    return { ...hint, limit: { showHint: true, num: limit } }
  }

  #offer(
    atCaret: BlockInfo | undefined,
    prefix: string,
    previous: Block | undefined,
  ): Partial<QueryHint> {
    const list = (titles: readonly HintTitle[]): Partial<QueryHint> => ({
      showHint: true,
      type: 'list',
      data: { titles },
    })
    if (atCaret?.block instanceof Conjunction || atCaret?.overlappedBlock instanceof Conjunction) {
      const words = CONJUNCTIONS_TITLE.filter(word => word.startsWith(prefix))
      return list(words.map(word => ({ display: word, value: word, blockType: 'conjunction' })))
    }
    if (previous instanceof Category) return list(this.getOperatorTitles(prefix, previous))
    if (previous instanceof Operator) return this.#offerValues(atCaret, prefix, previous)
    return previous instanceof Unknown ? {} : list(this.getCategoryTitles(prefix))
  }

  #offerValues(
    atCaret: BlockInfo | undefined,
    prefix: string,
    operator: Operator,
  ): Partial<QueryHint> {
    const titles = operator.needListValueType() ? this.getValueTitles(prefix, operator) : []
    const { dateFormat = '' } = operator.validValueInfo
    if (!operator.needDateValueType()) {
      const type = operator.validValueType === 'multiple' ? 'multiple' : 'list'
      return { showHint: true, type, data: { titles } }
    }
    const current = parseStringToDate(atCaret?.block.pureText() ?? '', dateFormat) || new Date()
    return { showHint: true, type: 'date', data: { titles, date: { current, dateFormat } } }
  }

  getCategoryTitles(prefix: string): HintTitle[] {
    const shown = this.categories.filter(({ hint }) => hint?.show !== false)
    return listTitles(prefix, shown, 'category')
  }

  getOperatorTitles(prefix: string, category: Category): HintTitle[] {
    return listTitles(prefix, category.validOperators, 'operator')
  }

  getValueTitles(prefix: string, operator: Operator): HintTitle[] {
    return listTitles(prefix, operator.validValueInfo.validValues ?? [], 'value')
  }
}

function prefixAt({ block, offset }: BlockInfo): string {
  const text = block.pureText()
  // The quotes around a text take room, but aren't part of it.
  const typed = Math.max(0, block.withQuote ? offset - 1 : offset)
  if (!block.isMultipleTexts()) return text.slice(0, typed).trim()
  const [item, place] = block.findMultipleTextIndex(offset)
  const items = block.getMultipleTexts({ trim: false })
  return place < 0 ? '' : (items[item] ?? '').slice(0, place)
}

function listTitles(
  prefix: string,
  options: readonly (QueryOption & Pick<OperatorOption, 'autoPatch'>)[],
  blockType: string,
): HintTitle[] {
  const wanted = trimQuote(prefix)
  return options.flatMap(option => {
    const { title, value, hint, autoPatch } = option
    const match = hint?.searchFunc ? hint.searchFunc(wanted, option) : title.startsWith(wanted)
    if (match === false) return []
    return {
      display: title,
      value,
      blockType,
      prompt: hint?.prompt,
      useSlot: hint?.useSlot,
      priority: typeof match === 'number' ? match : hint?.priority || usualPriority,
      grouping: hint?.grouping,
      hintObj: hint,
      autoPatch,
    }
  })
}
