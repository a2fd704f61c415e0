import { expect, it } from 'vitest'
import { readTheme } from '../../drawing/read-theme.ts'
import { parseXml } from '../../xml/parse-xml.ts'
import { completeTheme } from './complete-theme.ts'

it('has the document’s language choose a font for complex scripts, where the theme names none', () => {
  const fontOf = (language: string, own = '') => {
    const fonts = `<a:cs typeface="${own}"/><a:font script="Hebr" typeface="David"/>`
    const theme = `<a:theme><a:themeElements><a:fontScheme><a:majorFont>${fonts}</a:majorFont></a:fontScheme></a:themeElements></a:theme>`
    const settings = `<w:settings><w:themeFontLang w:bidi="${language}"/></w:settings>`
    const complete = completeTheme(readTheme(parseXml(theme)), parseXml(settings))
    return complete.majorFonts.complexScript
  }
  expect([fontOf('he-IL'), fontOf('he-IL', 'Arial'), fontOf('ar-SA'), fontOf('')]).toEqual([
    'David',
    'Arial',
    undefined,
    undefined,
  ])
})
