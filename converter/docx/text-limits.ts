/*
 * How much is read of the tables and lists of a text, in whatever format it came. Some formats name depths and columns by
 * numbers, which may be any in a damaged file.
 */

/** Tables and boxes in each other: people's texts have three. What lies deeper stands in the last one. */
export const deepestTable = 20

/** Columns of a table: office programs stop at 63. */
export const mostColumns = 128

/** Columns that the text of a section runs in: word processors allow as many. */
export const mostTextColumns = 45

/** Levels of a list, and of headings */
export const levelCount = 9
