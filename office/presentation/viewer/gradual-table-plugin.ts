import { waitForPaint } from '#common/waiting/event-loop.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { EditorPlugin } from '#office/view/core/plugin-host/editor-plugin.ts'
import type { PluginName } from '#office/view/core/plugin-host/view-plugins.ts'
import { slideClass } from './slide-class.ts'

/** Cells shown in one frame. The browser takes some 0.3 ms to lay out each. */
const cellsAtOnce = 400

/**
 * A table comes onto its slide whole. Of one with thousands of cells the browser gets some rows in each frame,
 * so that people can go on meanwhile.
 */
export class GradualTablePlugin extends EditorPlugin {
  static override readonly pluginName: string = 'gradual_table'
  static override readonly pluginDependency: readonly PluginName[] = ['draw']

  #hidden: HTMLTableRowElement[] = []

  override bindEvents(): void {
    const draw = this.pm.getPlugin('draw')!
    if (draw.getDrawTarget() !== 'viewer') return
    const tables = { checker: 'TableBox' }
    this.bindEvent(draw, 'afterChildRender', this.onTableBoxDrawAfterChildRender, this, tables)
  }

  onTableBoxDrawAfterChildRender(_box: Node, element: Element): void {
    // Tables of layouts and masters stay whole: slides show copies of them, in which hidden rows would stay hidden.
    if (!element.closest(`.${slideClass}`)) return
    const isWaiting = this.#hidden.length > 0
    let cells = 0
    for (const row of element.querySelectorAll('tr')) {
      cells += row.cells.length
      if (cells <= cellsAtOnce) continue
      row.style.display = 'none'
      this.#hidden.push(row)
    }
    if (!isWaiting && this.#hidden.length > 0) this.#showMore()
  }

  #showMore(): void {
    // Frames that follow each other at once would leave no time for anything else.
    void waitForPaint().then(() => {
      let cells = 0
      let count = 0
      while (count < this.#hidden.length && cells < cellsAtOnce) {
        const row = this.#hidden[count++]!
        row.style.display = ''
        cells += row.cells.length
      }
      this.#hidden = this.#hidden.slice(count)
      if (this.#hidden.length > 0) this.#showMore()
    })
  }
}
