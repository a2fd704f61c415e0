/*
 * Steps through two sheets of two cells each, one step a turn, and notes after each turn how many
 * texts each sheet still lacks.
 */
import { expect, it } from 'vitest'
import { RenderCachePlugin } from '../../features/layout/render-cache.ts'
import { createWorkbook } from '../../model/workbook/testing/create-workbook.ts'
import { RenderCacheCalculator } from './render-cache-calculator.ts'

it('goes on where the last turn ended, sheet by sheet', () => {
  const createSnapshot = () => ({ cells: { 0: { 0: { v: 1 }, 1: { v: 2 } } } })
  const workbook = createWorkbook(
    { One: createSnapshot(), Two: createSnapshot() },
    { plugins: [RenderCachePlugin] },
  )
  const calculator = new RenderCacheCalculator(workbook)
  const missing: string[] = []
  while (calculator.hasTask()) {
    calculator.runTask().next()
    const counts = workbook.listSheets().map(sheet => sheet.renderCache!.getNeedRenderSize())
    missing.push(counts.join())
  }
  // The third and the sixth turn only find that a sheet's steps have run out and let go of them,
  // so their counts repeat.
  expect(missing).toEqual(['1,2', '0,2', '0,2', '0,1', '0,0', '0,0'])
})
