import type { CellPlace } from '../../../xlsx/sheet-xml.ts'
import { childElement, childrenNamed, type XmlElement } from '../../../xml/xml-element.ts'
import type { OdfStyles } from '../../odf-styles.ts'
import { readCellAddress } from '../cell-address.ts'
import type { CellFormats } from '../cell-formats.ts'
import type { CellAreas } from './cell-areas.ts'
import type { Shift } from './condition.ts'
import { writeListedFormats, writeStyleFormats } from './conditional-formats.ts'
import { writeFilter } from './filter.ts'
import { writeValidation } from './validations.ts'

/** The cells for which each rule holds, as it is the cells that name their rules. */
export interface RuleAreas {
  /** conditional formats, by the style that has them */
  readonly styles: CellAreas
  readonly validations: CellAreas
}

export function hasRules(styles: OdfStyles, cellStyle: string): boolean {
  return styles.findIn('table-cell', cellStyle, ['style:map']) !== undefined
}

/** The sheet's filter, its conditional formats and what its cells may hold, in the order of modern files. */
export function writeSheetRules(
  table: XmlElement,
  book: XmlElement,
  styles: OdfStyles,
  formats: CellFormats,
  areas: RuleAreas,
): string[] {
  const overlayOf = (style: string) => formats.overlayOf(style)
  const listed = writeListedFormats(table, overlayOf)
  // Newer files have the same rules in both ways.
  const looks =
    listed.length > 0
      ? listed
      : areas.styles.rules.flatMap(name => {
          const { ranges, ...first } = areas.styles.find(name)
          const style = styles.find('table-cell', name)!
          return writeStyleFormats(style, ranges, overlayOf, base => shiftBetween(base, first))
        })
  const named = new Map(
    childrenNamed(childElement(book, 'table:content-validations'), 'table:content-validation').map(
      validation => [validation.attributes['table:name'], validation],
    ),
  )
  const validations = areas.validations.rules.flatMap(name => {
    const { ranges, ...first } = areas.validations.find(name)
    const validation = named.get(name)
    return validation ? writeValidation(validation, ranges, base => shiftBetween(base, first)) : []
  })
  const list =
    validations.length > 0 ? [`<dataValidations>${validations.join('')}</dataValidations>`] : []
  return [writeFilter(book, table.attributes['table:name'] ?? ''), ...looks, ...list]
}

/** From the cell that a rule was written for, such as "Sheet1.A1", to the first one that it holds for. */
function shiftBetween(base: string | undefined, first: CellPlace): Shift {
  const cell = readCellAddress(base)
  return { rows: first.row - (cell.row ?? first.row), cols: first.col - (cell.col ?? first.col) }
}
