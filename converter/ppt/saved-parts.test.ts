import { expect, it } from 'vitest'
import { timeAtOnce } from '#common/testing/time-by-size.ts'
import { streamFileOf } from '../container/stream-file.ts'
import { deckRecord } from './record-types.ts'
import { deckStream, SavedParts } from './saved-parts.ts'
import { record, u32 } from './testing/build-ppt.ts'

it('reads no table over and over that thousands of edits name', () => {
  const editLength = 28
  const readWith = (editCount: number) => {
    const count = 4 * editCount
    const places = [5, ...new Array(count - 1).fill(0)]
    const table = record(deckRecord.places, 0, [1 | (count << 20), ...places].flatMap(u32))
    const stream = new Uint8Array(table.length + editCount * editLength)
    stream.set(table)
    for (let at = table.length; at < stream.length; at += editLength) {
      const before = at === table.length ? 0 : at - editLength
      stream.set(record(deckRecord.lastEdit, 0, [0, 0, before, 0, 1].flatMap(u32)), at)
    }
    expect(new SavedParts(streamFileOf({ [deckStream]: stream })).places.get(1)).toBe(5)
  }
  expect(timeAtOnce(1000, readWith)).toBeLessThan(5)
})

it('reads no page over and over that the table of a damaged file names thousands of times', () => {
  const readWith = (count: number) => {
    const numbers = Array.from({ length: count }, (_, index) => index)
    const head = record(deckRecord.pageHead, 0)
    const page = record(deckRecord.slide, 0, ...numbers.map(() => head))
    const table = record(
      deckRecord.places,
      0,
      ...numbers.map(at => [...u32(at | (1 << 20)), ...u32(0)]),
    )
    const stream = Uint8Array.from([...page, ...table, ...new Array(40).fill(0)])
    expect(new SavedParts(streamFileOf({ [deckStream]: stream })).places.size).toBe(count)
  }
  expect(timeAtOnce(1000, readWith)).toBeLessThan(5)
})

it('finds the parts of the last edit where the one before it is cut off', () => {
  const former = record(deckRecord.lastEdit, 0, u32(0))
  const places = record(deckRecord.places, 0, u32(1 | (1 << 20)), u32(5))
  const last = record(deckRecord.lastEdit, 0, [0, 0, 8, 8 + former.length, 1].flatMap(u32))
  const stream = Uint8Array.from([record(0, 0), former, places, last].flat())
  expect(new SavedParts(streamFileOf({ [deckStream]: stream })).places.get(1)).toBe(5)
})
