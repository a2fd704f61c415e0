import { isRecord } from '#office/model/values/records.ts'
import { isDefined, isFunction, isNumber, type JsonRecord, trimArray } from '../values.ts'
import type { ChartType } from './vocabulary.ts'

/** What the items of a chart's configuration ask of the model that owns them. */
export interface ChartConfigOwner {
  getConfigCls(name: string): ChartConfigClass | undefined
  ensureChart(): { getType(): ChartType }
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

/** Called with true it gives the stored value, null where there is none. */
export interface ConfigGetter<T> {
  (raw?: false): T
  (raw: boolean): T | null
}

/** A missing value removes the key. Gives whether the JSON was replaced. */
export type ConfigSetter<T> = (value: T | null | undefined) => boolean

type Name<Json> = keyof Json & string

/**
 * One object of a chart's configuration JSON, with its defaults. A change is made on a copy of the
 * object, so JSON that a document's node holds is never written to; `build` gives the changed tree,
 * in which everything untouched is still the very object that came in.
 *
 * A subclass lists the names that its JSON may have, and has for each value `color` a `getColor` and, where
 * people can change it, a `setColor`, for each item `title` a `getTitle` (what is there) and an `ensureTitle`
 * (made when missing). They are fields, so that one line tells name, key and default. Commands and apps call them, so
 * several have no caller here.
 */
export class ChartConfigItem<Json extends object = JsonRecord> {
  static readonly configName: string = ''
  /** The names of the plain values, in order. */
  static readonly configList: readonly string[] | null = null
  /** The names of the items inside this one, in order. */
  static readonly subConfigList: readonly string[] | null = null

  /** Every name that the JSON may have. */
  static get supportMap(): ReadonlySet<string> {
    return supportedNames(this)
  }

  readonly #model: ChartConfigOwner
  #raw: JsonRecord | null
  /** Those that were asked for; the JSON may have more. */
  readonly #subConfigs = new Map<string, ChartConfigItem | ConfigItemList>()
  /** a series' place in its list; the style key of a title or text style */
  protected readonly extra: unknown

  constructor(model: ChartConfigOwner, raw?: unknown, extra?: unknown) {
    this.#model = model
    this.extra = extra
    this.#raw = this.readRaw(raw)
  }

  /** The JSON in today's form; called before anything else of the item stands. */
  protected readRaw(raw: unknown): JsonRecord | null {
    return isRecord(raw) ? raw : null
  }

  getChartInfo(): ChartConfigOwner {
    return this.#model
  }

  getRawConfig(): JsonRecord | null {
    return this.#raw
  }

  setRawConfig(raw: JsonRecord | null): boolean {
    if (raw === this.#raw) return false
    this.#raw = raw
    return true
  }

  cloneRawConfig(): Record<string, unknown> {
    return { ...this.#raw }
  }

  /** `raw` asks for what is stored, null when nothing is. */
  getConfig<T>(key: string, fallback: T, raw = false): T | null {
    const stored = this.#raw?.[key]
    if (isDefined(stored)) return stored as T
    return raw ? null : (fallback ?? null)
  }

  /** A missing value removes the key, and leaves an empty record where there was no JSON. Gives whether the JSON was replaced. */
  setConfig(key: string, value: unknown): boolean {
    if (isDefined(value)) {
      if (this.#raw?.[key] === value) return false
      return this.setRawConfig({ ...this.#raw, [key]: value })
    }
    if (this.#raw && !Object.hasOwn(this.#raw, key)) return false
    const { [key]: _removed, ...rest } = this.#raw ?? {}
    return this.setRawConfig(rest)
  }

  /** What the key's own getter gives, for those who have the key as a text. */
  getValue(key: string, raw = false): unknown {
    return this.#callAccessor('get', key, raw)
  }

  /** Stores the value through the key's own setter. */
  setValue(key: string, value: unknown): void {
    this.#callAccessor('set', key, value)
  }

  /** The item or list under that name: one that was made, or that the JSON has. */
  getSubConfig(name: string): ChartConfigItem | ConfigItemList | undefined {
    const raw = this.#raw?.[name]
    if (!this.#subConfigs.has(name) && isDefined(raw)) this.readSubConfig(name, raw)
    return this.#subConfigs.get(name)
  }

  protected readSubConfig(name: string, raw: unknown): void {
    this.#callAccessor('ensure', name, raw)
  }

  /** Holds an item or list under the name (`isItem`), or else a new item, for which `value` lists the arguments. */
  setSubConfig<Item extends ChartConfigItem | ConfigItemList>(
    name: string,
    value: Item | readonly unknown[],
    isItem = false,
  ): Item {
    const item = (isItem ? value : this.createSubConfig(name, value as readonly unknown[])) as Item
    this.#subConfigs.set(name, item)
    return item
  }

  /** `args` are those of the item's class. The model may be left out: it is always this item's. */
  createSubConfig(configName: string, args: readonly unknown[] = []): ChartConfigItem {
    const ItemClass = this.#model.getConfigCls(configName)
    if (!ItemClass) throw new Error(`Unknown sub-config name. (${configName})`)
    const [raw, extra] = args[0] === this.#model ? args.slice(1) : args
    return new ItemClass(this.#model, raw, extra)
  }

  /**
   * The compact JSON: null when nothing is stored, the object that came in when nothing changed. The item goes on with it,
   * so that the next call gives the same object.
   */
  build(): JsonRecord | null {
    const { supportMap, subConfigList } = this.#itemClass
    const raw = this.#raw ?? {}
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
    if (!Object.keys(built).length) this.#raw = null
    else if (changed) this.#raw = built
    return this.#raw
  }

  /** The whole configuration in effect; `withData` adds each series' part of the data. */
  compute(withData = false): Record<string, unknown> {
    const { configList, subConfigList } = this.#itemClass
    const computed: Record<string, unknown> = {}
    for (const name of subConfigList ?? []) {
      const item = this.computeSubConfig(name, withData)
      if (item !== undefined) computed[name] = item
    }
    for (const key of configList ?? []) {
      const value = this.getValue(key)
      if (isDefined(value)) computed[key] = value
    }
    return computed
  }

  /** Undefined for an item that the configuration does without. */
  protected computeSubConfig(name: string, withData: boolean): unknown {
    this.#callAccessor('ensure', name)
    const item = this.getSubConfig(name)
    return item instanceof ChartConfigItem ? item.compute(withData) : null
  }

  /** A default that depends on other settings is given as a function. */
  protected getter<T>(key: Name<Json>, fallback: T | (() => T)): ConfigGetter<T> {
    this.#requireListed(key)
    return ((raw = false) => {
      const stored = this.getConfig<T | null>(key, null, true)
      if (raw || isDefined(stored)) return stored
      return isFunction(fallback) ? fallback() : fallback
    }) as ConfigGetter<T>
  }

  /** Stores what it is given. */
  protected setter<T>(key: Name<Json>): ConfigSetter<T> {
    return value => this.setConfig(key, value)
  }

  /** A missing value removes the key: one whose default is true would otherwise turn to false. */
  protected flagSetter(key: Name<Json>): ConfigSetter<boolean> {
    return value => this.setConfig(key, isDefined(value) ? Boolean(value) : null)
  }

  /** Anything but a finite number removes the key. */
  protected numberSetter(key: Name<Json>): ConfigSetter<number> {
    return value => this.setConfig(key, isNumber(value) ? value : null)
  }

  protected itemGetter<Item extends ChartConfigItem>(name: Name<Json>): () => Item | undefined {
    this.#requireListed(name)
    return () => this.getSubConfig(name) as Item | undefined
  }

  /** `build` drops what the class doesn't list. */
  #requireListed(name: string): void {
    if (this.#itemClass.supportMap.has(name)) return
    throw new Error(`"${name}" is missing in the lists of "${this.#itemClass.configName}".`)
  }

  /** `extra` is the style key that a title or text style is made with. */
  protected itemMaker<Item extends ChartConfigItem>(
    name: Name<Json>,
    configName: string = name,
    extra?: unknown,
  ): (raw?: unknown) => Item {
    return raw => {
      const held = this.#subConfigs.get(name)
      if (held) return held as Item
      const item = this.createSubConfig(configName, [raw ?? this.#raw?.[name], extra])
      return this.setSubConfig(name, item as Item, true)
    }
  }

  #callAccessor(verb: 'get' | 'set' | 'ensure', name: string, value?: unknown): unknown {
    const accessor: unknown = Reflect.get(this, verb + name.charAt(0).toUpperCase() + name.slice(1))
    if (!isFunction(accessor)) throw new Error(`There is nothing to ${verb} "${name}".`)
    return Reflect.apply(accessor, this, [value])
  }

  get #itemClass(): typeof ChartConfigItem {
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
