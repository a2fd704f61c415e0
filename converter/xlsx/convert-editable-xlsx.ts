import type { OfficePackage } from '../container/office-package.ts'
import type { DrawnImages } from '../images/image-names.ts'
import { convertXlsx } from './convert-xlsx.ts'
import { readEditablePivots } from './pivots/read-editable-pivots.ts'
import type { WorkbookPayload } from './workbook-payload.ts'

/** For a workbook that is going to be changed: it computes, and its pivot tables bring their data along. */
export function convertEditableXlsx(file: OfficePackage, images: DrawnImages): WorkbookPayload {
  return convertXlsx(file, images, {
    readPivotTables: readEditablePivots,
    isEditable: true,
  })
}
