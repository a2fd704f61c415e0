/** How lists count, by the numbers that binary and RTF files have for it. All others count in decimals. */
const formats: ReadonlyMap<number, string> = new Map([
  [1, 'upperRoman'],
  [2, 'lowerRoman'],
  [3, 'upperLetter'],
  [4, 'lowerLetter'],
  [5, 'ordinal'],
  [6, 'cardinalText'],
  [7, 'ordinalText'],
  [9, 'chicago'],
  [10, 'ideographDigital'],
  [11, 'japaneseCounting'],
  [12, 'aiueo'],
  [13, 'iroha'],
  [14, 'decimalFullWidth'],
  [18, 'decimalEnclosedCircle'],
  [22, 'decimalZero'],
  [23, 'bullet'],
  [37, 'chineseCounting'],
  [38, 'chineseLegalSimplified'],
  [39, 'chineseCountingThousand'],
  [45, 'hebrew1'],
  [46, 'arabicAlpha'],
  [47, 'hebrew2'],
  [48, 'arabicAbjad'],
  [49, 'hindiVowels'],
  [50, 'hindiConsonants'],
  [51, 'hindiNumbers'],
  [53, 'thaiLetters'],
  [54, 'thaiNumbers'],
  [58, 'russianLower'],
  [59, 'russianUpper'],
  [255, 'none'],
])

export function numberFormatOf(code: number): string {
  return formats.get(code) ?? 'decimal'
}
