import type { SheetPluginClass } from '../../model/plugin/sheet-plugin.ts'
import type {
  LaterFeatures,
  SheetSection,
  WorkbookFeatures,
} from '../../model/workbook/features.ts'
import { ShownPivotTables } from '../../pivot/shown/shown-pivot-tables.ts'

/** Each loads with the first workbook that has something for it. */
const pluginLoaders: Readonly<Record<SheetSection, () => Promise<SheetPluginClass>>> = {
  cfs: async () =>
    (await import('../../features/conditional-formats/conditional-format-plugin.ts'))
      .ConditionalFormatPlugin,
  filter: async () => (await import('../../features/filters/filter-plugin.ts')).FilterPlugin,
  drawing: async () =>
    (await import('../../features/drawings/chart-expiry-drawing-plugin.ts'))
      .ChartExpiryDrawingPlugin,
  validation: async () =>
    (await import('../../features/validation/validation-plugin.ts')).ValidationPlugin,
}

const later: LaterFeatures = {
  async loadRest(sections) {
    const [{ WorkbookFormulas, FormulaPlugin }, ...plugins] = await Promise.all([
      import('./formulas.ts'),
      ...Array.from(sections, section => pluginLoaders[section]()),
    ])
    return {
      createFormulas: workbook => new WorkbookFormulas(workbook),
      plugins: [...plugins, FormulaPlugin],
    }
  },
  loadFunctions: async () =>
    (await import('../../formula/functions/function-table.ts')).functionTable,
}

/** Of workbooks that are only read. */
export const viewerFeatures: WorkbookFeatures = {
  createPivotTables: workbook => new ShownPivotTables(workbook),
  later,
}
