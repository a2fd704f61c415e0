/*
 * Checks that `completeTheme` takes fonts the theme doesn't name from its list by script, led by
 * the languages in the settings.
 */
import { expect, it } from 'vitest'
import { readTheme } from '../../drawing/read-theme.ts'
import { parseXml } from '../../xml/parse-xml.ts'
import { completeTheme } from './complete-theme.ts'

it('has the document’s languages choose the fonts for other scripts, where the theme names none', () => {
  const fontOf = (language: string, own = '') => {
    const fonts = `<a:ea typeface=""/><a:cs typeface="${own}"/><a:font script="Hebr" typeface="David"/><a:font script="Hang" typeface="맑은 고딕"/>`
    const theme = `<a:theme><a:themeElements><a:fontScheme><a:majorFont>${fonts}</a:majorFont></a:fontScheme></a:themeElements></a:theme>`
    const settings = `<w:settings><w:themeFontLang w:eastAsia="ko-KR" w:bidi="${language}"/></w:settings>`
    const complete = completeTheme(readTheme(parseXml(theme)), parseXml(settings))
    // Checked at each call, so the Korean font has to be found whatever the other language is.
    expect(complete.majorFonts.eastAsia).toBe('맑은 고딕')
    return complete.majorFonts.complexScript
  }
  // Hebrew leads to the `Hebr` entry, unless the theme names a font itself, as with Arial. Arabic
  // has no entry here.
  expect([fontOf('he-IL'), fontOf('he-IL', 'Arial'), fontOf('ar-SA'), fontOf('')]).toEqual([
    'David',
    'Arial',
    undefined,
    undefined,
  ])
})
