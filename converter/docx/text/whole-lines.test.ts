import { expect, it } from 'vitest'
import { WholeLines } from './whole-lines.ts'

/** An engine that draws lines of some heights only. */
const draw = (height: number) => ({ height: height === 16 ? 17 : height, factor: 1, ascent: 0 })

// 16.4 is rounded down to 16, which `draw` makes 17, more than 0.3 px too high, so `take` asks
// again and gets 15. With 30 lines of 19.5, the first paragraph at 19 lacks 15 px, more than its
// space may make up for, so the next gets 20.
it.each([
  ['of one line each', 19.3, 1, 0, [19]],
  ['of a height that isn’t drawn', 16.4, 1, 0, [15]],
  ['of several lines', 19.7, 3, 0, [19]],
  ['with spaces between them', 19.7, 3, 10, [20]],
  ['of many lines', 19.5, 30, 0, [19, 20]],
])('keeps a text as high as it was, in paragraphs %s', (_, height, count, space, lines) => {
  const whole = new WholeLines()
  const drawn = new Set<number>()
  let excess = 0
  for (let at = 0; at < 50; at++) {
    const { line, madeUp } = whole.take({ height, count, space }, draw)
    drawn.add(line.height)
    excess += count * (line.height - height) + madeUp
    expect(Math.abs(excess)).toBeLessThan(count / 2 + 7)
  }
  expect([...drawn].sort()).toEqual(lines)
})

it('leaves a page a little room, which its last line may need', () => {
  const whole = new WholeLines()
  const spaces = Array.from({ length: 12 }, () => {
    return whole.take({ height: 19.3, count: 1, space: 0 }, draw).madeUp
  })
  // Lines of 19 lack 0.3 px each and 2 px may stay missing, so the first whole px is added after
  // about ten lines.
  expect(spaces.indexOf(1)).toBeGreaterThan(6)
})

it('keeps each line of a cell within half a px of its place', () => {
  const whole = new WholeLines()
  let place = 0
  for (let at = 1; at <= 12; at++) {
    const lines = { height: 15.33, count: 1, space: 0 }
    const { line, madeUp } = whole.takeNearest(lines, () => draw(15))
    place += line.height + madeUp
    expect(Math.abs(place - 15.33 * at)).toBeLessThan(0.51)
  }
})

it('has single lines of cells make up for the rows above them', () => {
  let excess = 0
  let place = 0
  for (let row = 1; row <= 12; row++) {
    // A border takes a whole px, too.
    const cell = new WholeLines(excess + 0.33)
    const nearest = (height: number) => draw(Math.round(height))
    // Each row adds 0.33 for the border and 0.1 for the line. The third starts at 1.19, so its
    // line is drawn at 17 instead of 18.
    place += cell.takeNearest({ height: 17.9, count: 1, space: 0 }, nearest).line.height + 1
    excess = cell.excess
    expect(Math.abs(place - (17.9 + 0.67) * row)).toBeLessThan(1.5)
  }
})

it('has lines of neighbouring cells beside each other, whether they are one paragraph or many', () => {
  const nearest = (height: number) => draw(Math.round(height))
  // Both start 1 px too high, so the first line shrinks to 16; later ones get 17.
  const [many, one] = [new WholeLines(1), new WholeLines(1)]
  const first = { height: 16.8, count: 1, space: 0 }
  const rest = Array.from({ length: 9 }, () => first)
  const heights = [first, ...rest].map(lines => many.takeNearest(lines, nearest).line.height)
  const top = one.takeNearest(first, nearest).line.height
  const { height } = one.takeNearest({ ...first, count: rest.length }, nearest).line
  expect(heights).toEqual([top, ...rest.map(() => height)])
})
