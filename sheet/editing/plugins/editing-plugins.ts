import type { SheetPluginClass } from '../../model/plugin/sheet-plugin.ts'
import { SheetSearch } from '../search/sheet-search.ts'
import { FillPlugin } from './fill-plugin.ts'
import { MovePlugin } from './move-plugin.ts'
import { SortPlugin } from './sort-plugin.ts'

/** What a sheet needs beside the features of a viewer so that all commands can change it. */
export const editingPlugins: readonly SheetPluginClass[] = [
  FillPlugin,
  MovePlugin,
  SheetSearch,
  SortPlugin,
]
