/**
 * Older functions that always give a list: entered for one cell, they show its first value. The lists of newer
 * functions, which aren't among them, fill the cells beside it, even where the file doesn't say so.
 */
export const listFunctions: ReadonlySet<string> = new Set(
  'FREQUENCY GROWTH LINEST LOGEST MINVERSE MMULT MODE.MULT MUNIT TRANSPOSE TREND'.split(' '),
)
