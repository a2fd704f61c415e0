import { MappableBase } from './mappable.ts'

export interface StepMapJson {
  readonly id: string
  readonly [field: string]: unknown
}

/** A class of step maps, by what reading JSON needs of it. */
interface StepMapClass {
  /** "pos": the maps of steps. Those that travel beside them, "custom", have no JSON. */
  readonly mapType: string
  /** the name in JSON */
  readonly mapId: string
  fromJSON(json: StepMapJson): StepMap
}

const classesById = new Map<string, StepMapClass>()

/** How one step moves positions. */
export abstract class StepMap extends MappableBase {
  static readonly mapType: string = 'pos'
  static readonly mapId: string = ''

  static register(type: StepMapClass): void {
    const { mapId } = type
    if (!mapId) throw new RangeError('Step map id should be defined.')
    if (classesById.has(mapId)) {
      throw new RangeError(`Duplicate use of step map id \`${mapId}\`.`)
    }
    classesById.set(mapId, type)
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

  abstract override invert(): StepMap
  abstract toJSON(): StepMapJson

  /**
   * The position that a recovery key stands for, in the map's output; not-a-number for none. Only
   * maps of replacements can recover what another one deleted.
   */
  recover(_key: number): number {
    return Number.NaN
  }

  /** Whether the position lies in or at the range that the key names. */
  touches(_pos: number, _key: number): boolean {
    return false
  }
}

export function readRanges(value: unknown): number[] {
  return Array.isArray(value) ? value.map(Number) : []
}
