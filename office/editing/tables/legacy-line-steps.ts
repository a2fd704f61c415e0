/*
 * Reads the stored steps that insert or remove one row or column and turns them into the steps for
 * several. Each class has only a `fromJSON`, which returns an instance of another class, so none
 * of them is ever created. Registration under the old names at the end is what ties them to stored
 * JSON.
 */
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import type { TableColumn } from '#office/model/tables/table-node.ts'
import { Step, type StepJson } from '../steps/step.ts'
import { InsertTableColStep, RemoveTableColStep } from './column-steps.ts'
import { cellsFromJson } from './line-cells.ts'
import { InsertTableRowStep, RemoveTableRowStep } from './row-steps.ts'

// Older documents have a step for each single row or column. These are read as steps of today, and never written.

abstract class InsertTableRowV1 extends Step {
  /**
   * The single row becomes lists of one. Missing attributes become a null entry, not an empty
   * list, and a missing cell list becomes an empty one, so the count is still 1 and the cells are
   * created empty.
   */
  static override fromJSON(schema: Schema, json: StepJson): Step {
    return new InsertTableRowStep(
      json.table_pos as number,
      json.row_index as number,
      [(json.row_attrs ?? null) as AttrValues | null],
      cellsFromJson(schema, [json.cell_info_arr]),
    )
  }
}

abstract class RemoveTableRowV1 extends Step {
  static override fromJSON(_schema: Schema, json: StepJson): Step {
    return new RemoveTableRowStep(json.table_pos as number, json.row_index as number, 1)
  }
}

abstract class InsertTableColV1 extends Step {
  /**
   * Without a ratio the widths are not scaled, and without `colgroup_info` the column gets the
   * default width.
   */
  static override fromJSON(schema: Schema, json: StepJson): Step {
    return new InsertTableColStep(
      json.table_pos as number,
      json.col_index as number,
      json.table_width_ratio as number | undefined,
      [(json.colgroup_info ?? null) as TableColumn | null],
      cellsFromJson(schema, [json.cell_info_arr]),
    )
  }
}

abstract class RemoveTableColV1 extends Step {
  static override fromJSON(_schema: Schema, json: StepJson): Step {
    const { table_pos, col_index, table_width_ratio } = json
    return new RemoveTableColStep(
      table_pos as number,
      col_index as number,
      table_width_ratio as number | undefined,
      1,
    )
  }
}

InsertTableRowV1.register('insertTableRow')
RemoveTableRowV1.register('removeTableRow')
InsertTableColV1.register('insertTableCol')
RemoveTableColV1.register('removeTableCol')
