/** By which Arabic letters of two fonts are compared. */
export const arabicSample = {
  text: 'التطبيقاتوالمستخدمينفيهذهالسنة',
  /** of its average letter in Noto's font, in 1/1000 of the font's size */
  width: 387,
  /** likewise, of the average letter of the alphabet, which is the width that the table of fonts has */
  letter: 605,
} as const
