/*
 * Checks how long the cache keeps an item and which type it gets. The tests build under the one id
 * '1' in a cache shared by the module, so it is emptied after each. Fake timers stand in for the
 * clock, so expiry is stepped by the millisecond.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { itemTypeOfExtension } from '../types/file-types.ts'
import type { ItemConfig, ItemTemplate } from '../types/item-config.ts'
import { ItemType } from '../types/item-type.ts'
import { clearItemCache, dropCachedItem, getCachedItem } from './item-cache.ts'

const settings = {
  getItemType: itemTypeOfExtension,
  getItemConfigTemplate: (): ItemTemplate => ({ copyable: false }),
}
const build = (config: Partial<ItemConfig> = {}) =>
  getCachedItem({ id: '1', name: 'a.zip', size: 5, ...config }, settings)

beforeEach(() => vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  clearItemCache()
})

it('builds one item for an id, over the template of its type', async () => {
  // Both calls run before the item is built, so the second gets the pending promise and its own
  // name is ignored.
  const [first, second] = await Promise.all([build(), build({ name: 'b.zip' })])
  expect(second).toBe(first)
  expect(first.getFileName()).toBe('a.zip')
  expect(first.isCopyable()).toBe(false)
})

it.each<[string, ItemConfig['itemType'], ItemType]>([
  ['the type that the record names', async () => ItemType.FOLDER, ItemType.FOLDER],
  ['the extension when that fails', () => Promise.reject(new Error('host')), ItemType.UNSUPPORT],
])('takes %s', async (_from, itemType, type) => {
  expect((await build({ itemType })).getType()).toBe(type)
})

it('drops an item after its time, counted from when it was built', async () => {
  const first = await build({ timeToLive: 1000 })
  vi.advanceTimersByTime(999)
  // A hit starts no new timer, so 999 + 1 ms still ends the item's 1000.
  expect(await build()).toBe(first)
  vi.advanceTimersByTime(1)
  expect(await build()).not.toBe(first)
})

it('leaves an item alone that was built after its forerunner had been dropped', async () => {
  await build({ timeToLive: 1000 })
  dropCachedItem('1')
  const second = await build()
  // Would fire the first item's timer, had dropping not cleared it.
  vi.advanceTimersByTime(1000)
  expect(await build()).toBe(second)
})

it('keeps an item whose time is longer than browsers can count', async () => {
  // One more than the longest timer, 2 ** 31 - 1, so none is set. A browser would run it at once,
  // hence 1 ms suffices below.
  const item = await build({ timeToLive: 2 ** 31 })
  vi.advanceTimersByTime(1)
  expect(await build()).toBe(item)
})

it('forgets an item that could not be built', async () => {
  const broken = { ...settings, getItemType: () => Promise.reject(new Error()) as never }
  const config = { id: '1', name: 'a.zip', size: 5 }
  await expect(getCachedItem(config, broken)).rejects.toThrow()
  expect((await build()).getId()).toBe('1')
})
