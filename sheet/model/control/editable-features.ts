import { allScripts } from '#common/text/characters/all-scripts.ts'
import { fileLanguage } from '../../formula/functions/files/file-language.ts'
import { language } from '../../formula/functions/language.ts'
import { WorkbookFormulas } from '../../formula/workbook-formulas.ts'
import { ShownPivotTables } from '../../pivot/shown/shown-pivot-tables.ts'
import type { WorkbookFeatures } from '../workbook/features.ts'
import type { Workbook } from '../workbook/workbook.ts'
import { WorkbookControl } from './workbook-control.ts'

/**
 * The features of workbooks that can be changed. Pivot tables are only shown, unless whoever opens the workbook
 * brings others.
 */
export const editableFeatures: WorkbookFeatures<Workbook> = {
  // Texts of any script may be typed.
  scripts: { rules: allScripts },
  createPivotTables: workbook => new ShownPivotTables(workbook),
  createFormulas: (workbook, withRenderCalculator) =>
    new WorkbookFormulas(workbook, { language, fileLanguage, withRenderCalculator }),
  createControl: workbook => new WorkbookControl(workbook),
}
