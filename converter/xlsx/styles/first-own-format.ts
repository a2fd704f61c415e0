/**
 * The first number that files of other kinds give to their number formats when they become modern workbooks. Lower ones
 * belong to formats that every program has.
 */
export const firstOwnFormat = 200
