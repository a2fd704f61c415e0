import type { Sheet } from '../model/cells/sheet.ts'
import type { Workbook } from '../model/workbook/workbook.ts'
import type { GridAction } from './grid-action.ts'
import type { GridInstance } from './grid-instance.ts'
import type { GridOptions } from './grid-options.ts'
import type { SheetView } from './view/sheet-view.ts'

/** A feature of the grid. It hears of what happens by hooks, and is found by its name. */
export class GridPlugin {
  static readonly pluginName: string = ''

  /** The grid, by the name that apps know it by. */
  readonly hot: GridInstance

  constructor(grid: GridInstance, _options: GridOptions) {
    this.hot = grid
  }

  init(): void {
    this.initHook()
  }

  /** The place to add hooks. There is no workbook yet. */
  initHook(): void {}

  /** The grid doesn't call it: what has to end with the grid listens to "beforeHotDestroy". */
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

  /** Undefined where nobody may change the workbook. */
  getAction(): GridAction | undefined {
    return this.hot.getAction()
  }
}
