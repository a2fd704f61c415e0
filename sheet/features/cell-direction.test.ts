/*
 * Checks that a cell's kept direction is dropped when its row's alignment changes: 'a' reads
 * 'ltr', then 'rtl' once the row has `readingOrder` 2 and the look is prepared again.
 */
import { expect, it } from 'vitest'
import { createSheet } from '../model/workbook/testing/create-workbook.ts'
import { layoutPlugins } from './layout-plugins.ts'

it('turns the texts of a row with the reading order of the row', () => {
  const sheet = createSheet({ cells: { 0: { 0: { v: 'a' } } } }, layoutPlugins)
  const readDirection = () => {
    sheet.prepareLook(0, 0, sheet.getCellModel(0, 0)!)
    return sheet.getCellProperty(0, 0, 'dir')
  }
  expect(readDirection()).toBe('ltr')
  sheet.controller.setRowStyle('Alignment', [[0, { readingOrder: 2 }]])
  expect(readDirection()).toBe('rtl')
})
