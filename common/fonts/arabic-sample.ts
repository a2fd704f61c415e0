/** By which Arabic letters of two fonts are compared. */
export const arabicSample = {
  text: 'التطبيقاتوالمستخدمينفيهذهالسنة',
  /** of a letter in it, in 1/1000 of the size of Noto's font */
  width: 387,
  /** of a letter, in the same unit, as the table of fonts counts them: each once */
  letter: 605,
} as const
