/*
 * Follows a pivot table that hides one region, through its parts and results, and then through a
 * change made on the table object itself.
 */
import { expect, it } from 'vitest'
import { setPivotFieldItemAttrCommand } from '../commands/pivot-commands.ts'
import { openPivotTable } from './testing/open-pivot-table.ts'

it('tells apps what a table shows, and what it would show after a change', async () => {
  const { manager, run, show } = await openPivotTable({
    row: ['Region'],
    page: ['Product'],
    data: ['Sales'],
  })
  const hidden = setPivotFieldItemAttrCommand('table', 'Region', 'hidden', [
    [{ type: 'string', value: 'West' }, true],
  ])
  await run(hidden)
  const table = manager.getTableById('table')!
  const read = () =>
    table.getParts().map(([range, cells]) => {
      return [range.from, cells?.map(line => line.map(({ value }) => value).join(' '))]
    })
  const pages = ['Product (No selected item)']
  const body = ['Row Labels Sum of Sales', 'East 17', 'North 20', 'Grand Total 37']
  // The page field stands at row 8, two above the body. With West hidden the total is 17 + 20 =
  // 37.
  expect(read()).toEqual([
    [{ row: 10, col: 0 }, body],
    [{ row: 8, col: 0 }, pages],
  ])
  expect(table.getResults()![1]![0]).toMatchObject({ meta: { field: 'Region', edit: 'ItemName' } })
  expect(show()).toEqual([...pages, ...body])

  table.moveAxisField('Region', 'col', 0)
  table.calc({ updateLocation: false })
  expect(table.getResults()!.map(line => line.map(({ value }) => value))).toEqual([
    [null, 'Column Labels', null, null],
    [null, 'East', 'North', 'Grand Total'],
    ['Sum of Sales', 17, 20, 37],
  ])
  // `calc` left the location alone, so it still spans the old four lines by two columns from row
  // 10. The new result has three by four, which ends at row 12, column 3.
  expect(table.getLocation().range!.to).toEqual({ row: 13, col: 1 })
  expect(table.updateLocationByResult().range!.to).toEqual({ row: 12, col: 3 })
})
