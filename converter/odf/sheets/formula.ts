/** The parts of a formula whose signs mean something else here: texts, references, errors and the rest. */
const pattern = /"(?:[^"]|"")*(?:"|$)|\[(?:'[^']*(?:'|$)|[^\]'])*(?:\]|$)|#[A-Z/0]+[!?]?|[^"[#]+|#/g

/** "'file:///C:/Prices.ods'#" stands before the sheets of other files. Only the stored result tells theirs. */
export function readsOtherFiles(formula: string): boolean {
  return formula.includes("'#")
}

/** Writes a formula as modern files do, without "=". */
export function convertFormula(stored: string): string {
  const formula = stored.replace(/^(?:of|oooc|msoxl):/, '').replace(/^=+/, '')
  return (formula.match(pattern) ?? [])
    .map(part => {
      if (/^["#]/.test(part)) return part
      if (part.startsWith('[')) return convertReference(part.slice(1, -1))
      return part
        .replace(
          /\{([^}]*)\}/g,
          (_, array: string) => `{${array.replace(/;/g, ',').replace(/\|/g, ';')}}`,
        )
        .replace(/;(?![^{]*\})/g, ',')
        .replaceAll('~', ',')
        .replaceAll('!', ' ')
        .replace(/\b(?:COM\.MICROSOFT|ORG\.OPENOFFICE|ORG\.LIBREOFFICE|LEGACY)\./g, '')
    })
    .join('')
}

/** ".A1:.B2" is in the same sheet, "$'My sheet'.A1" in another one. */
function convertReference(reference: string): string {
  const parts = reference.match(/(?:\$?(?:'(?:[^']|'')*'|[^.:']*))?\.[^.:]+/g)
  if (!parts) return '#REF!'
  const [first = '', last] = parts.map(part => {
    const dot = part.lastIndexOf('.')
    const sheet = part.slice(0, dot).replace(/^\$/, '')
    return (sheet && `${quoteSheet(sheet)}!`) + part.slice(dot + 1)
  })
  // The end of a range is in the sheet of its beginning.
  return last === undefined ? first : `${first}:${last.slice(last.lastIndexOf('!') + 1)}`
}

function quoteSheet(name: string): string {
  return name.startsWith("'") ? name : `'${name.replaceAll("'", "''")}'`
}
