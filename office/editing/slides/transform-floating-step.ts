import { isPointAt, type Point } from '#office/drawing/math/point.ts'
import type { PartialTransform, TransformRecord } from '#office/drawing/math/transform-record.ts'
import { TransformUtil } from '#office/drawing/math/transform-util.ts'
import type { Mappable } from '#office/model/maps/mappable.ts'
import type { TransformDeltaMap } from '#office/model/maps/transform-delta-map.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import type { Step, StepJson, StepOutcome } from '../steps/step.ts'
import { applyTransforms, type TransformMap } from './apply-transforms.ts'
import { FloatingPathStep, placeOf } from './floating-path-step.ts'
import { ObjectDelta } from './object-delta.ts'
import { rerouteConnectors } from './reroute-connectors.ts'
import { ScaleDelta } from './scale-delta.ts'
import {
  invertScale,
  type Placement,
  ScaledTransform,
  ScaleFactorDelta,
} from './transform-deltas.ts'

/** Puts an object to another place in its group, or on the slide. What is in a group is scaled with it. */
export class TransformFloatingStep extends FloatingPathStep {
  /** null gives a placeholder back the place that its layout has for it */
  readonly trans: PartialTransform | null
  /** for objects that were scaled since the step was made, see `ScaledTransform` */
  readonly scale: Point | undefined

  constructor(from: number, to: number, trans?: PartialTransform | null, scale?: Point) {
    super(from, to)
    this.trans = trans ?? null
    this.scale = scale
  }

  static override fromJSON(_schema: Schema, json: StepJson): TransformFloatingStep {
    return new TransformFloatingStep(
      json.from as number,
      json.to as number,
      json.trans as PartialTransform | null,
      json.scale as Point | undefined,
    )
  }

  protected override doApply(doc: RootNode): StepOutcome {
    const node = this.checkFloatingNode(doc, this.from, this.to)
    if (!node) return 'No valid node in given `from`.'
    const deltas = this.startDeltas()
    // Only a placeholder can have no place of its own. Without a new one, any other object stays where it is.
    const canInherit = node.type.attrs.transform?.optional
    const transforms: TransformMap = new Map([[this.from, this.trans ?? (canInherit ? null : {})]])
    if (node.is('ObjectGroup')) this.#scaleMembers(node, deltas, transforms)
    const changed = applyTransforms(doc, transforms)
    return rerouteConnectors(changed.resolve(this.from), deltas)
  }

  #scaleMembers(group: Node, deltas: TransformDeltaMap, transforms: TransformMap): void {
    const scale = TransformUtil.getScale(group.attrs.transform as TransformRecord, this.trans ?? {})
    if (isPointAt(scale, 1)) return
    // From the scaled group back to the old one.
    deltas.set(this.from, new ScaleFactorDelta(invertScale(scale)))
    const place = placeOf(group)
    scaleInside(group, this.from, { scale, group: place, deltas, transforms }, place)
  }

  protected override doInvert(doc: RootNode): Step | null {
    const node = this.checkFloatingNode(doc, this.from, this.to)
    if (!node) return null
    const own = node.attrs.transform as TransformRecord | undefined
    // Known once the step has been applied, as it is before anybody undoes it.
    const delta = this.trans_map?.get(this.from)
    if (!own || !delta) return new TransformFloatingStep(this.from, this.to, own)
    const record = delta.applyResult(new ScaledTransform(own)) as ScaledTransform
    return new TransformFloatingStep(this.from, this.to, record.trans, record.scale)
  }

  protected override doMap(mapping: Mappable): Step | null {
    const transform = new ScaledTransform(this.trans, this.scale)
    const { from, to, deleted } = this.mapRange(mapping, { map_custom: { transform } })
    return deleted ? null : new TransformFloatingStep(from, to, transform.trans, transform.scale)
  }
}

interface Scaling {
  readonly scale: Point
  /** the scaled group, before the change */
  readonly group: Placement
  readonly deltas: TransformDeltaMap
  readonly transforms: TransformMap
}

/**
 * Works out the new records of all that is in a group. `newPlace` is where the group is by then. For the scaled group
 * itself that is its old place: its own new record says where it goes, and takes the members along.
 */
function scaleInside(parent: Node, pos: number, scaling: Scaling, newPlace: Placement): void {
  const { scale, group, deltas, transforms } = scaling
  const oldPlace = placeOf(parent)
  for (const { node, offset } of parent.iterateChildren()) {
    const memberPos = pos + 1 + offset
    const delta = new ScaleDelta(
      scale,
      group.transform!,
      group.matrix!,
      oldPlace.transform!,
      oldPlace.matrix!,
      newPlace.transform!,
      newPlace.matrix!,
    )
    const { transform: final_trans, matrix: final_matrix } = placeOf(node)
    const info = { final_trans, final_matrix }
    const places = delta.applyWithInfo(node.attrs.transform as TransformRecord, info)
    deltas.set(memberPos, ObjectDelta.of(node, delta))
    transforms.set(memberPos, places.trans)
    if (!node.is('ObjectGroup')) continue
    const { new_final_trans: transform, new_final_matrix: matrix } = places
    scaleInside(node, memberPos, scaling, { transform, matrix })
  }
}

TransformFloatingStep.register('transformFloating')
