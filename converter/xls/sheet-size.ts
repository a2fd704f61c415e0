/** How many rows and columns every sheet of an .xls file has, whatever is in them */
export const rowCount = 65_536
export const colCount = 256
