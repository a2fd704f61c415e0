/** Sizes are px at zoom 1; colours are six hex digits without "#". */
export const SheetConstants = {
  DEFAULT_ROW_COUNT: 100,
  DEFAULT_COL_COUNT: 30,
  ROW_HEIGHT: 21,
  COL_WIDTH: 101,
  MIN_COL_WIDTH: 20,
  MAX_COL_WIDTH: 2000,
  MIN_ROW_HEIGHT: 21,
  MAX_ROW_HEIGHT: 2000,
  ROW_HEADER_WIDTH: 50,
  COL_HEADER_HEIGHT: 25,

  /** Of the workbooks written, and the lowest one that is read. */
  SCHEMA_VERSION: 5,

  /** points */
  DEFAULT_FONT_SIZE: 10,
  DEFAULT_FONT_NAME: 'Arial',
  DEFAULT_FONT_COLOR: '000000',
  /** px between a cell's edge and its text, for each level of indent */
  INDENT: 9,
  DEFAULT_FILL_COLOR: 'FFFFFF',
  HYPER_LINK_COLOR: '0086E5',

  /** Source records above which the number of row and column fields is limited. */
  PIVOT_TABLE_SIZE_WITH_ROW_COL_FIELD_COUNT_LIMIT: 10_000,
  PIVOT_TABLE_MAX_ROW_COL_FIELD_COUNT: 4,
  /** cells */
  PIVOT_TABLE_MAX_SOURCE_SIZE: 1_000_000,
  /** Of the rows and of the columns, each. */
  PIVOT_TABLE_MAX_ROW_COL_ITEM_COUNT: 200_000,
  PIVOT_TABLE_MAX_CELL_COUNT: 1_000_000,
} as const
