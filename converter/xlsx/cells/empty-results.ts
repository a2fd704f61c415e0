/** A reference alone, or a function that hands on what a cell holds, which may be nothing. */
const handsOn =
  /^\(*(?:(?:'(?:[^']|'')*'!)?[^-+*/^&=<>%(]+|(?:CHOOSE|FILTER|HLOOKUP|IF|IFERROR|IFNA|IFS|INDEX|INDIRECT|OFFSET|SORT|SORTBY|TRANSPOSE|UNIQUE|VLOOKUP|XLOOKUP)\(.*)$/is

/**
 * Of an empty cell, a formula shows nothing, though its file may have 0 as the result. Texts stay: some
 * programs store 0 for every formula and leave it to others to compute them.
 */
export function emptyAsZero(formula: string): string {
  return handsOn.test(formula) ? `IF(${formula}="",0,${formula})` : formula
}
