/*
 * Follows a chart with a data table from its XML through `readChart`, `placePlot` and
 * `placeDataTable`, and checks the texts of the table and the room that the plot area leaves for
 * it.
 */
import { expect, it } from 'vitest'
import { elements, ownText, type XmlElement } from '../../xml/xml-element.ts'
import { uprightBox } from '../box.ts'
import { readTheme } from '../read-theme.ts'
import { numbers, points, series } from '../testing/chart-fixtures.ts'
import { xml } from '../testing/drawing-fixtures.ts'
import { placeDataTable } from './data-table.ts'
import { placePlot } from './plot-margins.ts'
import { readChart } from './read-chart.ts'

const textOf = (element: XmlElement): string =>
  element.name === 'a:t' ? ownText(element) : elements(element).map(textOf).join('')

it('writes the values of a chart below it, in columns under their categories', () => {
  const names = `<c:cat><c:strRef><c:strCache>${points(['May', 'June'])}</c:strCache></c:strRef></c:cat>`
  const space = xml(`<c:chartSpace><c:chart><c:plotArea><c:barChart>
    ${series('North', names + numbers('val', [1200, 3], '#,##0'))}<c:axId val="1"/><c:axId val="2"/></c:barChart>
    <c:catAx><c:axId val="1"/></c:catAx><c:valAx><c:axId val="2"/></c:valAx>
    <c:dTable><c:showKeys val="1"/></c:dTable></c:plotArea></c:chart></c:chartSpace>`)
  const source = { theme: readTheme(undefined) }
  const box = uprightBox(400, 300)
  const chart = readChart(space, source)!
  const placed = placeDataTable(placePlot(chart, space, box), chart.table!, space, box, source)

  // Heads come first, then the row with its name, its key and its values. The key is a box without
  // text, hence the empty string, and 1200 has a comma from the format of the file.
  expect(elements(placed.shapes).map(textOf)).toEqual(['May', 'June', 'North', '', '1,200', '3'])
  const { layout, xAxis } = placed.chart.config.plotArea
  expect(xAxis?.label.hidden).toBe(true)
  // Two rows below the plot area, and the name beside them.
  expect(layout).toMatchObject({ isInner: true })
  // Margins of a layout are in centimetres, not in px.
  expect(layout!.bottom).toBeGreaterThan(1)
  expect(layout!.left).toBeGreaterThan(1)
})
