import { defineComponent } from 'vue'
import { clampValue } from '#kit/core/clamp-value.ts'
import type { isShift } from '#kit/core/dom/keys.ts'
import type { MixinWith } from '#kit/core/mixin.ts'
import {
  eventToSelectStrategy,
  isSelectRangeStrategy,
  type SelectStrategy,
} from './select-strategy.ts'

/** The names of the host's members that the mixin uses. */
export interface SelectableNames<ItemsKey extends string = string> {
  /** (item, index, extra) */
  readonly toggle?: string
  /** (start, index, { keepSelection }, extra); a host that names none has no ranges */
  readonly selectRange?: string
  /** () => whether several items may be selected */
  readonly isMultipleSelected?: string
  /** (item, index, { keepSelection, ...extra }) */
  readonly select?: string
  /** (item) => what stands for the item in the selection */
  readonly getItemValue?: string
  /** (item) => whether only force changes the item's state */
  readonly isItemDisabled?: string
  /** the field that holds the selection */
  readonly itemsKey?: ItemsKey
}

export interface ForceOption {
  /** Changes a disabled item, too. What is added by force is only cleared by force. */
  readonly forceSelect?: boolean
}

export interface KeepOption {
  readonly keepSelection?: boolean
}

/** What a caller wants the host's method to get as well */
type Extra = Readonly<Record<string, unknown>>

/**
 * What the mixin adds to its host. Methods that select answer whether they were allowed to: hosts hand the answers on to
 * apps. Those that nothing can refuse say true, and so does `toggleItem` always, even where a disabled item stays as it was.
 * `onClickItem` returns what the method returns that it calls.
 */
export interface SelectableMembers<Item, Value, Index> {
  /** The anchor of ranges: the item last selected alone or toggled on. -1 for none */
  lastSelectIndex: Index | -1
  /** Where the last step ended: the clicked end of a range, else the anchor. -1 for none */
  lastSelectRangeIndex: Index | -1
  forceSelectedItems: Set<Value>
  clearSelection(options?: { readonly force?: boolean }): true
  resetSelectIndex(): void
  addSelectedItem(item: Item, options?: ForceOption): boolean
  removeSelectedItem(item: Item, options?: ForceOption): boolean
  isItemSelected(item: Item): boolean
  selectItems(items: readonly Item[]): void
  selectItemsRange(start: number, end: number, items: readonly Item[], options?: KeepOption): true
  onClickItem(
    event: Parameters<typeof isShift>[0],
    index: Index,
    item: Item,
    options?: { readonly selectStrategy?: SelectStrategy },
    extra?: Extra,
  ): unknown
  toggleItem(item: Item, index: Index, options?: ForceOption): true
  selectItem(item: Item, index: Index, options?: ForceOption & KeepOption): boolean
}

/** The host as the mixin sees it. */
type Host = SelectableMembers<unknown, unknown, unknown> & Record<string, unknown>

/**
 * Gives a list a selection that clicks change as the modifier keys say. It holds values, so two items
 * of the same value are one. For those who watch it, `itemsKey` gets a new set with every change, but
 * for `addSelectedItem`, `removeSelectedItem` and `selectItem` with `keepSelection`: these change the
 * set that is there.
 */
export function selectable<
  const ItemsKey extends string = 'selectedItems',
  Item = unknown,
  Value = unknown,
  Index = number,
>({
  toggle = 'toggleItem',
  selectRange,
  isMultipleSelected = 'isMultipleSelected',
  select = 'selectItem',
  getItemValue = 'getItemValue',
  isItemDisabled = 'isItemDisabled',
  itemsKey = 'selectedItems' as ItemsKey,
}: SelectableNames<ItemsKey> = {}): MixinWith<
  SelectableMembers<Item, Value, Index> & { [key in ItemsKey]: Set<Value> }
> {
  const ask = (host: Host, name: string, ...args: unknown[]) => {
    const method = host[name]
    if (typeof method !== 'function') throw new TypeError(`The list has no method "${name}".`)
    return method(...args)
  }
  const selectionOf = (host: Host) => host[itemsKey] as Set<unknown>
  const renew = (host: Host) => Object.assign(host, { [itemsKey]: new Set(selectionOf(host)) })
  const setAnchor = (host: Host, index: unknown) =>
    Object.assign(host, { lastSelectIndex: index, lastSelectRangeIndex: index })

  const methods: Omit<
    SelectableMembers<unknown, unknown, unknown>,
    'lastSelectIndex' | 'lastSelectRangeIndex' | 'forceSelectedItems'
  > &
    ThisType<Host> = {
    clearSelection({ force = false } = {}) {
      if (force) this.forceSelectedItems = new Set()
      Object.assign(this, { [itemsKey]: new Set(this.forceSelectedItems) })
      return true
    },
    resetSelectIndex() {
      setAnchor(this, -1)
    },
    addSelectedItem(item, { forceSelect = false } = {}) {
      if (!forceSelect && ask(this, isItemDisabled, item)) return false
      const value = ask(this, getItemValue, item)
      if (forceSelect) this.forceSelectedItems.add(value)
      selectionOf(this).add(value)
      return true
    },
    removeSelectedItem(item, { forceSelect = false } = {}) {
      if (!forceSelect && ask(this, isItemDisabled, item)) return false
      const value = ask(this, getItemValue, item)
      if (forceSelect) this.forceSelectedItems.delete(value)
      selectionOf(this).delete(value)
      return true
    },
    isItemSelected(item) {
      return selectionOf(this).has(ask(this, getItemValue, item))
    },
    selectItems(items) {
      for (const item of items) this.addSelectedItem(item)
      renew(this)
    },
    selectItemsRange(start, end, items, { keepSelection = false } = {}) {
      if (!keepSelection) this.clearSelection()
      const clamped = (index: number) => clampValue(index, 0, items.length - 1)
      const low = clamped(Math.min(start, end))
      this.selectItems(items.slice(low, clamped(Math.max(start, end)) + 1))
      this.lastSelectRangeIndex = end
      return true
    },
    onClickItem(event, index, item, { selectStrategy } = {}, extra) {
      const isMultiple = Boolean(ask(this, isMultipleSelected))
      const strategy = selectStrategy ?? eventToSelectStrategy(event)
      const hasAnchor = this.lastSelectIndex !== -1
      if (isMultiple && hasAnchor && selectRange && isSelectRangeStrategy(strategy)) {
        const keepSelection = strategy === 'range-keep'
        const start = keepSelection ? this.lastSelectRangeIndex : this.lastSelectIndex
        return ask(this, selectRange, start, index, { keepSelection }, extra)
      }
      if (isMultiple && strategy === 'toggle') return ask(this, toggle, item, index, extra)
      const keepSelection = strategy === 'select-keep'
      return ask(this, select, item, index, { keepSelection, ...extra })
    },
    toggleItem(item, index, { forceSelect = false } = {}) {
      if (this.isItemSelected(item)) {
        this.removeSelectedItem(item, { forceSelect })
      } else {
        this.addSelectedItem(item, { forceSelect })
        // Also after a disabled item: the next range begins where the person has clicked.
        setAnchor(this, index)
      }
      renew(this)
      return true
    },
    selectItem(item, index, { forceSelect = false, keepSelection = false } = {}) {
      if (!forceSelect && ask(this, isItemDisabled, item)) return false
      if (!keepSelection) this.clearSelection()
      this.addSelectedItem(item, { forceSelect })
      setAnchor(this, index)
      return true
    },
  }

  const mixin = defineComponent({
    data: () => ({
      lastSelectIndex: -1,
      lastSelectRangeIndex: -1,
      [itemsKey]: new Set(),
      forceSelectedItems: new Set(),
    }),
    methods: methods as never,
  })
  // Its own type doesn't know the name of the selection.
  return mixin as never
}
