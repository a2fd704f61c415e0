import { copyTransform, type TransformRecord } from '#office/drawing/math/transform-record.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { floatingState } from '../floating/floating-state.ts'
import { WithTextBoxType } from './boxes.ts'
import type { SlideTableType } from './tables.ts'

/** A table on a slide. Its rows grow with their text, so the box is as large as the table comes out. */
export class TableBoxType extends WithTextBoxType {
  get isTableBox(): boolean {
    return true
  }

  override get hasSvgElement(): boolean {
    return false
  }

  override get groupable(): boolean {
    return false
  }

  override get connectable(): boolean {
    return false
  }

  getTable(box: Node): Node {
    return box.child(0).child(0)
  }

  override getAbsTransform(box: Node): TransformRecord {
    const transform = floatingState(box).transform!
    const table = this.getTable(box)
    // 0 until the table is drawn: then the box has the size that it was stored with.
    const { width, height } = (table.type as SlideTableType).getTableSize(table)
    return copyTransform(transform, {
      ...(width && { width: transform.width < 0 ? -width : width }),
      ...(height && { height: transform.height < 0 ? -height : height }),
    })
  }
}
