/*
 * Times a full calculation of one large table and, as a yardstick for the machine, a bare loop
 * that looks up each value of the same records once. The table is made a single time outside both
 * measurements, so creating it doesn't count.
 */
import { bench, describe } from 'vitest'
import { calcPivotTable } from '../testing/calc-pivot-table.ts'
import { createPivotTable, type TestValue } from '../testing/create-pivot-table.ts'

const recordCount = 200_000

/** As many values has each of the first fields; that of the last are amounts. */
const valueCounts = { Region: 8, Branch: 12, Product: 20, Year: 4, Channel: 5 }

function createRecords(): TestValue[][] {
  let seed = 1
  const next = (limit: number) => {
    // The fixed seed gives the same records on each run. Products stay below 2^53 and so exact;
    // the first is 48,271, which for a limit of 8 gives item 7.
    seed = (seed * 48_271) % 2_147_483_647
    return seed % limit
  }
  const counts = Object.values(valueCounts)
  return Array.from({ length: recordCount }, () => [
    ...counts.map(count => `item ${next(count)}`),
    next(100_000) / 100,
  ])
}

describe('200,000 records in 3 row and 2 column fields', () => {
  const table = createPivotTable([[...Object.keys(valueCounts), 'Sales'], ...createRecords()], {
    row: ['Region', 'Branch', 'Product'],
    col: ['Year', 'Channel'],
    data: ['Sales'],
  })
  const { fields, records } = table.cache
  const columns = fields.map(({ sharedItems }, at) => {
    return { values: sharedItems.items, places: records.columns[at]! }
  })

  bench('calculating the table', () => {
    calcPivotTable(table)
  })
  bench('one plain pass over the records', () => {
    const filled = [0, 0, 0, 0, 0, 0]
    for (let record = 0; record < recordCount; record++) {
      for (let at = 0; at < columns.length; at++) {
        const { values, places } = columns[at]!
        if (values[places[record]!]!.value !== null) filled[at]!++
      }
    }
  })
})
