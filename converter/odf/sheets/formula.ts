/** Parts of a formula in each of which signs mean something else: texts, references, errors and the rest. */
const pattern = /"(?:[^"]|"")*(?:"|$)|\[(?:'[^']*(?:'|$)|[^\]'])*(?:\]|$)|#[A-Z/0]+[!?]?|[^"[#]+|#/g

/** "'file:///C:/Prices.ods'#" stands before the sheets of other files. Only the stored result tells theirs. */
export function readsOtherFiles(formula: string): boolean {
  return formula.includes("'#")
}

/** Writes a formula as modern files do, without "=". */
export function convertFormula(stored: string): string {
  const formula = stored.replace(/^(?:of|oooc|msoxl):/, '').replace(/^=+/, '')
  /** Within "{1;2|3;4}", "|" begins a row. */
  let isInArray = false
  const writeSeparator = (sign: string) => {
    if (sign === ';') return ','
    if (sign === '|') return isInArray ? ';' : sign
    isInArray = sign === '{'
    return sign
  }
  return (formula.match(pattern) ?? [])
    .map(part => {
      if (/^["#]/.test(part)) return part
      if (part.startsWith('[')) return convertReference(part.slice(1, -1))
      return (
        part
          .replace(/[{};|]/g, writeSeparator)
          // "~" joins references, and "!" stands for the cells that two of them share.
          .replaceAll('~', ',')
          .replaceAll('!', ' ')
          // Both have an argument for the mode here, which in modern files only FLOOR.MATH and CEILING.MATH take.
          .replace(/(?<![\w.])(FLOOR|CEILING)(?=\()/gi, '$1.MATH')
          .replace(/\b(?:COM\.MICROSOFT|ORG\.OPENOFFICE|ORG\.LIBREOFFICE|LEGACY)\./g, '')
      )
    })
    .join('')
}

/** Characters, of which names of sheets have far fewer. */
const longestReference = 1000

/** "B2". Whole columns and rows, such as "B", are always written with both ends: "B:B". */
const cellLabel = /[A-Z]\$?\d/i

/** ".A1:.B2" is in the same sheet, "$'My sheet'.A1" in another one. */
function convertReference(reference: string): string {
  if (reference.length > longestReference) return '#REF!'
  const parts = reference.match(/(?:\$?(?:'(?:[^']|'')*'|[^.:']*))?\.[^.:]+/g)
  if (!parts) return '#REF!'
  const ends = parts.map(part => {
    const dot = part.lastIndexOf('.')
    return { sheet: readSheetName(part.slice(0, dot)), cell: part.slice(dot + 1) }
  })
  const [first, last] = [ends[0]!, ends.at(-1)!]
  // The end of a range is in the sheet of its beginning, unless it goes through several.
  const isThrough = last.sheet !== '' && last.sheet !== first.sheet
  const sheets = isThrough ? `${first.sheet}:${last.sheet}` : first.sheet
  const isOne = first.cell === last.cell && cellLabel.test(first.cell)
  const cells = ends.length > 1 && !isOne ? `${first.cell}:${last.cell}` : first.cell
  return sheets ? `'${sheets.replaceAll("'", "''")}'!${cells}` : cells
}

/** "$'My sheet'" is written with marks that are no part of the name. */
function readSheetName(text: string): string {
  const name = text.replace(/^\$/, '')
  return name.startsWith("'") ? name.slice(1, -1).replaceAll("''", "'") : name
}
