/*
 * Checks how layout time is shared out as slides are added one after another.
 */
import { expect, it } from 'vitest'
import { LayoutTime } from './layout-time.ts'

it('has long slides share what a deck may hold, and leaves usual ones whole', () => {
  const deck = new LayoutTime(100)
  const rooms = Array.from({ length: 100 }, () => {
    const { left } = deck.allowanceOf({ level: 'slide' })
    deck.add(left)
    return left
  })
  // A slide of 1200 takes 950 from the shared extra, which still suffices at the eleventh slide
  // but is gone by the last.
  expect([rooms[0], rooms[10], rooms[99]]).toEqual([1200, 1200, 250])
})

it('leaves less for what all slides show the more of them there are', () => {
  const rooms = [1, 100, 5000].map(count => new LayoutTime(count).allowanceOf({ level: 'master' }))
  expect(rooms.map(({ left }) => left)).toEqual([1200, 250, 5])
})

it('has room for 300 slides full of tables', () => {
  const deck = new LayoutTime(300)
  // 250 cells with short texts
  const cost = 125
  // An even share is about 83 ms here, so each slide draws some 42 from the extra.
  for (let slide = 1; slide < 300; slide++) deck.add(cost)
  expect(deck.allowanceOf({ level: 'slide' }).left).toBeGreaterThan(2 * cost)
})
