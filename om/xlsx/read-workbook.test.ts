/*
 * Reads a small workbook from a Blob and counts how often the passed loader runs, which depends on
 * the letters and the alignment of the cells.
 */
import { expect, it, vi } from 'vitest'
import { readWorkbook } from './read-workbook.ts'

it.each([
  ['no rules for Latin letters', 'L’été — 12 €', {}, 0],
  ['the rules for others once, before they are shown', 'שלום', {}, 1],
  ['them for Latin letters in cells that run from right to left', 'abc', { r: 2 }, 1],
])('loads %s', async (_, v, alignment, loads) => {
  const load = vi.fn(async () => {})
  const style = JSON.stringify({ alignments: [alignment] })
  // Three cells with the same text show that the loader runs once per workbook, not once per cell.
  const cells = [0, 1, 2].map(row => `"${row}":{"0":{"v":"${v}"}}`).join('\n,')
  const text = `{\n"data":{\n"index":{},"style":${style}\n,"sh_1":{\n"cells":{\n${cells}\n}\n}\n}\n}`
  const workbook = await readWorkbook(new Blob([text]), () => true, load)
  expect(workbook?.snapshot).toMatchObject({ sh_1: { cells: { 2: { 0: { v } } } } })
  expect(load).toHaveBeenCalledTimes(loads)
})
