import type { TextOptions } from './painter.ts'

/** By the bits that old and enhanced metafiles have for them. */
export const readTextOptions = (
  bits: number,
): Required<Pick<TextOptions, 'fillsBox' | 'isClipped' | 'isRightToLeft'>> => ({
  fillsBox: (bits & 2) !== 0,
  isClipped: (bits & 4) !== 0,
  isRightToLeft: (bits & 0x80) !== 0,
})
