import { allScripts } from '#common/text/characters/all-scripts.ts'
import { fileLanguage } from '../../formula/functions/files/file-language.ts'
import { language } from '../../formula/functions/language.ts'
import { WorkbookFormulas } from '../../formula/workbook-formulas.ts'
import { ShownPivotTables } from '../../pivot/shown/shown-pivot-tables.ts'
import type { WorkbookFeatures } from '../workbook/features.ts'
import type { Workbook } from '../workbook/workbook.ts'
import { WorkbookControl } from './workbook-control.ts'

/** Of workbooks that can be changed. Their pivot tables can't, unless whoever opens them has more of those. */
export const editableFeatures: WorkbookFeatures<Workbook> = {
  // They may be given any text.
  scripts: { rules: allScripts },
  createPivotTables: workbook => new ShownPivotTables(workbook),
  createFormulas: (workbook, withRenderCalculator) =>
    new WorkbookFormulas(workbook, { language, fileLanguage, withRenderCalculator }),
  createControl: workbook => new WorkbookControl(workbook),
}
