import { expect, it } from 'vitest'
import { itInTestFonts } from '#common/testing/in-test-fonts.ts'
import { allScripts } from '#common/text/characters/all-scripts.ts'
import type { TextItem } from '#common/text/lines/inline-items.ts'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import type { EditorView } from '#office/view/core/view/editor-view.ts'
import { openView, replaceText } from '#office/view/testing/test-view.ts'
import {
  dataOf,
  lettersFromLeft,
  linePlugins,
  linesDocument,
  linesOf,
  text,
} from './testing/line-view.ts'

function drawParagraph(attrs: AttrValues, ...content: readonly NodeJson[]): EditorView {
  const roman = { format: 'lowerRoman', text: '%1.', start: 38 }
  const listMap = {
    numbers: { type: 'ol' },
    roman: { type: 'ol', configs: [roman] },
    romanAtStart: { type: 'ol', configs: [{ ...roman, align: 'start' }] },
  }
  const doc = linesDocument([{ type: 'paragraph', attrs, content }], { listMap })
  const pluginConfigs = { line_breaker: { scripts: { rules: allScripts } } }
  const view = openView({ doc, plugins: linePlugins, pluginConfigs })
  view.flush()
  return view
}

/** The texts of the lines, with ordinary spaces. */
const textsOf = (view: EditorView) =>
  linesOf(view).map(line => line.textContent.replaceAll('\u00a0', ' '))

/** px; a line takes two words of this width */
const narrow = { indentRight: 500 }
const tab: NodeJson = { type: 'tab' }

itInTestFonts('cuts a text where its lines end', () => {
  const view = drawParagraph(narrow, text('several words that need more lines'))
  expect(textsOf(view)).toEqual(['several words ', 'that need more ', 'lines'])
  const pieces = [...view.content.querySelectorAll('[data-orli-inline-wrapper]')]
  const items = pieces.map(piece => (dataOf(piece, 'line_breaker:inline_item') as TextItem).text)
  expect(items).toEqual(textsOf(view))
  const placesOf = (elements: Element[]) =>
    elements.map(element => ['pm-offset', 'pm-size'].map(name => element.getAttribute(name)))
  expect(placesOf(linesOf(view))).toEqual([
    ['0', '14'],
    ['14', '15'],
    ['29', '5'],
  ])
  expect(placesOf(pieces)).toEqual([
    ['0', '14'],
    ['0', '15'],
    ['0', '5'],
  ])
})

it('draws a hyphen where a line ends in one that is soft', () => {
  const content = [text('several tea\u00adcups')]
  const doc = linesDocument([{ type: 'paragraph', attrs: narrow, content }])
  const pluginConfigs = { line_breaker: { scripts: { rules: allScripts } } }
  const view = openView({ doc, plugins: linePlugins, pluginConfigs })
  view.flush()
  const marks = linesOf(view).map(line => {
    const inner = line.querySelector('.orli-o-doc-pm-text')!
    return getComputedStyle(inner, '::after').content
  })
  expect(marks).toEqual(['"-"', 'none'])
})

it('breaks a paragraph anew when its text changes', () => {
  const view = drawParagraph(narrow, text('several words that need more lines'))
  // The area and the paragraph start before the text.
  replaceText(view, 10, 31, '')
  view.flush()
  expect(textsOf(view)).toEqual(['several lines'])
})

it('gives an empty paragraph one line, as high as its text would be', () => {
  const view = drawParagraph({ textMarks: [{ _: 'font_size', value: 30 }], lineHeight: 2 })
  const [line, ...others] = linesOf(view)
  expect(others).toEqual([])
  expect(line!.querySelector('br')).not.toBeNull()
  // 40 px in a line height of 2.4
  expect(line!.offsetHeight).toBe(96)
})

it('draws each line where it was measured', () => {
  const prose = 'Words in a row, and a few more of them, until there are two lines to look at.'
  for (const textAlign of ['left', 'right', 'center']) {
    const view = drawParagraph({ textAlign, indentFirst: 40, indentRight: 250 }, text(prose))
    const { left } = view.content.getBoundingClientRect()
    expect(linesOf(view)).toHaveLength(2)
    for (const line of linesOf(view)) {
      const [from, to] = dataOf(line, 'inline_range')!
      const box = line.querySelector('[pm-container]')!.getBoundingClientRect()
      expect([box.left - left - from, box.right - left - to].map(Math.round).map(Math.abs)).toEqual(
        [0, 0],
      )
    }
  }
})

itInTestFonts('lets the spaces at a line end hang, so that its text reaches the margin', () => {
  const underline = { _: 'underline' }
  const rightEdges = (textAlign: string, ...content: readonly NodeJson[]) => {
    const view = drawParagraph({ ...narrow, textAlign }, ...content)
    const { left } = view.content.getBoundingClientRect()
    return linesOf(view).map(line => {
      const box = line.querySelector('[pm-container]')!.getBoundingClientRect()
      expect(dataOf(line, 'inline_range')![1] + left).toBeCloseTo(box.right, 0)
      return Math.round(box.right - left)
    })
  }
  const words = text('several words  that need more ')
  expect(rightEdges('right', words)).toEqual([100, 100])
  expect(rightEdges('right', text('a  '), text('   ', { _: 'strong' }))).toEqual([100])
  // Underlined, they are a blank to be filled in.
  expect(rightEdges('left', text('a'))).not.toEqual(
    rightEdges('left', text('a'), text('   ', underline)),
  )
  const inParts = [text('a', underline), text('  ', underline), text(' ', underline)]
  expect(rightEdges('left', ...inParts)).toEqual(rightEdges('left', text('a   ', underline)))
  const wide = drawParagraph({ ...narrow, textAlign: 'right' }, text('\u3000'.repeat(3), underline))
  const blank = wide.content.querySelector('u')!.getBoundingClientRect()
  expect(blank.right - wide.content.getBoundingClientRect().left).toBeCloseTo(100, 0)

  const [tooLong] = linesOf(drawParagraph(narrow, text('a'), text(' '.repeat(200), underline)))
  expect(tooLong!.querySelector<HTMLElement>('[style*="clip-path"]')?.offsetWidth).toBe(100)

  const justified = drawParagraph({ ...narrow, textAlign: 'justify' }, words)
  const range = document.createRange()
  const first = linesOf(justified)[0]!.querySelector('.orli-o-doc-pm-text')!.firstChild!
  range.setStart(first, 0)
  range.setEnd(first, 'several words'.length)
  const { left } = justified.content.getBoundingClientRect()
  expect(range.getBoundingClientRect().right - left).toBeCloseTo(100, 0)
})

it('stretches the lines of a justified paragraph, except the last and those before a break', () => {
  const view = drawParagraph(
    { ...narrow, textAlign: 'justify' },
    text('several words here'),
    { type: 'hard_break' },
    text('and one'),
  )
  const lines = linesOf(view)
  const stretches = (line: Element) => getComputedStyle(line).textAlignLast === 'justify'
  expect(lines.map(stretches)).toEqual([true, false, false])
  // Lines of the text in a shape
  expect(stretches(lines[0]!.appendChild(lines[1]!.cloneNode() as Element))).toBe(false)
})

it.each([
  ['ltr', 'a b c', 'behind it stand many more words than go into one line'],
  ['rtl', 'א ב ג', 'מאחוריו עומדות מילים רבות יותר ממה שנכנס לשורה אחת'],
  ['rtl', 'א ב ג', 'מאחוריו\u00a0עומדות מילים\u00a0רבות יותר ממה שנכנס לשורה אחת'],
])(
  'stretches only what follows the last tab of a justified line, %s',
  (direction, first, words) => {
    const edgesIn = (textAlign: string) => {
      const attrs = { indentRight: 300, textAlign, direction }
      const view = drawParagraph(attrs, text(first), tab, text(words))
      const [before, behind] = linesOf(view)[0]!.querySelectorAll('.orli-o-doc-pm-text')
      const range = document.createRange()
      range.setStart(behind!.firstChild!, 0)
      range.setEnd(behind!.firstChild!, behind!.textContent.trimEnd().length)
      const edges = [before!, range].map(part => part.getBoundingClientRect())
      const from = view.content.getBoundingClientRect().left
      return edges.map(({ left, right }) =>
        Math.round(direction === 'ltr' ? right - from : 300 + from - left),
      )
    }
    const [before, end] = edgesIn(direction === 'ltr' ? 'left' : 'right')
    const stretched = edgesIn('justify')
    expect(stretched).toEqual([before, 300])
    expect(end).toBeLessThan(300)
  },
)

it.each([
  ['marker', { listId: 'numbers' }, []],
  ['tab', {}, [tab]],
])('keeps the first Chinese letter of a stretched line at the %s before it', (_, attrs, before) => {
  const placesOf = (textAlign: string) => {
    const view = drawParagraph(
      { ...attrs, indentRight: 305, textAlign },
      ...before,
      text('字'.repeat(80)),
    )
    const letters = lettersFromLeft(linesOf(view)[0]!).filter(({ letter }) => letter === '字')
    return letters.map(({ left }) => left)
  }
  const [plain, stretched] = [placesOf('left'), placesOf('justify')]
  expect(stretched[0]).toBeCloseTo(plain[0]!, 1)
  const gaps = stretched.slice(1).map((left, index) => left - stretched[index]!)
  expect(Math.min(...gaps)).toBeGreaterThan(plain[1]! - plain[0]!)
  expect(Math.max(...gaps) - Math.min(...gaps)).toBeLessThan(0.2)
})

itInTestFonts('fills tabs up to their stops, and never beyond the line', () => {
  const tabStops = [{ pos: 200, type: 'right', leader: 'dot' }]
  const view = drawParagraph({ tabStops }, text('Preface'), tab, text('7'))
  const endOf = (drawn: typeof view) => {
    const line = linesOf(drawn)[0]!.querySelector('[pm-container]')!.getBoundingClientRect()
    return line.right - drawn.content.getBoundingClientRect().left
  }
  expect(endOf(view)).toBeCloseTo(200, 0)
  expect(textsOf(view)[0]).toMatch(/^Preface *\.{30,} 7$/)

  // In contents the numbers stand where no other text does.
  const atEnd = { tabStops: [{ pos: 500, type: 'right', leader: 'dot' }], indentRight: 300 }
  expect(endOf(drawParagraph(atEnd, text('Preface'), tab, text('7')))).toBeCloseTo(500, 0)

  const endless = drawParagraph({ tabStops: [{ pos: 1e9, type: 'left', leader: 'dot' }] }, tab)
  expect(textsOf(endless)[0]!.length).toBeLessThan(300)
})

it('puts the number of a list item before its first line', () => {
  const view = drawParagraph(
    { ...narrow, listId: 'numbers' },
    text('several words that need more lines'),
  )
  const [first, second] = linesOf(view)
  expect(first!.textContent).toMatch(/^1\.several/)
  expect(dataOf(first!, 'line_content_range')).toEqual([0, 100])
  expect(dataOf(first!, 'inline_range')![0]).toBe(0)
  expect(dataOf(first!, 'inline_content_range')![0]).toBe(30)
  expect(dataOf(second!, 'line_content_range')).toEqual([30, 100])
  const list = view.getPlugin('list')!
  const paragraph = view.doc.child(0).child(0)
  expect(list.getListItemWidth(paragraph) + list.getListItemPadding(paragraph)).toBe(30)
})

it.each([
  ['roman', false],
  ['romanAtStart', true],
])('begins a long marker where its line does in the list "%s": %s', (listId, expected) => {
  const [line] = linesOf(drawParagraph({ listId }, text('word')))
  const marker = document.createRange()
  marker.selectNodeContents(line!.querySelector('.orli-o-doc-pm-list-item')!)
  const { left } = marker.getBoundingClientRect()
  expect(left >= line!.getBoundingClientRect().left).toBe(expected)
})

it('leaves paragraphs whole for the clipboard', () => {
  const view = drawParagraph(narrow, text('several words that need more lines'))
  const draw = view.getPlugin('draw')!
  const copy = draw.renderNode(view.doc.child(0).child(0), { target: 'clipboard' })
  expect(copy.textContent).toBe('several words that need more lines')
  expect(copy.querySelector('.orli-o-doc-pm-line')).toBeNull()
})

it.each([
  ['right', 'שלום, world.', true],
  // A quoted word doesn't turn the sentence around.
  ['left', 'שלום, world.', false],
  ['right', 'Hello, עולם.', false],
])('at the %s reads "%s" from right to left: %s', (textAlign, words, expected) => {
  const view = drawParagraph({ textAlign }, text(words))
  const [line] = linesOf(view)
  const walker = document.createTreeWalker(line!, NodeFilter.SHOW_TEXT)
  const placeOf = (node: Node, at: number) => {
    const range = document.createRange()
    range.setStart(node, at)
    range.setEnd(node, at + 1)
    return range.getBoundingClientRect().left
  }
  const places: number[] = []
  for (let node = walker.nextNode(); node; node = walker.nextNode()) {
    for (let at = 0; at < node.textContent!.length; at++) places.push(placeOf(node, at))
  }
  expect(places.at(-1)! < places[0]!).toBe(expected)
})
