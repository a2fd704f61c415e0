/*
 * Checks that the unit of a value axis reaches its title, its numbers and the labels of its
 * series.
 */
import { expect, it } from 'vitest'
import { numbers, read, series } from '../testing/chart-fixtures.ts'

it('writes an axis and its labels in the unit that the file chose, which it names', () => {
  const labels = '<c:dLbls><c:showVal val="1"/></c:dLbls>'
  const unit =
    '<c:dispUnits><c:builtInUnit val="tenThousands"/><c:dispUnitsLbl><c:layout/></c:dispUnitsLbl></c:dispUnits>'
  const { yAxis, series: shown } = read(
    `<c:barChart>${series('s', labels + numbers('val', [1e7, 3e7]))}<c:axId val="1"/><c:axId val="2"/></c:barChart>
     <c:catAx><c:axId val="1"/></c:catAx><c:valAx><c:axId val="2"/>${unit}</c:valAx>`,
  )!.config.plotArea
  expect(yAxis?.title?.text).toBe('x 10000')
  // One unit is 10,000, so the factor is 1 / 1e4 and 3e7 is written as 3000.
  expect(yAxis?.label.numbers).toEqual({ format: 'General', factor: 1e-4 })
  expect(shown[0]!.label.numbers?.factor).toBe(1e-4)
})
