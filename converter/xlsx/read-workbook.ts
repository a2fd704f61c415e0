import { readListedParts } from '../container/listed-parts.ts'
import type { OfficePackage } from '../container/office-package.ts'
import { readFlag } from '../drawing/read-values.ts'
import { childElement, childrenNamed, ownText, type XmlElement } from '../xml/xml-element.ts'

export interface WorkbookSheet {
  /** "sh_1" and so on, by its number */
  readonly id: `sh_${number}`
  /** its place among those that the file lists, from 1 on, also of ones that can't be read */
  readonly number: number
  readonly name: string
  readonly isHidden: boolean
  readonly part: string
}

export interface DefinedName {
  readonly name: string
  readonly formula: string
  /** Undefined for a name of the whole workbook. */
  readonly sheetId: string | undefined
}

/** What the main part says of the whole workbook. */
export interface WorkbookInfo {
  readonly sheets: readonly WorkbookSheet[]
  readonly names: readonly DefinedName[]
  /** Days are counted from 1904 on. */
  readonly from1904: boolean
  /** Formulas may need their own results, which are computed again and again until they settle. */
  readonly isIterative: boolean
  /** The program that wrote the file didn't compute it, and asks for that when it is opened. */
  readonly isOutdated: boolean
  /** A stored 0 may stand for a text. */
  readonly hasUnsureZeros: boolean
}

/**
 * Marks a workbook in which a formula with the result 0 may give a text: only this converter writes it, into what it
 * makes of older workbooks.
 */
export const unsureZerosMark = 'unsureZeros'

const sheetTypes = new Set(['worksheet', 'chartsheet', 'dialogsheet', 'xlMacrosheet'])

/** `workbook` is missing where damage has taken it: its sheets may be there all the same. */
export function readWorkbook(file: OfficePackage, workbook: XmlElement | undefined): WorkbookInfo {
  const listed = readListedParts(file, workbook, 's:sheets', sheetTypes)
  const sheets = listed.map(({ attributes, part }, index): WorkbookSheet | undefined => {
    if (part === undefined) return undefined
    const number = index + 1
    const isHidden = attributes.state === 'hidden' || attributes.state === 'veryHidden'
    const name = attributes.name ?? `Sheet${number}`
    return { id: `sh_${number}`, number, name, isHidden, part }
  })
  const names = childrenNamed(childElement(workbook, 's:definedNames'), 's:definedName')
  const calculation = childElement(workbook, 's:calcPr')?.attributes
  return {
    sheets: sheets.filter(sheet => sheet !== undefined),
    names: names.flatMap(element => {
      const { name = '', localSheetId } = element.attributes
      // Print areas and the like.
      if (!name || name.startsWith('_xlnm.')) return []
      const formula = ownText(element).trim()
      if (localSheetId === undefined) return { name, formula, sheetId: undefined }
      // On a sheet that can't be read, nothing uses its names.
      const sheet = sheets[Number(localSheetId)]
      return sheet ? { name, formula, sheetId: sheet.id } : []
    }),
    from1904: readFlag(childElement(workbook, 's:workbookPr')?.attributes.date1904),
    isIterative: readFlag(calculation?.iterate),
    isOutdated: readFlag(calculation?.fullCalcOnLoad),
    hasUnsureZeros: readFlag(calculation?.[unsureZerosMark]),
  }
}
