import { labelToCoord } from '#sheet/syntax/coord-labels.ts'

/** Reads "Sheet1.C4", whose sheet is known from elsewhere. */
export const readCellAddress = (address = '') =>
  labelToCoord(address.slice(address.lastIndexOf('.') + 1))
