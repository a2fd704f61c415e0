/**
 * Splits the scheme of a numbered list into a name and a suffix: the map turns the name into a
 * number format, and the suffix tells which signs stand before and after the number. Names that
 * the map lacks count as decimal.
 */
const numberFormats: ReadonlyMap<string, string> = new Map([
  ['arabic', 'decimal'],
  ['arabicDb', 'decimalFullWidth'],
  ['alphaLc', 'lowerLetter'],
  ['alphaUc', 'upperLetter'],
  ['romanLc', 'lowerRoman'],
  ['romanUc', 'upperRoman'],
  ['arabic1', 'arabicAlpha'],
  ['arabic2', 'arabicAbjad'],
  ['hebrew2', 'hebrew2'],
  ['thaiAlpha', 'thaiLetters'],
  ['thaiNum', 'thaiNumbers'],
  ['hindiAlpha', 'hindiVowels'],
  ['hindiAlpha1', 'hindiConsonants'],
  ['hindiNum', 'hindiNumbers'],
  ['circleNumDb', 'decimalEnclosedCircle'],
  ['circleNumWdWhite', 'decimalEnclosedCircle'],
  ['circleNumWdBlack', 'decimalBlackCircle'],
  ['ea1Chs', 'chineseCounting'],
  ['ea1Cht', 'taiwaneseCounting'],
  ['ea1JpnChsDb', 'chineseCounting'],
  ['ea1JpnKor', 'taiwaneseCounting'],
])

/** The engine's name for a scheme's numbers, or that in `scriptNumbers`, and what stands around them. */
export function numberLook(scheme: string): { format: string; before: string; after: string } {
  // The lazy first group leaves a known suffix to the second and takes everything else, so any
  // string matches: `alphaLcParenR` gives `alphaLc` and `ParenR`.
  const [, name = '', style = ''] = /^(.*?)(Period|ParenBoth|ParenR|Plain|Minus)?$/s.exec(scheme)!
  const format = numberFormats.get(name) ?? 'decimal'
  if (style === 'ParenBoth') return { format, before: '(', after: ')' }
  const after = new Map([
    ['Period', name.endsWith('Db') ? '．' : '.'],
    ['ParenR', ')'],
    ['Minus', '-'],
  ]).get(style)
  return { format, before: '', after: after ?? '' }
}
