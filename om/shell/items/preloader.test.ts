/*
 * Checks the order in which neighbours are prepared, and that cancelling stops it. Each item's
 * requester notes its index, so `order` shows what was asked of the host.
 */
import { beforeAll, expect, it, vi } from 'vitest'
import type { ItemConfig } from '../types/item-config.ts'
import { ItemType } from '../types/item-type.ts'
import { clearItemCache } from './item-cache.ts'
import { Preloader } from './preloader.ts'
import { ArraySelector } from './selectors.ts'
import { loadTypeModule } from './type-modules.ts'

beforeAll(async () => {
  await loadTypeModule(ItemType.FOLDER)
})

/** Preloads around `index` of seven items. `order` fills with the indexes as they are requested. */
function startPreloader(preloadCount: number, index: number) {
  // The ids repeat in each case, and a cached item would write to the `order` of an earlier one.
  clearItemCache()
  const order: number[] = []
  const items = Array.from({ length: 7 }, (_, id): ItemConfig => {
    const requestItem = () => {
      order.push(id)
      return new Blob()
    }
    return { id, name: '', size: 1, itemType: ItemType.FOLDER, requestItem }
  })
  const settings = {
    preloadCount,
    getItemType: () => ItemType.FOLDER,
    getItemConfigTemplate: () => ({}),
  }
  return { order, preloader: new Preloader(new ArraySelector(items, index), settings) }
}

/** Long enough for one request too many. */
const rest = () => new Promise(resolve => setTimeout(resolve, 50))

// The last case: after 5, equal counts go forward to 6, then back to 4. Nothing follows 6, so that
// side ends and 3 and 2 remain.
it.each([
  [0, 3, [3]],
  [1, 3, [3, 4, 2]],
  [2, 3, [3, 4, 2, 5, 1]],
  [3, 5, [5, 6, 4, 3, 2]],
])('with a count of %i around item %i prepares %j', async (count, index, expected) => {
  const { order } = startPreloader(count, index)
  await vi.waitFor(() => expect(order).toHaveLength(expected.length))
  await rest()
  expect(order).toEqual(expected)
})

it('requests nothing more once it is cancelled', async () => {
  const { order, preloader } = startPreloader(1, 0)
  // The root item is already being built here; the check after that wait keeps its content from
  // being requested.
  preloader.cancel()
  await rest()
  expect(order).toEqual([])
})
