/**
 * What a workbook is given by those who stand above the model, such as its formulas. Whoever makes a part declares its
 * type here (`declare module`), so the model imports none of them.
 */
// biome-ignore lint/suspicious/noEmptyInterface: its members are declared where they are made
export interface WorkbookParts {}
