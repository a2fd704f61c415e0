import type { Point } from '../math/point.ts'
import { TransformedGeometryInfo } from './transformed-geometry-info.ts'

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
