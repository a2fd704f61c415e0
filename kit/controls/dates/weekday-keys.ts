/** The ends of the weekdays' text keys, in the order in which dates count the days: from Sunday on */
export const weekdayKeys: readonly string[] = 'sun mon tue wed thu fri sat'.split(' ')
