import { isDefined, isRecord, type JsonRecord, trimArray } from '../values.ts'
import type { ConfigKeys } from './config-keys.ts'
import type { ConfigParts } from './config-parts.ts'

/** What the items of a chart's configuration ask of the model that owns them. */
export interface ChartConfigOwner {
  getConfigCls(name: string): ChartConfigClass | undefined
  ensureChart(): { getType(): string }
  ensureGlobalTextStyle(): ChartConfigItem
  /** how many series the data has */
  getSeriesCount(): number
  getSeriesThemeColors(): readonly string[]
  dataHasCat(): boolean
  dataHasTx(): boolean
  getSourceSeriesCat(): unknown
  getSourceSeriesTx(index: number): unknown
  getSourceSeriesVal(index: number): unknown
}

export type ChartConfigClass = new (
  model: ChartConfigOwner,
  raw?: unknown,
  extra?: unknown,
) => ChartConfigItem

/** May have gaps: only the series with settings of their own are made. */
export type ConfigItemList = (ChartConfigItem | null | undefined)[]

/**
 * One object of a chart's configuration JSON, with its defaults. A change is made on a copy of the
 * object, so JSON that a document's node holds is never written to; `build` gives the changed tree,
 * in which everything untouched is still the very object that came in.
 */
export class ChartConfigItem {
  static readonly configName: string = ''
  /** The names of the plain values, in order; a class that holds more lists them too. */
  static readonly configList: readonly string[] | null = null
  /** The names of the items inside this one. */
  static readonly subConfigList: readonly string[] | null = null
  static readonly keys: ConfigKeys = {}
  static readonly parts: ConfigParts = {}

  /** Every name that the JSON may have. */
  static get supportMap(): ReadonlySet<string> {
    // biome-ignore lint/complexity/noThisInStatic: each class answers for its own lists
    return supportedNames(this)
  }

  private readonly model: ChartConfigOwner
  private raw: JsonRecord | null
  private readonly subConfigs = new Map<string, ChartConfigItem | ConfigItemList>()
  /** a series' place in its list; the style key of a title or text style */
  protected readonly extra: unknown

  constructor(model: ChartConfigOwner, raw?: unknown, extra?: unknown) {
    this.model = model
    this.extra = extra
    this.raw = this.readRaw(raw)
    this.initSubConfig()
  }

  getChartInfo(): ChartConfigOwner {
    return this.model
  }

  getRawConfig(): JsonRecord | null {
    return this.raw
  }

  setRawConfig(raw: JsonRecord | null): boolean {
    if (raw === this.raw) return false
    this.raw = raw
    return true
  }

  cloneRawConfig(): Record<string, unknown> {
    return { ...this.raw }
  }

  /** `raw` asks for what is stored, null when nothing is. */
  getConfig<T>(key: string, fallback: T, raw = false): T | null {
    const stored = this.raw?.[key]
    if (isDefined(stored)) return stored as T
    return raw ? null : (fallback ?? null)
  }

  /** A missing value removes the key. Gives whether the JSON was replaced. */
  setConfig(key: string, value: unknown): boolean {
    if (isDefined(value)) {
      if (this.raw?.[key] === value) return false
      return this.setRawConfig({ ...this.raw, [key]: value })
    }
    if (this.raw && !Object.hasOwn(this.raw, key)) return false
    const { [key]: _removed, ...rest } = this.raw ?? {}
    return this.setRawConfig(rest)
  }

  /** The value in effect, or with `raw` the stored one. */
  getValue(key: string, raw = false): unknown {
    return this.getConfig(key, raw ? null : this.defaultOf(key), raw)
  }

  /** Stores the value in the form that the key asks for. */
  setValue(key: string, value: unknown): boolean {
    const store = this.itemClass.keys[key]?.store
    return this.setConfig(key, store ? store(value) : value)
  }

  getSubConfig(name: string): ChartConfigItem | ConfigItemList | undefined {
    return this.subConfigs.get(name)
  }

  /** Holds `value` under the name, or with a list of arguments the new item made from them. */
  setSubConfig<Item extends ChartConfigItem | ConfigItemList>(
    name: string,
    value: Item | readonly unknown[],
    isItem = false,
  ): Item {
    const item = (isItem ? value : this.createSubConfig(name, value as readonly unknown[])) as Item
    this.subConfigs.set(name, item)
    return item
  }

  createSubConfig(configName: string, args: readonly unknown[] = []): ChartConfigItem {
    const ItemClass = this.model.getConfigCls(configName)
    if (!ItemClass) throw new Error(`Unknown sub-config name. (${configName})`)
    const [raw, extra] = args[0] === this.model ? args.slice(1) : args
    return new ItemClass(this.model, raw, extra)
  }

  /** The item under that name, made from `raw` where there is none yet. */
  ensureSubConfig(name: string, raw?: unknown): ChartConfigItem | ConfigItemList {
    const held = this.subConfigs.get(name)
    if (held) return held
    const part = this.itemClass.parts[name]
    if (!part) throw new Error(`Unknown sub-config name. (${name})`)
    const item = this.createSubConfig(part.configName, [raw, this.styleKeyOf(name)])
    return this.setSubConfig(name, item, true)
  }

  /** The compact JSON: null when nothing is stored, the object that came in when nothing changed. */
  build(): JsonRecord | null {
    const { supportMap, subConfigList } = this.itemClass
    const raw = this.raw ?? {}
    const built: Record<string, unknown> = {}
    let changed = false
    for (const key of Object.keys(raw)) {
      if (supportMap.has(key)) built[key] = raw[key]
      else changed = true
    }
    for (const name of subConfigList ?? []) {
      const json = buildSubConfig(this.getSubConfig(name))
      if (json ? sameJson(built[name], json) : !Object.hasOwn(built, name)) continue
      changed = true
      if (json) built[name] = json
      else delete built[name]
    }
    if (!Object.keys(built).length) this.raw = null
    else if (changed) this.raw = built
    return this.raw
  }

  /** The whole configuration in effect; `withData` adds each series' part of the data. */
  compute(withData = false): Record<string, unknown> {
    const { configList, subConfigList } = this.itemClass
    const computed: Record<string, unknown> = {}
    for (const name of subConfigList ?? []) computed[name] = this.computeSubConfig(name, withData)
    for (const key of configList ?? []) {
      const value = this.getValue(key)
      if (isDefined(value)) computed[key] = value
    }
    return computed
  }

  protected computeSubConfig(name: string, withData: boolean): unknown {
    const item = this.ensureSubConfig(name)
    return Array.isArray(item)
      ? item.map(entry => entry?.compute(withData))
      : item.compute(withData)
  }

  /** The JSON in today's form; called before anything else of the item stands. */
  protected readRaw(raw: unknown): JsonRecord | null {
    return isRecord(raw) ? raw : null
  }

  /** Makes the items that the JSON has. */
  protected initSubConfig(): void {
    for (const name of this.itemClass.subConfigList ?? []) {
      const raw = this.raw?.[name]
      if (isDefined(raw)) this.ensureSubConfig(name, raw)
    }
  }

  protected defaultOf(key: string): unknown {
    return this.itemClass.keys[key]?.fallback ?? null
  }

  protected styleKeyOf(partName: string): unknown {
    return this.itemClass.parts[partName]?.styleKey
  }

  private get itemClass(): typeof ChartConfigItem {
    return this.constructor as typeof ChartConfigItem
  }
}

/** By class: one that adds names to its base must not take over the base's set. */
const supportMaps = new WeakMap<typeof ChartConfigItem, ReadonlySet<string>>()

function supportedNames(itemClass: typeof ChartConfigItem): ReadonlySet<string> {
  let names = supportMaps.get(itemClass)
  if (!names) {
    names = new Set([...(itemClass.configList ?? []), ...(itemClass.subConfigList ?? [])])
    supportMaps.set(itemClass, names)
  }
  return names
}

function buildSubConfig(
  item: ChartConfigItem | ConfigItemList | undefined,
): JsonRecord | (JsonRecord | null)[] | null {
  if (!item) return null
  if (!Array.isArray(item)) return item.build()
  const list = trimArray(Array.from(item, entry => entry?.build() ?? null))
  return list.length ? list : null
}

/** Lists are the same when every position holds the same object, whatever missing value fills a gap. */
function sameJson(before: unknown, after: unknown): boolean {
  if (!Array.isArray(after)) return before === after
  if (!Array.isArray(before)) return false
  const length = Math.max(before.length, after.length)
  for (let at = 0; at < length; at++) {
    if ((before[at] ?? null) !== (after[at] ?? null)) return false
  }
  return true
}
