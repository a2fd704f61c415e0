/** The weekdays as they stand in the keys of texts, such as "schedule_sun". As for dates, Sunday is the first. */
export const weekdayKeys: readonly string[] = 'sun mon tue wed thu fri sat'.split(' ')
