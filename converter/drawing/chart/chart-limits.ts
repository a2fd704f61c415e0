/*
 * How much is read of a chart, in whatever format it came. Counts stand in some files as numbers, which may be any in a
 * damaged one. What charts take to be drawn is bounded by the engine.
 */

/** Places of a series without a value. Whole columns of sheets promise a million, and damaged files any number. */
export const mostGaps = 20_000

/** Categories with columns of their own. Charts are hardly ever wider in px: more points couldn't be seen. */
export const mostCategories = 2000

/** Points or slices among which single ones may have a look or a label of their own */
export const mostOwnLooks = mostCategories

/** Levels of nested categories: usual files have two. */
export const mostLevels = 10
