// Gives charts the commands by which they are changed.
import '#office/drawing/chart/commands.ts'
import { FormulaPlugin } from '../formula/depend/formula-plugin.ts'
import type { SheetPluginClass } from '../model/plugin/sheet-plugin.ts'
import { ConditionalFormatPlugin } from './conditional-formats/conditional-format-plugin.ts'
import { ChartExpiryDrawingPlugin } from './drawings/chart-expiry-drawing-plugin.ts'
import { FilterPlugin } from './filters/filter-plugin.ts'
import { layoutPlugins } from './layout-plugins.ts'
import { ValidationPlugin } from './validation/validation-plugin.ts'

/** What a sheet may have beside its cells. A hook reaches them in this order. */
export const SHEET_PLUGINS: readonly SheetPluginClass[] = [
  ConditionalFormatPlugin,
  FilterPlugin,
  ChartExpiryDrawingPlugin,
  ValidationPlugin,
  FormulaPlugin,
  ...layoutPlugins,
]
