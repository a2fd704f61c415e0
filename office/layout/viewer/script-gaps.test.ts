/*
 * Draws real lines and measures them, to check that `hasScriptGaps` widens the places where East
 * Asian letters meet other words. The first test puts the same content into two paragraphs, one
 * without the attribute and one with it, so that the difference in width is the sum of the gaps.
 */
import { expect, it } from 'vitest'
import { documentJson } from '#office/schema/testing/document-of.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import { openText } from './testing/open-text.ts'

it('keeps East Asian letters a quarter of their size apart from other words', async () => {
  const marks = [{ _: 'letter_spacing', value: 3 }, { _: 'underline' }]
  const content = [
    { type: 'text', text: '共3章, Word文', marks },
    { type: 'text', text: 'Excel', marks: [{ _: 'font_size', value: 30 }] },
    { type: 'text', text: '表ＧＨＱ内第Ⅲ章' },
  ]
  const paragraph = (hasScriptGaps: boolean) => ({
    type: 'paragraph',
    attrs: { hasScriptGaps },
    content,
  })
  const view = openText({ doc: documentJson([paragraph(false), paragraph(true)]) })
  await view.nextTick()

  const lines = [
    ...view.content.querySelectorAll('.orli-o-doc-pm-page-content-container .orli-o-doc-pm-line'),
  ]
  expect(lines.map(({ textContent }) => textContent)).toEqual(
    Array(2).fill('共3章,\u00a0Word文Excel表ＧＨＱ内第Ⅲ章'),
  )
  const [without, withGaps] = lines.map(
    line => line.querySelector('[pm-container]')!.getBoundingClientRect().width,
  )
  // Before "3", "章" and "文" in the usual size, before "Excel" in 40 px, and before "表".
  const gaps = 3 * 3.67 + 10 + 3.67
  // The sum is 11.01 + 10 + 3.67 = 24.68 px, and a precision of 0 lets the measured one be off by
  // less than half a px.
  expect(withGaps! - without!).toBeCloseTo(gaps, 0)
  // The range stored for the line has to count the gaps too, or it would disagree with what is
  // drawn.
  const [from, to] = new PmElement(lines[1]!).getData('inline_range')!
  expect(withGaps).toBeCloseTo(to - from, 0)
})

it('does so in footnotes', async () => {
  const content = [{ type: 'text', text: '第3章' }]
  const footnotes = [{ at: 3, id: '1' }]
  const view = openText({
    doc: documentJson([
      { type: 'paragraph', attrs: { footnotes }, content },
      { type: 'paragraph', attrs: { footnote: '1', hasScriptGaps: true }, content },
    ]),
  })
  await view.nextTick()

  const foot = view.content.querySelector('.orli-o-doc-pm-page-footnotes')!
  // A gap is spacing on the letter before it, so 第 and 3 have one, while 章 ends the text without.
  const spaced = [...foot.querySelectorAll<HTMLElement>('[style*="letter-spacing"]')]
  expect(spaced.map(({ textContent }) => textContent)).toEqual(['第', '3'])
})
