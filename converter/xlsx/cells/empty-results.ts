/** A reference alone, or a function that hands on what a cell holds, which may be nothing. */
const handsOn =
  /^\(*(?:(?:'(?:[^']|'')*'!)?[^-+*/^&=<>%(]+|(?:CHOOSE|FILTER|HLOOKUP|IF|IFERROR|IFNA|IFS|INDEX|INDIRECT|OFFSET|SORT|SORTBY|TRANSPOSE|UNIQUE|VLOOKUP|XLOOKUP)\(.*)$/is

/**
 * What a formula hands on of an empty cell is 0 in files, and nothing in the engine. Empty texts stay: some programs
 * store 0 for every formula and leave it to others to compute them.
 */
export function emptyAsZero(formula: string): string {
  return handsOn.test(formula) ? `IF(ISBLANK(${formula}),0,${formula})` : formula
}
