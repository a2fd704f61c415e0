import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { Mappable } from '#office/model/maps/mappable.ts'
import { ReplacePosMap } from '#office/model/maps/replace-pos-map.ts'
import type { StepMap } from '#office/model/maps/step-map.ts'
import type { JsonConversionOptions } from '#office/model/marks/json-conversion.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import { emptyArray } from '#office/model/values/empty.ts'
import { fitSlice } from '../steps/fit-slice.ts'
import type { Step, StepJson } from '../steps/step.ts'
import { replaceTable, TableStep, tableAt } from './table-step.ts'

// Changes of single cells. Whoever inserts or deletes some has to leave all rows with the same number of cells.

/** Positions count in the document before the step. */
export interface CellEntry {
  /** before the cell, or where one is to go */
  readonly pos: number
}

/** What becomes of one place in a row. */
interface CellAction extends CellEntry {
  readonly oldCell: Node | null
  readonly newCell: Node | null
}

abstract class TableCellActionStep<
  E extends CellEntry = CellEntry,
  A extends CellAction = CellAction,
> extends TableStep {
  readonly cells: readonly E[]

  constructor(pos: number, cells: readonly E[]) {
    super(pos)
    this.cells = cells
  }

  static override create(pos: number, cells: readonly CellEntry[]): Step {
    if (cells.length === 0) throw new RangeError('Given cells are empty.')
    return super.create(pos, cells)
  }

  static override fromJSON(_schema: Schema, json: StepJson): Step {
    // Not by the class's own `create`: a stored step without cells does nothing, and is no error.
    return super.create(json.pos, json.cells ?? emptyArray)
  }

  /** What to do at the place; nothing where the entry doesn't fit the document. */
  protected abstract createAction($cell: ResolvedPos, entry: E): A | null

  /** Whether only the first of several entries for one place counts. */
  protected get isPlaceUnique(): boolean {
    return true
  }

  protected abstract mapEntry(entry: E, mapping: Mappable): E | null

  /** Sorted by their places. */
  protected actionsAt($pos: ResolvedPos): readonly A[] {
    const { root, pos } = $pos
    const end = pos + tableAt($pos).nodeSize
    const actions = this.cells.flatMap(entry => {
      if (!(entry.pos > pos && entry.pos < end)) return []
      const $cell = root.resolve(entry.pos)
      return ($cell.parent.is('TableRow') && this.createAction($cell, entry)) || []
    })
    actions.sort((a, b) => a.pos - b.pos)
    if (!this.isPlaceUnique) return actions
    return actions.filter((action, i) => action.pos !== actions[i - 1]?.pos)
  }

  protected override applyAtPos($pos: ResolvedPos): RootNode {
    const start = $pos.pos + 1
    // From the last, so that the places of the others stay.
    const table = this.actionsAt($pos).reduceRight<Node>((changed, { pos, oldCell, newCell }) => {
      const from = pos - start
      return changed.replaceSimple(from, from + sizeOf(oldCell), Slice.from(newCell))
    }, tableAt($pos))
    return replaceTable($pos, table)
  }

  protected override doMap(mapping: Mappable): Step | null {
    const pos = this.mapPos(mapping)
    const cells = this.cells.flatMap(entry => this.mapEntry(entry, mapping) ?? [])
    return pos === null || cells.length === 0 ? null : this.with({ pos, cells })
  }
}

function sizeOf(cell: Node | null): number {
  return cell?.nodeSize ?? 0
}

/** The entry where its cell went; null for a cell that was deleted. */
function mapCell<E extends CellEntry>(entry: E, mapping: Mappable): E | null {
  const { pos, deleted } = mapping.mapNodeResult(entry.pos, 1)
  return deleted ? null : { ...entry, pos }
}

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

export interface CellNode extends CellEntry {
  readonly node: Node
}

abstract class TableCellsStep<
  E extends CellEntry,
  A extends CellAction = CellAction,
> extends TableCellActionStep<E, A> {
  static override fromJSON(schema: Schema, json: StepJson): Step {
    const cells = (json.cells ?? []) as readonly (CellEntry & { readonly node?: NodeJson })[]
    return super.fromJSON(schema, {
      ...json,
      cells: cells.map(entry =>
        entry.node ? { ...entry, node: schema.nodeFromJSON(entry.node) } : entry,
      ),
    })
  }

  override toJSON(options?: JsonConversionOptions): StepJson {
    const cells = this.cells.map(entry =>
      'node' in entry ? { ...entry, node: (entry.node as Node).toJSON(options) } : entry,
    )
    return { ...super.toJSON(options), cells }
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

/**
 * A cell's content, its ends open as far as the range cuts into the content that it replaces part of. So
 * text joins the text around it, and what was there before fits back in.
 */
function openSlice({ content }: Node, left: number, right: number): Slice {
  const openLeft = countOpenable(content.firstChild, left, ({ firstChild }) => firstChild)
  const openRight = countOpenable(content.lastChild, right, ({ lastChild }) => lastChild)
  return new Slice(content, openLeft, openRight)
}

function countOpenable(edge: Node | null, most: number, next: (node: Node) => Node | null): number {
  let count = 0
  for (let node = edge; node && !node.isLeaf && count < most; node = next(node)) count++
  return count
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
    if (!(start <= from && from <= to && to <= end)) return null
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
    return ReplacePosMap.create(
      this.actionsAt($pos).flatMap(({ from, to, slice }) => [from, to - from, slice.size]),
    )
  }

  protected override invertAtPos($pos: ResolvedPos): Step | null {
    let shift = 0
    const cells = this.actionsAt($pos).map(({ pos, oldCell, from, to, slice }) => {
      const start = from + shift
      const old = oldCell.copy(oldCell.content.cut(from - pos - 1, to - pos - 1))
      const entry: CellReplacement = {
        pos: pos + shift,
        node: old.deepCopy({ target: 'replace' }),
        range: [start, start + slice.size],
      }
      shift += slice.size - (to - from)
      return entry
    })
    return cells.length > 0 ? new ReplaceTableCellsStep($pos.pos, cells) : null
  }

  protected override mapEntry(entry: CellReplacement, mapping: Mappable): CellReplacement | null {
    const mapped = mapCell(entry, mapping)
    if (!mapped?.range) return mapped
    const { from, to } = mapping.mapRange(...mapped.range)
    return { ...mapped, range: [from, Math.max(from, to)] }
  }
}

SetTableCellAttrsStep.register('setTableCellAttrs')
InsertTableCellsStep.register('insertTableCells')
DeleteTableCellsStep.register('deleteTableCells')
ReplaceTableCellsStep.register('replaceTableCells')
