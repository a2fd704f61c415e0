/** By their numbers. Chinese of other places, such as Singapore, is written like that of the mainland. */
const eastAsianLanguages: ReadonlyMap<number, string> = new Map([
  [0x0404, 'zh-TW'],
  [0x0c04, 'zh-HK'],
  [0x1404, 'zh-MO'],
  [0x0804, 'zh-CN'],
  [0x1004, 'zh-CN'],
  [0x0411, 'ja-JP'],
  [0x0412, 'ko-KR'],
])

export const eastAsianLanguageOf = (number: number): string | undefined =>
  eastAsianLanguages.get(number)
