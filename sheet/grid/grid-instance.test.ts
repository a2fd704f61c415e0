/*
 * Checks that `observe` forgets the places of the former workbook's sheets, even where ids are the
 * same.
 */
import { afterEach, expect, it } from 'vitest'
import { closeGrids, openGrid } from './testing/open-grid.ts'

afterEach(closeGrids)

it('remembers no place of a sheet for the sheet with the same id in another workbook', async () => {
  const { grid: other } = openGrid({}, {})
  await other.setActiveSheet('sh_2')
  const { grid, active } = openGrid({}, {})
  // Rows and columns count from 0, so 5, 5 is F6.
  grid.selectCell(5, 5)
  await grid.setActiveSheet('sh_2')
  await grid.setActiveSheet('sh_1')
  expect(active()).toBe('F6')
  await grid.setActiveSheet('sh_2')
  // The other workbook is at `sh_2` already, so going to `sh_1` is a real switch.
  grid.observe({ dataBridge: other.getDataBridge()! })
  grid.updateSheet()
  await grid.setActiveSheet('sh_1')
  expect(active()).toBe('A1')
})
