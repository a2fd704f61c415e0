import { BoundingBoxUtil } from '../math/bounding-box-util.ts'
import type { Matrix } from '../math/matrix.ts'
import { matrixFromTransform } from '../math/matrix-from-transform.ts'
import type { TransformRecord } from '../math/transform-record.ts'
import { GeometryInfo } from './geometry-info.ts'
import { type RectData, rectFromSides } from './rect-data.ts'

interface TransformConfig {
  readonly transform: TransformRecord
}

/** The outline of a slide's box, which a transform record places. */
export class TransformedGeometryInfo extends GeometryInfo<TransformConfig> {
  #transformedRect?: RectData

  getTransform(): TransformRecord {
    return this.customConfig.transform
  }

  /** A new matrix on every call, which the caller may change. */
  getTransformMatrix(): Matrix {
    return matrixFromTransform(this.getTransform())
  }

  /** The upright bounds of the placed box. */
  getTransformedRect(): RectData {
    this.#transformedRect ??= this.computeTransformedRect()
    return this.#transformedRect
  }

  protected computeTransformedRect(): RectData {
    const { left, top, right, bottom } = BoundingBoxUtil.fromTransform(this.getTransform())
    return rectFromSides(left, top, right, bottom)
  }

  updateCustomConfig(changes: Partial<TransformConfig>): this {
    return this.copy({ customConfig: { ...this.customConfig, ...changes } })
  }

  updateTransform(transform: TransformRecord): this {
    return this.resize(Math.abs(transform.width), Math.abs(transform.height)).updateCustomConfig({
      transform,
    })
  }
}
