/** The highest number that lists count from, and write in their own way. No list of people begins further on. */
export const maxStart = 9999
