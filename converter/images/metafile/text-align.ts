/** How a text stands at its place. */
export interface TextAlign {
  /** which of its ends is at the place, or its middle */
  readonly across: 'start' | 'middle' | 'end'
  /** what of its letters is at the height of the place */
  readonly down: 'top' | 'baseline' | 'bottom'
  /** It begins at the drawing's current position, which then moves to its end: the next text goes on there. */
  readonly goesOn: boolean
  /** The words of the text follow each other from right to left. */
  readonly isRightToLeft: boolean
}

/** Bits of the number by which drawings name an alignment */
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
