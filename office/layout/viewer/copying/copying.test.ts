/*
 * Opens documents on a real page, selects parts of what is shown and looks at the clipboard data
 * that a copy event leaves behind. Most tests go through `find`, which turns a visible text into a
 * place for the selection, and `copy`, which selects, sends the event and reduces the HTML to its
 * blocks. `copySelected` also controls the clock, which decides whether a copy is done within its
 * event or goes on later. Tests of later copies replace the browser's copy command and clipboard,
 * and collect what a second event gets.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { sendClipboardEvent } from '#common/testing/clipboard-event.ts'
import { lettersFromLeft } from '#office/layout/lines/testing/line-view.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { documentJson } from '#office/schema/testing/document-of.ts'
import { exampleDocument } from '#office/schema/testing/example-document.ts'
import type { PluginConfigs } from '#office/view/core/plugin-host/plugin-configs.ts'
import { footClass } from '../../pagination/footnotes/footnotes.ts'
import { openText } from '../testing/open-text.ts'

const paragraph = (text: string, attrs = {}): NodeJson => ({
  type: 'paragraph',
  attrs,
  content: [{ type: 'text', text }],
})
const cell = (...texts: string[]): NodeJson => ({
  type: 'table_cell',
  content: texts.map(text => paragraph(text)),
})

/**
 * 5 + 60 × 5 + 3 = 308 characters, enough for the page to break the paragraph into several lines.
 */
const longLine = `long ${'word '.repeat(60)}end`
const blocks: readonly NodeJson[] = [
  paragraph(longLine),
  paragraph('after'),
  {
    type: 'table',
    attrs: { colgroup: [{ width: 100 }, { width: 100 }] },
    content: [
      { type: 'table_row', content: [cell('a1'), cell('b1\tb', 'more')] },
      { type: 'table_row', content: [cell('a2'), cell('b2')] },
    ],
  },
  paragraph('below'),
]

async function openDocument(pluginConfigs?: PluginConfigs, content = blocks): Promise<void> {
  const place = document.createElement('div')
  // The pages go into the `div` in the middle, so that selections can begin before the document or
  // end behind it.
  place.innerHTML = '<p>before the pages</p><div></div><p>behind the pages</p>'
  document.body.append(place)
  const view = openText({
    place: place.children[1]!,
    doc: documentJson(content),
    pluginConfigs,
  })
  onTestFinished(() => place.remove())
  await view.nextTick()
}

/** Where the page shows a text, as a place in that text. */
function find(text: string, isEnd: boolean): [node: Node, offset: number] {
  const walker = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT)
  while (walker.nextNode()) {
    const node = walker.currentNode as Text
    // Pages may show spaces as no-break ones. Each is replaced by a single character, so the index
    // still holds in the node. A text that is spread over several nodes isn't found.
    const at = node.data.replaceAll('\u00a0', ' ').indexOf(text)
    if (at >= 0) return [node, at + (isEnd ? text.length : 0)]
  }
  throw new Error(`The page doesn't show "${text}".`)
}

/** On busy machines, too, it takes `ms` from one look at the clock to the next. */
function copySelected(ms = 0): DataTransfer {
  let time = 0
  // With 0, no time ever passes and the copy can finish within its event. With 1000, each look at
  // the clock is a second later than the last, so that even a short copy takes too long.
  const clock = vi.spyOn(performance, 'now').mockImplementation(() => (time += ms))
  const clipboardData = sendClipboardEvent()
  clock.mockRestore()
  return clipboardData
}

function copy(from: string, to: string, ms?: number) {
  getSelection()!.setBaseAndExtent(...find(from, false), ...find(to, true))
  const clipboardData = copySelected(ms)
  const html = new DOMParser().parseFromString(clipboardData.getData('text/html'), 'text/html')
  // Keeps the tags of paragraphs, tables and lists without their attributes, and only the content
  // of all others. So the `tbody` that the parser puts around rows doesn't show up in what is
  // expected.
  const tags = (element: Element): string =>
    [...element.childNodes]
      .map(child => {
        if (!(child instanceof Element)) return child.textContent
        const name = child.localName
        return /^(p|table|tr|td|li|[ou]l)$/.test(name)
          ? `<${name}>${tags(child)}</${name}>`
          : tags(child)
      })
      .join('')
  return { text: clipboardData.getData('text/plain'), html: tags(html.body) }
}

// Across cells, tabs separate the columns in the plain text: "b1" to "a2" begins with a tab for
// the empty first cell, and the cell's own tab and paragraph break become spaces. Within a single
// cell there is no table, and both stay as they are.
it.each([
  ['part of a paragraph, without its lines', 'long', 'end', longLine, longLine],
  ['paragraphs', 'end', 'aft', 'end\naft', '<p>end</p><p>aft</p>'],
  [
    'cells, which keep their columns',
    'b1',
    'a2',
    '\tb1 b more\na2\t',
    '<table><tr><td></td><td><p>b1\tb</p><p>more</p></td></tr><tr><td><p>a2</p></td><td></td></tr></table>',
  ],
  ['what is in one cell', 'b1', 'mo', 'b1\tb\nmo', '<p>b1\tb</p><p>mo</p>'],
  ['up to the end of the text', 'below', 'behind the pages', 'below', '<p>below</p>'],
  ['from its start on', 'before the pages', 'long', 'long', '<p>long</p>'],
])('copies %s', async (_name, from, to, text, html) => {
  await openDocument()
  expect(copy(from, to)).toEqual({ text, html })
})

it('gives other programs headings that are no bolder than here, and tabs with their room', async () => {
  const texts = ['a', 'b'].map(text => ({ type: 'text', text }))
  const heading = {
    type: 'paragraph',
    attrs: { headingId: 'h' },
    content: [texts[0]!, { type: 'tab' }, texts[1]!],
  }
  const view = openText({ doc: documentJson([heading]) })
  const pasted = document.createElement('div')
  document.body.append(pasted)
  onTestFinished(() => pasted.remove())
  await view.nextTick()
  getSelection()!.selectAllChildren(document.body)
  pasted.innerHTML = copySelected().getData('text/html')
  // Browsers make an `h1` bold by themselves, so the markup has to bring its own weight along.
  expect(getComputedStyle(pasted.querySelector('h1')!).fontWeight).toBe('400')
  // `innerText` goes by what is rendered, where plain spaces in a row would shrink to one.
  expect(pasted.innerText).toBe('a    b')
})

it('has signs stand where the pages show them, without any marks in the text', async () => {
  // Without this mark, the "#" would take the direction of the paragraph and move to the left of
  // the "C".
  const marks = [{ _: 'text_direction', value: 'ltr' }]
  const content = [
    { type: 'text', text: 'C#', marks },
    { type: 'text', text: ' אב:' },
  ]
  const attrs = { direction: 'rtl', textAlign: 'right' }
  const view = openText({
    doc: documentJson([{ type: 'paragraph', attrs, content }, paragraph('end')]),
  })
  const pasted = document.createElement('div')
  document.body.append(pasted)
  onTestFinished(() => pasted.remove())
  await view.nextTick()
  // Equality also rules out invisible direction characters in the plain text.
  expect(copy('C#', 'end').text).toBe('C# אב:\nend')
  pasted.innerHTML = copySelected().getData('text/html')
  const letters = lettersFromLeft(pasted.firstElementChild!)
  // Read from the right, "C#" comes first, then the Hebrew letters; the colon ends the line at the
  // far left.
  expect(letters.map(({ letter }) => letter).join('')).toBe(':באC#')
})

it('copies footnotes behind the text that refers to them, or by themselves', async () => {
  const view = openText({
    doc: documentJson([
      paragraph('first¹', { footnotes: [{ at: 5, id: '1' }] }),
      paragraph('¹ a note', { footnote: '1' }),
      paragraph('second'),
      { type: 'page_break' },
      paragraph('third'),
      paragraph('fourth²', { footnotes: [{ at: 6, id: '2' }] }),
      paragraph('² another', { footnote: '2' }),
    ]),
  })
  await view.nextTick()
  // The document has the note before "second", but the copy puts it behind the selected text.
  expect(copy('first', 'second').text).toBe('first¹\nsecond\n¹ a note')
  expect(copy('a note', 'a note').text).toBe('a note')
  // "second" comes between the two in the document, but the page shows it above the note, outside
  // the selection.
  expect(copy('a note', 'third').text).toBe('a note\nthird')

  // A selection may begin and end beside the notes' paragraphs.
  const [first, last] = document.querySelectorAll(`.${footClass}`)
  // Here the ends are the elements around the notes, not texts. The page break gives two pages,
  // and so a first and a last foot.
  getSelection()!.setBaseAndExtent(first!, 0, last!, last!.childNodes.length)
  expect(copySelected().getData('text/plain')).toContain('¹ a note\nthird\nfourth²\n² another')
})

it('leaves out the paragraph that a selection of whole ones ends before', async () => {
  await openDocument()
  getSelection()!.setBaseAndExtent(...find('after', false), ...find('a1', false))
  // The browser itself does have something selected, so a copy that ends at "after" is the
  // plugin's doing.
  expect(getSelection()!.toString()).not.toBe('')
  expect(copySelected().getData('text/plain')).toBe('after')
})

it('copies the whole paragraph after three clicks on one of its lines', async () => {
  await openDocument()
  const [line] = find('long', false)
  getSelection()!.selectAllChildren(line.parentElement!)
  // Makes sure that the paragraph really has several lines: the selection alone holds just one of
  // them.
  expect(getSelection()!.toString().length).toBeLessThan(longLine.length)
  // `detail` is the number of clicks. A sent event selects nothing by itself, so the line was
  // selected before.
  line.parentElement!.dispatchEvent(new MouseEvent('click', { detail: 3, bubbles: true }))
  expect(copySelected().getData('text/plain')).toBe(longLine)
})

it('keeps all paragraphs selected after three clicks, up to the one that the selection ends before', async () => {
  const texts = ['upper', 'middle', 'lower']
  await openDocument(
    undefined,
    texts.map(text => paragraph(text)),
  )
  const [end, offset] = find('lower', false)
  getSelection()!.setBaseAndExtent(...find('upper', false), end, offset)
  // The click lands on "lower", at whose start the selection ends. It must neither shrink the
  // selection to this paragraph nor take it in.
  end.parentElement!.dispatchEvent(new MouseEvent('click', { detail: 3, bubbles: true }))
  expect(copySelected().getData('text/plain')).toBe('upper\nmiddle')
})

it('selects the pages near the view alone when all of a long text is selected, and copies all', async () => {
  const scroller = document.createElement('div')
  scroller.style.cssText = 'height: 500px; overflow: auto; position: relative'
  document.body.append(scroller)
  const texts = Array.from({ length: 400 }, (_, index) => `text ${index}`)
  const view = openText({
    place: scroller,
    doc: documentJson(texts.map(text => paragraph(text))),
    pluginConfigs: {
      whole_selection: { maximum: 0 },
      scroll: { defaultScrollerInfo: { dom: scroller } },
    },
  })
  onTestFinished(() => scroller.remove())
  await view.nextTick()
  const isSelected = (text: string) => getSelection()!.containsNode(find(text, false)[0])
  const copied = () => copySelected().getData('text/plain')

  document.execCommand('selectAll')
  // The start is in view and the end is not; the copy below has all 400 paragraphs nevertheless.
  expect(['text 0', 'text 399'].map(isSelected)).toEqual([true, false])
  expect(copied()).toBe(texts.join('\n'))

  scroller.scrollTop = scroller.scrollHeight
  await expect.poll(() => ['text 0', 'text 399'].map(isSelected)).toEqual([false, true])
  expect(copied()).toBe(texts.join('\n'))

  const line = page.elementLocator(find('text 390', false)[0].parentElement!)
  await userEvent.click(line, { modifiers: ['Shift'] })
  // The click lands somewhere within "text 390", so the last copied line may be cut and is left
  // out. The 390 before it, 0 to 389, have to be complete.
  expect(copied().split('\n').slice(0, -1)).toEqual(texts.slice(0, 390))

  getSelection()!.setBaseAndExtent(...find('text 398', false), ...find('text 398', true))
  // The event comes after the selection has changed, and only with it can the plugins learn that
  // no longer everything is selected.
  await new Promise(resolve =>
    document.addEventListener('selectionchange', resolve, { once: true }),
  )
  expect(copied()).toBe('text 398')
})

it('leaves what is still to come out of what the browser has selected', async () => {
  let isGrowing = true
  await openDocument({ whole_selection: { isGrowing: () => isGrowing } })
  document.execCommand('selectAll')
  const isSelected = (text: string) => getSelection()!.containsNode(find(text, false)[0])
  // The browser's command would go on to the end of the page, but the paragraph behind the pages
  // stays out.
  expect(['below', 'behind the pages'].map(isSelected)).toEqual([true, false])
  const all = copySelected().getData('text/plain')
  expect(all).toContain('below')
  isGrowing = false
  expect(copySelected().getData('text/plain')).toBe(all)
})

it.each([
  ['copies a chart without text beside it', 10, 1, 1],
  ['leaves out a chart that would hold up the page', 400_000, 1, 0],
  ['leaves out charts that would do so together', 1, 80, 0],
])('%s', async (_name, count, charts, copied) => {
  const data = [['', 'a'], ...Array.from({ length: count }, (_, index) => [`${index}`, index])]
  const chart = { type: 'chart', attrs: { data } }
  const view = openText({
    doc: documentJson([{ type: 'paragraph', content: Array(charts).fill(chart) }]),
  })
  await view.nextTick()
  // If the charts weren't ready, the copy would wait for them and its event would end without any
  // data.
  await view.getPlugin('chart')!.prepareCopies()
  getSelection()!.selectAllChildren(document.body)
  const html = copySelected().getData('text/html')
  // For content that is too long, no HTML is set at all: `getData` gives an empty string, `match`
  // null, and the count is 0.
  expect(html.match(/<span[^>]* orlichart/g)?.length ?? 0).toBe(copied)
})

it('goes on with a long copy between other work, and gives all that a short one does', async () => {
  await openDocument()
  const range = ['long', 'below'] as const
  const whole = copy(...range)
  const given: ReturnType<typeof copy>[] = []
  // Stands in for the browser's copy command: it sends another copy event and answers true, as
  // `push` returns the new length.
  vi.spyOn(document, 'execCommand').mockImplementation(() => given.push(copy(...range)) > 0)
  vi.spyOn(navigator.clipboard, 'write').mockImplementation(async ([item]) => {
    await item!.getType('text/plain').catch(() => {})
  })
  onTestFinished(() => void vi.restoreAllMocks())
  // The first event is over before the content is complete, so it carries nothing.
  expect(copy(...range, 1000)).toEqual({ text: '', html: '' })
  await expect.poll(() => given).toEqual([whole])
})

it('leaves a copy alone that is forbidden, or of something else', async () => {
  await openDocument()
  // Both words are found in the paragraph before the pages, so the selection doesn't touch the
  // document.
  expect(copy('before', 'pages').text).toBe('')
  const forbid = (event: Event) => event.preventDefault()
  // The body hears the event before the document, where the plugin listens, so it is already
  // cancelled there.
  document.body.addEventListener('copy', forbid)
  onTestFinished(() => document.body.removeEventListener('copy', forbid))
  expect(copy('after', 'after').text).toBe('')
})

it('waits with what reaches beyond the pages until all of them are there', async () => {
  let finish!: () => void
  let whole: Promise<void> | null = new Promise(resolve => {
    finish = resolve
  })
  await openDocument({ copy: { untilWhole: () => whole } })
  const given: string[] = []
  const give = () => given.push(copySelected().getData('text/plain')) > 0
  vi.spyOn(document, 'execCommand').mockImplementation(give)
  vi.spyOn(navigator.clipboard, 'write').mockImplementation(async ([item]) => {
    await item!.getType('text/plain').catch(() => {})
  })
  onTestFinished(() => void vi.restoreAllMocks())
  // This range ends on a page that is there, so it is copied at once although `whole` is still
  // pending.
  expect(copy('after', 'after').text).toBe('after')
  getSelection()!.setBaseAndExtent(...find('below', false), ...find('behind the pages', true))
  give()
  // With nothing selected any more, the later "below" can only come from the range that was cloned
  // when the copy began.
  getSelection()!.removeAllRanges()
  whole = null
  finish()
  // The empty string is from the first event, which had to wait; "below" is from the second one,
  // sent once the pages are complete.
  await expect.poll(() => given).toEqual(['', 'below'])
})

it('shows footers as selected only where they are what is copied', async () => {
  const view = openText({ doc: exampleDocument })
  await view.nextTick()
  const footer = view.content.querySelector('.orli-o-doc-pm-page-footer-container')!
  const isSeen = async (selected: Element) => {
    getSelection()!.selectAllChildren(selected)
    // Lets the handlers of `selectionchange` run before the color is read.
    await new Promise(resolve => setTimeout(resolve))
    const { backgroundColor } = getComputedStyle(footer.querySelector('p, span')!, '::selection')
    return backgroundColor !== 'rgba(0, 0, 0, 0)'
  }
  const style = document.createElement('style')
  // Gives selected text a visible color everywhere, so a transparent one must come from the view's
  // own styles.
  style.textContent = 'body ::selection { background: yellow }'
  document.head.append(style)
  onTestFinished(() => style.remove())
  expect([await isSeen(document.body), await isSeen(footer)]).toEqual([false, true])
})
