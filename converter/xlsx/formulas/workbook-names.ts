/*
 * Lets formulas look up sheets, tables and defined names regardless of case, and writes the names
 * out for the engine. The lookup object serves the writing too: each name's formula is resolved
 * against it before it is grouped by the sheet it holds on. A name of one sheet and a global name
 * may be spelled alike, so both parts keep them apart by sheet id.
 */
import type { DefinedName, WorkbookSheet } from '../read-workbook.ts'
import type { FormulaContext, WorkbookTable } from './formula-context.ts'
import { plainFormula } from './plain-formula.ts'
import { resolveTableReferences } from './table-references.ts'

/** What the names in formulas stand for. */
export function createFormulaContext(
  sheets: readonly WorkbookSheet[],
  names: readonly DefinedName[],
  tables: readonly WorkbookTable[],
): FormulaContext {
  const byName = new Map(sheets.map(sheet => [sheet.name.toLowerCase(), sheet]))
  // The key is the sheet id, a space and the name in lower case: `Rates` on the sheet with id 3 is
  // "3 rates", and the global one " rates".
  const definitions = new Map(
    names.map(({ name, sheetId = '', formula }) => [`${sheetId} ${name.toLowerCase()}`, formula]),
  )
  return {
    tables: new Map(tables.map(table => [table.name.toLowerCase(), table])),
    sheetNames: sheets.map(({ name }) => name),
    findSheetName: name => byName.get(name.toLowerCase())?.name,
    spills: new Map(),
    // A name of the sheet itself hides a global one. A sheet that isn't found gives an empty id,
    // which leads to the global name.
    definitionOf(name, sheetName) {
      const key = name.toLowerCase()
      return (
        definitions.get(`${byName.get(sheetName.toLowerCase())?.id ?? ''} ${key}`) ??
        definitions.get(` ${key}`)
      )
    },
  }
}

/**
 * For the engine, by the sheet on which a name holds, or "global": `{ global: { Rates: 'Data!$B$2:$B$9' } }`. A name for
 * cells of another workbook is left out.
 */
export function writeNames(
  names: readonly DefinedName[],
  formulas: FormulaContext,
): Record<string, Record<string, string>> {
  const scopes = new Map<string, Map<string, string>>()
  for (const { name, formula, sheetId = 'global' } of names) {
    const text = resolveTableReferences(plainFormula(formula), formulas, {
      sheetName: '',
      row: 0,
      col: 0,
    })
    if (!text) continue
    const scope = scopes.get(sheetId) ?? new Map<string, string>()
    // `set` returns the map itself, so a new scope and one already there are stored alike.
    scopes.set(sheetId, scope.set(name, text))
  }
  return Object.fromEntries([...scopes].map(([id, scope]) => [id, Object.fromEntries(scope)]))
}
