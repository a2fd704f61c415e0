import type { CustomMap } from './custom-map.ts'
import type { MapResult } from './map-result.ts'
import { intersectThroughMaps, mapThroughMaps } from './map-through.ts'
import { MappableBase, type MappingOptions } from './mappable.ts'
import type { StepMap } from './step-map.ts'

/** What one position is mapped by, from the first map to the last. */
interface Way {
  /** behind the last map */
  readonly end: number
  readonly bias: number | undefined
  readonly isNode: boolean
  readonly options: MappingOptions | undefined
  /** for the maps ahead that restore what an earlier one replaced */
  readonly recoveryKeys: Map<number, number>
}

interface Stage extends MapResult {
  /** the last map that is done */
  readonly last: number
}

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

  /** Gives each step's map a custom map or null, and drops a mirror without a partner. */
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
    // Pairs begin at even places.
    return at === -1 ? -1 : this.mirror[at % 2 === 0 ? at + 1 : at - 1]!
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

  /** Asks all maps, whichever are in use. */
  override intersect(from: number, to: number): boolean {
    return intersectThroughMaps(this.posMaps, from, to)
  }

  /** Only a mirror needs more than the position itself. Without one, custom maps are left out. */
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
    const way: Way = { end, bias, isNode, options, recoveryKeys: new Map() }
    let mapped = pos
    let deleted = false
    let at = this.mapFrom
    while (at < end) {
      if (custom) this.customMaps[at]?.map(custom, mapped, bias, isNode, deleted, false)
      const stage = this.#pass(at, mapped, way)
      mapped = stage.pos
      if (stage.deleted) deleted = true
      if (custom) this.customMaps[stage.last]?.map(custom, mapped, bias, isNode, deleted, true)
      at = stage.last + 1
    }
    return { pos: mapped, deleted }
  }

  /** Through one map. Where that deletes content which its mirror restores, all maps up to the mirror are done. */
  #pass(at: number, pos: number, way: Way): Stage {
    const { bias, isNode, options, recoveryKeys } = way
    const map = this.posMaps[at]!
    const restored = recoverTouched(map, pos, recoveryKeys.get(at))
    if (restored !== undefined) return { pos: restored, deleted: false, last: at }

    const result = isNode
      ? map.mapNodeResult(pos, bias, options)
      : map.mapResult(pos, bias, options)
    const { recover: key, deleted } = result
    const mirror = key === undefined ? -1 : this.getMirror(at)
    if (key !== undefined && mirror > at && mirror < way.end) {
      // The maps between the two are skipped: the content was gone then, so they can't tell where the position is.
      const jumped = deleted ? recover(this.posMaps[mirror]!, key) : undefined
      if (jumped !== undefined) return { pos: jumped, deleted: false, last: mirror }
      if (!deleted) recoveryKeys.set(mirror, key)
    }
    return { pos: result.pos, deleted, last: at }
  }
}

function recoverTouched(map: StepMap, pos: number, key: number | undefined): number | undefined {
  return key !== undefined && map.touches(pos, key) ? recover(map, key) : undefined
}

function recover(map: StepMap, key: number): number | undefined {
  const pos = map.recover(key)
  return Number.isNaN(pos) ? undefined : pos
}
