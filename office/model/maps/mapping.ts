import { normalizeIndex } from '../values/lists.ts'
import type { CustomMap } from './custom-map.ts'
import { MappingBase } from './mapping-base.ts'
import { ReplacePosMap } from './replace-pos-map.ts'
import type { StepMap } from './step-map.ts'

/** What a mapping takes maps over from: another one, or a transform. */
export interface MapSource {
  getPosMaps(): readonly StepMap[]
  readonly customMaps: readonly (CustomMap | null)[]
}

export class Mapping extends MappingBase {
  /** Shared, and therefore closed: use `new Mapping()` to build one. */
  static readonly empty = Mapping.#close(new Mapping())

  static #close(mapping: Mapping): Mapping {
    Object.freeze(mapping.posMaps)
    Object.freeze(mapping.customMaps)
    Object.freeze(mapping.mirror)
    return mapping
  }

  static from(...sources: readonly MapSource[]): Mapping {
    return new Mapping().append(...sources)
  }

  // Apps know both lists by a short name, too.

  get maps(): StepMap[] {
    return this.posMaps
  }

  set maps(maps: StepMap[]) {
    this.posMaps = maps
  }

  get customs(): (CustomMap | null)[] {
    return this.customMaps
  }

  set customs(maps: (CustomMap | null)[]) {
    this.customMaps = maps
  }

  setMirror(a: number, b: number): void {
    this.mirror.push(a, b)
  }

  forEachMirror(callback: (a: number, b: number, index: number) => void, receiver?: unknown): void {
    for (let i = 0; i < this.mirror.length; i += 2) {
      callback.call(receiver, this.mirror[i]!, this.mirror[i + 1]!, i / 2)
    }
  }

  shiftMirrors(distance: number): void {
    this.mirror = this.mirror.map(index => index + distance)
  }

  /** `mirrorOf`: the index of the map that this one undoes. */
  push(posMap?: StepMap | null, customMap?: CustomMap | null, mirrorOf?: number): void {
    this.posMaps.push(posMap ?? ReplacePosMap.empty)
    this.customMaps.push(customMap ?? null)
    if (mirrorOf !== undefined) this.setMirror(this.length - 1, mirrorOf)
  }

  /** `mirrorOf` counts from the map that was the first one until now. */
  unshift(posMap?: StepMap | null, customMap?: CustomMap | null, mirrorOf?: number): void {
    this.posMaps.unshift(posMap ?? ReplacePosMap.empty)
    this.customMaps.unshift(customMap ?? null)
    this.shiftMirrors(1)
    if (mirrorOf !== undefined) this.setMirror(0, mirrorOf + 1)
  }

  appendMapping(source: MapSource): void {
    const { length } = this
    const mirror = source instanceof Mapping ? source.mirror : []
    this.posMaps.push(...source.getPosMaps())
    this.customMaps.push(...source.customMaps)
    this.mirror.push(...mirror.map(index => index + length))
  }

  prependMapping(source: MapSource): void {
    const mirror = source instanceof Mapping ? [...source.mirror] : []
    this.shiftMirrors(source.getPosMaps().length)
    this.mirror.push(...mirror)
    this.posMaps.unshift(...source.getPosMaps())
    this.customMaps.unshift(...source.customMaps)
  }

  append(...sources: readonly MapSource[]): this {
    for (const source of sources) this.appendMapping(source)
    return this
  }

  /** Each before the ones before it, so the last comes first. */
  prepend(...sources: readonly MapSource[]): this {
    for (const source of sources) this.prependMapping(source)
    return this
  }

  concat(...sources: readonly MapSource[]): Mapping {
    return this.slice().append(...sources)
  }

  /** Keeps the mirrors that lie in the slice with both maps. */
  slice(from = 0, to = this.length): Mapping {
    const start = normalizeIndex(from, this.length)
    const end = Math.max(start, normalizeIndex(to, this.length))
    const mirror: number[] = []
    this.forEachMirror((a, b) => {
      if (Math.min(a, b) >= start && Math.max(a, b) < end) mirror.push(a - start, b - start)
    })
    return new Mapping(this.posMaps.slice(start, end), this.customMaps.slice(start, end), 0, mirror)
  }

  /** While the callback runs, only the maps from one index up to another are used. An absent end stays as it is. */
  withMappingRange<R>(
    from: number | null | undefined,
    to: number | null | undefined,
    callback: (mapping: this) => R,
  ): R {
    const { mapFrom, mapTo } = this
    this.mapFrom = from ?? mapFrom
    this.mapTo = to ?? mapTo
    try {
      return callback(this)
    } finally {
      this.mapFrom = mapFrom
      this.mapTo = mapTo
    }
  }

  /** The smallest range of the mapped document with every replacement in it. */
  computeChangeRange(): [from: number, to: number] | null {
    let low = Number.MAX_SAFE_INTEGER
    let high = 0
    let found = false
    for (const map of this.posMaps) {
      if (map instanceof ReplacePosMap) {
        map.forEach((start, size) => {
          low = Math.min(low, start)
          high = Math.max(high, start + size)
          found = true
        })
      }
      if (!found) continue
      low = map.map(low, -1)
      high = map.map(high, 1)
    }
    return found ? [low, high] : null
  }

  override invert(): Mapping {
    return new Mapping(
      this.posMaps.map(map => map.invert()).reverse(),
      this.customMaps.map(map => map?.invert() ?? null).reverse(),
      0,
      this.mirror.map(index => this.length - 1 - index),
    )
  }
}
