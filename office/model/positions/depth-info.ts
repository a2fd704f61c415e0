import type { Node } from '../nodes/node.ts'
import type { FoundDepth, ResolvedPos } from './resolved-pos.ts'

/** One of the nodes around a position, or the one that starts there. */
export class DepthInfo implements FoundDepth {
  readonly $pos: ResolvedPos
  readonly depth: number
  /** before the node */
  readonly pos: number
  readonly node: Node

  constructor(
    $pos: ResolvedPos,
    depth = $pos.depth + 1,
    pos = $pos.before(depth),
    node = $pos.node(depth),
  ) {
    this.$pos = $pos
    this.depth = depth
    this.pos = pos
    this.node = node
  }

  // For editors, whose searches may have found nothing; nothing here calls these four.

  static getResolvedPos(info?: DepthInfo | null): ResolvedPos | undefined {
    return info?.$pos
  }

  static getDepth(info?: DepthInfo | null): number {
    return info?.depth ?? Number.NaN
  }

  static getPos(info?: DepthInfo | null): number {
    return info?.pos ?? Number.NaN
  }

  static getNode(info?: DepthInfo | null): Node | undefined {
    return info?.node
  }
}
