import type { SheetPluginClass } from '../model/plugin/sheet-plugin.ts'
import { CellDirectionPlugin } from './cell-direction.ts'
import { FreezeBarPlugin } from './layout/freeze-bar.ts'
import { HiddenRangePlugin } from './layout/hidden-lines.ts'
import { GroupPlugin } from './layout/line-groups.ts'
import { ColumnResizePlugin, RowResizePlugin } from './layout/manual-size.ts'
import { MergeCellPlugin } from './layout/merged-cells.ts'
import { RenderCachePlugin } from './layout/render-cache.ts'

/** Without these no sheet can be drawn. */
export const layoutPlugins: readonly SheetPluginClass[] = [
  FreezeBarPlugin,
  HiddenRangePlugin,
  ColumnResizePlugin,
  RowResizePlugin,
  MergeCellPlugin,
  RenderCachePlugin,
  GroupPlugin,
  CellDirectionPlugin,
]
