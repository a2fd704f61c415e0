import type { LocalDataBridge } from '../bridge/local-data-bridge.ts'
import type { SheetView } from './view/sheet-view.ts'

interface ScrolledGrid {
  /** Of the sheet that is shown. */
  readonly sheetId: string | undefined
  readonly view: SheetView
  getDataBridge(): LocalDataBridge | undefined
  render(): void
}

/** Brings places into view, also where the rows above them turn out to be higher than they were. */
export class SettledScroll {
  readonly #grid: ScrolledGrid
  #newest: Promise<void> | undefined

  constructor(grid: ScrolledGrid) {
    this.#grid = grid
  }

  /** Scrolls, and again when what came into view has changed the heights of rows. */
  async scrollWith(scroll: () => void): Promise<void> {
    scroll()
    const { sheetId, view } = this.#grid
    const bridge = this.#grid.getDataBridge()
    const prepared = bridge && view.prepareRenderRanges(bridge)
    if (!bridge || !prepared || sheetId === undefined) return
    bridge.calcRenderRanges(sheetId, prepared.ranges)
    const task = bridge.forceUpdate()
    this.#newest = task
    await task
    if (this.#newest !== task) return
    this.#grid.render()
    scroll()
  }
}
