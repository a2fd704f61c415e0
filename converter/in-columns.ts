/**
 * What opened files of another format say of a paragraph (`w:p`) that stands in one of several columns, where no section of
 * the pages has them. No file can have such a name: they end at a space.
 */
export const inColumns = 'in columns'
