import type { MatrixArray } from '#office/drawing/math/matrix-util.ts'
import { invertPoint, isPointAt, negatePoint, type Point } from '#office/drawing/math/point.ts'
import {
  copyTransform,
  type PartialTransform,
  type TransformRecord,
} from '#office/drawing/math/transform-record.ts'
import { TransformUtil } from '#office/drawing/math/transform-util.ts'
import { TransformDelta } from '#office/model/maps/transform-delta.ts'

// What a step does to the places of objects beside the one that it is about. A later step that puts one of
// them somewhere is mapped through it.
//
// In names, "final" is a place on the slide rather than in a group, "ori" is before the step, and "new" after it.

/** An object's place on the slide. */
export interface Placement {
  readonly transform?: PartialTransform | null
  readonly matrix?: MatrixArray | null
}

/** What deltas act on: the place that a step has for an object. */
export class ScaledTransform {
  trans: TransformRecord | null | undefined
  /**
   * what lengths in the object as it is now are multiplied by to be lengths in the object as the step knew it: 0.5 after it was
   * made twice as large
   */
  scale: Point

  constructor(trans?: PartialTransform | null, scale?: Point | null) {
    this.trans = copyTransform(trans) as TransformRecord | null | undefined
    this.scale = { x: scale?.x ?? 1, y: scale?.y ?? 1 }
  }
}

const unscaled: Point = { x: 1, y: 1 }

export abstract class PlaceDelta extends TransformDelta<TransformRecord, ScaledTransform> {
  override applyResult(record: ScaledTransform, options?: object): ScaledTransform {
    if (record.trans) record.trans = this.apply(record.trans, options)
    return record
  }
}

/** A group that was fitted to its members: its origin moved along its own axes, and its size changed. */
export class MoveSizeDelta extends PlaceDelta {
  constructor(
    readonly move_offset: Point,
    readonly size_offset: Point,
  ) {
    super()
  }

  override invert(): MoveSizeDelta {
    return new MoveSizeDelta(negatePoint(this.move_offset), negatePoint(this.size_offset))
  }

  get isMove(): boolean {
    return !isPointAt(this.move_offset, 0)
  }

  /** The change as a record in the object's own frame. */
  getTransform({ width, height }: TransformRecord, scale = unscaled): PartialTransform {
    return {
      left: this.move_offset.x * scale.x,
      top: this.move_offset.y * scale.y,
      width: Math.abs(width) + this.size_offset.x * scale.x,
      height: Math.abs(height) + this.size_offset.y * scale.y,
    }
  }

  override apply(trans: TransformRecord, options?: { readonly scale?: Point }): TransformRecord {
    const change = this.getTransform(trans, options?.scale)
    return this.isMove ? TransformUtil.merge(trans, change) : TransformUtil.add(trans, change)
  }

  override applyResult(record: ScaledTransform): ScaledTransform {
    return super.applyResult(record, { scale: record.scale })
  }
}

/** A member of a group that was fitted to its members: it stays where it is on the slide. */
export class MoveDelta extends PlaceDelta {
  constructor(readonly move_offset: Point) {
    super()
  }

  override invert(): MoveDelta {
    return new MoveDelta(negatePoint(this.move_offset))
  }

  override apply(trans: TransformRecord): TransformRecord {
    return TransformUtil.translate(trans, this.move_offset.x, this.move_offset.y)
  }
}

/** The factors that take a scaling back. None does for what was left without width or height: that stays as it is. */
export function invertScale({ x, y }: Point): Point {
  return invertPoint({ x: x || 1, y: y || 1 })
}

/** A group that was scaled. A later step that puts the group somewhere still does so, and only notes the factor. */
export class ScaleFactorDelta extends PlaceDelta {
  constructor(readonly scale: Point) {
    super()
  }

  override invert(): ScaleFactorDelta {
    return new ScaleFactorDelta(invertScale(this.scale))
  }

  override apply(trans: TransformRecord): TransformRecord {
    return trans
  }

  override applyResult(record: ScaledTransform): ScaledTransform {
    record.scale = { x: record.scale.x * this.scale.x, y: record.scale.y * this.scale.y }
    return record
  }
}

/** An object that stays where it is on the slide, but in another group or in none. */
export class ParentChangeDelta extends PlaceDelta {
  constructor(
    readonly parent_ori_final_trans?: PartialTransform | null,
    readonly parent_ori_final_matrix?: MatrixArray | null,
    readonly parent_new_final_trans?: PartialTransform | null,
    readonly parent_new_final_matrix?: MatrixArray | null,
  ) {
    super()
  }

  static between(before: Placement, after: Placement): ParentChangeDelta {
    return new ParentChangeDelta(before.transform, before.matrix, after.transform, after.matrix)
  }

  override invert(): ParentChangeDelta {
    return new ParentChangeDelta(
      this.parent_new_final_trans,
      this.parent_new_final_matrix,
      this.parent_ori_final_trans,
      this.parent_ori_final_matrix,
    )
  }

  override apply(trans: TransformRecord): TransformRecord {
    const place = TransformUtil.merge(
      this.parent_ori_final_trans,
      trans,
      this.parent_ori_final_matrix,
    )
    return TransformUtil.split(this.parent_new_final_trans, place, this.parent_new_final_matrix)
  }
}
