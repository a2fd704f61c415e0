/*
 * How much is read of one drawing, in whatever format it came; the rest is left out. What drawings take to be shown is
 * asked elsewhere (`common/painting/`): these only keep damaged ones from filling the memory before.
 */

/** Groups in groups: people's files have three. Charts and diagrams could even show each other without end. */
export const deepestGroup = 30

/** Characters in which an outline is written: those of people have a few thousand. */
export const longestOutline = 100_000

/** Colours of a gradient: people's have ten, and more can't be told apart. */
export const mostStops = 100

/** Cells of a table on a slide: people's have some hundreds. */
export const mostTableCells = 5000

/** Letters that fill a shape, and are measured in several sizes for it. People write some words. */
export const longestLettering = 10_000
