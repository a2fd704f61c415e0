/*
 * Runs whole TEXT formulas through a calculator to check how formats in other languages are read.
 * The file settings say whether dates begin with the day and, for one author, the language.
 */
import { expect, it } from 'vitest'
import type { FileFormulas } from '../../../model/workbook/snapshot.ts'
import { createCalculator } from '../testing/test-workbook.ts'

const american = { isDayFirst: false }
const european = { isDayFirst: true }
const german = { isDayFirst: true, language: 'de' }

// The same code can differ by author: with no language "jjjj" is tried as French first, where "j"
// is a day, and gives "Sunday", while a German author's "j" is a year. Doubled quotes are needed
// because each code stands inside a formula's text.
it.each<[code: string, expected: string, author?: FileFormulas]>([
  ['TT.MM.JJJJ', '05.03.2023'],
  ['JJJJMMTT', '20230305'],
  ['TTTT', 'Sunday'],
  ['jj/mm', '05/03'],
  ['jj/mm', '23/03', german],
  ['jjjj', 'Sunday'],
  ['jjjj', '2023', german],
  ['JJJJ', '2023'],
  ['Standard', '44990.5'],
  ['dd-mm-jjjj', '05-03-2023'],
  ['d ""de"" mmmm ""de"" aaaa', '5 de March de 2023'],
  ['aaaa', '2023', european],
  ['aaaa-mm-dd', '2023-03-05'],
  ['gg/mm/aaaa', '05/03/2023'],
  ['gg.aa.yyyy', '05.03.2023'],
  ['ДД.ММ.ГГ', '05.03.23'],
  ['pp.kk.vvvv tt:mm', '05.03.2023 12:00'],
  ['0,00 ""kg.""', '44990,50 kg.'],
  ['#.##0,00 €;-#.##0,00 €', '44.990,50 €'],
  ['# ##0', '44 991'],
  ['0,0', '44,991'],
  ['0,0', '44990,5', european],
  ['0,000', '44,991', european],
  ['#,##0.0,', '45.0', european],
])('writes a date or number as "%s" has it: %s', (code, expected, fileFormulas = american) => {
  expect(createCalculator({}, { fileFormulas })(`TEXT(44990.5,"${code}")`)).toBe(expected)
})

it.each(['yyyy/m/d aaaa', 'm/d aaaa', 'aaaa'])('has a weekday in "%s", as in China', code => {
  const calculate = createCalculator({}, { fileFormulas: american })
  expect(calculate(`RIGHT(TEXT(44990,"${code}"),3)`)).toBe('日曜日')
})

it('is soon done with a long format that no language has', () => {
  // No language's letters include "q", so each is tried in vain and the format stays as it is.
  const code = `${'m'.repeat(200)}jq`
  expect(createCalculator({}, { fileFormulas: american })(`TEXT(1,"${code}")`)).toBe('Januaryjq')
})
