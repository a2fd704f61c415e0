import { isList } from '#common/is-list.ts'
import type { FoundContent, ItemConfig, MaybePromise } from '../types/item-config.ts'
import type { BaseItem } from './base-item.ts'
import { getCachedItem, type ItemSettings } from './item-cache.ts'

/** Gives the record of an item when it is needed. */
export interface ItemConfigProvider {
  getItemConfig(): MaybePromise<ItemConfig>
}

export type ItemSource = ItemConfig | ItemConfigProvider

/** A list that the host knows only by keys. */
export interface KeyRecord<Key = unknown> {
  readonly key: Key
  getItemConfig(key: Key): MaybePromise<ItemConfig>
  /** null at the end */
  getNext(key: Key): MaybePromise<Key | null>
  getPrev(key: Key): MaybePromise<Key | null>
  hasNext?(key: Key): MaybePromise<boolean>
  hasPrev?(key: Key): MaybePromise<boolean>
}

export interface ItemList {
  readonly items: readonly ItemSource[]
  /** 0 unless given */
  readonly index?: number | null
  /** whether the last item is followed by the first */
  readonly enableLoop?: boolean | null
}

/** Everything that names items to show. */
export type SelectorArgument = Selector | KeyRecord | readonly ItemSource[] | ItemList

/**
 * A place in a list of items. Selectors never change: moving gives a new one. Which selector is the
 * active one is decided by the object, not by its place.
 */
export abstract class Selector {
  /** what the host is told about the place: an index or a key */
  abstract getIdentifier(): unknown
  abstract hasNext(): Promise<boolean>
  abstract hasPrev(): Promise<boolean>
  abstract getNext(): Promise<Selector | null>
  abstract getPrev(): Promise<Selector | null>
  abstract clone(): Selector
  abstract getItemConfig(): Promise<ItemConfig>

  async getItem(settings: ItemSettings, found?: FoundContent): Promise<BaseItem> {
    const config = await this.getItemConfig()
    return getCachedItem(found ? { ...config, found } : config, settings)
  }
}

export class ArraySelector extends Selector {
  readonly #index: number

  /** `items` isn't empty; an index outside is moved to the nearest item. */
  constructor(
    private readonly items: readonly ItemSource[],
    index = 0,
    private readonly enableLoop = false,
  ) {
    super()
    this.#index = Math.max(0, Math.min(index, items.length - 1))
  }

  getIdentifier(): number {
    return this.#index
  }

  async hasNext(): Promise<boolean> {
    return this.enableLoop ? this.items.length > 1 : this.#index < this.items.length - 1
  }

  async hasPrev(): Promise<boolean> {
    return this.enableLoop ? this.items.length > 1 : this.#index > 0
  }

  async getNext(): Promise<Selector | null> {
    return (await this.hasNext()) ? this.#at(this.#index + 1) : null
  }

  async getPrev(): Promise<Selector | null> {
    return (await this.hasPrev()) ? this.#at(this.#index - 1) : null
  }

  clone(): Selector {
    return this.#at(this.#index)
  }

  async getItemConfig(): Promise<ItemConfig> {
    const source = this.items[this.#index]!
    return isProvider(source) ? source.getItemConfig() : source
  }

  #at(index: number): Selector {
    const count = this.items.length
    return new ArraySelector(this.items, (index + count) % count, this.enableLoop)
  }
}

/**
 * A place in a list of keys. A host whose keys may be 0 or an empty text needs `hasNext` and `hasPrev`: without these,
 * such a neighbour counts as none, and no button leads to it.
 */
export class KeySelector extends Selector {
  /** Of the record only the functions count from here on; its own key may have changed. */
  constructor(
    private readonly record: KeyRecord,
    private readonly key: unknown,
  ) {
    super()
  }

  getIdentifier(): unknown {
    return this.key
  }

  async hasNext(): Promise<boolean> {
    const { record, key } = this
    return Boolean(await (record.hasNext ? record.hasNext(key) : record.getNext(key)))
  }

  async hasPrev(): Promise<boolean> {
    const { record, key } = this
    return Boolean(await (record.hasPrev ? record.hasPrev(key) : record.getPrev(key)))
  }

  async getNext(): Promise<Selector | null> {
    return this.#at(await this.record.getNext(this.key))
  }

  async getPrev(): Promise<Selector | null> {
    return this.#at(await this.record.getPrev(this.key))
  }

  clone(): Selector {
    return new KeySelector(this.record, this.key)
  }

  async getItemConfig(): Promise<ItemConfig> {
    return this.record.getItemConfig(this.key)
  }

  /** Here, only null ends the list: 0, an empty text and undefined are keys like any other. */
  #at(key: unknown): Selector | null {
    return key === null ? null : new KeySelector(this.record, key)
  }
}

/** The selector for whatever names items, or null when there are none. */
export function toSelector(argument: SelectorArgument | null | undefined): Selector | null {
  if (!argument) return null
  if (argument instanceof Selector) return argument
  if (isKeyRecord(argument)) return new KeySelector(argument, argument.key)
  const { items, index, enableLoop }: ItemList = isList(argument) ? { items: argument } : argument
  return items.length > 0 ? new ArraySelector(items, index ?? 0, enableLoop ?? false) : null
}

function isProvider(source: ItemSource): source is ItemConfigProvider {
  return 'getItemConfig' in source && typeof source.getItemConfig === 'function'
}

function isKeyRecord(argument: Exclude<SelectorArgument, Selector>): argument is KeyRecord {
  const { key, getItemConfig, getNext, getPrev } = argument as Partial<KeyRecord>
  return (
    key !== null &&
    key !== undefined &&
    [getItemConfig, getNext, getPrev].every(member => typeof member === 'function')
  )
}
