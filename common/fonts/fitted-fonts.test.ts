/*
 * Fits fonts by name on the page that runs the tests, then measures text in them on a canvas and
 * compares widths and heights with figures known from the missing fonts. Everything goes through
 * `fitFont`, which has to come before the measuring, as it gives the missing name to faces of
 * other fonts. What it fits stays on the page and in the maps of the module, so later tests meet
 * what earlier ones have left. Several tests return early where the device lacks the letters that
 * they measure.
 */
import { beforeAll, expect, it } from 'vitest'
import { itInTestFonts } from '#common/testing/in-test-fonts.ts'
import { measuringContext } from '../measuring-context.ts'
import { fitFont, provideFittedFonts } from './fitted-fonts.ts'
import { fittedRules } from './font-rules.ts'
import { relatedFonts, useRareFonts } from './font-table.ts'
import { hasFont } from './has-font.ts'
import { loadOtherLetters } from './load-other-letters.ts'
import { fittedFaces } from './page-faces.ts'
import { findRareFont } from './rare-fonts.ts'
import './script-fonts.ts'

beforeAll(async () => {
  // Until this has ended, `fitFont` returns false for whatever name it gets, and the tests below
  // would measure the browser's own choice of font.
  await provideFittedFonts()
  // Before the other letters are there, the font is drawn without them.
  fitFont('MS PGothic')
  // Fonts with letters of another script that were fitted before the finder came are kept in
  // `facesForOtherScripts`. `useOtherLetters` takes their faces off the page and fits them again,
  // so the tests of MS PGothic below also cover a font that was fitted twice.
  await loadOtherLetters()
})

/** With about as many capitals and digits as letters have. */
const text =
  'On 4 April we moved to Room 25 of the Old Mill, where our Team has met since 2016. Please bring a Copy of the Plan.'

/** No machine for tests has these. Widths are those of a letter, in 1/1000 of the size, normal, bold, italic and both. */
itInTestFonts.each([
  ['a missing font', 'Aptos', [436, 461, 436, 461]],
  ['a narrow one', 'Archivo Narrow', [371, 398, 371, 398]],
  ['one whose letters are as wide as each other', 'Lucida Console', [602, 602, 602, 602]],
  ['one that is named without spaces', 'TrebuchetMS-Bold', [481, 481, 489, 489]],
  ['a weight with a name of its own', 'Segoe UI Light', [423, 479, 416, 477]],
  ['a strong weight of a family', 'Playfair Display Black', [467, 467, 460, 460]],
  ['a light one', 'Helvetica Neue Light', [437, 484, 437, 485]],
  ['one that is named for programs', 'ArialMT', [456, 483, 457, 483]],
  ['a bold italic one of those', 'TimesNewRomanPS-BoldItalicMT', [425, 425, 425, 425]],
  ['a condensed family', 'Barlow Condensed', [344, 368, 334, 357]],
  ['one with letters of its own', 'Rockwell Condensed', [311, 342, 311, 342]],
  ['the condensed cut of any other', 'Montserrat SemiBold Condensed', [427, 427, 430, 430]],
])('has another font stand in for %s, as wide in each cut', (_fact, name, widths) => {
  expect(fitFont(name)).toBe(true)
  const context = measuringContext()!
  // The looks stand in the order of `cuts`: bold adds 1 to the index and italic 2. At 1000px, the
  // width divided by the number of characters is in 1/1000 of the size, like the table. For 436,
  // anything between about 419 and 453 passes.
  widths.forEach((width, at) => {
    context.font = `${['', 'bold', 'italic', 'italic bold'][at]} 1000px "${name}"`
    const drawn = context.measureText(text).width / text.length
    expect(Math.abs(drawn / width - 1)).toBeLessThan(0.04)
  })
})

itInTestFonts(
  'has spaces that are as wide as in the missing font, between words that are no wider',
  () => {
    const context = measuringContext()!
    for (const [name, width] of [
      ['Verdana', 35.2],
      ['Georgia', 24.1],
    ] as const) {
      // Asked before `fitFont`, which may put faces of this very name on the page.
      const isMissing = !hasFont(name)
      fitFont(name)
      context.font = `100px "${name}"`
      // A device that has the font measures other words in it.
      if (isMissing) expect(context.measureText('x          x').width).toBeGreaterThan(10 * width)
      // At 100px, a space of Verdana has to be between 35.0 and 35.4 wide. Ten of them make 352,
      // and the two letters around them must bring the text above in any case beyond that.
      expect(Math.abs(context.measureText(' ').width - width)).toBeLessThan(0.2)
    }
  },
)

itInTestFonts(
  'has underscores no wider than in the missing font, however wide its letters are',
  () => {
    const context = measuringContext()!
    fitFont('Montserrat Thin')
    context.font = '100px "Montserrat Thin"'
    // Ten in a row even out rounding. With no decimals asked for, the mean has to be within half a
    // pixel of 50.
    expect(context.measureText('_'.repeat(10)).width / 10).toBeCloseTo(50, 0)
  },
)

itInTestFonts(
  'has digits that are nearly as wide as in the missing font and as high as its letters, and signs of money of the same size',
  () => {
    const context = measuringContext()!
    for (const [name, width] of [
      ['Century Gothic', 55.4],
      ['Palatino Linotype', 50],
    ] as const) {
      fitFont(name)
      context.font = `100px "${name}"`
      const digit = context.measureText('0123456789').width / 10
      // One decimal means a difference below 0.05: for Century Gothic, digits between about 52.7
      // and 58.1 pass. Signs of money are compared with the digits as drawn and not with the
      // table, and have to be within 0.05 of a pixel.
      expect(digit / width).toBeCloseTo(1, 1)
      expect(context.measureText('$$$$$$$$$$').width / 10).toBeCloseTo(digit, 1)
      const heights = ['0', 'O'].map(text => context.measureText(text).actualBoundingBoxAscent)
      expect(heights[0]! / heights[1]!).toBeGreaterThan(0.93)
    }
  },
)

itInTestFonts('has digits as wide as in a missing font that has narrow spaces', () => {
  const context = measuringContext()!
  fitFont('Aptos Narrow')
  context.font = '100px "Aptos Narrow"'
  expect(context.measureText('0123456789').width / 10).toBeCloseTo(50.7, 0)
})

it('has digits that are hardly taller than capitals', () => {
  const context = measuringContext()!
  fitFont('Cambria')
  context.font = '1000px Cambria'
  const [digit, capital] = ['1', 'H'].map(text => context.measureText(text).actualBoundingBoxAscent)
  expect(digit! / capital!).toBeLessThan(1.07)
})

itInTestFonts(
  'has arrows of another font in Cambria, whose successor has them as small as dashes',
  () => {
    const context = measuringContext()!
    fitFont('Cambria Math')
    // `withoutArrows` ends the range of the successor's faces at U+218F and resumes it at U+2200.
    // The arrow here is U+2192, so the browser passes on to the next family, and both widths come
    // from the same font.
    const [drawn, usual] = ['"Cambria Math", serif', 'serif'].map(families => {
      context.font = `100px ${families}`
      return context.measureText('→').width
    })
    expect(drawn).toBe(usual)
  },
)

it('rather has a font of the same family stand in for a weight that is missing', () => {
  expect(relatedFonts('Calibri Light')).toEqual(['calibri', 'carlito'])
  // The first of these that the device has serves as the family. Its light weight is asked for by
  // a name that should lead back to it.
  const family = ['DejaVu Serif', 'Noto Serif', 'Georgia'].find(name => hasFont(name))
  if (!family) return
  fitFont(`${family} Light`)
  // Rules are kept by names in lower case. The pattern ignores case, since the names of related
  // fonts may be in lower case as well.
  expect(fittedRules.get(`${family} Light`.toLowerCase())).toMatch(
    new RegExp(`local\\("${family}`, 'i'),
  )
})

it('gives lines the height that they have in the missing font', () => {
  fitFont('Poppins')
  const line = document.createElement('p')
  line.style.cssText = 'font: 100px/normal Poppins; position: absolute; margin: 0'
  line.textContent = 'x'
  document.body.append(line)
  // A normal line height is made of ascent, descent and gap. `sharesOf` divides them by the scale,
  // as `size-adjust` would enlarge them too: an ascent of 1050 at a scale of 1.05 is written as
  // 100%. Here, 150 is one and a half times the size.
  expect(Math.abs(line.offsetHeight - 150)).toBeLessThan(2)
  line.remove()
})

it('leaves a font alone that the device has', () => {
  const own = ['Liberation Sans', 'Roboto', 'Noto Sans', 'DejaVu Sans', 'Arial'].find(name =>
    hasFont(name),
  )!
  const before = fittedFaces.length
  // Capitals show that case doesn't matter. For a font that is there, `fitFaces` returns true
  // before it adds any face, so the count must stay as it was.
  expect(fitFont(own.toUpperCase())).toBe(true)
  expect(fittedFaces.length).toBe(before)
})

it('leaves fonts alone that nothing is known of, and has room for others after any number of them', () => {
  // Unknown names are forgotten once there are 1000, so 2000 of them empty the set on the way.
  // They don't count towards `mostFitted` either, which is why Corbel still finds room.
  for (let at = 0; at < 2000; at++) expect(fitFont(`Nowhere ${at}`)).toBe(false)
  expect(fitFont('Corbel')).toBe(true)
})

it('draws Latin digits as Persian ones in fonts that do so, each as wide as the others', () => {
  // Only on devices that have Arabic letters of this kind.
  if (!fitFont('B Lotus')) return
  const context = measuringContext()!
  for (const look of ['', 'bold ']) {
    context.font = `${look}100px "B Lotus", Arial`
    // The Persian zero is a dot.
    const [one, zero] = ['1', '0'].map(digit => context.measureText(digit))
    // Both are typed as Latin digits. Even the narrow dot has to take the full 44 pixels, or
    // columns of numbers would not line up.
    expect([one!.width, zero!.width].map(Math.round)).toEqual([44, 44])
    expect(zero!.actualBoundingBoxAscent).toBeLessThan(0.7 * one!.actualBoundingBoxAscent)
  }
})

it('has signs beside the letters of a small Persian font that are as small', () => {
  // Only on devices that have Arabic letters of this kind.
  if (!fitFont('B Nazanin')) return
  const context = measuringContext()!
  context.font = '100px "B Nazanin", Arial'
  expect(context.measureText('[').width).toBeLessThan(28)
})

it('has letters of other scripts as large as in their missing font', () => {
  const context = measuringContext()!
  const widthIn = (font: string, letters: string) => {
    context.font = font
    return context.measureText(letters).width
  }
  for (const { name, own, letters, share } of [
    { name: 'Shonar Bangla', own: 'Noto Sans Bengali', letters: 'পুরোদাম', share: 0.66 },
    { name: 'Khmer OS', own: 'Noto Sans Khmer', letters: 'ប្រជាជន', share: 1.2 },
    { name: 'TH SarabunPSK', own: 'Noto Sans Thai', letters: 'ประชาชน', share: 0.65 },
  ]) {
    // Only on devices that have such letters.
    if (!hasFont(own)) continue
    expect(fitFont(name)).toBe(true)
    // The yardstick is the normal weight of the device's own font, for all three looks. If the
    // word is 300 wide there, a share of 0.66 expects 198, and bold and italic letters have to be
    // within 5% of that, too.
    const expected = share * widthIn(`100px "${own}"`, letters)
    for (const look of ['', 'bold ', 'italic ']) {
      expect(widthIn(`${look}100px "${name}"`, letters) / expected).toBeCloseTo(1, 1)
    }
  }
})

it('has bold Arabic letters beside Latin ones that are bold by themselves', () => {
  // Only on devices that have such letters.
  if (!hasFont('Noto Sans Arabic')) return
  fitFont('Segoe UI Semibold')
  const context = measuringContext()!
  const [drawn, bold] = ['100px "Segoe UI Semibold"', 'bold 100px "Noto Sans Arabic"'].map(font => {
    context.font = font
    return context.measureText('مرحبا').width
  })
  // The text asks for the normal weight, yet must be as wide as the bold Arabic font at its own
  // size. These letters come from `findStrongLetters`, whose faces are added ahead of the Latin
  // ones, so that browsers ask them last.
  expect(drawn).toBeCloseTo(bold!)
})

it('has letters of a font as large as the device has them that leaves Latin ones to others', async () => {
  // Only on devices that have such a font.
  const own = new FontFace(
    'Own Hebrew',
    'local("Noto Sans Hebrew Regular"), local("Noto Sans Hebrew")',
  )
  if (!(await own.load().catch(() => undefined))) return
  document.fonts.add(own)
  // Has to come before `fitFont`: a name that is not found is remembered as unknown, and asking
  // again would give false until `forgetUnknown` is called.
  useRareFonts(findRareFont)
  expect(fitFont('Noto Sans Hebrew')).toBe(true)
  const context = measuringContext()!
  const [drawn, expected] = ['Noto Sans Hebrew', 'Own Hebrew'].map(name => {
    context.font = `100px "${name}"`
    return context.measureText('אבגדהוזחטיכלמנ').width
  })
  // Removed before the comparison, so that a failure there doesn't leave the face to later tests.
  document.fonts.delete(own)
  expect(drawn! / expected!).toBeCloseTo(1, 2)
})

itInTestFonts.each([
  ['signs that are as wide as they look', 'MS PGothic', '１Ｃ．Ｃｌｅａｒ（明瞭）', 8.5, 0.2],
  ['points side by side that stand clear of each other', 'MS PGothic', '（国）、国', 3.5, 0.01],
  ['Latin letters half as wide as its own', 'SimSun', 'It is 2,016 (ok)', 8, 0.01],
  ['money half as wide, and signs of mathematics as wide', 'SimSun', '¥9×2', 2.5, 0.01],
  ['wide spaces that are narrower than its letters', 'MS PGothic', '国\u3000国', 2.684, 0.01],
  ['quotes that belong to Latin letters', 'Microsoft YaHei', '“It’s”', 2, 0.6],
  ['Korean letters that stand closer', 'Nanum Gothic', '나라사람', 3.76, 0.02],
  ['Korean letters as wide as they are high', 'Gulim', '나라사람', 4, 0.02],
])('has %s', (_, name, letters, ems, error) => {
  // Only on devices that have such letters.
  if (!hasFont('Noto Sans CJK JP')) return
  fitFont(name)
  const context = measuringContext()!
  for (const look of ['', 'bold ']) {
    context.font = `${look}100px "${name}"`
    // Widths are in ems. The 16 characters of the SimSun text make 8 at half an em each, and its
    // money text makes 0.5 + 0.5 + 1 + 0.5 = 2.5. Four letters of Nanum Gothic at 0.94 make 3.76.
    expect(Math.abs(context.measureText(letters).width / 100 - ems)).toBeLessThan(error)
  }
})

it('has Latin letters of one font in both weights beside Korean ones', () => {
  // Only on devices that have such letters.
  if (!hasFont('Noto Sans CJK KR')) return
  fitFont('Malgun Gothic')
  const faces = fittedRules.get('malgun gothic')!.split('}')
  const fonts = faces
    .filter(face => face.includes('U+21-'))
    .map(face => /local\("(.*?)"/.exec(face)![1]!)
  // `facesWithOtherLetters` puts bold faces first, so the second name is that of the normal one.
  // Without its addition, the bold name has to be the same: `isOwnLatinNearer` decides by normal
  // letters for both weights. A third Latin face would fail here as well.
  expect(fonts.map(font => font.replace(' Bold', ''))).toEqual([fonts[1], fonts[1]])
})

itInTestFonts(
  'draws bold letters hardly larger than the others, however wide they are in the font itself',
  () => {
    expect(fitFont('Georgia')).toBe(true)
    const context = measuringContext()!
    const [normal, bold] = ['', 'bold '].map(look => {
      context.font = `${look}1000px "Georgia"`
      return context.measureText('x').actualBoundingBoxAscent
    })
    expect(bold! / normal!).toBeLessThan(1.1)
  },
)

it('draws letters with signs above them as large as the others, also in small fonts', () => {
  fitFont('TH Sarabun New')
  const context = measuringContext()!
  context.font = 'bold 100px "TH Sarabun New"'
  const [plain, marked] = ['X', 'X\u0304'].map(text => context.measureText(text).width)
  // A device without Noto's fonts may have no such letters at all.
  if (hasFont('Noto Sans')) expect(marked! / plain!).toBeLessThan(1.15)
})
