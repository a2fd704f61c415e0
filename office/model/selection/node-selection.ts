/*
 * Selects one node as a whole, from the position before it to the one after it. Both factories ask
 * `checkAvailable` first and otherwise search nearby or give undefined. A selection outlives a
 * change as a pair of numbers: `mapRange` moves them and marks a deleted node with a negative end,
 * which `create` then refuses to match with a node.
 */
import type { Mappable } from '../maps/mappable.ts'
import type { Node } from '../nodes/node.ts'
import type { ResolvedPos } from '../positions/resolved-pos.ts'
import { emptyObject } from '../values/empty.ts'
import { type PosRange, SelectionRange } from './selection-range.ts'
import { type ContainOptions, type PosComparison, SingleSelection } from './single-selection.ts'

/** Stands for the end of a node that a change deleted. */
const deletedEnd = -1

/** One node as a whole. */
export class NodeSelection extends SingleSelection {
  readonly node: Node

  constructor($pos: ResolvedPos) {
    // `plusOne` needs a node after the position, so a position without one is refused first.
    if (!$pos.self) throw new RangeError(`There is no node at ${$pos.pos} to select.`)
    super($pos, $pos.plusOne())
    this.node = $pos.self
  }

  static getSelfPropertyName(): string {
    return 'Node'
  }

  static override checkAvailable($pos: ResolvedPos): boolean {
    return $pos.self?.type.selectable ?? false
  }

  /** If the node can't be selected: undefined with `noFallback`, else the nearest selection. */
  static override create(
    document: Node,
    pos: number,
    end?: number | null,
    noFallback?: false,
  ): SingleSelection
  static override create(
    document: Node,
    pos: number,
    end: number | null | undefined,
    noFallback: true,
  ): NodeSelection | undefined
  static override create(
    document: Node,
    pos?: number | null,
    end?: number | null,
    noFallback?: boolean,
  ): SingleSelection | undefined
  static override create(
    document: Node,
    pos?: number | null,
    end?: number | null,
    noFallback?: boolean,
  ): SingleSelection | undefined {
    const $pos = document.resolve(pos ?? 0)
    // A picture of size 1 at 5 matches the end 6. An end of -1 never matches, so what now follows
    // a deleted node isn't selected in its place.
    const isWhole = end == null || end === $pos.pos + ($pos.self?.nodeSize ?? 0)
    if (isWhole && NodeSelection.checkAvailable($pos)) return new NodeSelection($pos)
    return noFallback ? undefined : SelectionRange.findNear($pos)
  }

  static override createResolved($pos: ResolvedPos, noFallback?: false): SingleSelection
  static override createResolved($pos: ResolvedPos, noFallback: true): NodeSelection | undefined
  static override createResolved(
    $pos: ResolvedPos,
    noFallback?: boolean,
  ): SingleSelection | undefined {
    if (NodeSelection.checkAvailable($pos)) return new NodeSelection($pos)
    return noFallback ? undefined : SelectionRange.findNear($pos)
  }

  static override mapRange([from, to]: PosRange, mapping: Mappable): PosRange {
    // Once deleted, a node stays deleted through later changes; its start still moves along, as
    // the place to search from.
    if (to < 0) return [mapping.mapNode(from, 1), deletedEnd]
    const mapped = mapping.mapNodeRange(from, to)
    return [mapped.from, mapped.deleted ? deletedEnd : mapped.to]
  }

  override containPos(pos: number, { bias = 0 }: ContainOptions = emptyObject): boolean {
    // For a node at 5–6, position 5 counts unless the bias is negative, and 6 doesn't count.
    return (this.from < pos && pos < this.to) || (pos === this.from && bias >= 0)
  }

  protected override sameRange(other: this, comparison: PosComparison): boolean {
    // The end follows from the node, so comparing the starts is enough.
    return this.$from[comparison](other.$from)
  }
}
