/*
 * Converts one Arabic word with and without `w:rtl` and compares the font marks that the two
 * paragraphs end up with.
 */
import { beforeAll, expect, it } from 'vitest'
import { provideFittedFonts } from '#common/fonts/fitted-fonts.ts'
import { loadOtherLetters } from '#common/fonts/load-other-letters.ts'
import { arialArabic } from '#common/fonts/usual-letters.ts'
import { convertBody, rootPart } from '../testing/convert-body.ts'

// Conversion itself is synchronous, so the fonts have to be loaded before it starts.
beforeAll(async () => {
  await provideFittedFonts()
  await loadOtherLetters()
})

it('draws Arabic words in the same letters, whether or not the file says of them that they run to the left', () => {
  const arial = '<w:rFonts w:ascii="Arial" w:hAnsi="Arial" w:cs="Arial"/>'
  const styles = `<w:docDefaults><w:rPrDefault><w:rPr>${arial}</w:rPr></w:rPrDefault></w:docDefaults>`
  const run = (properties: string) =>
    `<w:p><w:r><w:rPr>${properties}</w:rPr><w:t>ورقة</w:t></w:r></w:p>`
  // The second run has no properties at all, so only its letters can show that it is Arabic.
  const payload = convertBody(run('<w:rtl/>') + run(''), { styles })
  const fonts = rootPart(payload, 'edit_area').content!.map(
    ({ content }) => content![0]!.marks?.find(({ _ }) => _ === 'font_family')?.value,
  )
  expect(fonts).toEqual([arialArabic, arialArabic])
})
