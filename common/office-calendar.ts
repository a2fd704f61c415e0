/** Office files count days by this calendar and have these digits, whatever is usual in the reader's language. */
export const officeCalendar = { calendar: 'gregory', numberingSystem: 'latn' } as const
