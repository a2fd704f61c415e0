/*
 * Feeds `readPage` a faked page, of which it needs only `getTextContent`, to check which
 * private-use codes become common signs.
 */
import type { PDFPageProxy } from 'pdfjs-dist'
import { expect, it } from 'vitest'
import { readPage } from './page-text.ts'

it('has the marks of lists as signs that every font knows', async () => {
  const pieces = ['\uf0b7', ' ', 'Apples', '\uf0a7 ', 'Pears \uf0b7']
  const items = pieces.map((str, index) => ({
    str,
    dir: 'ltr',
    transform: [12, 0, 0, 12, 100 + 60 * index, 700],
    width: 50,
    height: 12,
    fontName: 'f',
    hasEOL: false,
  }))
  const page: Pick<PDFPageProxy, 'getTextContent'> = {
    getTextContent: async () => ({ items, styles: {}, lang: null }),
  }
  const read = await readPage(page as PDFPageProxy)
  const texts = read.items.map(item => 'str' in item && item.str)
  expect(texts).toEqual(['•', ' ', 'Apples', '▪ ', 'Pears \uf0b7'])
})
