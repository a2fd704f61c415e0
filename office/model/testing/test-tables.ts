/*
 * Adds tables with merged cells, lists and a few more nodes to the base test schema. `table`
 * writes rows as JSON and `documentOf` makes nodes of them. When their state is updated, each cell
 * turns its merge attributes into the state that `TableNode` reads to find which cell is seen at a
 * place. `tableTypes` is exported on its own so that another test schema can take in the same
 * tables.
 */
import { AttrSpec } from '../attrs/attr-spec.ts'
import type { AttrMap, AttrValues } from '../attrs/attr-values.ts'
import type { Node } from '../nodes/node.ts'
import type { NodeJson } from '../nodes/node-json.ts'
import { RootNode } from '../nodes/root-node.ts'
import { ContainerBlockType } from '../schema/block-types.ts'
import { InlineObjectType, NonTextInlineType } from '../schema/inline-types.ts'
import type { NodeClass } from '../schema/node-type.ts'
import { STATE_UPDATE } from '../state/ranks.ts'
import type { StateMap } from '../state/state-map.ts'
import { TableNode } from '../tables/table-node.ts'
import { paragraph, testSchema } from './test-schema.ts'

/** The test vocabulary with merged cells, list paragraphs, line breaks and an editable area. */

class TableType extends ContainerBlockType {
  get isTable(): boolean {
    return true
  }

  get selectionExtendable(): boolean {
    return true
  }

  /**
   * `TableNode` counts its columns by this attribute alone: without it there are 0, however many
   * cells the rows hold.
   */
  override get attrs(): AttrMap {
    return { colgroup: AttrSpec.createOptional() }
  }

  override get Node(): NodeClass {
    return TableNode
  }
}

class TableRowType extends ContainerBlockType {
  get isTableRow(): boolean {
    return true
  }
}

class TableCellType extends ContainerBlockType {
  get isTableCell(): boolean {
    return true
  }

  override get selectable(): boolean {
    return true
  }

  override get attrs(): AttrMap {
    return {
      color: AttrSpec.createOptional(),
      rowspan: AttrSpec.createOptional(),
      colspan: AttrSpec.createOptional(),
      coveredBy: AttrSpec.createOptional(),
    }
  }

  /**
   * A cell looks only at its own attributes, so a description must give both sides of a merge.
   * With `{ colspan: 2 }` at row 0, column 0 and `{ coveredBy: [0, 0] }` beside it, the second
   * cell gets `display` false and a `covered_idx` of 0, 0; `getDisplayCellIndex(0, 1)` then gives
   * column 0 with a `col_span` of 2.
   */
  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    map.register(map.SELF_START, this.name, 'place_cell', null, node => {
      const covering = node.getAttrValue<readonly [number, number]>('coveredBy')
      node.setState('display', covering === null)
      node.setState('view_rowspan', node.getAttrValue('rowspan') ?? 1)
      node.setState('view_colspan', node.getAttrValue('colspan') ?? 1)
      node.setState('covered_idx', covering && { row_index: covering[0], col_index: covering[1] })
      return STATE_UPDATE
    })
  }
}

class EditAreaType extends ContainerBlockType {
  static override getSelfPropertyName(): string {
    return 'ContentEditable'
  }

  override get canSelectionLeave(): boolean {
    return false
  }
}

class HardBreakType extends NonTextInlineType {
  static override getSelfPropertyName(): string {
    return 'HardBreak'
  }
}

class PictureType extends InlineObjectType {}

/**
 * Has to stay below the classes, which can't be used before their declarations have run.
 */
export const tableTypes = {
  table: { type: TableType },
  table_row: { type: TableRowType },
  table_cell: { type: TableCellType },
}

const schema = testSchema.copy({
  name: 'document',
  nodes: {
    ...tableTypes,
    edit_area: { type: EditAreaType, content: 'block*' },
    hard_break: { type: HardBreakType },
    picture: { type: PictureType },
    paragraph: {
      type: Paragraph =>
        class extends Paragraph {
          get isListBlock(): boolean {
            return true
          }

          get listAttrsList(): readonly string[] {
            return ['listId', 'listLevel']
          }

          /**
           * Spreading `super.attrs` keeps `align` and `textMarks`; without it the paragraphs of
           * this schema would lose them.
           */
          override get attrs(): AttrMap {
            return {
              ...super.attrs,
              listId: AttrSpec.createOptional(),
              listLevel: AttrSpec.createOptional(),
            }
          }

          isValidListBlock(node: Node): boolean {
            return node.hasAttrValue('listId')
          }
        },
    },
  },
  groups: {
    // A function extends the names that the group already has, so those of the base schema needn't
    // be listed again.
    block: blocks => [...blocks, 'edit_area'],
    inline: inlines => [...inlines, 'hard_break', 'picture'],
  },
})

export function documentOf(...blocks: readonly NodeJson[]): RootNode {
  const root = schema.nodeFromJSON({ type: 'doc', content: blocks })
  if (!(root instanceof RootNode)) throw new Error('The document type makes other nodes.')
  return root.updateState()
}

/** A table of texts; a cell that is given by its attributes holds a question mark. */
export function table(...rows: readonly (readonly (string | AttrValues)[])[]): NodeJson {
  // The first row sets the number of columns: two cells there give two entries of width 50, even
  // if a later row is longer. Covered cells must be listed too, as `TableNode` expects a node at
  // every place. Without rows `colgroup` is undefined.
  return {
    type: 'table',
    attrs: { colgroup: rows[0]?.map(() => ({ width: 50 })) },
    content: rows.map(cells => ({
      type: 'table_row',
      content: cells.map(cell => ({
        type: 'table_cell',
        ...(typeof cell === 'string'
          ? { content: [paragraph(cell)] }
          : { attrs: cell, content: [paragraph('?')] }),
      })),
    })),
  }
}

export function editArea(...content: readonly NodeJson[]): NodeJson {
  return { type: 'edit_area', content }
}
