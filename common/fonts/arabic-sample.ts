/** By which Arabic letters of two fonts are compared. */
export const arabicSample = {
  text: 'التطبيقاتوالمستخدمينفيهذهالسنة',
  /** of a letter in it, in 1/1000 of the size of Noto's font */
  width: 387,
  /** the same of a letter as the table of fonts counts them: each once */
  letter: 605,
} as const
