/** How a text stands at its place. */
export interface TextAlign {
  /** what of it is at the place, from left to right */
  readonly across: 'start' | 'middle' | 'end'
  readonly down: 'top' | 'baseline' | 'bottom'
  /** Its place is the position, which moves on behind it. */
  readonly goesOn: boolean
  /** The words of the text follow each other from right to left. */
  readonly isRightToLeft: boolean
}

/** Bits of the numbers that drawings have for it */
const fromPosition = 1
const acrossBits = 6
const downBits = 24
const fromRight = 0x100

const acrossByBits: ReadonlyMap<number, TextAlign['across']> = new Map([
  [2, 'end'],
  [6, 'middle'],
])
const downByBits: ReadonlyMap<number, TextAlign['down']> = new Map([
  [0, 'top'],
  [8, 'bottom'],
])

export const readTextAlign = (bits: number): TextAlign => ({
  across: acrossByBits.get(bits & acrossBits) ?? 'start',
  down: downByBits.get(bits & downBits) ?? 'baseline',
  goesOn: (bits & fromPosition) !== 0,
  isRightToLeft: (bits & fromRight) !== 0,
})
