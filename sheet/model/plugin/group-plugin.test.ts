/*
 * Checks how group levels of rows are counted, capped, announced and restored, on a sheet that has
 * only the group plugin passed to it.
 */
import { expect, it } from 'vitest'
import { createSheet } from '../workbook/testing/create-workbook.ts'
import { RemovalAwareGroupPlugin } from './removal-aware-group-plugin.ts'

function setUp() {
  const sheet = createSheet({}, [RemovalAwareGroupPlugin])
  const groups = sheet.getPlugin('orliGroup') as unknown as RemovalAwareGroupPlugin
  const listLevels = () => [2, 3, 4].map(row => groups.getRowGroupLevel(row))
  return { sheet, groups, listLevels }
}

it('puts rows into groups inside groups, eight at most', () => {
  const { sheet, groups, listLevels } = setUp()
  groups.groupRows(2, 4)
  groups.groupRows(2, 4)
  groups.groupRows(3, 3)
  expect(listLevels()).toEqual([2, 3, 2])
  // Row 3 is at level 3, so nine more groups would make 12 without the cap.
  for (let time = 0; time < 9; time++) groups.groupRows(3, 3)
  expect(groups.getMaxRowGroupLevel()).toBe(8)
  groups.updateGroup('row', 3, [1e9])
  expect(groups.getMaxRowGroupLevel()).toBe(8)
  groups.ungroupRows(2, 2)
  groups.ungroupRows(2, 2)
  // Row 2 is at level 2, so this third call finds nothing left to undo. The empty row info shows
  // that no level of 0 stays behind.
  groups.ungroupRows(2, 2)
  expect(sheet.getDataModel().getRowInfo(2)).toEqual({})
})

it('hands over the levels of rows that go, and takes them back', () => {
  const { sheet, groups, listLevels } = setUp()
  const former: unknown[] = []
  sheet.addHook('afterUpdateGroup', (_, axis, start, now, old) => {
    former.push(axis, start, now, old)
  })
  groups.groupRows(3, 4)
  groups.updateGroup('row', 3, [0, 2])
  // One entry only: `groupRows` does not run this hook.
  expect(former).toEqual(['row', 3, [0, 2], [1, 1]])

  const removed: { pluginName: string; rowInfo: number[] }[] = []
  // The numbers are the first row and the amount. Rows 2 and 3 have level 0, so this call adds
  // nothing to the list.
  sheet.runHooks('collectRemovedRowInfo', removed, 2, 2)
  sheet.runHooks('collectRemovedRowInfo', removed, 2, 3)
  expect(removed).toEqual([{ pluginName: 'orliGroup', rowInfo: [0, 0, 2] }])
  sheet.removeRow(2, 3)
  sheet.createRow(2, 3)
  // The rows created anew have no levels until this puts them back from row 2 on.
  groups.repairRow(removed[0]!.rowInfo, 2)
  expect(listLevels()).toEqual([0, 0, 2])
})
