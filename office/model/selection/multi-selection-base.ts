import type { JsonConversionOptions } from '../marks/json-conversion.ts'
import { hasSelfPropertyName } from '../mixins/self-property-name.ts'
import type { Node } from '../nodes/node.ts'
import type { SliceJson } from '../nodes/node-json.ts'
import type { Slice } from '../nodes/slice.ts'
import type { ResolvedPos } from '../positions/resolved-pos.ts'
import type { Schema } from '../schema/schema.ts'
import { visitEach } from '../values/visit-each.ts'
import type { MultiCellSelection } from './multi-cell-selection.ts'
import type { MultiFloatingSelection } from './multi-floating-selection.ts'
import type { MultiBreakGraphSelection } from './multi-inline-selection.ts'
import type { MultiListSelection } from './multi-list-selection.ts'
import type { MultiTextSelection } from './multi-text-selection.ts'
import type { ContainOptions, PosComparison, SingleSelection } from './single-selection.ts'

/** What `index` gives for a selection that isn't held. It is no whole number, so no index can be taken for it. */
export const notHeld = -0.5

/** Kinds that have members of their own, which the compiler knows once `is` has answered. */
interface SelectionKinds {
  readonly BreakGraph: MultiBreakGraphSelection
  readonly Cell: MultiCellSelection
  readonly Floating: MultiFloatingSelection
  readonly List: MultiListSelection
  readonly Text: MultiTextSelection
}

/**
 * The selections that an editor holds at once, all of one kind. The last one is the current one.
 */
export abstract class MultiSelectionBase {
  /** never empty */
  readonly ranges: readonly SingleSelection[]
  /** Before the innermost editable area around the current selection, if the kind lives in one. */
  readonly $editor: ResolvedPos | null

  constructor(selections: readonly SingleSelection[]) {
    this.ranges = selections
    this.$editor = this.insideEditor ? this.findEditor() : null
  }

  // Other names of `ranges` and `length` are `selections`, `getRanges` and `rangeCount`.

  get selections(): this['ranges'] {
    return this.ranges
  }

  get selectionIndex(): number {
    return this.ranges.length - 1
  }

  get length(): number {
    return this.ranges.length
  }

  get rangeCount(): number {
    return this.length
  }

  get empty(): boolean {
    return this.length === 0
  }

  get single(): boolean {
    return this.length === 1
  }

  get multi(): boolean {
    return this.length > 1
  }

  get root(): Node {
    return this.selection().root
  }

  get doc(): Node {
    return this.root
  }

  get schema(): Schema {
    return this.root.schema
  }

  get isSelection(): boolean {
    return false
  }

  get isMultiSelection(): boolean {
    return true
  }

  /** More than one selection may be held. */
  get supportMulti(): boolean {
    return false
  }

  get copyable(): boolean {
    return !this.selection().empty
  }

  /** Pasted content may take its place. */
  get pastable(): boolean {
    return true
  }

  /** The kind selects inside an editable area (`$editor`). */
  get insideEditor(): boolean {
    return true
  }

  /** Typing has somewhere to go (`getTypableSelection`). */
  get typable(): boolean {
    return true
  }

  get spellCheckable(): boolean {
    return true
  }

  /** Of kinds that select objects, not text or what stands in it. */
  get isSpecial(): boolean | undefined {
    return undefined
  }

  /** Answers to the kinds' names, such as "Text" or "Cell". */
  is<K extends keyof SelectionKinds>(name: K): this is this & SelectionKinds[K]
  is(name: string): boolean
  is(name: string): boolean {
    return (
      Reflect.get(this, `isMulti${name}Selection`) === true ||
      hasSelfPropertyName(this.constructor, name)
    )
  }

  getRanges(): this['ranges'] {
    return this.ranges
  }

  getRange(index?: number): this['ranges'][number] {
    return this.selection(index)
  }

  selection(index = this.selectionIndex): this['ranges'][number] {
    const selection = this.ranges[index]
    if (!selection) throw new RangeError(`There is no selection ${index} of ${this.length}.`)
    return selection
  }

  $from(index?: number): ResolvedPos {
    return this.selection(index).$from
  }

  $to(index?: number): ResolvedPos {
    return this.selection(index).$to
  }

  from(index?: number): number {
    return this.selection(index).from
  }

  to(index?: number): number {
    return this.selection(index).to
  }

  index(selection: SingleSelection): number {
    const index = this.ranges.findIndex(held => held.eq(selection))
    return index === -1 ? notHeld : index
  }

  has(selection: SingleSelection): boolean {
    return Number.isInteger(this.index(selection))
  }

  /** With `stopOnResult` the first result other than null or undefined ends the walk. */
  forEach<R>(
    visit: (selection: this['ranges'][number], index: number) => R,
    receiver?: unknown,
    stopOnResult = false,
  ): R | undefined {
    const entries = this.ranges.map((selection, index) => [selection, index] as const)
    return visitEach(entries, visit, receiver, stopOnResult)
  }

  eqType(other: MultiSelectionBase): boolean {
    return other instanceof this.constructor
  }

  eq(other: MultiSelectionBase): boolean {
    return this.#equals(other, 'eq')
  }

  eqChanged(other: MultiSelectionBase): boolean {
    return this.#equals(other, 'eqChanged')
  }

  eqChangedLoose(other: MultiSelectionBase): boolean {
    return this.#equals(other, 'eqChangedLoose')
  }

  /** From the current selection backwards: it is the likeliest to differ. */
  #equals(other: MultiSelectionBase, comparison: PosComparison): boolean {
    if (!this.eqType(other) || this.length !== other.length) return false
    return this.ranges.findLastIndex((held, i) => !held[comparison](other.selection(i))) === -1
  }

  findEditor(): ResolvedPos | null {
    if (!this.insideEditor) {
      throw new Error('Try to find editor from multi-selection which is not inside an editor.')
    }
    const $from = this.$from()
    return $from.maybeShrink($from.findDepth('ContentEditable', { excludeSelf: true }) - 1)
  }

  getResolvedEditor(): ResolvedPos | null {
    return this.$editor
  }

  containPos(pos: number, options?: ContainOptions): boolean {
    return this.ranges.some(selection => selection.containPos(pos, options))
  }

  contentToSlice(): Slice | null {
    return null
  }

  contentToJSON(_options?: JsonConversionOptions): SliceJson | null {
    return null
  }

  toResolvedPosArray(fromIndex = 0, toIndex = this.length): ResolvedPos[] {
    return this.ranges.slice(fromIndex, toIndex).map(({ $from }) => $from)
  }

  toMultiSelection(): this {
    return this
  }

  ensureSelection(): this {
    return this
  }
}
