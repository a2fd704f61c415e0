import { PlainFormats } from '../../features/conditional-formats/plain-formats.ts'
import type { SheetPluginClass } from '../../model/plugin/sheet-plugin.ts'
import type {
  LaterFeatures,
  SheetSection,
  WorkbookFeatures,
} from '../../model/workbook/features.ts'
import type { Workbook } from '../../model/workbook/workbook.ts'
import { ShownPivotTables } from '../../pivot/shown/shown-pivot-tables.ts'
import { loadOrMiss } from './load-or-miss.ts'

const loadFormulas = () => import('./formulas.ts')

/** Each loads with the first workbook that has something for it. Rules and charts compute. */
const pluginLoaders: Readonly<Record<SheetSection, () => Promise<SheetPluginClass>>> = {
  filter: async () => (await import('../../features/filters/filter-plugin.ts')).FilterPlugin,
  cfs: async () => {
    const plugin = import('../../features/conditional-formats/conditional-format-plugin.ts')
    return (await withFormulas(plugin)).ConditionalFormatPlugin
  },
  drawing: async () => {
    const plugin = import('../../features/drawings/chart-expiry-drawing-plugin.ts')
    return (await withFormulas(plugin)).ChartExpiryDrawingPlugin
  },
  validation: async () => {
    const plugin = import('../../features/validation/validation-plugin.ts')
    return (await withFormulas(plugin)).ValidationPlugin
  },
}

async function withFormulas<Module>(loading: Promise<Module>): Promise<Module> {
  const [module] = await Promise.all([loading, loadFormulas()])
  return module
}

const later: LaterFeatures = {
  readPlainFormats: sheet => PlainFormats.read(sheet),
  loadPlugin: section => loadOrMiss(section, pluginLoaders[section]),
  loadFormulas: () =>
    loadOrMiss('formulas', async () => {
      const { FormulaPlugin, WorkbookFormulas } = await loadFormulas()
      const createFormulas = (workbook: Workbook) => new WorkbookFormulas(workbook)
      return { createFormulas, Plugin: FormulaPlugin }
    }),
  loadFunctions: () =>
    loadOrMiss('functions', async () => {
      const { functionTable } = await import('../../formula/functions/function-table.ts')
      return functionTable
    }),
}

/** Of workbooks that are only read. */
export const viewerFeatures: WorkbookFeatures = {
  createPivotTables: workbook => new ShownPivotTables(workbook),
  later,
}
