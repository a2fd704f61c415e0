import { FormulaPlugin } from '../formula/depend/formula-plugin.ts'
import { RemovalAwareGroupPlugin } from '../model/plugin/removal-aware-group-plugin.ts'
import type { SheetPluginClass } from '../model/plugin/sheet-plugin.ts'
import { CellDirectionPlugin } from './cell-direction.ts'
import { DrawingPlugin } from './drawings/drawing-plugin.ts'
import { FreezeBarPlugin } from './layout/freeze-bar.ts'
import { HiddenRangePlugin } from './layout/hidden-lines.ts'
import { ColumnResizePlugin, RowResizePlugin } from './layout/manual-size.ts'
import { MergeCellPlugin } from './layout/merged-cells.ts'
import { RenderCachePlugin } from './layout/render-cache.ts'

/** What every sheet has beside its cells. A hook reaches them in this order. */
export const sheetPlugins: readonly SheetPluginClass[] = [
  FormulaPlugin,
  FreezeBarPlugin,
  HiddenRangePlugin,
  DrawingPlugin,
  ColumnResizePlugin,
  RowResizePlugin,
  MergeCellPlugin,
  RenderCachePlugin,
  RemovalAwareGroupPlugin,
  CellDirectionPlugin,
]
