/*
 * How much is read of a chart, in whatever format it came. Counts stand in some files as numbers, which may be any in a
 * damaged one. What charts take to be drawn is bounded by the engine.
 */

/** Places of a series without a value. Whole columns of sheets promise a million, and damaged files any number. */
export const mostGaps = 20_000

/** Points or slices with a look or a label of their own: people's have some ten, and more can't be told apart. */
export const mostOwnLooks = 500

/** Levels of nested categories: usual files have two. */
export const mostLevels = 10
