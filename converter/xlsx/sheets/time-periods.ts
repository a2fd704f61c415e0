type CountUnit = (day: string) => string

const countDays: CountUnit = day => `INT(${day})`
/** Weeks begin with Sunday, and so does the count of days in workbooks: day 1 is one. */
const countWeeks: CountUnit = day => `INT((${day}-1)/7)`
const countMonths: CountUnit = day => `(YEAR(${day})*12+MONTH(${day}))`
const countYears: CountUnit = day => `YEAR(${day})`

const periods: ReadonlyMap<string, readonly [count: CountUnit, fromNow: number]> = new Map([
  ['yesterday', [countDays, -1]],
  ['today', [countDays, 0]],
  ['tomorrow', [countDays, 1]],
  ['lastWeek', [countWeeks, -1]],
  ['thisWeek', [countWeeks, 0]],
  ['nextWeek', [countWeeks, 1]],
  ['lastMonth', [countMonths, -1]],
  ['thisMonth', [countMonths, 0]],
  ['nextMonth', [countMonths, 1]],
  // OpenDocument files alone name years.
  ['lastYear', [countYears, -1]],
  ['thisYear', [countYears, 0]],
  ['nextYear', [countYears, 1]],
])

/**
 * A formula for whether the cell's day is in a period that files name, such as "lastMonth". Files also have a formula of
 * their own for it, but where a script wrote them, that is often wrong or missing.
 */
export function writePeriodTest(name: string | undefined, cell: string): string | undefined {
  if (name === 'last7Days') return `AND(INT(${cell})<=TODAY(),INT(${cell})>TODAY()-7)`
  const period = periods.get(name ?? '')
  if (!period) return undefined
  const [count, fromNow] = period
  return `AND(ISNUMBER(${cell}),${count(cell)}-${count('TODAY()')}=${fromNow})`
}
