/*
 * Builds pieces by hand and reads the result as one string, where "|" marks a line end, so that
 * order and spaces show together.
 */
import { expect, it } from 'vitest'
import { placeLateMarks } from './late-marks.ts'

const piece = (x: number, y: number, str: string) => ({
  str,
  dir: 'ltr',
  transform: [10, 0, 0, 10, x, y],
  width: 5 * str.length,
  height: 10,
  fontName: 'f',
  hasEOL: true,
})

const read = (...parts: ReturnType<typeof piece>[]) =>
  placeLateMarks(parts)
    .map(part => ('str' in part ? part.str + (part.hasEOL ? '|' : '') : ''))
    .join('')

it('has the marks of a list before its items, also when they are drawn later', () => {
  const items = [piece(60, 700, 'One'), piece(60, 685, 'Two')]
  // It ends the mark's line and has to go with it, or a second "|" would stand before "End".
  const end = { ...piece(45, 685, ''), width: 0 }
  expect(
    read(...items, piece(45, 700, '•'), piece(45, 685, '2.'), end, piece(45, 600, 'End')),
  ).toBe('• One|2. Two|End|')
})

it('leaves numbers of other columns where they are', () => {
  // The gap is 200 - 45 - 10 = 145, over the 20 that a height of 10 allows.
  const names = [piece(200, 700, 'One'), piece(200, 685, 'Two')]
  expect(read(...names, piece(45, 700, '1.'), piece(45, 685, '2.'))).toBe('One|Two|1.|2.|')
})
