import type { Mappable } from '#office/model/maps/mappable.ts'
import type { JsonConversionOptions } from '#office/model/marks/json-conversion.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import { emptyArray } from '#office/model/values/empty.ts'
import type { Step, StepJson } from '../steps/step.ts'
import { replaceTable, TableStep, tableAt } from './table-step.ts'

// Changes of single cells. Whoever inserts or deletes some has to leave all rows with the same number of cells.

/** Positions count in the document before the step. */
export interface CellEntry {
  /** before the cell, or where one is to go */
  readonly pos: number
}

/** What becomes of one place in a row. */
export interface CellAction extends CellEntry {
  readonly oldCell: Node | null
  readonly newCell: Node | null
}

/** Changes cells of one table, each at the place that its entry names. */
export abstract class TableCellActionStep<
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

export function sizeOf(cell: Node | null): number {
  return cell?.nodeSize ?? 0
}

/** The entry where its cell went; null for a cell that was deleted. */
export function mapCell<E extends CellEntry>(entry: E, mapping: Mappable): E | null {
  const { pos, deleted } = mapping.mapNodeResult(entry.pos, 1)
  return deleted ? null : { ...entry, pos }
}

export interface CellNode extends CellEntry {
  readonly node: Node
}

/** Changes cells by entries that may bring nodes along, which JSON has in a form of their own. */
export abstract class TableCellsStep<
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
