/**
 * What a workbook is given by those who stand above it, such as its sheets and formulas. Whoever makes a part declares
 * its type here (`declare module`), so nothing below has to import it.
 */
// biome-ignore lint/suspicious/noEmptyInterface: its members are declared where they are made
export interface WorkbookParts {}
