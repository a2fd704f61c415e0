import {
  type MappedRange,
  type MapResult,
  toMappedNodeRange,
} from '#office/model/maps/map-result.ts'
import type { Mappable, MappingOptions } from '#office/model/maps/mappable.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { DepthInfo } from '#office/model/positions/depth-info.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import { Step } from './step.ts'

/** A change of the node that a range covers exactly. */
export abstract class PathStep extends Step {
  readonly from: number
  readonly to: number

  constructor(from: number, to: number) {
    super()
    this.from = from
    this.to = to
  }

  /** The position if a node starts there and, where an end is given, ends at it. */
  checkResolvedPos(doc: RootNode, pos: number, end?: number | null): ResolvedPos | null {
    const $pos = doc.resolve(pos)
    if (!$pos.self) return null
    return end == null || end === pos + $pos.self.nodeSize ? $pos : null
  }

  checkNode(doc: RootNode, pos: number, end?: number | null): Node | null {
    return this.checkResolvedPos(doc, pos, end)?.self ?? null
  }

  checkPathData(doc: RootNode, pos: number, end?: number | null): DepthInfo | null {
    const $pos = this.checkResolvedPos(doc, pos, end)
    return $pos && new DepthInfo($pos)
  }

  /** What the options hold as `map_custom`, such as indexes of a list, is mapped as well: in place, by custom maps. */
  mapRange(
    mapping: Mappable,
    fromOptions?: MappingOptions,
    toOptions?: MappingOptions,
  ): MappedRange {
    return toMappedNodeRange(
      mapping.mapNodeResult(this.from, 1, fromOptions),
      mapping.mapNodeResult(this.to, -1, toOptions),
    )
  }

  /** As `mapRange`, for any range and without options */
  mapNodeResult(
    mapping: Mappable,
    from: number,
    to: number,
  ): Pick<MappedRange, 'deleted' | 'from' | 'to'> {
    const start = mapping.mapNodeResult(from, 1)
    const end = mapping.mapNodeResult(to, -1)
    return { deleted: this.checkMapResultDeleted(start, end), from: start.pos, to: end.pos }
  }

  checkMapResultDeleted(from: MapResult, to: MapResult): boolean {
    return toMappedNodeRange(from, to).deleted
  }
}
