import { expect, it } from 'vitest'
import { readWorkbookText, writeWorkbook } from './workbook-text.ts'

it('writes a large workbook so that it can be read in pieces', async () => {
  const note = 'a "line"\nand another, ü'.repeat(20)
  const rows = Array.from({ length: 3000 }, (_, row) => [
    row,
    { 0: { s: 1, v: note }, 2: { v: row } },
  ])
  const cells = Object.fromEntries(rows)
  const sheets = { sh_1: { rowCount: 3, cells }, sh_2: { cells: {} }, sh_3: { cells: { 7: {} } } }
  const text = new Blob(['{"data":', ...writeWorkbook({ index: {}, ...sheets }), '}'])
  expect(JSON.parse(await text.text())).toEqual({ data: { index: {}, ...sheets } })

  const read = (await readWorkbookText(text, () => true))!
  expect(read.tables).toEqual([cells, {}, { 7: {} }])
  expect(read.json).toEqual({
    data: { index: {}, sh_1: { rowCount: 3, cells: {} }, sh_2: { cells: {} }, sh_3: { cells: {} } },
  })
  expect(await readWorkbookText(text, () => false)).toBeUndefined()
})
