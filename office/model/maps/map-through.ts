import { type MappedRange, type MapResult, toMappedNodeRange, toMappedRange } from './map-result.ts'
import type { StepMap } from './step-map.ts'

/** Maps through a plain list of maps from `start` on, without custom maps and mirrors. */
export function mapThroughMaps(
  maps: readonly StepMap[],
  pos: number,
  bias?: number,
  isNode = false,
  start = 0,
): number {
  let mapped = pos
  for (let i = start; i < maps.length; i++) {
    const map = maps[i]!
    mapped = isNode ? map.mapNode(mapped, bias) : map.map(mapped, bias)
  }
  return mapped
}

/** Deleted when any of the maps deletes the position. */
export function mapResultThroughMaps(
  maps: readonly StepMap[],
  pos: number,
  bias?: number,
  isNode = false,
  start = 0,
): MapResult {
  let mapped = pos
  let deleted = false
  for (let i = start; i < maps.length; i++) {
    const map = maps[i]!
    const result = isNode ? map.mapNodeResult(mapped, bias) : map.mapResult(mapped, bias)
    mapped = result.pos
    if (result.deleted) deleted = true
  }
  return { pos: mapped, deleted }
}

export function mapRangeThroughMaps(
  maps: readonly StepMap[],
  from: number,
  to: number,
  isNode = false,
  start = 0,
): MappedRange {
  const mappedFrom = mapResultThroughMaps(maps, from, 1, isNode, start)
  const mappedTo = mapResultThroughMaps(maps, to, -1, isNode, start)
  return isNode ? toMappedNodeRange(mappedFrom, mappedTo) : toMappedRange(mappedFrom, mappedTo)
}

/**
 * Whether the range meets a change of any of the maps, wherever those before it have moved the
 * range.
 */
export function intersectThroughMaps(maps: readonly StepMap[], from: number, to: number): boolean {
  let [start, end] = [from, to]
  for (const map of maps) {
    if (map.intersect(start, end)) return true
    start = map.map(start, -1)
    end = map.map(end, 1)
  }
  return false
}
