/** Lengths in office files, in CSS pixels (1/96 inch) and points (1/72 inch). */
export const emuPerPx = 9525
const emuPerPt = 12_700

export const pxFromEmu = (emu: number): number => emu / emuPerPx
export const emuFromPx = (px: number): number => Math.round(px * emuPerPx)
export const ptFromEmu = (emu: number): number => emu / emuPerPt
export const emuFromPt = (pt: number): number => Math.round(pt * emuPerPt)

/** The width of a line that gives none, as files write it: 1 px */
export const usualLineWidth = String(emuPerPx)

/** Twips are 1/20 pt. Texts and rows are measured in them, in old files drawings too. */
const twipsPerPx = 15

export const ptFromTwips = (twips: number): number => twips / 20
export const pxFromTwips = (twips: number): number => twips / twipsPerPx
export const twipsFromPx = (px: number): number => px * twipsPerPx
export const emuFromTwips = (twips: number): number => twips * (emuPerPt / 20)

/** Office files count angles in 1/60000 degree, clockwise. */
const anglePerDegree = 60_000
export const wholeTurn = 360 * anglePerDegree

export const degreesFromAngle = (angle: number): number => angle / anglePerDegree
export const angleFromDegrees = (degrees: number): number => Math.round(degrees * anglePerDegree)

/** Office files write shares in 1/100000: this stands for the whole. */
export const shareUnit = 100_000

export const unitsFromShare = (share: number): number => Math.round(share * shareUnit)
