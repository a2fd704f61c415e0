/*
 * Checks that language tags written in capitals still find their fonts, as tags are lowercased
 * before they are matched.
 */
import { expect, it } from 'vitest'
import { complexFontOf, eastAsianFontOf } from './font-of-language.ts'

it('knows languages in capitals, too', () => {
  const fonts = {
    scripts: new Map([
      ['Jpan', 'Meiryo'],
      ['Arab', 'Arial'],
    ]),
  }
  expect([eastAsianFontOf(fonts, 'JA-JP'), complexFontOf(fonts, 'AR-SA')]).toEqual([
    'Meiryo',
    'Arial',
  ])
})
