/*
 * Opens documents with line numbers and reads the numbers back from the `data-line-number`
 * attributes of their lines. The settings are attributes of the edit area, so the tests pass these
 * with the blocks and wait a tick for the pages to be made. Checked are the count over pages, also
 * after a change and at rest, and the font and height of the numbers.
 */
import { expect, it } from 'vitest'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { exampleDocument } from '#office/schema/testing/example-document.ts'
import type { EditorView } from '#office/view/core/view/editor-view.ts'
import { openText } from './testing/open-text.ts'

const paragraph = (text: string) => ({ type: 'paragraph', content: [{ type: 'text', text }] })

type Attrs = Readonly<Record<string, unknown>>

/**
 * Only the edit area is replaced. The other parts of the example stay, among them the styles that
 * the font of the numbers is taken from.
 */
function documentOf(attrs: Attrs, blocks: readonly NodeJson[]): NodeJson {
  const content = exampleDocument.content!.map(part =>
    part.type === 'edit_area' ? { ...part, attrs, content: blocks } : part,
  )
  return { ...exampleDocument, content }
}

async function openView(doc: NodeJson, pluginConfigs = {}): Promise<EditorView> {
  const view = openText({ doc, pluginConfigs })
  await view.nextTick()
  return view
}

/**
 * Lines without a number of their own, such as every other one at a step of 2, are not in the
 * list.
 */
const numberedLinesOf = (view: EditorView): HTMLElement[] => [
  ...view.content.querySelectorAll<HTMLElement>('[data-line-number]'),
]

async function numberedLines(attrs: Attrs, blocks: readonly NodeJson[]): Promise<HTMLElement[]> {
  return numberedLinesOf(await openView(documentOf(attrs, blocks)))
}

async function numbersOf(attrs: Attrs): Promise<string> {
  // The long paragraph fills several lines of the first page. On the second, the one that skips
  // numbers must not be counted, so "b" comes first there.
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
  // The second page starts again: "b" is 1 and "c" is 2.
  expect(await numbersOf({ lineNumberStep: 1 })).toMatch(/^1 2 .*\d 1 2$/)
  expect(await numbersOf({ lineNumberStep: 1, lineNumbersGoOn: true })).toMatch(/^1 2 3 4 5 6/)
  expect(await numbersOf({ lineNumberStep: 2 })).toMatch(/^2 4 .*2$/)
  // Without a step the plugin writes nothing.
  expect(await numbersOf({})).toBe('')
})

it('numbers the pages that are left when others go', async () => {
  const attrs = { lineNumberStep: 1, lineNumbersGoOn: true }
  const pageBreak = { type: 'page_break' }
  const pages = [paragraph('a'), pageBreak, paragraph('b'), pageBreak, paragraph('c')]
  const view = await openView(documentOf(attrs, pages))
  // "b" moves to the first page, which then has two lines instead of one, and the third page goes.
  // "c" has to be 2 + 1 = 3; with the old count of the first page it would be 2.
  const shorter = documentOf(attrs, [paragraph('a'), paragraph('b'), pageBreak, paragraph('c')])
  view.setState(view.schema.nodeFromJSON(shorter) as RootNode)
  await view.nextTick()
  const before = numberedLinesOf(view).map(line => line.dataset.lineNumber)
  // A view that never had the longer document gives the numbers to expect.
  const fresh = numberedLinesOf(await openView(shorter)).map(line => line.dataset.lineNumber)
  expect(before).toEqual(fresh)
})

it('counts the lines of pages at rest', async () => {
  const attrs = { lineNumberStep: 1, lineNumbersGoOn: true }
  const blocks = Array.from({ length: 400 }, () => paragraph('a'))
  // With a maximum of 0, pages are put to rest, where paragraphs have no line elements to count
  // and the recorded line count is taken.
  const view = await openView(documentOf(attrs, blocks), { resting_pages: { maximum: 0 } })
  const paginator = view.getPlugin('paginator')!
  const context = paginator.createPaginateContext(view.doc)
  // Has every page counted again. Each paragraph is one line, so the last number is 400 only if no
  // page was counted short.
  context.setPagesAllDirty()
  paginator.getPaginator().paginate(context)
  expect(numberedLinesOf(view).at(-1)!.dataset.lineNumber).toBe('400')
})

it('writes numbers in the font of the usual paragraph', async () => {
  const other = { _: 'font_family', value: 'Courier New' }
  const text = { type: 'text', text: 'a', marks: [other] }
  const [line] = await numberedLines({ lineNumberStep: 1 }, [
    { type: 'paragraph', content: [text] },
  ])
  // The number is the line's `::before`, which would inherit Courier New if the plugin didn't set
  // a font for it.
  expect(getComputedStyle(line!, '::before').fontFamily).toMatch(/^Calibri/)
})

it('stands beside the letters of a line with much room below them', async () => {
  const lineBox = { height: 60, baseline: 20 }
  const [line] = await numberedLines({ lineNumberStep: 1 }, [
    { ...paragraph('a'), attrs: { lineBox } },
  ])
  const { marginTop, fontSize } = getComputedStyle(line!, '::before')
  // The margin follows the baseline at 20 and not the height of 60: numbers of 16px would need
  // 14.4px, as 0.35 × 16 is 5.6.
  expect(Number.parseFloat(marginTop) + 0.35 * Number.parseFloat(fontSize)).toBeCloseTo(20, 1)
})
