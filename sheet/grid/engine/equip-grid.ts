import { startFeature } from '../../model/plugin/start-feature.ts'
import type { GridInstance } from '../grid-instance.ts'
import { findInstance, type InstanceKey, waitForGrid } from './viewer-instances.ts'

/**
 * Adds the plugins that the first cells are shown without, such as drawings and printing. Where they can't be loaded, the
 * cells still stand.
 */
export async function equipGrid(key: InstanceKey): Promise<GridInstance | undefined> {
  const parts = findInstance(key)?.parts
  const loaded = await parts?.load('tools', () => import('../grid-plugins.ts'))
  const grid = await waitForGrid(key)
  if (!grid || !loaded || grid.getPlugin('orliPrint')) return grid
  const { workbook } = findInstance(key)!
  for (const Plugin of loaded.GRID_PLUGINS) {
    startFeature(workbook, Plugin.pluginName, () => grid.addPlugins([Plugin]))
  }
  // Somebody may have gone to a sheet with pictures by then.
  grid.renderOverlays()
  return grid
}
