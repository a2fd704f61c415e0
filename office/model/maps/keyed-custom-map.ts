import { isRecord, mapValues } from '../values/records.ts'
import type { CustomMap } from './custom-map.ts'

/**
 * Several custom maps, each for the member of the value that has its name. Unlike other custom maps, it writes the new
 * values into the record that it is given, and returns nothing.
 */
export class KeyedCustomMap implements CustomMap {
  readonly maps: Readonly<Record<string, CustomMap>>

  constructor(maps: Readonly<Record<string, CustomMap>>) {
    this.maps = maps
  }

  map(value: unknown, ...where: WhereMapped): void {
    if (!isRecord(value)) return
    for (const [name, map] of Object.entries(this.maps)) {
      if (Object.hasOwn(value, name)) value[name] = map.map(value[name], ...where)
    }
  }

  invert(): KeyedCustomMap {
    return new KeyedCustomMap(mapValues(this.maps, map => map.invert()))
  }
}

type WhereMapped = Parameters<CustomMap['map']> extends [unknown, ...infer Rest] ? Rest : never
