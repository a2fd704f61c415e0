/*
 * How much is read of a chart, in whatever format it came. Counts stand in some files as numbers, which may be any in a
 * damaged one. What charts take to be drawn is bounded by the engine.
 */

/** Of a series. People's have some fifty, and a chart is hardly as many px wide. */
export const mostPoints = 20_000

/** Points or slices with a look or a label of their own: people's have some ten, and more can't be told apart. */
export const mostOwnLooks = 500

/** Of nested categories: people's have two. */
export const mostLevels = 10
