import type { DrawnImages, OfficePackage } from '../container/office-package.ts'
import { readTheme } from '../drawing/read-theme.ts'
import { childrenNamed, type XmlElement } from '../xml/xml-element.ts'
import { readText } from './cells/rich-text.ts'
import type { FormulaContext } from './formulas/formula-context.ts'
import { resolveTableReferences } from './formulas/table-references.ts'
import { readSheet } from './read-sheet.ts'
import {
  type DefinedName,
  readWorkbook,
  type WorkbookInfo,
  type WorkbookSheet,
} from './read-workbook.ts'
import { measureDigit } from './sheets/columns.ts'
import { readCellFormats } from './styles/cell-formats.ts'
import { CellStyles } from './styles/cell-styles.ts'
import { SheetColors } from './styles/sheet-colors.ts'
import { StyleBook } from './styles/style-book.ts'
import { readTables, type SheetTable } from './tables/read-tables.ts'
import { TableStyles } from './tables/table-styles.ts'

/** Turns an Excel file into the workbook that the engine shows. Throws when it holds no sheets. */
export function convertXlsx(file: OfficePackage, images: DrawnImages): WorkbookPayload {
  const workbook = file.readXml(file.mainPart)
  const info = workbook && readWorkbook(file, workbook)
  if (!info?.sheets.length) throw new Error(`"${file.mainPart}" names no sheets.`)
  const readPart = (type: string): XmlElement | undefined => {
    const relationships = [...file.relationshipsOf(file.mainPart).values()]
    const part = relationships.find(one => one.type === type && !one.external)
    return part && file.readXml(part.target)
  }

  const theme = readTheme(readPart('theme'))
  const styleSheet = readPart('styles')
  const colors = new SheetColors(theme, styleSheet)
  const { formats, overlays, defaultFont } = readCellFormats(styleSheet, colors)
  const book = new StyleBook()
  const tables = new Map(
    info.sheets.map(({ id, part, name }) => [id, readTables(file, part, name)] as const),
  )
  const formulas = createFormulaContext(info.sheets, info.names, [...tables.values()].flat())
  const source = {
    file,
    images,
    theme,
    colors,
    overlays,
    styles: new CellStyles(formats, book),
    tableStyles: new TableStyles(styleSheet, overlays, colors),
    strings: childrenNamed(readPart('sharedStrings'), 's:si').map(item => readText(item, colors)),
    formulas,
    from1904: info.from1904,
    budget: file.budget,
    digitWidth: measureDigit(defaultFont),
  }
  const sheets = info.sheets.map(sheet => ({
    ...sheet,
    ...readSheet(sheet, tables.get(sheet.id)!, source),
  }))
  const content = {
    index: {
      order: sheets.map(({ id }) => id),
      sheets: Object.fromEntries(
        sheets.map(({ id, name, isHidden, tabColor }) => [
          id,
          { title: name, ...(tabColor && { tabColor }), ...(isHidden && { hidden: true }) },
        ]),
      ),
      maxIndex: Math.max(...sheets.map(({ id }) => Number(id.slice(3)))),
      schemaVersion: 5,
    },
    define: writeNames(info, formulas),
    style: book.json,
    ...Object.fromEntries(sheets.map(({ id, snapshot }) => [id, snapshot])),
  }
  return { object_id: '', content }
}

/** What the spreadsheet view takes. */
export interface WorkbookPayload {
  readonly object_id: string
  readonly content: { readonly index: object; readonly data?: undefined }
}

function createFormulaContext(
  sheets: readonly WorkbookSheet[],
  names: readonly DefinedName[],
  tables: readonly SheetTable[],
): FormulaContext {
  const ids = new Map(sheets.map(({ id, name }) => [name, id]))
  const definitions = new Map(
    names.map(({ name, sheetId = '', formula }) => [`${sheetId} ${name.toLowerCase()}`, formula]),
  )
  return {
    tables: new Map(tables.map(table => [table.name.toLowerCase(), table])),
    sheetNames: sheets.map(({ name }) => name),
    definitionOf(name, sheetName) {
      const key = name.toLowerCase()
      return definitions.get(`${ids.get(sheetName) ?? ''} ${key}`) ?? definitions.get(` ${key}`)
    },
  }
}

/** By scope. A name for cells of another workbook is left out. */
function writeNames(
  { names }: WorkbookInfo,
  formulas: FormulaContext,
): Record<string, Record<string, string>> {
  const scopes = new Map<string, Map<string, string>>()
  for (const { name, formula, sheetId = 'global' } of names) {
    const text = resolveTableReferences(formula, formulas, { sheetName: '', row: 0, col: 0 })
    if (!text) continue
    const scope = scopes.get(sheetId) ?? new Map<string, string>()
    scopes.set(sheetId, scope.set(name, text))
  }
  return Object.fromEntries([...scopes].map(([id, scope]) => [id, Object.fromEntries(scope)]))
}
