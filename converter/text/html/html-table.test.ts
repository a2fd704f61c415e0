/*
 * Checks that a cell with a huge `rowspan` stops being continued once the reading budget can't pay
 * for more parts.
 */
import { expect, it } from 'vitest'
import { ReadingBudget } from '../../container/reading-budget.ts'
import { elements } from '../../xml/xml-element.ts'
import { HtmlTable } from './html-table.ts'

it('ends cells that reach into more rows than can be shown', () => {
  // Each continued part asks for 20 elements: 99 further rows would want 1980, more than these
  // 1000.
  const budget = new ReadingBudget(() => {}, { unpacked: 1, text: 1, elements: 1000 })
  const table = new HtmlTable({}, new Map(), false, budget)
  for (let row = 0; row < 100; row++) {
    table.addCell([], row === 0 ? { rowspan: '65000' } : {}, new Map(), undefined)
    table.endRow()
  }
  const rows = elements(table.finish()!).filter(({ name }) => name === 'w:tr')
  const cellCounts = rows.map(row => elements(row).filter(({ name }) => name === 'w:tc').length)
  expect([cellCounts[1], cellCounts.at(-1)]).toEqual([2, 1])
})
