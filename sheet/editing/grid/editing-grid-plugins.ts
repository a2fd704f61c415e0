import type { GridPluginClass } from '../../grid/grid-plugin.ts'
import { gridPlugins } from '../../grid/grid-plugins.ts'
import { PastePlugin } from '../paste/paste-plugin.ts'
import { AutofillPlugin } from './autofill-plugin.ts'
import { CommentPlugin } from './comment-plugin.ts'
import { FilterButtonsPlugin } from './filter-buttons-plugin.ts'
import { GroupMenuPlugin } from './group-menu-plugin.ts'
import { ManualMovePlugin } from './manual-move-plugin.ts'
import { OnlinePeerPlugin } from './online-peer-plugin.ts'
import { PivotTableView } from './pivot-table-view.ts'
import { SearchPlugin } from './search-plugin.ts'

/** Do more than the viewer's plugins of the same names. */
const replacing = [FilterButtonsPlugin, GroupMenuPlugin]

/** What a grid can do in which people change the workbook. */
export const editingGridPlugins: readonly GridPluginClass[] = [
  PivotTableView,
  ...gridPlugins.filter(
    ({ pluginName }) => !replacing.some(plugin => plugin.pluginName === pluginName),
  ),
  ...replacing,
  PastePlugin,
  AutofillPlugin,
  CommentPlugin,
  ManualMovePlugin,
  OnlinePeerPlugin,
  SearchPlugin,
]
