/* Presentations have their lengths in 576 to the inch. */

const emuPerUnit = 914_400 / 576
export const unitsPerPt = 8

export const emuOf = (length: number): number => Math.round(length * emuPerUnit)
