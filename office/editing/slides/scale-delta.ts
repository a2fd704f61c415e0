import { type MatrixArray, MatrixUtil } from '#office/drawing/math/matrix-util.ts'
import type { Point } from '#office/drawing/math/point.ts'
import type { PartialTransform, TransformRecord } from '#office/drawing/math/transform-record.ts'
import { TransformUtil } from '#office/drawing/math/transform-util.ts'
import { invertScale, PlaceDelta } from './transform-deltas.ts'

/** An object's place on the slide before the step, where that is at hand. */
interface FinalPlace {
  readonly final_trans?: PartialTransform | null
  readonly final_matrix?: MatrixArray | null
}

interface ScaledPlaces {
  readonly ori_final_trans: TransformRecord
  readonly ori_final_matrix: MatrixArray
  readonly new_final_trans: TransformRecord
  readonly new_final_matrix: MatrixArray
  readonly trans: TransformRecord
}

/** A member of a group that was scaled, along the axes of that group and from its top left corner. */
export class ScaleDelta extends PlaceDelta {
  readonly matrix: MatrixArray
  readonly parent_new_final_trans: PartialTransform
  readonly parent_new_final_matrix: MatrixArray

  constructor(
    readonly scale: Point,
    /** of the scaled group; for apps, as its matrix is all that is needed here */
    readonly ref_final_trans: PartialTransform,
    readonly ref_final_matrix: MatrixArray,
    /** of the group that the member is in: the scaled one, or one inside that */
    readonly parent_ori_final_trans: PartialTransform,
    readonly parent_ori_final_matrix: MatrixArray,
    parent_new_final_trans?: PartialTransform,
    parent_new_final_matrix?: MatrixArray,
  ) {
    super()
    this.matrix = TransformUtil.getScaleAppliedMatrix(scale, ref_final_matrix)
    this.parent_new_final_trans =
      parent_new_final_trans ??
      TransformUtil.applyMatrix(this.matrix, parent_ori_final_trans, parent_ori_final_matrix)
    this.parent_new_final_matrix =
      parent_new_final_matrix ?? MatrixUtil.fromTransform(this.parent_new_final_trans)
  }

  override invert(): ScaleDelta {
    return new ScaleDelta(
      invertScale(this.scale),
      this.ref_final_trans,
      this.ref_final_matrix,
      this.parent_ori_final_trans,
      this.parent_ori_final_matrix,
    )
  }

  /** `trans` is the member's place in its group, and so is that of the result. */
  applyWithInfo(trans: PartialTransform, info: FinalPlace = {}): ScaledPlaces {
    const oldPlace =
      info.final_trans ??
      TransformUtil.merge(this.parent_ori_final_trans, trans, this.parent_ori_final_matrix)
    const oldMatrix = info.final_matrix ?? MatrixUtil.fromTransform(oldPlace)
    const newPlace = TransformUtil.applyMatrix(this.matrix, oldPlace, oldMatrix)
    const newMatrix = MatrixUtil.fromTransform(newPlace)
    return {
      ori_final_trans: oldPlace as TransformRecord,
      ori_final_matrix: oldMatrix,
      new_final_trans: newPlace,
      new_final_matrix: newMatrix,
      trans: TransformUtil.split(
        this.parent_new_final_trans,
        newPlace,
        this.parent_new_final_matrix,
        newMatrix,
      ),
    }
  }

  override apply(trans: TransformRecord, info?: FinalPlace): TransformRecord {
    return this.applyWithInfo(trans, info).trans
  }
}
