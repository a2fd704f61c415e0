/*
 * Converts small texts and slides, lays them out in a real view and compares the letters of each
 * line by where they stand on the screen. Paragraphs are put together from runs that name their
 * direction or language, and the expected strings read from left to right. So a Hebrew word
 * appears in them with its last letter first. Spaces aren't compared.
 */
import { expect, it } from 'vitest'
import { allScripts } from '#common/text/characters/all-scripts.ts'
import { lettersFromLeft } from '#office/layout/lines/testing/line-view.ts'
import { pagePlugins } from '#office/layout/pagination/testing/paginated-view.ts'
import { openSlides } from '#office/presentation/viewer/testing/open-slides.ts'
import { loadDocument } from '#office/schema/testing/document-of.ts'
import { openView } from '#office/view/testing/test-view.ts'
import { convertBody } from './docx/testing/convert-body.ts'
import { convertDeck, place, shape } from './pptx/testing/convert-deck.ts'

/**
 * Without `xml:space`, spaces at the ends of a run, as in " Word:", could be lost.
 */
const run = (text: string, properties: string) =>
  `<w:r><w:rPr>${properties}</w:rPr><w:t xml:space="preserve">${text}</w:t></w:r>`
/** Runs from left to right, from right to left, and those in Persian */
const L = (text: string) => run(text, '')
const R = (text: string) => run(text, '<w:rtl/>')
/**
 * The language matters for numbers: "10-20" is seen as "20-10" in such a run, but keeps its order
 * in one by `R`.
 */
const P = (text: string) => run(text, '<w:rtl/><w:lang w:bidi="fa-IR"/>')
const tab = '<w:r><w:tab/></w:r>'
const paragraph = (properties: string, runs: string) =>
  `<w:p><w:pPr>${properties}</w:pPr>${runs}</w:p>`

/** The letters of each line from left to right, without spaces. Browsers turn brackets that run to the left. */
function seen(body: string, settings?: string): string[] {
  // Only undefined leaves the settings out; an empty string is passed on.
  const { content } = convertBody(body, settings === undefined ? {} : { settings })
  const view = openView({
    doc: loadDocument(content.data),
    plugins: pagePlugins,
    pluginConfigs: { line_breaker: { scripts: { rules: allScripts } } },
  })
  view.flush()
  const lines = Array.from(view.content.querySelectorAll('.orli-o-doc-pm-line'), line =>
    lettersFromLeft(line)
      .map(({ letter }) => letter)
      .join(''),
  )
  // The lines are strings by now, so nothing reads the view after it is gone.
  view.destroy()
  return lines.filter(line => line !== '')
}

// Each row has what is seen, then the runs in the order they are written. In "אב 3.5% 10-20" the
// word stands at the right, 3.5% to its left and 10-20 at the far left, while each number keeps
// its own order. Editors may draw these strings in another order than they are stored.
it.each([
  ['C#Word:', L('C#') + L(' Word:')],
  ['.find', L('.find')],
  ['getKey()', L('getKey()')],
  ['-1', L('-1')],
  [':Word', L('Word') + R(':')],
  ['b,a', L('a') + R(', ') + L('b')],
  ['ba', L('a') + R(' ') + L('b')],
  ['3Python', L('Python') + R(' 3')],
  ['10-203.5%בא', R('אב 3.5% 10-20')],
  ['1-', R('-1')],
  ['דג)GUI(בא', R('אב (') + L('GUI') + R(') גד')],
  ['דגבא.', L('אב גד.')],
  // Words that touch, and numbers behind them
  ['C#312בא', R('אב12') + L('C#3')],
  ['b.a.', L('a.') + tab + L('b.')],
  ['20-10', P('10-20')],
  ['3.52020/05/12لاس', P('سال 12/05/2020 3.5')],
  ['12/05/2020בא', R('אב 12/05/2020')],
])('puts signs in order by the direction of their run, from right to left: %s', (shown, runs) => {
  // The list of one also demands that everything fits on a single line.
  expect(seen(paragraph('<w:bidi/>', runs))).toEqual([shown])
})

// None of these paragraphs has `w:bidi`, so runs follow each other to the right, and only the
// inside of an `R` run is turned: "אב 1." between a and b gives ".1בא".
it.each([
  ['!בא', '', R('אב!')],
  [':نتم', '<w:jc w:val="right"/>', R('متن:')],
  ['a.1באb', '', L('a ') + R('אב 1.') + L(' b')],
  // Brackets don't go with what is between them.
  ['(באWord.)', '', R('אב (') + L('Word') + R(').')],
])(
  'puts signs in order by the direction of their run, from left to right: %s',
  (shown, properties, runs) => {
    expect(seen(paragraph(properties, runs))).toEqual([shown])
  },
)

it('has what stands beside an equation go on in the direction of the paragraph', () => {
  const equation = '<m:oMath><m:r><m:t>x</m:t></m:r></m:oMath>'
  const [line] = seen(paragraph('<w:bidi/>', `${R('אב ')}${equation}${L(' - ')}${R('גד')}`))
  // Direction marks show nothing, so they are taken out before the comparison.
  expect(line!.replace(/[\u200e\u200f]/g, '')).toBe('דג-xבא')
})

it('has each line of an equation run to the right', () => {
  const run = (inside: string) => `<m:r>${inside}</m:r>`
  const half = `<m:f><m:num>${run('<m:t>1</m:t>')}</m:num><m:den>${run('<m:t>2</m:t>')}</m:den></m:f>`
  // The break within the equation makes the second line, which begins anew at "b≤".
  const equation = `<m:oMath>${run('<m:t>a≤</m:t>')}${half}${run('<w:br/><m:t>b≤</m:t>')}${half}</m:oMath>`
  const lines = seen(paragraph('<w:bidi/>', `${R('אב ')}${equation}`))
  // The half is drawn, and there as text, too.
  const shown = lines.map(line => line.replace(/[\u200e\u200f]/g, ''))
  // "121/2" is the drawn 1 and 2, followed by the text 1/2.
  expect(shown).toEqual(['a≤121/2בא', 'b≤121/2'])
})

it('keeps the order where lines end within a run', () => {
  // The indent of 7600 twentieths of a point, 380 pt, narrows the line so that the words have to
  // wrap.
  const [words, indent] = ['alpha (beta, gamma) delta.', '<w:ind w:left="7600"/>']
  const lines = seen(paragraph(`<w:bidi/>${indent}`, R('אב ') + L(words)))
  // On a single line the next check would say nothing about line ends.
  expect(lines.length).toBeGreaterThan(1)
  // The Hebrew word begins the paragraph, so it ends the first line as seen from the left. The
  // words after "beta," follow on later lines.
  expect(lines.join('')).toBe('alpha(beta,באgamma)delta.')
})

const equation = '<m:oMath><m:r><m:t>x=-1</m:t></m:r></m:oMath>'

// The language gives a run its direction unless its letters speak against it: "Word." in Hebrew
// stays as it is, and Hebrew letters under "en-US" follow their paragraph.
it('puts the signs of slides in order by the language of their run', async () => {
  const run = (language: string, text: string) =>
    `<a:r><a:rPr lang="${language}"/><a:t>${text}</a:t></a:r>`
  const lines = [
    `<a:p>${run('he-IL', '1. אב')}</a:p>`,
    `<a:p><a:pPr rtl="1"/>${run('en-US', 'C#')}${run('he-IL', ', ')}${run('en-US', '.NET')}</a:p>`,
    // Programs that write slides name one language for all texts.
    `<a:p><a:pPr rtl="1"/>${run('en-US', 'אב 1.')}</a:p>`,
    `<a:p>${run('he-IL', 'Word.')}</a:p>`,
    `<a:p><a:pPr rtl="1"/><a14:m>${equation}</a14:m>${run('he-IL', ' אב')}</a:p>`,
  ]
  const { document } = convertDeck({
    slides: [shape(place(0, 0, 400, 300), lines.join(''))],
    parts: { 'docProps/app.xml': '<Properties/>' },
  })
  const { slides } = await openSlides({
    doc: document,
    pluginConfigs: { line_breaker: { scripts: { rules: allScripts } } },
  })
  const drawn = slides[0]!.querySelectorAll('.orli-o-doc-pm-line')
  const shown = Array.from(drawn, line => {
    const letters = lettersFromLeft(line).map(({ letter }) => letter)
    // Takes out all invisible format characters, direction marks among them.
    return letters.join('').replace(/\p{Cf}/gu, '')
  })
  // The hyphen of the equation is expected as a true minus sign.
  expect(shown).toEqual(['בא.1', '.NET,C#', '.1בא', 'Word.', 'באx=−1'])
})

it('goes by the letters alone where online editors wrote a text', () => {
  // By letters alone, a sign at the end of the text takes the direction of the paragraph, so "#"
  // goes to the left of "C" although its run is one from left to right.
  expect(seen(paragraph('<w:bidi/>', L('C#')), '')).toEqual(['#C'])
})
