import { browserName } from '#common/browser.ts'
import { pxOf } from '#common/css-units.ts'
import { Subscription } from '#office/model/lists/handler-list.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import type { BasicTableType } from '#office/schema/tables/table.ts'
import { EditorPlugin, type PluginSubscriptions } from '../core/plugin-host/editor-plugin.ts'
import type { PluginName } from '../core/plugin-host/view-plugins.ts'
import { PmElement } from '../core/pm-element/pm-element.ts'
import { spannedHeight } from '../core/pm-element/spanned-height.ts'
import type { Inset } from './inset.ts'

declare module '../core/plugin-host/view-plugins.ts' {
  interface ViewPlugins {
    readonly table: TablePlugin
  }
}

declare module '../core/view/view-events.ts' {
  interface ViewListeners {
    /** the selection went into another table, or out of all */
    tableChange: (table: ResolvedPos | undefined) => void
  }
}

// Components that editors bring along as plugins. The engine does without them.
interface Status {
  readonly tableSelection?: { getResolvedTable(): ResolvedPos | undefined }
}

interface TableOperator {
  replaceCells(table: Node, listMap?: object): boolean
}

/** Knows how cells stand in their rows, and tells which table is selected. */
export class TablePlugin extends EditorPlugin {
  static override readonly pluginName: string = 'table'
  static override readonly pluginDependency: readonly PluginName[] = ['draw']

  static override get pluginSubscriptions(): PluginSubscriptions {
    return { tableChange: new Subscription() }
  }

  readonly draw = this.pm.getPlugin('draw')!
  tableRepaintObserver: IntersectionObserver | undefined
  lastTableDom: Element | undefined

  override bindEvents(): void {
    this.bindEvent(this.pm, 'statusChange', this.onStatusChange, this)
    if (browserName === 'firefox') {
      this.bindEvent(this.draw, 'event', this.onFirefoxTableDrawEvent, this, { checker: 'Table' })
    }
  }

  override destroy(): void {
    super.destroy()
    this.tableRepaintObserver?.disconnect()
  }

  onStatusChange(status: Status): void {
    const table = status.tableSelection?.getResolvedTable()
    const node = table?.self
    const element = node ? this.draw.getDrawnDom(node) : undefined
    if (element === this.lastTableDom) return
    this.lastTableDom = element
    this.pm.dispatchEvent('tableChange', table)
  }

  // Firefox leaves out borders of tables that come into view.

  onFirefoxTableDrawEvent(table: Node, element: Element): void {
    const type = table.type as BasicTableType
    this.ensureTableRepaintObserver().observe(type.getTableDOM(element)!)
  }

  ensureTableRepaintObserver(): IntersectionObserver {
    this.tableRepaintObserver ??= new IntersectionObserver(entries => {
      for (const { isIntersecting, target } of entries) {
        if (isIntersecting) repaintBorder(target as HTMLElement)
      }
    })
    return this.tableRepaintObserver
  }

  /**
   * How the cell's content stands in its row, or rows, which may be higher. Apps are promised that a cell without an
   * alignment counts as one at the top, whatever its style sheet says.
   */
  getTableCellInset(cell: HTMLElement): Inset | undefined {
    const pmCell = new PmElement(cell)
    const row = pmCell.parentNode()
    if (!row) return undefined
    const extra = spannedHeight(cell, row) - pmCell.getHeight()
    const above = { middle: extra / 2, bottom: extra }[cell.style.verticalAlign] ?? 0
    return { l: 0, t: above, r: 0, b: extra - above }
  }

  /** Puts a copied table's cells into the selected ones. */
  async pasteTableDom(element: Element): Promise<boolean> {
    const input = this.pm.getPlugin('input:editor')
    const operator = this.pm.getOperator('table') as TableOperator | undefined
    if (!input || !operator) return false
    const listMap = this.pm.multiSelection?.getResolvedEditor()?.self?.attrs.listMap
    const parsed = await input.parseTable(element, listMap)
    return Boolean(parsed && operator.replaceCells(parsed.node, parsed.listMap))
  }
}

function repaintBorder(table: HTMLElement): void {
  const { borderStyle } = table.style
  table.style.borderStyle = 'solid'
  // Reading it has the browser work the style out.
  getComputedStyle(table).getPropertyValue('border-style')
  table.style.borderStyle = borderStyle
}

export class DocumentTablePlugin extends TablePlugin {
  /** px on both sides of the table */
  getTableIndent(table: HTMLElement): { readonly left: number; readonly right: number } {
    const { marginLeft, marginRight } = table.style
    return { left: pxOf(marginLeft), right: pxOf(marginRight) }
  }
}
