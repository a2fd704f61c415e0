interface TextOptions {
  /** The box around the text is filled with the colour of the background. */
  readonly fillsBox: boolean
  /** Nothing of the text is seen outside its box. */
  readonly isClipped: boolean
  readonly isRightToLeft: boolean
}

/** By the bits that old and enhanced metafiles have for them. */
export const readTextOptions = (bits: number): TextOptions => ({
  fillsBox: (bits & 2) !== 0,
  isClipped: (bits & 4) !== 0,
  isRightToLeft: (bits & 0x80) !== 0,
})
