/*
 * Describes the move by the node's range and its index afterwards, and works out both the new
 * document and a position map from them. `apply` rebuilds the parent with its children in the new
 * order, while `posMap` records only a shift, so positions can follow the moved node. The map
 * depends on the document, so it is kept for the last one given. `invert` needs the document from
 * before the move.
 */
import { clamp } from 'es-toolkit'
import type { Mappable } from '../maps/mappable.ts'
import { ShiftPosMap } from '../maps/shift-pos-map.ts'
import type { RootNode } from '../nodes/root-node.ts'
import { Slice } from '../nodes/slice.ts'
import type { DepthInfo } from '../positions/depth-info.ts'
import type { Schema } from '../schema/schema.ts'
import { PathStep } from './path-step.ts'
import type { Step, StepJson } from './step.ts'
import { StepResult } from './step-result.ts'

/** Moves a node to another place among its siblings. */
export class OrderNodeStep extends PathStep {
  /** the node's index after the move */
  readonly index: number
  /** the document that `pos_map` is for */
  cache_doc: RootNode | null = null
  pos_map = ShiftPosMap.empty

  constructor(from: number, to: number, index: number) {
    super(from, to)
    this.index = index
  }

  static override fromJSON(_schema: Schema, json: StepJson): OrderNodeStep {
    return new OrderNodeStep(json.from as number, json.to as number, json.index as number)
  }

  override apply(doc: RootNode): StepResult {
    const info = this.checkPathData(doc, this.from, this.to)
    if (!info) return StepResult.fail('No valid node in given from.')
    // Fills the cache, so that `posMap` without a document answers for this one afterwards.
    this.posMap(doc)
    const { oldIndex, newIndex } = this.#indexesOf(info)
    if (oldIndex === newIndex) return StepResult.ok(doc)

    const { $pos, node } = info
    const { parent } = $pos
    const content = parent.content
      .replaceChild(oldIndex, node.copy(node.content))
      .moveTo(oldIndex, newIndex)
    const moved = Slice.from(parent.copy(content))
    return StepResult.fromReplace(doc, $pos.before(), $pos.after(), moved)
  }

  #indexesOf({ $pos }: DepthInfo): { readonly oldIndex: number; readonly newIndex: number } {
    const last = $pos.parent.childCount - 1
    // An index past the end means the last place: 9 among three siblings becomes 2.
    return { oldIndex: $pos.index(), newIndex: clamp(this.index, 0, last) }
  }

  /** Without a document the map for the last one. */
  override posMap(doc?: RootNode | null): ShiftPosMap {
    if (doc && doc !== this.cache_doc) {
      this.pos_map = this.#createShiftMap(doc)
      this.cache_doc = doc
    }
    return this.pos_map
  }

  #createShiftMap(doc: RootNode): ShiftPosMap {
    const info = this.checkPathData(doc, this.from, this.to)
    if (!info) return ShiftPosMap.empty
    const { oldIndex, newIndex } = this.#indexesOf(info)
    if (oldIndex === newIndex) return ShiftPosMap.empty

    const { $pos, node, pos } = info
    // Going forward, the node's own size has to come off, since it leaves a gap before the target.
    // With sizes 3, 4 and 5, moving the first to index 2 gives 12 - 3 = 9, the sizes of the two
    // now before it.
    const target =
      oldIndex < newIndex
        ? $pos.parent.offsetAt(newIndex + 1) - node.nodeSize
        : $pos.parent.offsetAt(newIndex)
    return new ShiftPosMap([pos, node.nodeSize, $pos.start() + target])
  }

  override invert(doc: RootNode): Step | null {
    const info = this.checkPathData(doc, this.from, this.to)
    if (!info) return null
    // The way back starts where the node stands after the move, and leads to the index it has in
    // `doc`.
    const { from, to } = this.mapNodeResult(this.posMap(doc), this.from, this.to)
    return new OrderNodeStep(from, to, info.$pos.index())
  }

  override map(mapping: Mappable): Step | null {
    const { from, to, deleted } = this.mapNodeResult(mapping, this.from, this.to)
    return deleted ? null : new OrderNodeStep(from, to, this.index)
  }

  override toJSON(): StepJson {
    const { stepType, from, to, index } = this
    return { stepType, from, to, index }
  }
}

OrderNodeStep.register('orderNode')
