/*
 * Replaces the content of table cells, or a range of it, together with the cells' attributes.
 * `createAction` turns an entry into an action holding the old cell, the new one and the slice
 * that was really fitted in; the position map and the inverse are both worked out from these
 * actions. Ranges are positions in the document, not offsets in the cell, so they have to be
 * shifted and mapped along with the cell's own position.
 */
import type { Mappable } from '#office/model/maps/mappable.ts'
import { ReplacePosMap } from '#office/model/maps/replace-pos-map.ts'
import type { StepMap } from '#office/model/maps/step-map.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import { fitSlice } from '../steps/fit-slice.ts'
import type { Step } from '../steps/step.ts'
import { type CellAction, type CellNode, mapCell, TableCellsStep } from './cell-action-step.ts'

/** Brings in a cell's content and all its attributes. */
export interface CellReplacement extends CellNode {
  /** the part of the old content that goes; all of it when absent */
  readonly range?: readonly [from: number, to: number]
}

interface ReplaceAction extends CellAction {
  readonly oldCell: Node
  readonly from: number
  readonly to: number
  readonly slice: Slice
}

export class ReplaceTableCellsStep extends TableCellsStep<CellReplacement, ReplaceAction> {
  protected override createAction(
    { root, pos, depth, self }: ResolvedPos,
    { node, range }: CellReplacement,
  ): ReplaceAction | null {
    if (!self) return null
    const start = pos + 1
    const end = start + self.getContentSize()
    const [from, to] = range ?? [start, end]
    // A range must lie within the cell's content, or the entry is dropped. For a cell at 10 with
    // content of size 4, that is 11 to 15, so a range from 12 to 16 gives no action.
    if (!(start <= from && from <= to && to <= end)) return null
    // How many nodes inside the cell are open at this edge: 0 directly between its blocks, 1
    // within the text of a paragraph there.
    const levelOf = (edge: number) => root.resolve(edge).depth - depth - 1
    const slice = fitSlice(root, from, to, openSlice(node, levelOf(from), levelOf(to)))
    if (!slice) return null
    const attrs = self.type.settableAttrValues(self.type.completeAttrValues(node.attrs)) ?? {}
    const newCell = self
      .replaceSimple(from - start, to - start, slice.deepCopy({ target: 'replace' }))
      .duplicateWithAttrs(attrs)
    return { pos, oldCell: self, newCell, from, to, slice }
  }

  protected override createPosMapAtPos($pos: ResolvedPos): StepMap {
    // Three numbers per cell: where the range starts, its old size and its new size. A change of
    // attributes alone moves nothing.
    return ReplacePosMap.create(
      this.actionsAt($pos).flatMap(({ from, to, slice }) => [from, to - from, slice.size]),
    )
  }

  protected override invertAtPos($pos: ResolvedPos): Step | null {
    // How far the earlier replacements have moved what follows. If the first cell's range grows
    // from 4 to 6, an entry for a cell at 20 is written for 22. This needs the actions in document
    // order.
    let shift = 0
    const cells = this.actionsAt($pos).map(({ pos, oldCell, from, to, slice }) => {
      const start = from + shift
      // Only the replaced part is kept, wrapped in the old cell so that its attributes come back
      // too. Subtracting `pos + 1` turns document positions into offsets in the cell's content.
      const old = oldCell.copy(oldCell.content.cut(from - pos - 1, to - pos - 1))
      const entry: CellReplacement = {
        pos: pos + shift,
        node: old.deepCopy({ target: 'replace' }),
        range: [start, start + slice.size],
      }
      // Added after the entry is built, because a cell's own change does not move its start.
      shift += slice.size - (to - from)
      return entry
    })
    return cells.length > 0 ? new ReplaceTableCellsStep($pos.pos, cells) : null
  }

  protected override mapEntry(entry: CellReplacement, mapping: Mappable): CellReplacement | null {
    const mapped = mapCell(entry, mapping)
    if (!mapped?.range) return mapped
    const { from, to } = mapping.mapRange(...mapped.range)
    // Should mapping leave the end before the start, the range becomes empty at `from`;
    // `createAction` would refuse a reversed one.
    return { ...mapped, range: [from, Math.max(from, to)] }
  }
}

/**
 * A cell's content, its ends open as far as the range cuts into the content that it replaces part of. So
 * text joins the text around it, and what was there before fits back in.
 */
function openSlice({ content }: Node, left: number, right: number): Slice {
  // With both edges in the text of a paragraph and a paragraph as content, both sides are open by
  // 1, so the text flows into the paragraph that is already there.
  const openLeft = countOpenable(content.firstChild, left, ({ firstChild }) => firstChild)
  const openRight = countOpenable(content.lastChild, right, ({ lastChild }) => lastChild)
  return new Slice(content, openLeft, openRight)
}

function countOpenable(edge: Node | null, most: number, next: (node: Node) => Node | null): number {
  let count = 0
  // Stops at the level of the edge, at a leaf or where no child is left. An empty paragraph still
  // counts as 1.
  for (let node = edge; node && !node.isLeaf && count < most; node = next(node)) count++
  return count
}

ReplaceTableCellsStep.register('replaceTableCells')
