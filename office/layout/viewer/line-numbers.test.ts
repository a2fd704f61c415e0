import { expect, it, onTestFinished } from 'vitest'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { exampleDocument } from '#office/schema/testing/example-document.ts'
import './document-entry.ts'

const paragraph = (text: string) => ({ type: 'paragraph', content: [{ type: 'text', text }] })

async function numberedLines(
  attrs: Readonly<Record<string, unknown>>,
  blocks: readonly NodeJson[],
): Promise<HTMLElement[]> {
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
  return [...view.content.querySelectorAll<HTMLElement>('[data-line-number]')]
}

async function numbersOf(attrs: Readonly<Record<string, unknown>>): Promise<string> {
  const lines = await numberedLines(attrs, [
    paragraph('a'),
    paragraph('words '.repeat(40)),
    { type: 'page_break' },
    { ...paragraph('unnumbered'), attrs: { skipsLineNumbers: true } },
    paragraph('b'),
    paragraph('c'),
  ])
  return lines.map(line => line.dataset.lineNumber!).join(' ')
}

it('numbers lines anew on each page, or on over all', async () => {
  expect(await numbersOf({ lineNumberStep: 1 })).toMatch(/^1 2 .*\d 1 2$/)
  expect(await numbersOf({ lineNumberStep: 1, lineNumbersGoOn: true })).toMatch(/^1 2 3 4 5 6/)
  expect(await numbersOf({ lineNumberStep: 2 })).toMatch(/^2 4 .*2$/)
  expect(await numbersOf({})).toBe('')
})

it('writes numbers in the font of the usual paragraph', async () => {
  const other = { _: 'font_family', value: 'Courier New' }
  const text = { type: 'text', text: 'a', marks: [other] }
  const [line] = await numberedLines({ lineNumberStep: 1 }, [
    { type: 'paragraph', content: [text] },
  ])
  expect(getComputedStyle(line!, '::before').fontFamily).toMatch(/^Calibri/)
})

it('stands beside the letters of a line with much room below them', async () => {
  const lineBox = { height: 60, baseline: 20 }
  const [line] = await numberedLines({ lineNumberStep: 1 }, [
    { ...paragraph('a'), attrs: { lineBox } },
  ])
  const { marginTop, fontSize } = getComputedStyle(line!, '::before')
  expect(Number.parseFloat(marginTop) + 0.35 * Number.parseFloat(fontSize)).toBeCloseTo(20, 1)
})
