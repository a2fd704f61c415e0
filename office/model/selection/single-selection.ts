import type { MarkSet } from '../marks/mark-set.ts'
import { hasSelfPropertyName } from '../mixins/self-property-name.ts'
import type { MarksAtOptions, TextOptions, TextTestOptions } from '../nodes/installed-members.ts'
import type { Node } from '../nodes/node.ts'
import type { ExpandedRange, ResolvedPos } from '../positions/resolved-pos.ts'
import type { Schema } from '../schema/schema.ts'
import type { MultiSelection, SelectionOptions } from './multi-selection.ts'
import { SelectionRange } from './selection-range.ts'

/** The ways of comparing positions, within one document or over a change. */
export type PosComparison = 'eq' | 'eqChanged' | 'eqChangedLoose'

export interface ContainOptions {
  /**
   * To which side of itself the position belongs: below 0 to what comes before it. At an end of a text selection it counts
   * unless it leans outwards. Of a node's two ends only the first can count.
   */
  readonly bias?: number
  /** looks in `getExpandedRange` in place of the selection's own range */
  readonly useExpandedRange?: boolean
}

export abstract class SingleSelection extends SelectionRange {
  readonly $from: ResolvedPos
  /** at or after `$from` */
  readonly $to: ResolvedPos

  constructor($from: ResolvedPos, $to: ResolvedPos) {
    super()
    this.$from = $from
    this.$to = $to
  }

  static checkAvailable(_$pos: ResolvedPos): boolean {
    throw new Error('Override me.')
  }

  static create(
    _document: Node,
    _from?: number | null,
    _to?: number | null,
    _noFallback?: boolean,
  ): SingleSelection | undefined {
    throw new Error('Override me.')
  }

  /** Each kind takes positions of its own: a node the one before it, text its anchor and head. */
  static createResolved(..._args: never[]): SingleSelection | undefined {
    throw new Error('Override me.')
  }

  override get from(): number {
    return this.$from.pos
  }

  override get to(): number {
    return this.$to.pos
  }

  get empty(): boolean {
    return this.from === this.to
  }

  get root(): Node {
    return this.$from.root
  }

  get doc(): Node {
    return this.root
  }

  get schema(): Schema {
    return this.root.schema
  }

  get isSelection(): boolean {
    return true
  }

  get isMultiSelection(): boolean {
    return false
  }

  is(name: string): boolean {
    return hasSelfPropertyName(this.constructor, name)
  }

  abstract containPos(pos: number, options?: ContainOptions): boolean

  textBetween(options?: TextOptions): string {
    return this.root.textBetween(this.from, this.to, options)
  }

  containTextBetween(options?: TextTestOptions): boolean {
    return this.root.containTextBetween(this.from, this.to, options)
  }

  /** The marks of the selected text, or those that text typed here takes on. */
  getMarks(options?: MarksAtOptions): MarkSet {
    return this.$from.getMarks({ ...options, bias: this.empty ? -1 : 1 })
  }

  /** The range with what belongs to it as a whole, such as a table that a text selection only enters. */
  getExpandedRange(): ExpandedRange {
    return { $from: this.$from, $to: this.$to }
  }

  eq(other: SingleSelection): boolean {
    return this.#equals(other, 'eq')
  }

  eqChanged(other: SingleSelection): boolean {
    return this.#equals(other, 'eqChanged')
  }

  eqChangedLoose(other: SingleSelection): boolean {
    return this.#equals(other, 'eqChangedLoose')
  }

  #equals(other: SingleSelection, comparison: PosComparison): boolean {
    return other instanceof this.constructor && this.sameRange(other as this, comparison)
  }

  protected sameRange(other: this, comparison: PosComparison): boolean {
    return this.$from[comparison](other.$from) && this.$to[comparison](other.$to)
  }

  commonDepth(): number {
    return this.$from.commonDepth(this.$to)
  }

  commonNode(): Node {
    return this.$from.commonNode(this.$to)
  }

  ensureSelection(options?: SelectionOptions | null): MultiSelection | undefined {
    return this.toMultiSelection(options)
  }
}
