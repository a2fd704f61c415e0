import { mergeItemConfig } from '../stores/type-config.ts'
import { extensionOfName } from '../types/file-types.ts'
import type { ItemConfig, ItemId, ItemTemplate } from '../types/item-config.ts'
import type { ItemType } from '../types/item-type.ts'
import type { BaseItem } from './base-item.ts'
import { callIfFunction } from './call-if-function.ts'
import { orNull } from './or-null.ts'
import { loadItemClass } from './type-modules.ts'

/** What building an item takes of the viewer's configuration. */
export interface ItemSettings {
  getItemType(extension: string): ItemType
  getItemConfigTemplate(type: ItemType): ItemTemplate
}

interface CacheEntry {
  readonly item: Promise<BaseItem>
  expiry?: ReturnType<typeof setTimeout>
}

/** Browsers run longer timers at once. In ms: some 25 days, longer than a page lives. */
const longestTimer = 2 ** 31 - 1

const cache = new Map<ItemId, CacheEntry>()

/** The item of a record. All who ask for one id share one item, from the moment it is being built. */
export function getCachedItem(config: ItemConfig, settings: ItemSettings): Promise<BaseItem> {
  const cached = cache.get(config.id)
  if (cached) return cached.item

  const entry: CacheEntry = { item: createItem(config, settings) }
  cache.set(config.id, entry)
  entry.item.then(
    item => expireLater(config.id, entry, item.getTTL()),
    // Forgotten, so that a network hiccup doesn't block the file for good.
    () => removeEntry(config.id, entry),
  )
  return entry.item
}

/** Forgets an item and releases its content as soon as it isn't shown. */
export function dropCachedItem(id: ItemId): void {
  const entry = cache.get(id)
  if (!entry) return
  removeEntry(id, entry)
  entry.item.then(
    item => item.safeDestroy(),
    () => {
      // It was never built, and holds nothing.
    },
  )
}

export function clearItemCache(): void {
  for (const id of [...cache.keys()]) dropCachedItem(id)
}

export async function createItem(config: ItemConfig, settings: ItemSettings): Promise<BaseItem> {
  const type = await resolveItemType(config, settings)
  const Item = await loadItemClass(type)
  const item = new Item(mergeItemConfig(settings.getItemConfigTemplate(type), config))
  // Starts the reader of such files. `loadAhead` has done so for a file that was opened by name, but not for its
  // neighbours in a list.
  if (item.isPreviewable()) Item.prepare?.(item.getFileExt())
  return item
}

/** The type that the content calls for, else the one that the record names, else that of the file's name. */
export async function resolveItemType(
  config: ItemConfig,
  settings: ItemSettings,
): Promise<ItemType> {
  if (config.found) return settings.getItemType(config.found.extension)
  const named = await orNull('Asking the host for the type', () => callIfFunction(config.itemType))
  return named ?? settings.getItemType(extensionOfName(config.name))
}

function expireLater(id: ItemId, entry: CacheEntry, timeToLive: number | null): void {
  if (timeToLive === null || timeToLive > longestTimer || cache.get(id) !== entry) return
  entry.expiry = setTimeout(dropCachedItem, timeToLive, id)
}

/** With its timer, which would otherwise hit an item built later under the same id. */
function removeEntry(id: ItemId, entry: CacheEntry): void {
  clearTimeout(entry.expiry)
  if (cache.get(id) === entry) cache.delete(id)
}
