/*
 * Finds the tables of a sheet through its relationships and turns the XML of each into its area,
 * its options and the positions of its columns. `readTables` picks the relationships and
 * `readTable` reads one table. A table whose part or area can't be read is left out, so the result
 * may be shorter than the list of relationships.
 */
import type { OfficePackage } from '../../container/office-package.ts'
import { readFlag } from '../../drawing/read-values.ts'
import { childElement, childrenNamed, descendant, type XmlElement } from '../../xml/xml-element.ts'
import { readArea } from '../area.ts'
import { unescapeCharacters } from '../cells/escaped-characters.ts'
import type { WorkbookTable } from '../formulas/formula-context.ts'
import type { TableOptions } from './table-look.ts'

/** A table with what it says of its look. */
export interface SheetTable extends WorkbookTable, TableOptions {
  readonly styleName: string | undefined
  readonly filter: XmlElement | undefined
}

export function readTables(
  file: OfficePackage,
  sheetPart: string,
  sheetName: string,
): SheetTable[] {
  return [...file.relationshipsOf(sheetPart).values()]
    .filter(({ type, external }) => type === 'table' && !external)
    .flatMap(({ target }) => readTable(file.readXml(target), sheetName) ?? [])
}

function readTable(table: XmlElement | undefined, sheetName: string): SheetTable | undefined {
  const area = readArea(table?.attributes.ref)
  if (!table || !area) return undefined
  // Only a count of exactly "0" means no header; a missing count or a larger one gives one row.
  const { name, displayName, headerRowCount } = table.attributes
  const style = childElement(table, 's:tableStyleInfo')?.attributes
  return {
    name: displayName ?? name ?? '',
    sheetName,
    area,
    headerRows: headerRowCount === '0' ? 0 : 1,
    totalsRows: countTotalsRows(table),
    columns: readColumns(table),
    styleName: style?.name,
    showsFirstColumn: readFlag(style?.showFirstColumn),
    showsLastColumn: readFlag(style?.showLastColumn),
    showsRowStripes: readFlag(style?.showRowStripes),
    showsColumnStripes: readFlag(style?.showColumnStripes),
    filter: childElement(table, 's:autoFilter'),
  }
}

/**
 * A missing count becomes NaN, which isn't above 0, so it gives no totals row. Larger counts are
 * cut to 1.
 */
export function countTotalsRows({ attributes }: XmlElement): 0 | 1 {
  return Number(attributes.totalsRowCount) > 0 ? 1 : 0
}

/**
 * Positions count from 0 at the table's left column. A map keeps the last of equal keys, hence the
 * reversal: "A", "B", "a" give 0 for "a".
 */
function readColumns(table: XmlElement): ReadonlyMap<string, number> {
  const columns = childrenNamed(descendant(table, 's:tableColumns'), 's:tableColumn')
  const names = columns.map(({ attributes }) => unescapeCharacters(attributes.name ?? ''))
  // Of two with one name, the first counts.
  return new Map(names.map((name, at) => [name.toLowerCase(), at] as const).reverse())
}
