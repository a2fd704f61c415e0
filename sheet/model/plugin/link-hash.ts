import { rangeToBound } from '../../syntax/coord-labels.ts'
import { extractSheetName } from '../../syntax/labels.ts'
import type { Sheet } from '../cells/sheet.ts'
import type { Workbook } from '../workbook/workbook.ts'
import { sheetLinkPrefix } from './link-address.ts'

/** What a click on a link into the workbook opens. `location` ends with cells of the sheet. */
export function writeLinkHash(location: string, sheet: Sheet): string {
  return `${sheetLinkPrefix}${sheet.id}&range=${location.slice(location.lastIndexOf('!') + 1)}`
}

/** As `writeLinkHash`, also before there are formulas. Undefined for a link that leads to no cells of a sheet. */
export function findLinkHash(location: string, workbook: Workbook): string | undefined {
  const [, prefix = '', range = ''] = /^(.+!)([^!]+)$/s.exec(location) ?? []
  const sheet = prefix ? workbook.getSheetByName(extractSheetName(prefix)) : undefined
  const { top, left } = rangeToBound(range)
  return sheet && (top ?? left) !== undefined ? writeLinkHash(location, sheet) : undefined
}
