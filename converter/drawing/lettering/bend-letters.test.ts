/*
 * Checks the matrices that place letters along bent edges and ellipses, with numbers that can be
 * worked out by hand. Most tests bend the same three square letters in a box of 300 x 100 px.
 * Without a scale, they fill the form; with one, letters on an ellipse keep that size as far as
 * there is room.
 */
import { expect, it } from 'vitest'
import { bendLetters } from './bend-letters.ts'
import { letterForm } from './letter-forms.ts'
import type { PlacedLetter } from './letter-line.ts'

/** Three letters in a line, each 10 px wide and high, in a box of 300 x 100 px. */
function bend(preset: string, adjustments = {}, scale?: number): readonly PlacedLetter[] {
  const letters = [...'abc'].map((text, at) => ({ text, left: 10 * at, width: 10 }))
  const line = { letters, width: 30, ascent: 10, descent: 0 }
  const form = letterForm(preset, adjustments)!
  return bendLetters([line], form, { width: 300, height: 100 }, { distance: 12, scale })
}

/** Where a letter's left foot and the point above it stand, in whole px. */
const sideOf = ({ matrix: [, , c, d, x, y] }: PlacedLetter) =>
  [x, y, x - 10 * c, y - 10 * d].map(at => Math.round(at) + 0)

// For the slant, the edges are 0.444 of the height apart everywhere, so letters are 44 px high:
// the first one reaches from 100 to 56. The triangle is 67 px high above the middle of the first
// letter, at a sixth of the width.
it.each([
  ['textSlantUp', [0, 100, 0, 56], [200, 63, 200, 19]],
  // Each is as high as the triangle above its middle.
  ['textTriangle', [-1, 100, -1, 33], [199, 100, 199, 33]],
  ['textFadeUp', [17, 100, 83, 0], [217, 100, 150, 0]],
])('stretches the letters of %s between two edges', (preset, first, last) => {
  const [a, , c] = bend(preset)
  expect([sideOf(a!), sideOf(c!)]).toEqual([first, last])
})

// The shorter line has 10 of 30 px, so 20 are left over, which are 200 px in the box. Half of them
// is the usual share.
it.each([
  [undefined, 100],
  [0, 0],
  [1, 200],
])('stands a shorter line beside the longest with %s of the room before it', (before, left) => {
  const line = (text: string) => {
    const letters = [...text].map((text, at) => ({ text, left: 10 * at, width: 10 }))
    return { letters, width: 10 * text.length, ascent: 10, descent: 0 }
  }
  const size = { width: 300, height: 100 }
  const form = letterForm('textSlantUp', {})!
  const [first] = bendLetters([line('a'), line('bcd')], form, size, { distance: 12, before })
  expect(sideOf(first!)[0]).toBe(left)
})

it('keeps letters readable where a damaged file has them narrowed to nothing', () => {
  for (const adj of [50_000, 100_000]) {
    // The lower edge keeps a length of 0.06 px, and the letter is as wide as at half its height:
    // about 50 px, or 5 times its measured width.
    const [width] = bend('textFadeDown', { adj })[0]!.matrix
    expect(width).toBeGreaterThan(1)
  }
})

it('stands letters of their own size on the upper or lower half of an ellipse, upright in its middle', () => {
  for (const [preset, feet] of [
    ['textArchUp', 10],
    ['textArchDown', 100],
  ] as const) {
    const [left, middle, right] = bend(preset, {}, 1).map(({ matrix }) => matrix)
    // Above, the letter's ascent of 10 px shrinks the ellipse, so its foot is at 10. Below, the
    // descent of 0 leaves it at the edge, at 100. Adding 0 turns -0 into 0, which `toEqual` tells
    // apart.
    expect(middle!.map(Math.round).map(at => at + 0)).toEqual([1, 0, 0, 1, 145, feet])
    expect(left![1]).toBeCloseTo(-right![1])
    // They lean away from the middle above it, and towards it below.
    expect(Math.sign(right![1])).toBe(preset === 'textArchUp' ? 1 : -1)
  }
})

it('makes letters smaller that are too many for their ellipse, and fills it with those that have no size', () => {
  const heightAt = (scale?: number) => {
    const [, , x, y] = bend('textCircle', {}, scale)[0]!.matrix
    return Math.hypot(x, y)
  }
  // Both sizes are cut to what the ellipse has room for, about 668 px for 30 px of letters and 63
  // px lost by standing further inside: a scale of about 7.
  expect(heightAt(1000)).toBe(heightAt())
  expect(heightAt()).toBeGreaterThan(3)
  expect(heightAt()).toBeLessThan(25)
})

// Both starts give arcs that are even about the vertical middle, so a single letter stands at the
// same place. The middle line has its foot at 55, half the ascent below the centre.
it.each([180, 200])('stands the lines of a seal above, in and below its middle', start => {
  const line = { letters: [{ text: 'o', left: 0, width: 10 }], width: 10, ascent: 10, descent: 0 }
  const size = { width: 100, height: 100 }
  const form = letterForm('textButton', { adj: start * 60_000 })!
  const placed = bendLetters([line, line, line], form, size, { distance: 12, scale: 1 })
  const round = (values: readonly number[]) => values.map(value => Math.round(value) + 0)
  expect(placed.map(({ matrix }) => round(matrix))).toEqual([
    [1, 0, 0, 1, 45, 10],
    [1, 0, 0, 1, 45, 55],
    [1, 0, 0, 1, 45, 100],
  ])
})

it('knows no form for letters that only fill their box, and names that are properties of every object', () => {
  // Forms are looked up in a `Map`, which doesn't find inherited names such as "constructor", as a
  // plain object would.
  expect(['textPlain', 'constructor', ''].map(name => letterForm(name))).toEqual([
    undefined,
    undefined,
    undefined,
  ])
})

it('gives letters a place in a ring that reaches to its middle', () => {
  // A share of 0 is raised to a tiny radius, so the inner edge still has a direction and no
  // division gives NaN.
  const places = bend('textArchUpPour', { adj2: 0 }).flatMap(({ matrix }) => matrix)
  expect(places.every(Number.isFinite)).toBe(true)
})
