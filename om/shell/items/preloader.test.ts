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

/** Preloads around `index` of `count` items; gives the indexes in the order of their requests. */
async function preloadOrder(preloadCount: number, index: number, count = 7): Promise<number[]> {
  clearItemCache()
  const order: number[] = []
  const items = Array.from({ length: count }, (_, id): ItemConfig => {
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
  new Preloader(new ArraySelector(items, index), settings)
  await new Promise(resolve => setTimeout(resolve, 50))
  return order
}

it.each([
  [0, 3, [3]],
  [1, 3, [3, 4, 2]],
  [2, 3, [3, 4, 2, 5, 1]],
  [3, 5, [5, 6, 4, 3, 2]],
])('with a count of %i around item %i prepares %j', async (count, index, order) => {
  expect(await preloadOrder(count, index)).toEqual(order)
})

it('stops where it is when cancelled', async () => {
  clearItemCache()
  const requestItem = vi.fn(() => new Blob())
  const items = [0, 1].map(id => ({
    id,
    name: '',
    size: 1,
    itemType: ItemType.FOLDER,
    requestItem,
  }))
  const settings = {
    preloadCount: 1,
    getItemType: () => ItemType.FOLDER,
    getItemConfigTemplate: () => ({}),
  }
  new Preloader(new ArraySelector(items), settings).cancel()
  await new Promise(resolve => setTimeout(resolve, 50))
  expect(requestItem).toHaveBeenCalledTimes(1)
})
