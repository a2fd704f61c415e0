import { FormulaPlugin } from '../formula/depend/formula-plugin.ts'
import type { SheetPluginClass } from '../model/plugin/sheet-plugin.ts'
import { CellDirectionPlugin } from './cell-direction.ts'
import { ConditionalFormatPlugin } from './conditional-formats/conditional-format-plugin.ts'
import { ChartExpiryDrawingPlugin } from './drawings/chart-expiry-drawing-plugin.ts'
import { FilterPlugin } from './filters/filter-plugin.ts'
import { FreezeBarPlugin } from './layout/freeze-bar.ts'
import { HiddenRangePlugin } from './layout/hidden-lines.ts'
import { GroupPlugin } from './layout/line-groups.ts'
import { ColumnResizePlugin, RowResizePlugin } from './layout/manual-size.ts'
import { MergeCellPlugin } from './layout/merged-cells.ts'
import { RenderCachePlugin } from './layout/render-cache.ts'
import { ValidationPlugin } from './validation/validation-plugin.ts'

/** What every sheet has beside its cells. A hook reaches them in this order. */
export const sheetPlugins: readonly SheetPluginClass[] = [
  ConditionalFormatPlugin,
  FilterPlugin,
  FormulaPlugin,
  FreezeBarPlugin,
  HiddenRangePlugin,
  ChartExpiryDrawingPlugin,
  ColumnResizePlugin,
  RowResizePlugin,
  MergeCellPlugin,
  RenderCachePlugin,
  ValidationPlugin,
  GroupPlugin,
  CellDirectionPlugin,
]
