const quoted = /"[^"]*"/.source
/** "_xlfn." and its kin stand before newer functions. */
const prefix = /_{1,2}xl(?:fn|ws|udf|pm)\./.source
/** The sheet's name before a reference to cells that are gone, as in "Data!#REF!" */
const lostSheet = /(?:(?<!')'(?:[^']|'')*'|(?<![\p{L}\p{N}_.])[\p{L}\p{N}_.]+)!(?=#REF!)/u.source

/** Stands for a call that only an online program knows, inside an IFERROR that has its last result. */
const unknownCall = /__xludf\.DUMMYFUNCTION\((?:"[^"]*")*\)/.source

const needless = new RegExp(`${unknownCall}|${quoted}|${prefix}|${lostSheet}`, 'giu')

/** A formula without what only the program that stored it needs. */
export function plainFormula(formula: string): string {
  if (!formula.includes('_xl') && !formula.includes('!#')) return formula
  return formula.replace(needless, part => {
    if (part.startsWith('"')) return part
    return part.endsWith(')') ? '#NAME?' : ''
  })
}
