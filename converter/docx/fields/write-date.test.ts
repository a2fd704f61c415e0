import { expect, it } from 'vitest'
import { writeDate } from './write-date.ts'

it('names the months of the calendar that the file counts in, in any language', () => {
  // The fourth of May is in Ordibehesht, the second month of the Persian calendar.
  expect(writeDate('2026-05-04', 'd MMMM yyyy', 'fa-IR')).toBe('4 مه 2026')
})
