import type { ChartConfigItem } from './config-item.ts'

/** An item inside another one. */
export interface ConfigPart<Item extends ChartConfigItem = ChartConfigItem> {
  /** names its class in the model's map */
  readonly configName: string
  /** which defaults its text has */
  readonly styleKey?: string
  /** never set: carries the item's type to the accessors */
  readonly item?: Item
}

/** A list of items, to which the class that has it gives access itself. */
export interface ConfigListPart extends ConfigPart {
  readonly isList: true
}

export type ConfigParts = Readonly<Record<string, ConfigPart>>

export function part<Item extends ChartConfigItem>(
  configName: string,
  styleKey?: string,
): ConfigPart<Item> {
  return { configName, styleKey }
}

export function listPart(configName: string): ConfigListPart {
  return { configName, isList: true }
}
