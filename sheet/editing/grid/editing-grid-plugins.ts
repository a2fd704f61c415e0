import type { GridPluginClass } from '../../grid/grid-instance.ts'
import { GRID_PLUGINS } from '../../grid/grid-plugins.ts'
import { PastePlugin } from '../paste/paste-plugin.ts'
import { AutofillPlugin } from './autofill-plugin.ts'
import { CommentPlugin } from './comment-plugin.ts'
import { FilterButtonsPlugin } from './filter-buttons-plugin.ts'
import { GroupMenuPlugin } from './group-menu-plugin.ts'
import { ManualMovePlugin } from './manual-move-plugin.ts'
import { OnlinePeerPlugin } from './online-peer-plugin.ts'
import { PivotTableView } from './pivot-table-view.ts'
import { SearchPlugin } from './search-plugin.ts'

/** What a grid can do in which people change the workbook. */
export const editingGridPlugins: readonly GridPluginClass[] = [
  ...GRID_PLUGINS,
  // These three do more than the viewer's plugins of the same names, whose places they take.
  PastePlugin,
  FilterButtonsPlugin,
  GroupMenuPlugin,
  AutofillPlugin,
  CommentPlugin,
  ManualMovePlugin,
  OnlinePeerPlugin,
  SearchPlugin,
  PivotTableView,
]
