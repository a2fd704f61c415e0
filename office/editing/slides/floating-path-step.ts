import type { CustomMap } from '#office/model/maps/custom-map.ts'
import { KeyedCustomMap } from '#office/model/maps/keyed-custom-map.ts'
import type { Mappable } from '#office/model/maps/mappable.ts'
import { ReplacePosMap } from '#office/model/maps/replace-pos-map.ts'
import type { StepMap } from '#office/model/maps/step-map.ts'
import { TransformDeltaMap } from '#office/model/maps/transform-delta-map.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { DepthInfo } from '#office/model/positions/depth-info.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import { floatingState } from '#office/presentation/floating/floating-state.ts'
import { PathStep } from '../steps/path-step.ts'
import type { Step } from '../steps/step.ts'
import type { Placement } from './transform-deltas.ts'

/** What a step did to the places of other objects, for the steps that are mapped through it. */
export function toCustomMap(deltas: TransformDeltaMap | undefined): CustomMap | null {
  return deltas ? new KeyedCustomMap({ transform: deltas }) : null
}

/** Where an object is on the slide. */
export function placeOf(node: Node): Placement {
  const { transform, transform_matrix } = floatingState(node)
  return { transform, matrix: transform_matrix }
}

/** Where the group around the object is; nothing when there is none. */
export function parentPlaceOf(node: Node): Placement {
  const { parent_transform, parent_transform_matrix } = floatingState(node)
  return { transform: parent_transform, matrix: parent_transform_matrix }
}

/** A change of one object on a slide. */
export abstract class FloatingPathStep extends PathStep {
  /** what the step did to the places of objects when it was last applied */
  #deltas: TransformDeltaMap | undefined
  /** the map that was worked out last, and its document */
  #posMap: { readonly doc: RootNode; readonly map: StepMap } | undefined

  protected startDeltas(): TransformDeltaMap {
    this.#deltas = new TransformDeltaMap()
    return this.#deltas
  }

  /** What the step did to the places of objects, if it did anything. */
  get trans_map(): TransformDeltaMap | undefined {
    return this.#deltas?.size ? this.#deltas : undefined
  }

  override customMap(): CustomMap | null {
    return toCustomMap(this.trans_map)
  }

  protected override doCreatePosMap(doc: RootNode): StepMap {
    return this.checkPosMap(doc) ?? this.genPosMap(doc)
  }

  /** The map that was worked out last, if that was for this document. */
  checkPosMap(doc: RootNode): StepMap | undefined {
    return this.#posMap?.doc === doc ? this.#posMap.map : undefined
  }

  /** Works out the map, and keeps it for the next call. */
  genPosMap(doc: RootNode): StepMap {
    const map = this._genPosMap(doc)
    this.#posMap = { doc, map }
    return map
  }

  /** How the step moves positions: this is what subclasses override. */
  protected _genPosMap(_doc: RootNode): StepMap {
    return ReplacePosMap.empty
  }

  /** The position of an object that covers the range exactly. */
  checkFloatingResolvedPos(doc: RootNode, from: number, to?: number): ResolvedPos | null {
    const $pos = this.checkResolvedPos(doc, from, to)
    return $pos?.self?.is('FloatingObject') ? $pos : null
  }

  checkFloatingNode(doc: RootNode, from: number, to?: number): Node | null {
    return this.checkFloatingResolvedPos(doc, from, to)?.self ?? null
  }

  checkFloatingPathData(doc: RootNode, from: number, to?: number): DepthInfo | null {
    const $pos = this.checkFloatingResolvedPos(doc, from, to)
    return $pos && new DepthInfo($pos)
  }

  protected override doMap(mapping: Mappable): Step | null {
    const { from, to, deleted } = this.mapRange(mapping)
    return deleted ? null : this.with({ from, to })
  }
}

/** A change of a group of objects. */
export abstract class GroupPathStep extends FloatingPathStep {
  checkGroupResolvedPos(doc: RootNode, from: number, to?: number): ResolvedPos | null {
    const $pos = this.checkFloatingResolvedPos(doc, from, to)
    return $pos?.self?.is('ObjectGroup') ? $pos : null
  }

  checkGroupNode(doc: RootNode, from: number, to?: number): Node | null {
    return this.checkGroupResolvedPos(doc, from, to)?.self ?? null
  }
}

/** A change of objects that can be in groups: placeholders, tables and videos can't. */
export abstract class GroupablePathStep extends FloatingPathStep {
  checkGroupableResolvedPos(doc: RootNode, from: number, to?: number): ResolvedPos | null {
    const $pos = this.checkResolvedPos(doc, from, to)
    return $pos?.self?.is('FloatingObject') && $pos.self.type.groupable ? $pos : null
  }
}
