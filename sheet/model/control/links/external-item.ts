/*
 * Keeps the last known value of a linked range and recalculates its readers when that is replaced.
 * Formulas enter and leave through `addFormulaItem` and `deleteFormulaItem`, which both notify
 * whoever created the item. Values are converted from records on the way in and back in `toJSON`.
 */
import type { FormulaItem } from '../../../formula/depend/formula-item.ts'
import { recalcCrossReferences } from '../../workbook/cross-references.ts'
import type { ExternalValue } from '../../workbook/features.ts'
import {
  equalsLinkedValue,
  type LinkedValue,
  readLinkedValue,
  writeLinkedValue,
} from '../../workbook/linked-value.ts'
import type { LinkedValueRecord } from '../../workbook/links-json.ts'

/** What a linked workbook had in a range when it was last asked, and the formulas that read it. */
export class ExternalItem implements ExternalValue {
  readonly formulaItems = new Set<FormulaItem>()
  /**
   * Called after each adding or deleting, even if the set stayed the same.
   */
  readonly #onReadersChanged: () => void
  #value: LinkedValue
  /** The format code of the range */
  #fc: string | undefined
  #isLoading: boolean

  constructor(record: LinkedValueRecord, isLoading = false, onReadersChanged = () => {}) {
    this.#value = readLinkedValue(record.value)
    this.#fc = record.fc
    this.#isLoading = isLoading
    this.#onReadersChanged = onReadersChanged
  }

  isLoading(): boolean {
    return this.#isLoading
  }

  getValue(): LinkedValue {
    return this.#value
  }

  getFc(): string | undefined {
    return this.#fc
  }

  /**
   * Whether the item is loading doesn't count.
   */
  isEqual({ value, fc }: LinkedValueRecord): boolean {
    return fc === this.#fc && equalsLinkedValue(this.#value, value)
  }

  /** Its readers are evaluated anew. */
  updateValue(record: LinkedValueRecord, isLoading = false): void {
    this.#value = readLinkedValue(record.value)
    this.#fc = record.fc
    this.#isLoading = isLoading
    // Comes last, so that formulas read the new state. The copy keeps the list fixed if readers
    // change meanwhile.
    recalcCrossReferences([...this.formulaItems], 'renew')
  }

  addFormulaItem(item: FormulaItem): void {
    this.formulaItems.add(item)
    this.#onReadersChanged()
  }

  deleteFormulaItem(item: FormulaItem): void {
    this.formulaItems.delete(item)
    this.#onReadersChanged()
  }

  /**
   * A formula counts once, however often it was added.
   */
  getReferenceCount(): number {
    return this.formulaItems.size
  }

  iterateReference(): Iterable<FormulaItem> {
    return this.formulaItems
  }

  toJSON(): LinkedValueRecord {
    // An undefined or empty format code is left out.
    return { value: writeLinkedValue(this.#value), ...(this.#fc && { fc: this.#fc }) }
  }
}
