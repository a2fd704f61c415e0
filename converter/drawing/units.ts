/** Lengths in office files, in CSS pixels (1/96 inch). */
export const pxFromEmu = (emu: number): number => emu / 9525
export const emuFromPx = (px: number): number => Math.round(px * 9525)

/** Old files measure in 1/20 pt what modern ones have in EMU. */
export const emuFromTwips = (twips: number): number => twips * 635
