/*
 * Checks how much room `getTableCellInset` finds above and below a cell's content, for one row and
 * for a cell over two rows. Heights are set by hand on elements that no view has drawn, so the
 * results follow from these numbers alone.
 */
import { expect, it } from 'vitest'
import { PluginSpec } from '../core/plugin-host/plugin-spec.ts'
import { PmElement } from '../core/pm-element/pm-element.ts'
import { openView } from '../testing/test-view.ts'
import { DocumentDrawPlugin } from './draw.ts'
import { DocumentTablePlugin } from './table.ts'

// The row is 50 high and the cell 30, which leaves 20: split in half for "middle", all above for
// "bottom", all below without an alignment.
it.each([
  ['middle', { l: 0, t: 10, r: 0, b: 10 }],
  ['bottom', { l: 0, t: 20, r: 0, b: 0 }],
  ['', { l: 0, t: 0, r: 0, b: 20 }],
])('finds the room around a cell aligned %s', (verticalAlign, inset) => {
  const plugins = [DocumentDrawPlugin, DocumentTablePlugin].map(plugin => new PluginSpec(plugin))
  const table = openView({ plugins }).getPlugin('table')!
  const [row, cell] = [document.createElement('div'), document.createElement('div')]
  for (const [element, height] of [
    [row, 50],
    [cell, 30],
  ] as const) {
    element.setAttribute('pm-size', '2')
    new PmElement(element)._setContentHeight(height)
  }
  row.append(cell)
  cell.style.verticalAlign = verticalAlign
  expect(table.getTableCellInset(cell)).toEqual(inset)
  // The observer is created only when a table is drawn in Firefox, and none is drawn here.
  expect(table.tableRepaintObserver).toBeUndefined()
})

it('finds the room around a cell that reaches over two rows', () => {
  const plugins = [DocumentDrawPlugin, DocumentTablePlugin].map(plugin => new PluginSpec(plugin))
  const table = openView({ plugins }).getPlugin('table')!
  const place = document.createElement('table')
  place.innerHTML = '<tr><td rowspan="2" style="vertical-align: bottom"></td></tr><tr></tr>'
  const heights = { TR: 50, TD: 30 } as Readonly<Record<string, number>>
  for (const element of place.querySelectorAll('tr, td')) {
    element.setAttribute('pm-size', '2')
    new PmElement(element)._setContentHeight(heights[element.tagName]!)
  }
  // Two rows of 50 less the cell's 30 leave 70, all of it above a cell at the bottom.
  expect(table.getTableCellInset(place.querySelector('td')!)?.t).toBe(70)
})
