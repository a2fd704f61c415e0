import { isList } from '#common/is-list.ts'
import { dateFormats, isValidDateString } from '#kit/controls/dates/formats.ts'
import { isNumberLike } from '#kit/core/lengths.ts'
import { Block, markedSpan } from './blocks.ts'
import { joinListText, quoteIfNeeded } from './list-text.ts'
import {
  type CategoryOption,
  isMeant,
  type MatchBy,
  type OperatorOption,
  type ValueOption,
  type ValueTypeInfo,
  type ValueTypes,
} from './query-options.ts'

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
      // `validValueInfo` stays: the host gets this operator when it is asked, and may have set it.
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
