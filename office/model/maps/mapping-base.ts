import type { CustomMap } from './custom-map.ts'
import type { MapResult } from './map-result.ts'
import { intersectThroughMaps, mapThroughMaps } from './map-through.ts'
import { MappableBase, type MappingOptions } from './mappable.ts'
import type { StepMap } from './step-map.ts'

/**
 * The maps of several steps in a row. Where one step undoes another, the two are mirrors: a
 * position that the first deletes comes back in its old place with the second.
 */
export abstract class MappingBase extends MappableBase {
  posMaps: StepMap[]
  /** beside each step's map its custom map, or null */
  customMaps: (CustomMap | null)[]
  /** the first map in use, and the one after the last; absent: all that follow */
  mapFrom: number
  mapTo: number | undefined
  /** index pairs in a row: the second map undoes the first */
  mirror: number[]

  constructor(
    posMaps: readonly StepMap[] = [],
    customMaps: readonly (CustomMap | null)[] = [],
    mapFrom = 0,
    mirror: readonly number[] = [],
  ) {
    super()
    this.posMaps = [...posMaps]
    this.customMaps = [...customMaps]
    this.mapFrom = mapFrom
    this.mirror = [...mirror]
    this.assertValid()
  }

  /** Gives each step's map a custom map or null, and each mirror its partner. */
  assertValid(): void {
    const { customMaps, mirror, length } = this
    while (customMaps.length < length) customMaps.push(null)
    customMaps.length = length
    if (mirror.length % 2 === 1) mirror.pop()
  }

  get length(): number {
    return this.posMaps.length
  }

  /** How many maps are in use. */
  getMappingCount(): number {
    return this.#end - this.mapFrom
  }

  get #end(): number {
    return this.mapTo ?? this.length
  }

  getPosMaps(): readonly StepMap[] {
    return this.posMaps
  }

  override isMappable(): boolean {
    return this.length > 0
  }

  /** The other one of the pair; −1 for a map without a mirror. */
  getMirror(index: number): number {
    const at = this.mirror.indexOf(index)
    return at === -1 ? -1 : this.mirror[at ^ 1]!
  }

  override mapResult(pos: number, bias?: number, options?: MappingOptions): MapResult {
    return this.#run(pos, bias, false, options)
  }

  override mapNodeResult(pos: number, bias?: number, options?: MappingOptions): MapResult {
    return this.#run(pos, bias, true, options)
  }

  override map(pos: number, bias?: number, options?: MappingOptions): number {
    return this.#runSimple(pos, bias, false, options)
  }

  override mapNode(pos: number, bias?: number, options?: MappingOptions): number {
    return this.#runSimple(pos, bias, true, options)
  }

  override intersect(from: number, to: number): boolean {
    return intersectThroughMaps(this.posMaps, from, to)
  }

  #runSimple(
    pos: number,
    bias: number | undefined,
    isNode: boolean,
    options: MappingOptions | undefined,
  ): number {
    if (this.mirror.length > 0) return this.#run(pos, bias, isNode, options).pos
    const maps = this.mapTo === undefined ? this.posMaps : this.posMaps.slice(0, this.mapTo)
    return mapThroughMaps(maps, pos, bias, isNode, this.mapFrom)
  }

  #run(
    pos: number,
    bias: number | undefined,
    isNode: boolean,
    options: MappingOptions | undefined,
  ): MapResult {
    const end = this.#end
    const custom = options?.map_custom
    /** for the maps ahead that restore what an earlier one replaced */
    const keys = new Map<number, number>()
    let mapped = pos
    let deleted = false
    for (let at = this.mapFrom; at < end; at++) {
      if (custom) this.customMaps[at]?.map(custom, mapped, bias, isNode, deleted, false)

      const map = this.posMaps[at]!
      const restored = recoverTouched(map, mapped, keys.get(at))
      if (restored !== undefined) {
        mapped = restored
      } else {
        const result = isNode
          ? map.mapNodeResult(mapped, bias, options)
          : map.mapResult(mapped, bias, options)
        const mirror = result.recover === undefined ? -1 : this.getMirror(at)
        const hasMirror = mirror > at && mirror < end
        const jumped =
          hasMirror && result.deleted ? recover(this.posMaps[mirror]!, result.recover!) : undefined
        if (jumped !== undefined) {
          // What lies between saw the content gone, so it can't tell where the position is.
          at = mirror
          mapped = jumped
        } else {
          if (hasMirror && !result.deleted) keys.set(mirror, result.recover!)
          if (result.deleted) deleted = true
          mapped = result.pos
        }
      }

      if (custom) this.customMaps[at]?.map(custom, mapped, bias, isNode, deleted, true)
    }
    return { pos: mapped, deleted }
  }
}

function recoverTouched(map: StepMap, pos: number, key: number | undefined): number | undefined {
  return key !== undefined && map.touches(pos, key) ? recover(map, key) : undefined
}

function recover(map: StepMap, key: number): number | undefined {
  const pos = map.recover(key)
  return Number.isNaN(pos) ? undefined : pos
}
