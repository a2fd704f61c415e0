import type { Sheet } from '../model/cells/sheet.ts'
import type { Workbook } from '../model/workbook/workbook.ts'
import type { GridInstance } from './grid-instance.ts'
import type { GridOptions } from './grid-options.ts'
import type { SheetView } from './view/sheet-view.ts'

export type GridPluginClass = {
  readonly pluginName: string
  new (hot: GridInstance, options: GridOptions): GridPlugin
}

/** The plugins by their names. `grid-plugins.ts` declares them, so the grid imports none. */
// biome-ignore lint/suspicious/noEmptyInterface: its members are declared where they are listed
export interface GridPlugins {}

/** A feature of the grid. It hears of what happens by hooks, and is found by its name. */
export class GridPlugin {
  static readonly pluginName: string = ''

  readonly hot: GridInstance

  constructor(hot: GridInstance, _options: GridOptions) {
    this.hot = hot
  }

  init(): void {
    this.initHook()
  }

  /** The place to add hooks. There is no workbook yet. */
  initHook(): void {}

  destroy(): void {}

  getHot(): GridInstance {
    return this.hot
  }

  getView(): SheetView {
    return this.hot.view
  }

  getSheet(): Sheet | null {
    return this.hot.sheet
  }

  getDataBridge() {
    return this.hot.getDataBridge()
  }

  getWorkbook(): Workbook | undefined {
    return this.hot.getDataBridge()?.getWorkbook()
  }
}
