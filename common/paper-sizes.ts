export type PaperSize = readonly [shortSide: number, longSide: number]

/** mm, by the names that documents have for their paper */
export const paperSizes: Readonly<Record<string, PaperSize>> = {
  letter: [216, 279],
  tabloid: [279, 432],
  legal: [216, 356],
  statement: [140, 216],
  executive: [184, 267],
  folio: [216, 330],
  a3: [297, 420],
  a4: [210, 297],
  a5: [148, 210],
  b4: [250, 353],
  b5: [176, 250],
}
