import { days1904 } from '#common/days.ts'
import { firstDayOf } from '../../drawing/chart/calendar-days.ts'
import { value } from '../../xml/make-element.ts'
import type { ChartRecord } from './chart-records.ts'

const dateFlag = { autoMin: 1, autoMax: 2, isUsed: 0x10, autoUnit: 0x20 } as const
const timeUnits = ['days', 'months', 'years']

/** Undefined for an axis whose points stand side by side, whatever their dates. */
export function readDates(dates: ChartRecord | undefined, from1904: boolean) {
  const record = dates?.open()
  if (!record) return undefined
  const [min, max] = [record.u16(), record.u16()]
  // the steps between labels and between ticks, with their units
  record.skip(8)
  const unit = record.u16()
  // where the other axis crosses this one
  record.skip(2)
  const flags = record.u16()
  if (!(flags & dateFlag.isUsed)) return undefined
  const limit = (name: string, automatic: number, stored: number) =>
    flags & automatic ? undefined : value(name, dayOfLimit(stored, unit, from1904))
  const limits = [limit('c:min', dateFlag.autoMin, min), limit('c:max', dateFlag.autoMax, max)]
  // Limits in months or years are the first days of these, and hold for all of their days.
  const isChosen = !(flags & dateFlag.autoUnit) || (unit > 0 && limits.some(Boolean))
  const unitName = timeUnits[unit]
  return { limits, unit: isChosen && unitName ? value('c:baseTimeUnit', unitName) : undefined }
}

/** Limits are stored in the unit of their axis: months and years count from the first year of the workbook. */
function dayOfLimit(stored: number, unit: number, from1904: boolean): number {
  const year = from1904 ? 1904 : 1900
  const start = from1904 ? days1904 : 0
  if (timeUnits[unit] === 'months') return firstDayOf(year, stored) - start
  return timeUnits[unit] === 'years' ? firstDayOf(year + stored, 0) - start : stored
}
