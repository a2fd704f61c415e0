import type { Node } from '#office/model/nodes/node.ts'
import { type PageSize, tableState } from '#office/schema/node-state.ts'
import { BasicTableType } from '#office/schema/tables/table.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'

export class SlideTableType extends BasicTableType {
  /** As it is drawn: rows are as high as their text. */
  getTableSize(table: Node): PageSize {
    const height = table.dom ? PmElement.fly(table.dom)?.getContentHeight() : 0
    return { width: tableState(table).width ?? 0, height: height ?? 0 }
  }
}
