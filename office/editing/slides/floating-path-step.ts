import type { CustomMap } from '#office/model/maps/custom-map.ts'
import { KeyedCustomMap } from '#office/model/maps/keyed-custom-map.ts'
import type { Mappable } from '#office/model/maps/mappable.ts'
import { TransformDeltaMap } from '#office/model/maps/transform-delta-map.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import type { DepthInfo } from '#office/model/positions/depth-info.ts'
import { floatingState } from '#office/presentation/floating/floating-state.ts'
import { PathStep } from '../steps/path-step.ts'
import type { Step } from '../steps/step.ts'
import type { Placement } from './transform-deltas.ts'

/** What a step did to the places of other objects, for the steps that are mapped through it. */
export function toCustomMap(deltas: TransformDeltaMap | undefined): CustomMap | null {
  return deltas?.size ? new KeyedCustomMap({ transform: deltas }) : null
}

/** Where an object is on the slide. */
export function placeOf(node: Node): Placement {
  const { transform, transform_matrix } = floatingState(node)
  return { transform, matrix: transform_matrix }
}

/** Of the group around it; nothing when there is none. */
export function parentPlaceOf(node: Node): Placement {
  const { parent_transform, parent_transform_matrix } = floatingState(node)
  return { transform: parent_transform, matrix: parent_transform_matrix }
}

/** A change of one object on a slide. */
export abstract class FloatingPathStep extends PathStep {
  /** of the last document that the step was applied to */
  #deltas: TransformDeltaMap | undefined

  protected startDeltas(): TransformDeltaMap {
    this.#deltas = new TransformDeltaMap()
    return this.#deltas
  }

  protected get deltas(): TransformDeltaMap | undefined {
    return this.#deltas
  }

  override customMap(): CustomMap | null {
    return toCustomMap(this.#deltas)
  }

  /** The object, if it is one and the range covers it exactly. */
  protected checkFloatingPathData(doc: RootNode): DepthInfo | null {
    const info = this.checkPathData(doc, this.from, this.to)
    return info?.node.is('FloatingObject') ? info : null
  }

  protected override doMap(mapping: Mappable): Step | null {
    const { from, to, deleted } = this.mapRange(mapping)
    return deleted ? null : this.with({ from, to })
  }
}
