/**
 * They always give a list, of which a single cell shows the first value. Those of newer functions fill the cells
 * beside it, also where a script wrote the formula and nothing says so.
 */
export const listFunctions: ReadonlySet<string> = new Set(
  'FREQUENCY GROWTH LINEST LOGEST MINVERSE MMULT MODE.MULT MUNIT TRANSPOSE TREND'.split(' '),
)
