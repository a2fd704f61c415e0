/*
 * Reads, draws and updates the rows of a table. During an update the row sets the column counter
 * that its cells use to look themselves up in the table's grid. It then takes its own record from
 * that grid, which the table's scan has left in the global state before the rows' turn comes. What
 * it stores in its state is what the next scan compares to find rows that changed or moved.
 */
import { isEqual } from 'es-toolkit'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap, AttrValues } from '#office/model/attrs/attr-values.ts'
import { matchesChild } from '#office/model/dom/tree.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { contentHole, type RenderSpec } from '#office/model/rendering/render-spec.ts'
import { EditableType } from '#office/model/schema/editable-type.ts'
import type { NodeMatcher } from '#office/model/schema/node-type.ts'
import type { ParseContext } from '#office/model/schema/parse-context.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'
import type { GlobalState } from '#office/model/state/global-state.ts'
import { STATE_NONE, STATE_PASSING, STATE_UPDATE } from '#office/model/state/ranks.ts'
import type { StateMap } from '#office/model/state/state-map.ts'
import { tableRowState } from '../node-state.ts'
import type { TableCellGrid } from './cell-grid.ts'
import { htmlLength } from './html-lengths.ts'

/** px */
export const defaultRowHeight = 22

export const rowAttrs = {
  height: new AttrSpec({ default: defaultRowHeight, normalizer: 'number' }),
  /** A page ends above the row, not within it. */
  keep_together: AttrSpec.createOptional({ empty_value: false, normalizer: 'boolean' }),
  /** Heading rows at the start of a table are repeated at the top of each further page. */
  is_heading: AttrSpec.createOptional({ empty_value: false, normalizer: 'boolean' }),
  /** The row was read from an element without cells. Gone once the table is made. */
  parsed_empty: AttrSpec.createOptional({ empty_value: false, normalizer: 'boolean' }),
} satisfies AttrMap

export class TableRowType extends EditableType {
  static override getSelfPropertyName(): string {
    return 'TableRowType'
  }

  get isTableRow(): boolean {
    return true
  }

  /** For apps; of node types, nothing here reads it. */
  get hasCss(): boolean {
    return true
  }

  override get unbreakable(): boolean {
    return true
  }

  override get attrs(): AttrMap {
    return rowAttrs
  }

  /**
   * The counter starts at -1 because it is raised ahead of each cell: the first cell finds 0, the
   * second 1. `updateCellInfo` reads it together with the row index, so a missed step would give a
   * cell its neighbour's record.
   */
  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    const { name } = this
    map.register(map.UPDATE_START, name, 'init_table_col_index', null, (_row, state) =>
      state.setTableColIndex(-1),
    )
    map.register(map.BEFORE_CHILD, name, 'increase_table_col_index', null, (_row, _cell, state) =>
      state.setTableColIndex(state.getTableColIndex()! + 1),
    )
    map.register(map.UPDATE_START, name, 'update_table_row_info', null, updateRowInfo)
  }

  override get matchDOMTag(): Readonly<Record<string, NodeMatcher>> {
    return { tr: (dom, context) => this.parseDOM(dom, context) }
  }

  override parseAttrsFromDom(attrs: AttrValues, dom: Element, context: ParseContext): AttrValues {
    const parsed = super.parseAttrsFromDom(attrs, dom, context)
    return {
      ...parsed,
      height: htmlLength(dom, 'height') ?? parsed.height,
      parsed_empty: matchesChild(dom, 'td,th') ? undefined : true,
    }
  }

  /**
   * Browsers take the height of a table row as a minimum, so taller content still stretches the
   * row beyond it.
   */
  override toRenderDOM(node: Node, options: RenderOptions): RenderSpec {
    const inline_style = { height: `${node.getAttrValue<number>('height')}px` }
    return ['tr', this.renderAttrs({ inline_style }, node, options), contentHole]
  }
}

/** Takes over what the table's scan found out about the row. */
function updateRowInfo(row: Node, state: GlobalState): number {
  const grid = state.getTableUpdateInfoMap<TableCellGrid>()
  const record = grid?.getRow(state.getTableRowIndex()!)
  // The scan stores no grid when it finds nothing changed, and rows above the changed part have a
  // record that isn't dirty. Both keep their state as it is.
  if (!record?.dirty) return STATE_NONE

  const { border, row_index, cell_count } = tableRowState(row)
  if (!isEqual(border, record.border)) row.setState('border', record.border)
  const isInPlace = row_index === record.row_index && cell_count === row.childCount
  // A row above the first changed one can be dirty for its borders or merged cells alone. It isn't
  // updated itself then, but its cells are raised to `STATE_PASSING`, like the row, so that the
  // update goes on to them and they take over their records.
  if (isInPlace && row.state_rank < STATE_UPDATE) {
    for (const cell of row.getContent()) cell.setMinStateRank(STATE_PASSING)
    return STATE_PASSING
  }
  // `isDirtyRow` compares both values at the next scan. If a row is inserted before row 1, that
  // row still has 1 here while its record says 2; unless 2 were stored, it would count as changed
  // each time.
  row.setState('row_index', record.row_index)
  row.setState('cell_count', row.childCount)
  return STATE_UPDATE
}
