/*
 * Writes a workbook, checks that it is plain JSON, and reads it back with its rows apart from the
 * rest.
 */
import { expect, it } from 'vitest'
import { readWorkbookText, writeWorkbook } from './workbook-text.ts'

it('writes a large workbook so that it can be read in pieces', async () => {
  // JSON escapes these line ends, so they never cut a row's line in two.
  const note = 'a "line"\nand another, ü'.repeat(20)
  // Notes of 460 characters in 3000 rows make over 1.3 million, so reading takes several pieces of
  // 500,000 bytes.
  const rows = Array.from({ length: 3000 }, (_, row) => [
    row,
    { 0: { s: 1, v: note }, 2: { v: row } },
  ])
  const cells = Object.fromEntries(rows)
  const heights = { 0: { h: 20 }, 9: { h: 12 } }
  const sheets = {
    sh_1: { rowCount: 3, rows: heights, cells },
    sh_2: { rows: {}, cells: {} },
    sh_3: { rows: {}, cells: { 7: {} } },
  }
  const text = new Blob(['{"data":', ...writeWorkbook({ index: {}, ...sheets }), '}'])
  expect(JSON.parse(await text.text())).toEqual({ data: { index: {}, ...sheets } })

  const read = (await readWorkbookText(text, () => true))!
  expect(read.sheets).toEqual([
    { rows: heights, cells },
    { rows: {}, cells: {} },
    { rows: {}, cells: { 7: {} } },
  ])
  expect(read.json).toEqual({
    data: {
      index: {},
      sh_1: { rowCount: 3, rows: {}, cells: {} },
      sh_2: { rows: {}, cells: {} },
      sh_3: { rows: {}, cells: {} },
    },
  })
  // Asked before the first lines are parsed, so nothing is returned.
  expect(await readWorkbookText(text, () => false)).toBeUndefined()
})
