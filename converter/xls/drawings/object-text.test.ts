/*
 * Checks that `listLines` cuts a text at line breaks and at changes of font, and keeps empty
 * lines.
 */
import { expect, it } from 'vitest'
import { listLines } from './object-text.ts'

it('divides a text by its lines and its fonts, however many there are of both', () => {
  const piecesOf = (text: string, runs: [number, number][]) =>
    listLines({ text, flags: 0, runs }).map(line =>
      line.map(({ text: words, font }) => [words, font]),
    )
  const runs: [number, number][] = [
    [0, 1],
    [1, 2],
    [5, 3],
  ]
  expect(piecesOf('ab\n\ncd', runs)).toEqual([
    [
      ['a', 1],
      ['b', 2],
    ],
    [],
    [
      ['c', 2],
      ['d', 3],
    ],
  ])
  // Runs begin at 0, 8, 16 and so on, four lines apart. The last break leaves an empty line, hence
  // 32,001.
  const many = Array.from({ length: 8000 }, (_, at): [number, number] => [at * 8, at])
  expect(piecesOf('a\n'.repeat(32_000), many)).toHaveLength(32_001)
})
