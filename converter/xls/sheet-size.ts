/** Every sheet of such a workbook has so many rows and columns. */
export const rowCount = 65_536
export const colCount = 256
