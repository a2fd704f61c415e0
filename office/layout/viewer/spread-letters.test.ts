import { expect, it, onTestFinished } from 'vitest'
import { documentJson } from '#office/schema/testing/document-of.ts'
import './document-entry.ts'

it('stretches lines between all letters where that is asked for, as Thai has few spaces', async () => {
  const text = 'ที่ประชุมพิจารณาข้อเสนอเรื่องการจัดซื้อรถตู้ '.repeat(8)
  const paragraph = (attrs: object) => ({
    type: 'paragraph',
    attrs: { textAlign: 'justify', ...attrs },
    content: [{ type: 'text', text }],
  })
  const view = globalThis.Vellumra.createDocEngine({
    place: document.body,
    doc: documentJson([paragraph({}), paragraph({ spreadsLetters: true })]),
  })
  onTestFinished(() => {
    view.destroy()
    view.wrapper.remove()
  })
  await view.nextTick()

  const texts = [
    ...view.content.querySelectorAll('.orli-o-doc-pm-page-content-container .orli-o-doc-pm-text'),
  ]
  const half = texts.length / 2
  const widthOfWord = (at: number) => {
    const range = document.createRange()
    const letters = texts[at]!.firstChild!
    range.setStart(letters, 0)
    range.setEnd(letters, 20)
    return range.getBoundingClientRect().width
  }
  expect(widthOfWord(half)).toBeGreaterThan(widthOfWord(0) + 1)
  // Its last line isn't full.
  expect(widthOfWord(texts.length - 1)).toBeCloseTo(widthOfWord(half - 1), 1)
})
