import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { Mappable } from '#office/model/maps/mappable.ts'
import { ReplacePosMap } from '#office/model/maps/replace-pos-map.ts'
import type { StepMap } from '#office/model/maps/step-map.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import type { Step } from '../steps/step.ts'
import {
  type CellAction,
  type CellEntry,
  type CellNode,
  mapCell,
  sizeOf,
  TableCellActionStep,
  TableCellsStep,
} from './cell-action-step.ts'

export interface CellAttrs extends CellEntry {
  /** null resets an attribute */
  readonly attrs: AttrValues
}

interface AttrsAction extends CellAction {
  readonly oldCell: Node
  readonly attrs: AttrValues
}

export class SetTableCellAttrsStep extends TableCellActionStep<CellAttrs, AttrsAction> {
  protected override createAction({ pos, self }: ResolvedPos, { attrs }: CellAttrs) {
    if (!self) return null
    const newCell = self.duplicateWithAttrs(self.type.settableAttrValues(attrs) ?? {})
    return { pos, oldCell: self, newCell, attrs }
  }

  protected override invertAtPos($pos: ResolvedPos): Step | null {
    const cells = this.actionsAt($pos).map(({ pos, oldCell, attrs }) => ({
      pos,
      attrs: oldCell.type.invertAttrs(oldCell.attrs, attrs) ?? {},
    }))
    return cells.length > 0 ? new SetTableCellAttrsStep($pos.pos, cells) : null
  }

  protected override mapEntry(entry: CellAttrs, mapping: Mappable): CellAttrs | null {
    return mapCell(entry, mapping)
  }
}

abstract class InsertDeleteTableCellsStep<E extends CellEntry> extends TableCellsStep<E> {
  /** For apps: nothing here asks for it. */
  static readonly replaceType: 'insert' | 'delete'

  protected override createPosMapAtPos($pos: ResolvedPos): StepMap {
    const ranges: number[] = []
    for (const { pos, oldCell, newCell } of this.actionsAt($pos)) {
      ReplacePosMap.appendRange(ranges, pos, sizeOf(oldCell), sizeOf(newCell))
    }
    return ReplacePosMap.create(ranges)
  }
}

export class InsertTableCellsStep extends InsertDeleteTableCellsStep<CellNode> {
  static override readonly replaceType = 'insert'

  /** Several cells may come in at one place. */
  protected override get isPlaceUnique(): boolean {
    return false
  }

  protected override createAction({ pos }: ResolvedPos, { node }: CellNode): CellAction {
    return { pos, oldCell: null, newCell: node.deepCopy({ target: 'replace' }) }
  }

  protected override invertAtPos($pos: ResolvedPos): Step | null {
    let shift = 0
    const cells = this.actionsAt($pos).map(({ pos, newCell }) => {
      const entry = { pos: pos + shift }
      shift += sizeOf(newCell)
      return entry
    })
    return cells.length > 0 ? new DeleteTableCellsStep($pos.pos, cells) : null
  }

  protected override mapEntry(entry: CellNode, mapping: Mappable): CellNode | null {
    const { pos, deleted } = mapping.mapResult(entry.pos, 1)
    return deleted ? null : { ...entry, pos }
  }
}

export class DeleteTableCellsStep extends InsertDeleteTableCellsStep<CellEntry> {
  static override readonly replaceType = 'delete'

  protected override createAction({ pos, self }: ResolvedPos): CellAction | null {
    return self && { pos, oldCell: self, newCell: null }
  }

  protected override invertAtPos($pos: ResolvedPos): Step | null {
    let shift = 0
    const cells = this.actionsAt($pos).map(({ pos, oldCell }) => {
      const entry = { pos: pos + shift, node: oldCell!.deepCopy({ target: 'replace' }) }
      shift -= sizeOf(oldCell)
      return entry
    })
    return cells.length > 0 ? new InsertTableCellsStep($pos.pos, cells) : null
  }

  protected override mapEntry(entry: CellEntry, mapping: Mappable): CellEntry | null {
    return mapCell(entry, mapping)
  }
}

SetTableCellAttrsStep.register('setTableCellAttrs')
InsertTableCellsStep.register('insertTableCells')
DeleteTableCellsStep.register('deleteTableCells')
