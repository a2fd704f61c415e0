import type { Mappable } from './mappable.ts'

/** How one step moves positions. Only maps of replacements can recover what another one deleted. */
export interface PosMap extends Mappable {
  invert(): PosMap
  toJSON(): StepMapJson
  /** The position that a recovery key stands for, in the map's output; not-a-number for none. */
  recover?(key: number): number
  /** Whether the position lies in or at the range that the key names. */
  touches?(pos: number, key: number): boolean
}

export interface StepMapJson {
  readonly id: string
  readonly [field: string]: unknown
}

type StepMapClass = typeof StepMap

const classesById = new Map<string, StepMapClass>()

export class StepMap {
  /** "pos" for the maps of steps, "custom" for those that travel beside them. */
  static mapType = ''
  /** The name in JSON. */
  static mapId = ''

  static register(): void {
    // biome-ignore-start lint/complexity/noThisInStatic: the class that registers, not this one
    if (!this.mapId) throw new RangeError('Step map id should be defined.')
    if (classesById.has(this.mapId)) {
      throw new RangeError(`Duplicate use of step map id \`${this.mapId}\`.`)
    }
    classesById.set(this.mapId, this)
    // biome-ignore-end lint/complexity/noThisInStatic: the class that registers, not this one
  }

  static findMapConstructor(id: string): StepMapClass {
    const found = classesById.get(id)
    if (!found) throw new RangeError(`No step map is named \`${id}\`.`)
    return found
  }

  static deserializeJSON(json: StepMapJson, expectedType?: string): StepMap {
    const found = StepMap.findMapConstructor(json.id)
    if (expectedType !== undefined && expectedType !== found.mapType) {
      throw new RangeError(`No ${expectedType} map is named \`${json.id}\`.`)
    }
    return found.fromJSON(json)
  }

  static fromJSON(_json: StepMapJson): StepMap {
    return new this()
  }

  /** The class's id, then the map's own fields in the order in which they were set. */
  toJSON(): StepMapJson {
    const { mapId } = this.constructor as StepMapClass
    return { id: mapId, ...Object.fromEntries(Object.entries(this)) }
  }
}
