/*
 * Mends a chain past sector 2, which holds the table itself: sector 1 leads on to 3, then 4 joins
 * the link left at 5.
 */
import { expect, it } from 'vitest'
import { findLostLinks, followChain, mendLinks } from './compound-sectors.ts'

it('goes on behind a sector of the table itself where the table is overwritten', () => {
  const [tableMark, endMark, freeMark] = [0xffff_fffd, 0xffff_fffe, 0xffff_ffff]
  const table = Uint32Array.of(1, freeMark, tableMark, freeMark, freeMark, 6, endMark)
  const mended = mendLinks(table, findLostLinks(table, [0])!, table.length, [0])
  expect(followChain(mended, 0, table.length)).toEqual([0, 1, 3, 4, 5, 6])
})
