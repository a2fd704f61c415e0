import { expect, it, onTestFinished } from 'vitest'
import { exampleDocument } from '#office/schema/testing/example-document.ts'
import './document-entry.ts'

const paragraph = (text: string) => ({ type: 'paragraph', content: [{ type: 'text', text }] })

async function numbersOf(attrs: Readonly<Record<string, unknown>>): Promise<string> {
  const blocks = [
    paragraph('a'),
    paragraph('words '.repeat(40)),
    { type: 'page_break' },
    { ...paragraph('unnumbered'), attrs: { skipsLineNumbers: true } },
    paragraph('b'),
    paragraph('c'),
  ]
  const content = exampleDocument.content!.map(part =>
    part.type === 'edit_area' ? { ...part, attrs, content: blocks } : part,
  )
  const view = globalThis.Vellumra.createDocEngine({
    place: document.body,
    doc: { ...exampleDocument, content },
  })
  onTestFinished(() => {
    view.destroy()
    view.wrapper.remove()
  })
  await view.nextTick()
  const lines = view.content.querySelectorAll<HTMLElement>('[data-line-number]')
  return Array.from(lines, line => line.dataset.lineNumber!).join(' ')
}

it('numbers lines anew on each page, or on over all', async () => {
  expect(await numbersOf({ lineNumberStep: 1 })).toMatch(/^1 2 .*\d 1 2$/)
  expect(await numbersOf({ lineNumberStep: 1, lineNumbersGoOn: true })).toMatch(/^1 2 3 4 5 6/)
  expect(await numbersOf({ lineNumberStep: 2 })).toMatch(/^2 4 .*2$/)
  expect(await numbersOf({})).toBe('')
})
