/** Bits that tell what a user interface must draw anew. 8 has no name, but belongs to `ALL`. */
export const FLUSH_TYPE = {
  NONE: 0,
  EDITOR: 1,
  /** Sheets and their tabs, and whether the workbook may be changed. */
  WORKBOOK: 2,
  FILTER: 4,
  /** Defined names */
  DEFINE: 16,
  IMAGE: 32,
  CHART: 64,
  /** Protected ranges and sheets */
  RULE: 128,
  VIEWPORT: 256,
  SEARCH: 512,
  COMMENT: 1024,
  ALL: 2047,
} as const
