import { BoundingBoxUtil } from '../math/bounding-box-util.ts'
import type { Matrix } from '../math/matrix.ts'
import { matrixFromTransform } from '../math/matrix-from-transform.ts'
import type { Point } from '../math/point.ts'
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

/** A node of a slide that may have an outline for connectors to attach to. */
interface ConnectableNode {
  readonly type: { readonly connectable?: boolean }
  is(name: string): boolean
  queryChildNode(name: string): { getState(key: string): unknown } | null | undefined
}

export type ConnectionTarget = { readonly cxnIndex: number } & (
  | { readonly geometryInfo: TransformedGeometryInfo }
  | { readonly geometryInfo?: undefined; readonly node?: ConnectableNode | null }
)

/** The point of a connection site in the coordinates of the box's parent; null when there is none. */
export function resolveConnectionPoint(target: ConnectionTarget): Point | null {
  const info = target.geometryInfo ?? findGeometryInfo(target.node)
  const site = info?.getConnectionData(target.cxnIndex)
  return site ? info!.getTransformMatrix().apply(site.pos) : null
}

function findGeometryInfo(node?: ConnectableNode | null): TransformedGeometryInfo | undefined {
  return node?.is('Box') && node.type.connectable ? getSvgGeometryInfo(node) : undefined
}

/** The outline of what a box shows; nothing for a table, or before the box's state is worked out. */
export function getSvgGeometryInfo(
  node: Pick<ConnectableNode, 'queryChildNode'>,
): TransformedGeometryInfo | undefined {
  const info = node.queryChildNode('SvgElement')?.getState('geometryInfo')
  return info instanceof TransformedGeometryInfo ? info : undefined
}
