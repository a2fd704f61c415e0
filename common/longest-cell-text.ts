/** Letters. Spreadsheet programs take no longer texts, so that nobody has ever seen more of one in a cell. */
export const longestCellText = 32_767
