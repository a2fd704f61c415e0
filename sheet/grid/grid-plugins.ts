import { DrawingGridPlugin } from './drawings/drawing-grid-plugin.ts'
import type { GridPluginClass } from './grid-plugin.ts'

/** What the viewer's grid can do, in the order in which hooks reach the plugins. */
export const gridPlugins: readonly GridPluginClass[] = [DrawingGridPlugin]
