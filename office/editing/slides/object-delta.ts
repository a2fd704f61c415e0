import { pick } from 'es-toolkit'
import {
  copyTransform,
  type TransformRecord,
  transformFields,
} from '#office/drawing/math/transform-record.ts'
import { TransformDelta } from '#office/model/maps/transform-delta.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { isNear } from '#office/model/values/numbers.ts'
import { type PlaceDelta, ScaledTransform } from './transform-deltas.ts'

/**
 * What a step does to the place of one object. A step that is mapped through it may name some fields only,
 * such as where the object is to stand and not how large it is. The others are taken from the object to work out the
 * new place, and left out of that again, unless the named ones made a difference to them.
 */
export class ObjectDelta extends TransformDelta<TransformRecord, ScaledTransform> {
  constructor(
    /** the object's own record before the change */
    readonly own: TransformRecord,
    readonly change: PlaceDelta,
  ) {
    super()
  }

  static of({ attrs }: Node, change: PlaceDelta): ObjectDelta | PlaceDelta {
    // Placeholders may have none of their own.
    return attrs.transform ? new ObjectDelta(attrs.transform as TransformRecord, change) : change
  }

  override invert(): ObjectDelta {
    return new ObjectDelta(this.change.apply(this.own), this.change.invert())
  }

  override apply(trans: TransformRecord, options?: object): TransformRecord {
    return this.change.apply(trans, options)
  }

  override applyResult(record: ScaledTransform): ScaledTransform {
    const { own, change } = this
    const { trans: asked, scale } = record
    if (!asked) return change.applyResult(record)
    const unasked = change.applyResult(new ScaledTransform(own, scale)).trans
    const whole = change.applyResult(new ScaledTransform(copyTransform(own, asked), scale))
    const fields = transformFields.filter(
      field => field in asked || !isNear(whole.trans?.[field], unasked?.[field]),
    )
    record.trans = pick(whole.trans!, fields)
    record.scale = whole.scale
    return record
  }
}
