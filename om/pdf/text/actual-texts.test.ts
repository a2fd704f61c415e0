/*
 * Checks the text layer of files whose drawn letters differ from what they mean, or whose order on
 * the page differs from that in the file. Each test writes its own operators or fonts into a blank
 * page through the change callback of makePdf, opens the file and compares the text of the whole
 * layer. Places are given in page units, so that the gaps between letters can be worked out from
 * their widths.
 */
import {
  type PDFDocument,
  PDFName,
  PDFOperator,
  PDFOperatorNames,
  type PDFPage,
  PDFString,
  StandardFonts,
} from '@cantoo/pdf-lib'
import { afterAll, expect, it } from 'vitest'
import { makePdf } from '../testing/make-pdf.ts'
import { appears, findAll, openPdf, viewer } from '../testing/open-pdf.ts'

afterAll(() => viewer.clear())

/** Each letter is 6 units wide. `text` is what the file says that the letters mean. */
function draw(page: PDFPage, letters: string, x: number, y: number, text = ''): void {
  const { BeginMarkedContentSequence: begin, EndMarkedContent: end } = PDFOperatorNames
  // Four hex digits for each sign, as the feff in front announces UTF-16: 'हि' gives 0939093f. A
  // sign beyond U+FFFF would lose its second half here.
  const code = [...text].map(sign => sign.charCodeAt(0).toString(16).padStart(4, '0')).join('')
  if (text) {
    const properties = `<</ActualText <feff${code}>>>`
    page.pushOperators(PDFOperator.of(begin, [PDFName.of('Span'), properties]))
  }
  page.drawText(letters, { x, y, size: 10 })
  if (text) page.pushOperators(PDFOperator.of(end))
}

it('reads letters as the file says, and its hidden signs as none', async () => {
  const change = ([page]: readonly PDFPage[], document: PDFDocument) => {
    // Courier gives every letter the same width, 6 units at size 10, on which the places below
    // rely.
    page!.setFont(document.embedStandardFont(StandardFonts.Courier))
    // Two letters stand for one syllable. They end at 72 + 2 * 6 = 84, where the "c" begins, so no
    // space may come between.
    draw(page!, 'ab', 72, 700, 'हि')
    draw(page!, 'c', 84, 700)
    // Five letters end at 72 + 30 = 102. The blank that stands for a soft hyphen and "ord" both
    // begin there, and the word has to come out whole.
    draw(page!, 'extra', 72, 600)
    draw(page!, ' ', 102, 600, '\u00ad')
    draw(page!, 'ord', 102, 600)
    // Also meant as a soft hyphen, but drawn as a visible one: the expected text keeps it.
    draw(page!, '-', 72, 500, '\u00ad')
  }
  await openPdf(await makePdf({ pages: [{}], change }))
  // The library adds this element after the text has been laid out; before that, the layer may be
  // incomplete.
  await appears('.textLayer .endOfContent')
  const text = findAll('.textLayer').map(({ textContent }) => textContent)
  // The three lines run together, as textContent has no sign for a line break.
  expect(text).toEqual(['हिcextraord-'])
})

/** What the letters mean in the file's font. Small ones are 6 units wide, and capital ones have no width. */
const meanings: Readonly<Record<string, string>> = {
  a: 'لا',
  m: 'م',
  n: 'ن',
  t: 'ท',
  k: 'ก',
  I: 'ِ',
  O: 'ํ',
  J: '\u200c',
}

// Each case gives its name, the text operators and the expected text. Td counts from the start of
// the last line, not from the end of the letters. In "a letter that is drawn later", "t t" covers
// 0 to 18, the next "t" stands at 24, and -6 puts the "k" at 18, into the gap between them.
it.each([
  ['several letters in one sign', '(ma) Tj', 'لام'],
  ['what parts the letters of a word', '(nJm) Tj', 'م\u200cن'],
  ['a mark with the letter behind it', '(n ) Tj -3 0 Td (I) Tj 15 0 Td (m) Tj', 'مِ ن'],
  ['a letter that is drawn later', '(t t) Tj 24 0 Td (t) Tj -6 0 Td (k) Tj', 'ท ทกท'],
  [
    'a mark that is drawn apart from its letter',
    '(t) Tj /Span <</ActualText <feff0e33>>> BDC 6.1 0 Td (Oa) Tj EMC 6 0 Td (t) Tj',
    'ทำท',
  ],
  [
    'a line that lies askew, with words of different scales',
    '80 Tz 1 0.05 -0.05 1 72 700 Tm (tk) Tj 120 Tz 1 0.05 -0.05 1 86 700.7 Tm (kt) Tj',
    'ทก กท',
  ],
])('reads %s', async (_, letters, text) => {
  const hex = (sign: string) => sign.charCodeAt(0).toString(16).padStart(4, '0')
  const change = ([page]: readonly PDFPage[], { context }: PDFDocument) => {
    // One line of the map for each letter: a one-byte code, then its meaning in UTF-16. The "a"
    // becomes <61> <06440627>, one code for two letters.
    const entries = Object.entries(meanings).map(
      ([letter, meant]) => `<${hex(letter).slice(2)}> <${[...meant].map(hex).join('')}>`,
    )
    const map = `begincmap 1 begincodespacerange <00> <ff> endcodespacerange ${entries.length} beginbfchar ${entries.join(' ')} endbfchar endcmap`
    // Widths are in thousandths of the font size: 600 at size 10 makes 6 units. The list starts at
    // code 0, so an index is a code, and 65 to 90 are the capitals.
    const font = context.obj({
      Type: 'Font',
      Subtype: 'Type1',
      BaseFont: 'Courier',
      FirstChar: 0,
      LastChar: 127,
      Widths: Array.from({ length: 128 }, (_, code) => (code > 64 && code < 91 ? 0 : 600)),
      ToUnicode: context.register(context.stream(map)),
    })
    page!.node.setFontDictionary(PDFName.of('F'), context.register(font))
    // Text starts at 72, 700 unless a case sets its own matrix with Tm, as the askew line does.
    const content = `BT /F 10 Tf 72 700 Td ${letters} ET`
    page!.node.addContentStream(context.register(context.stream(content)))
  }
  await openPdf(await makePdf({ pages: [{}], change }))
  await appears('.textLayer .endOfContent')
  expect(findAll('.textLayer').map(({ textContent }) => textContent)).toEqual([text])
})

it('reads the letters of a map for mainland China also with a font for Taiwan', async () => {
  const change = ([page]: readonly PDFPage[], { context }: PDFDocument) => {
    const font = {
      Type: 'Font',
      Subtype: 'CIDFontType0',
      BaseFont: 'MSung-Light',
      CIDSystemInfo: {
        Registry: PDFString.of('Adobe'),
        Ordering: PDFString.of('CNS1'),
        Supplement: 1,
      },
      FontDescriptor: {
        Type: 'FontDescriptor',
        FontName: 'MSung-Light',
        Flags: 6,
        FontBBox: [0, 0, 1000, 1000],
      },
    }
    // The encoding belongs to the GB1 character collection and the font to CNS1, so the character
    // numbers from the one mean other letters in the other.
    const text = {
      Type: 'Font',
      Subtype: 'Type0',
      BaseFont: 'MSung-Light',
      Encoding: 'UniGB-UCS2-H',
      DescendantFonts: [font],
    }
    page!.node.setFontDictionary(PDFName.of('F'), context.register(context.obj(text)))
    // Two bytes a letter, which are its Unicode value: 7d71 is 統 and 4e00 is 一.
    const content = 'BT /F 10 Tf 72 700 Td <7d714e00767c7968> Tj ET'
    page!.node.addContentStream(context.register(context.stream(content)))
  }
  await openPdf(await makePdf({ pages: [{}], change }))
  await appears('.textLayer .endOfContent')
  expect(findAll('.textLayer').map(({ textContent }) => textContent)).toEqual(['統一發票'])
})

it('reads letters that are pictures by the order of their codes', async () => {
  const change = ([page]: readonly PDFPage[], { context }: PDFDocument) => {
    // The same filled box serves for both letters, so their shape tells nothing.
    const letter = context.register(context.stream('500 0 d0 0 0 400 600 re f'))
    // There is no ToUnicode map, and the glyph names hold just the codes 80 and 176, which the
    // text writes as 50 and b0. Widths has 176 - 80 + 1 = 97 entries.
    const font = {
      Type: 'Font',
      Subtype: 'Type3',
      FontMatrix: [0.001, 0, 0, 0.001, 0, 0],
      FontBBox: [0, 0, 500, 600],
      FirstChar: 80,
      LastChar: 176,
      Widths: Array.from({ length: 97 }, () => 500),
      CharProcs: { a80: letter, a176: letter },
      Encoding: { Type: 'Encoding', Differences: [80, 'a80', 81, '.notdef', 176, 'a176'] },
    }
    page!.node.setFontDictionary(PDFName.of('F'), context.register(context.obj(font)))
    page!.node.addContentStream(
      context.register(context.stream('BT /F 10 Tf 72 700 Td <50b0> Tj ET')),
    )
  }
  await openPdf(await makePdf({ pages: [{}], change }))
  await appears('.textLayer .endOfContent')
  expect(findAll('.textLayer').map(({ textContent }) => textContent)).toEqual(['Př'])
})
