/** Letters of the longest name that stays whole */
const longestWhole = 16

const codes = new RegExp(String.raw`(<code\b[^>]*>)([^<]{${longestWhole + 1},})(?=</code>)`, 'g')
const joints = /(?<=[_./:,=-])(?=[\p{L}\p{N}])|(?<=\p{Ll})(?=\p{Lu})/gu

/**
 * Long names in the code of a table's cell may go on in the next line where their words meet. In one piece, a single
 * one fills a phone's screen and leaves its explanation no room.
 */
export const breakLongNames = (cell: string): string =>
  cell.replace(codes, (_, tag: string, name: string) => tag + name.replace(joints, '<wbr>'))
