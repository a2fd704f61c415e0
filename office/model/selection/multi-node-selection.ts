/*
 * Holds whole nodes and finds them by index, position or identity. There are two ways to create a
 * selection: `_createResolved` needs a node at every position, while `_createAdapted` works from
 * sources that a kind may move to a fitting place through `adaptResolvedPos`. Kinds can narrow
 * their nodes by overriding `checkNode`. The order of selecting is kept, as the last node is the
 * current one; document order is made up only for a slice.
 */
import type { JsonConversionOptions } from '../marks/json-conversion.ts'
import type { Node } from '../nodes/node.ts'
import type { SliceJson } from '../nodes/node-json.ts'
import { Slice } from '../nodes/slice.ts'
import type { ResolvedPos } from '../positions/resolved-pos.ts'
import {
  MultiSelection,
  type MultiSelectionJson,
  type MutableSelectionOptions,
  resolveStored,
  type SelectionOptions,
  type SelectionSource,
} from './multi-selection.ts'
import { notHeld } from './multi-selection-base.ts'
import { NodeSelection } from './node-selection.ts'
import { adaptSources, selectEach, selectNode } from './select-sources.ts'
import type { SingleSelection } from './single-selection.ts'

/** What all selections of nodes can be asked. */
export class MultiNodeSelectionBase extends MultiSelection {
  /**
   * `declare` narrows the type without creating a field; a real one could overwrite what the base
   * constructor has stored.
   */
  declare readonly ranges: readonly NodeSelection[]

  static override fromJSONFailed(
    document: Node,
    { selections, options }: MultiSelectionJson,
  ): MultiSelection | undefined {
    // The last stored selection was the current one, so the fallback is sought at its start: a
    // range of [8, 9] gives 8, an empty list gives 0.
    const pos = selections.at(-1)?.range[0] ?? 0
    return this.createFailed(resolveStored(document, pos), options)
  }

  get isMultiNodeSelection(): boolean {
    return true
  }

  /**
   * Only the current node is asked, even if several are held.
   */
  override get copyable(): boolean {
    return this.node().type.copyable
  }

  indexPos(pos: number): number {
    return indexOrNotHeld(this.ranges.findIndex(({ from }) => from === pos))
  }

  /**
   * Compares by identity, so an equal node that is another object is not found.
   */
  indexNode(node: Node): number {
    return indexOrNotHeld(this.ranges.findIndex(selection => selection.node === node))
  }

  /**
   * Relies on `notHeld` being no integer; with -1 a missing position would count as held.
   */
  hasPos(pos: number): boolean {
    return Number.isInteger(this.indexPos(pos))
  }

  hasNode(node: Node): boolean {
    return Number.isInteger(this.indexNode(node))
  }

  /**
   * Without an index this is the current node; an index out of range throws.
   */
  node(index?: number): Node {
    return this.selection(index).node
  }

  // Other names of `$from`, `from` and `toPosArray`.

  resolvedPos(index?: number): ResolvedPos {
    return this.$from(index)
  }

  pos(index?: number): number {
    return this.from(index)
  }

  getNodePosArr(): number[] {
    return this.toPosArray()
  }

  /** From one index up to another, as `toPosArray`. */
  toNodeArray(fromIndex = 0, toIndex = this.length): Node[] {
    return this.ranges.slice(fromIndex, toIndex).map(({ node }) => node)
  }

  toPosArray(fromIndex = 0, toIndex = this.length): number[] {
    return this.ranges.slice(fromIndex, toIndex).map(({ from }) => from)
  }
}

function indexOrNotHeld(index: number): number {
  return index === -1 ? notHeld : index
}

export class MultiNodeSelection extends MultiNodeSelectionBase {
  /** Which nodes the kind is for. */
  static checkNode(_node: Node): boolean {
    return true
  }

  static override checkSelectionAvailable(selection: SingleSelection): boolean {
    // `this` is the kind that is asked, so an overridden `checkNode` takes effect without
    // overriding this method.
    return selection instanceof NodeSelection && this.checkNode(selection.node)
  }

  static override filterSelections(
    selections: readonly SingleSelection[],
    options: MutableSelectionOptions,
  ): readonly SingleSelection[] {
    return keepLastAtEachPos(super.filterSelections(selections, options))
  }

  static override _createResolved(
    positions: readonly ResolvedPos[],
    options?: SelectionOptions | null,
  ): MultiSelection | undefined {
    const selections = selectEach(positions, selectNode)
    // All or nothing: if three positions give only two node selections, none is created.
    if (selections.length < positions.length) return undefined
    return this._createSelected(selections, options)
  }

  static override adaptResolvedPos($pos: ResolvedPos): readonly SelectionSource[] | null {
    return $pos.self ? [$pos] : null
  }

  static override _createAdapted(
    sources: readonly SelectionSource[],
    options?: SelectionOptions | null,
  ): MultiSelection | undefined {
    // Unlike in `_createResolved`, the number of selections is not compared with that of the
    // sources.
    return this._createSelected(adaptSources(this, sources, selectNode), options)
  }

  /** From plain positions; `create` of kinds that select objects takes resolved ones and selections. */
  static create2(
    document: Node,
    positions: readonly number[],
    noFallback?: boolean,
    options?: SelectionOptions | null,
  ): MultiSelection | undefined {
    // The positions must be counted in this very document, since they are resolved against it.
    const resolved = positions.map(pos => document.resolve(pos))
    return this.createResolved(resolved, noFallback, options)
  }

  override contentToSlice(): Slice {
    // A copy is sorted, because reordering `ranges` would change which node is current. Nodes
    // selected at 9 and then at 2 are copied as 2, 9.
    const inOrder = [...this.ranges].sort((a, b) => a.from - b.from)
    return Slice.from(inOrder.map(({ node }) => node))
  }

  override contentToJSON(options?: JsonConversionOptions): SliceJson | null {
    return this.contentToSlice().toJSON(options)
  }
}

/** Of several selections of one node only the last is kept. The order stays. */
function keepLastAtEachPos(selections: readonly SingleSelection[]): readonly SingleSelection[] {
  if (selections.length < 2) return selections
  // A later entry replaces an earlier one with the same key. Of selections at 2, 4, 2 the map
  // holds the second and third, so the filter leaves 4, 2.
  const lastAt = new Map(selections.map(selection => [selection.from, selection]))
  return selections.filter(selection => lastAt.get(selection.from) === selection)
}

/** Objects, which are selected from outside: nothing is typed into them. */
export class MultiSpecialNodeSelection extends MultiNodeSelection {
  /**
   * Sources are adapted first, so a kind can accept a position inside an object and select the
   * object itself.
   */
  static create(
    sources: readonly SelectionSource[],
    noFallback?: boolean,
    options?: SelectionOptions | null,
  ): MultiSelection | undefined {
    return this.createAdapted(sources, noFallback, options)
  }

  override get isSpecial(): boolean {
    return true
  }

  override get supportMulti(): boolean {
    return true
  }

  /**
   * With this the base constructor skips its search and leaves `$editor` null.
   */
  override get insideEditor(): boolean {
    return false
  }

  override get typable(): boolean {
    return false
  }

  override getTypableSelection(): MultiSelection | null {
    return null
  }
}
