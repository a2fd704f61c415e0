/*
 * Checks how lists, single providers and key records turn into selectors, and how these move. Each
 * step gives a new selector, so the tests compare identifiers: an index for arrays, the key itself
 * for key records.
 */
import { expect, it } from 'vitest'
import type { ItemConfig } from '../types/item-config.ts'
import { ArraySelector, KeySelector, type Selector, toSelector } from './selectors.ts'

const items = ['a', 'b', 'c'].map((id): ItemConfig => ({ id, name: `${id}.txt`, size: 1 }))

/**
 * Gives the identifiers on both sides, undefined where there is no neighbour, and checks on the
 * way that `hasPrev` and `hasNext` agree with what moving really gives.
 */
async function neighbours(selector: Selector) {
  const [prev, next] = await Promise.all([selector.getPrev(), selector.getNext()])
  expect([prev !== null, next !== null]).toEqual([
    await selector.hasPrev(),
    await selector.hasNext(),
  ])
  return [prev?.getIdentifier(), next?.getIdentifier()]
}

it('starts at the given item, or the nearest one there is', () => {
  expect(toSelector(items)!.getIdentifier()).toBe(0)
  // With three items, 7 is cut to 2, the last index, and -1 is raised to 0.
  expect(toSelector({ items, index: 7 })!.getIdentifier()).toBe(2)
  expect(toSelector({ items, index: -1 })!.getIdentifier()).toBe(0)
  expect(toSelector([])).toBe(null)
  expect(toSelector({ items: [], index: 1 })).toBe(null)
  const selector = new ArraySelector(items, 1)
  expect(toSelector(selector)).toBe(selector)
})

it('ends at both ends of a list, and goes round in a looping one', async () => {
  expect(await neighbours(new ArraySelector(items, 0))).toEqual([undefined, 1])
  expect(await neighbours(new ArraySelector(items, 2))).toEqual([1, undefined])
  // From 2 the next index is (3 + 3) % 3 = 0; from 0 the previous one is (-1 + 3) % 3 = 2.
  expect(await neighbours(new ArraySelector(items, 2, true))).toEqual([1, 0])
  expect(await neighbours(new ArraySelector(items, 0, true))).toEqual([2, 1])
  // A single item isn't its own neighbour, even in a loop.
  expect(await neighbours(new ArraySelector(items.slice(0, 1), 0, true))).toEqual([
    undefined,
    undefined,
  ])
})

it('takes records from providers when they are needed', async () => {
  const selector = toSelector([{ getItemConfig: async () => items[1]! }])!
  expect(await selector.getItemConfig()).toBe(items[1])
})

it("walks a host's keys until the host gives null", async () => {
  const selector = toSelector({
    key: 1,
    getItemConfig: (key: number) => items[key]!,
    getNext: (key: number) => (key < 2 ? key + 1 : null),
    getPrev: async (key: number) => (key > 0 ? key - 1 : null),
  })!
  expect(selector).toBeInstanceOf(KeySelector)
  expect(await selector.getItemConfig()).toBe(items[1])

  const last = (await selector.getNext())!
  expect(await neighbours(last)).toEqual([1, undefined])
  // 0 is a key like any other, though it doesn't count as true where the host has no `hasPrev`.
  expect(await selector.hasPrev()).toBe(false)
  // Moving compares with null alone, so key 0 is reached all the same.
  expect((await selector.getPrev())!.getIdentifier()).toBe(0)
})
