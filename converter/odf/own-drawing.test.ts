/*
 * Builds small drawings byte by byte and checks what bitmapOfDrawing gets out of them. A drawing
 * is a head followed by actions; the bitmap in it is stored plainly or deflated, and both forms
 * have to show the same red point.
 */
import { zlibSync } from 'fflate'
import { expect, it } from 'vitest'
import { dataUrl } from '#common/pictures/data-address.ts'
import { joinBytes } from '../container/join-bytes.ts'
import { ReadingBudget } from '../container/reading-budget.ts'
import { colorsAt } from '../images/testing/color-at.ts'
import { bitmapOfDrawing } from './own-drawing.ts'

const longs = (...numbers: number[]) => new Uint8Array(Int32Array.from(numbers).buffer)

/** An action from its type and what belongs to it. */
const action = (type: number, content: Uint8Array) =>
  joinBytes([longs(type | 0x1_0000, content.length), content])
/**
 * The 4 after the version is the length of the four filler bytes, so actions start at 12 + 4 = 16.
 */
const drawing = (...actions: Uint8Array[]) =>
  joinBytes([
    new TextEncoder().encode('VCLMTF'),
    Uint8Array.of(1, 0, 4, 0, 0, 0, 9, 9, 9, 9),
    ...actions,
  ])

/** A bitmap file of one red point, whose colours stand before it. */
const head = (compression: number) =>
  joinBytes([
    Uint8Array.of(0x42, 0x4d),
    longs(62, 0, 58, 40, 1, 1, 0x8_0001, compression, 4, 0, 0, 1, 0),
  ])
/**
 * One colour as blue, green, red and a spare byte, then a row whose single index 0 is padded to
 * four bytes.
 */
const rest = Uint8Array.of(0, 0, 255, 0, 0, 0, 0, 0)
const packedRest = zlibSync(rest)
/**
 * 139 lies between 128 and 151 and is no painting action, so it is skipped on both sides of the
 * bitmap.
 */
const state = action(139, Uint8Array.of(255, 255))

it.each([
  ['as it is', joinBytes([head(0), rest])],
  ['packed', joinBytes([head(0x0100_4453), longs(packedRest.length, rest.length, 0), packedRest])],
])('finds the only bitmap of a drawing, which is stored %s', async (_, stored) => {
  const bytes = drawing(state, action(117, stored), state)
  const file = bitmapOfDrawing(bytes, new ReadingBudget())
  expect(await colorsAt(dataUrl(file!, 'image/bmp'), [[0.5, 0.5]])).toEqual(['255 0 0'])
})

it('leaves drawings alone that also have lines', () => {
  // The bitmap is found first, but 102 is not among the actions that paint nothing, so the result
  // is dropped.
  const bytes = drawing(action(117, joinBytes([head(0), rest])), action(102, new Uint8Array(16)))
  expect(bitmapOfDrawing(bytes, new ReadingBudget())).toBeUndefined()
})
