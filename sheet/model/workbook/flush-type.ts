/** Bits that tell what a user interface must draw anew. */
export const FLUSH_TYPE = {
  NONE: 0,
  EDITOR: 1,
  /** Sheets and their tabs, and whether the workbook may be changed. */
  WORKBOOK: 2,
  FILTER: 4,
  DEFINE: 16,
  IMAGE: 32,
  CHART: 64,
  RULE: 128,
  VIEWPORT: 256,
  SEARCH: 512,
  COMMENT: 1024,
  ALL: 2047,
} as const
