import { isRecord } from '../values/records.ts'
import type { MapResult } from './map-result.ts'
import { ReplacePosMap } from './replace-pos-map.ts'
import { ShiftPosMap } from './shift-pos-map.ts'
import { StepMap, type StepMapJson } from './step-map.ts'

export interface GroupItem {
  readonly pos: number
  readonly node: { readonly nodeSize: number }
}

/**
 * Nodes gathered into a new group: moved together, then wrapped. Ungrouping undoes both in turn.
 */
export class GroupPosMap extends StepMap {
  static override readonly mapId = 'groupPos'
  static readonly empty = new GroupPosMap()

  readonly posMap: ReplacePosMap
  readonly shiftPosMap: ShiftPosMap
  /** the nodes are gathered, not let go again */
  readonly group: boolean

  /** The items come to stand in a row, which takes the place at `target`. */
  constructor(items: readonly GroupItem[] = [], target = 0) {
    super()
    const before = items.filter(item => item.pos < target)
    const base = before.reduce((pos, item) => pos - item.node.nodeSize, target)
    let end = base
    const moves = items.flatMap(({ pos, node: { nodeSize } }) => {
      const to = end
      end += nodeSize
      return [pos, nodeSize, to]
    })
    // The group's own start and end, one position each, around the row.
    this.posMap =
      items.length > 0 ? new ReplacePosMap([base, 0, 1, end, 0, 1]) : ReplacePosMap.empty
    this.shiftPosMap = items.length > 0 ? new ShiftPosMap(moves) : ShiftPosMap.empty
    this.group = true
  }

  /** Of parts that are made already, which the constructor would work out from nodes. */
  static from(posMap: ReplacePosMap, shiftPosMap: ShiftPosMap, group: boolean): GroupPosMap {
    return Object.assign(new GroupPosMap(), { posMap, shiftPosMap, group })
  }

  static fromJSON(json: StepMapJson): GroupPosMap {
    const posMap = readMap(json.posMap)
    const shiftPosMap = readMap(json.shiftPosMap)
    return GroupPosMap.from(
      posMap instanceof ReplacePosMap ? posMap : ReplacePosMap.empty,
      shiftPosMap instanceof ShiftPosMap ? shiftPosMap : ShiftPosMap.empty,
      json.group === true,
    )
  }

  override toJSON(): StepMapJson {
    return {
      id: GroupPosMap.mapId,
      posMap: this.posMap.toJSON(),
      shiftPosMap: this.shiftPosMap.toJSON(),
      group: this.group,
    }
  }

  override isMappable(): boolean {
    return this.posMap.isMappable() || this.shiftPosMap.isMappable()
  }

  override mapResult(pos: number, bias?: number): MapResult {
    if (this.group) return this.posMap.mapResult(this.shiftPosMap.map(pos, bias), bias)
    const result = this.posMap.mapResult(pos, bias)
    return { ...result, pos: this.shiftPosMap.map(result.pos, bias) }
  }

  override mapNodeResult(pos: number, bias?: number): MapResult {
    if (this.group) return this.posMap.mapNodeResult(this.shiftPosMap.mapNode(pos, bias), bias)
    const result = this.posMap.mapNodeResult(pos, bias)
    return { ...result, pos: this.shiftPosMap.mapNode(result.pos, bias) }
  }

  // These two speak of positions as `posMap` has them, without what `shiftPosMap` does.

  override recover(key: number): number {
    return this.posMap.recover(key)
  }

  override touches(pos: number, key: number): boolean {
    return this.posMap.touches(pos, key)
  }

  override invert(): GroupPosMap {
    return GroupPosMap.from(this.posMap.invert(), this.shiftPosMap.invert(), !this.group)
  }

  override toString(): string {
    const maps = [this.posMap, this.shiftPosMap].map(map => JSON.stringify(map))
    return [this.group ? 'group' : 'ungroup', ...maps].join('\n')
  }
}

function readMap(json: unknown): StepMap | null {
  return isRecord(json) ? StepMap.deserializeJSON(json as StepMapJson, 'pos') : null
}

StepMap.register(GroupPosMap)
