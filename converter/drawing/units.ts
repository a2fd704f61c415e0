/** Lengths in office files, in CSS pixels (1/96 inch) and points (1/72 inch). */
export const emuPerPx = 9525
const emuPerPt = 12_700

export const pxFromEmu = (emu: number): number => emu / emuPerPx
export const emuFromPx = (px: number): number => Math.round(px * emuPerPx)
export const ptFromEmu = (emu: number): number => emu / emuPerPt
export const emuFromPt = (pt: number): number => Math.round(pt * emuPerPt)

/** Old files measure in 1/20 pt what modern ones have in EMU. */
export const emuFromTwips = (twips: number): number => twips * 635
