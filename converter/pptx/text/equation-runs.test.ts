/*
 * Converts small decks whose slides hold Office Math and checks the paragraph nodes that come out.
 * The strings at the top build fractions in the text's line or on a line of their own, and
 * `paragraphsOf` wraps them in a slide and returns its paragraphs. A fraction is expected as one
 * node with its letters in `attrs.texts`, while plain runs of an equation become ordinary text
 * nodes with marks.
 */
import { expect, it } from 'vitest'
import type { NodeJson } from '../../document-json.ts'
import { markedSize } from '../../fonts/size-mark.ts'
import { convertDeck, nodesOfType, place, shape } from '../testing/convert-deck.ts'

/**
 * `sz` counts hundredths of a point, so this is 40 pt. The fraction's own `ctrlPr` gets the same
 * look as its letters.
 */
const look = '<a:rPr sz="4000"><a:solidFill><a:srgbClr val="FFEE00"/></a:solidFill></a:rPr>'
const run = (text: string) => `<m:r>${look}<m:t>${text}</m:t></m:r>`
/**
 * The letters are mathematical characters, an italic a and a bold 2, so their slant and weight
 * come from the characters themselves and not from `look`.
 */
const half = `<m:f><m:fPr><m:ctrlPr>${look}</m:ctrlPr></m:fPr><m:num>${run('𝑎')}</m:num><m:den>${run('𝟐')}</m:den></m:f>`
const inLine = `<a14:m><m:oMath>${half}</m:oMath></a14:m>`
const ownLine = (properties = '') =>
  `<a14:m><m:oMathPara>${properties}<m:oMath>${half}</m:oMath></m:oMathPara></a14:m>`

/** As office programs write it, with a picture for those that know no equations. */
function paragraphsOf(text: string, settings = '<a:bodyPr/>'): NodeJson[] {
  const box = place(0, 0, 400, 300)
  // Only the first empty `a:bodyPr` is replaced, so `settings` may also bring a list style that
  // follows it.
  const written = shape(box, text).replace('<a:bodyPr/>', settings)
  const { objects } = convertDeck({
    slides: [
      `<mc:AlternateContent><mc:Choice Requires="a14">${written}</mc:Choice><mc:Fallback>${shape(box, 'picture')}</mc:Fallback></mc:AlternateContent>`,
    ],
  })
  return objects().flatMap(object => nodesOfType(object, 'paragraph'))
}

/**
 * What these tests read of an entry in a drawn equation's `attrs.texts`; `size` is in px.
 */
interface Letter {
  readonly text: string
  readonly size: number
  readonly marks: readonly { readonly _: string; readonly value?: unknown }[]
}

it('draws equations on slides in the colour of their text, as small as that was made to fit', () => {
  const shrunk = '<a:bodyPr><a:normAutofit fontScale="50000"/></a:bodyPr>'
  const [paragraph] = paragraphsOf(`<a:p><a:r><a:t>One </a:t></a:r>${inLine}</a:p>`, shrunk)
  const [before, equation] = paragraph!.content!
  expect(before?.text).toBe('One ')
  expect(equation?.attrs?.text).toBe('a/2')
  expect(equation?.marks).toContainEqual({ _: 'color', value: '#ffee00' })
  // The size expected below: 40 pt at a `fontScale` of 50 % is 20 pt, or 26.67 px, and 0.7 of that
  // is about 18.67 px.
  const letters = equation!.attrs!.texts as Letter[]
  expect(letters.map(({ text }) => text)).toEqual(['a', '2'])
  // A mark whose value is false switches a look off, so it must not count as present.
  const names = letters.map(({ marks }) =>
    marks.filter(one => one.value !== false).map(({ _ }) => _),
  )
  expect(names.map(marks => [marks.includes('em'), marks.includes('strong')])).toEqual([
    [true, false],
    [false, true],
  ])
  // Half of 40 pt, and a fraction in a line is smaller than that.
  for (const { size } of letters) expect(size).toBeCloseTo((20 / 0.75) * 0.7, 1)
})

it('leans words and has bold letters in an equation where these say so, not the line that they are in', () => {
  // The first `>` closes the properties and opens the text: `i="0">is` ends up as `<a:rPr
  // i="0"/><m:t>is`.
  const written = ['i="1" b="1">𝐼', 'i="0">is']
    .map(one => one.replace('>', '/><m:t>'))
    .map(one => `<m:r><a:rPr ${one}</m:t></m:r>`)
  const [paragraph] = paragraphsOf(
    `<a:p><a14:m><m:oMath>${written.join('')}</m:oMath></a14:m></a:p>`,
  )
  // The first run asks for bold, but a letter with a slant of its own overrides both settings, so
  // only `em` is left.
  const looks = paragraph!.content!.map(({ text, marks }) => [
    text,
    marks?.filter(({ _, value }) => /^(?:em|strong)$/.test(_) && value !== false).map(({ _ }) => _),
  ])
  expect(looks).toEqual([
    ['I', ['em']],
    ['is', []],
  ])
})

it('shows the letters that an equation has from a font of signs', () => {
  const sign = '<m:r><a:rPr><a:sym typeface="Symbol"/></a:rPr><m:t>\uf06c</m:t></m:r>'
  const [paragraph] = paragraphsOf(`<a:p><a14:m><m:oMath>${sign}</m:oMath></a14:m></a:p>`)
  expect(paragraph?.content?.[0]?.text).toBe('λ')
})

it('has the names in an equation in the capitals that their slide asks for', () => {
  const name = '<m:r><m:rPr><m:nor/></m:rPr><a:rPr sz="2000" cap="small"/><m:t>Alg</m:t></m:r>'
  const [paragraph] = paragraphsOf(`<a:p><a14:m><m:oMath>${name}</m:oMath></a14:m></a:p>`)
  // Small capitals split the name: A keeps 20 pt, while the lower-case letters become capitals at
  // 16 pt, 0.8 of that.
  const letters = paragraph!.content!.map(({ text, marks }) => [text, markedSize(marks)])
  expect(letters).toEqual([
    ['A', 20],
    ['LG', 16],
  ])
})

it('keeps the font of an equation behind Hebrew words, for which the theme names none', () => {
  const fonts = '<a:latin typeface="Times New Roman"/><a:cs typeface="+mn-cs"/>'
  const settings = `<a:bodyPr/><a:lstStyle><a:lvl1pPr><a:defRPr>${fonts}</a:defRPr></a:lvl1pPr></a:lstStyle>`
  const name = '<m:r><m:rPr><m:nor/></m:rPr><m:t>rate</m:t></m:r>'
  const [paragraph] = paragraphsOf(
    `<a:p><a:r><a:t>שלום </a:t></a:r><a14:m><m:oMath>${name}</m:oMath></a14:m></a:p>`,
    settings,
  )
  // Found by its text, because the Hebrew words before it are nodes of their own.
  const equation = paragraph!.content!.find(({ text }) => text === 'rate')
  expect(equation?.marks).toContainEqual(expect.objectContaining({ value: 'Times New Roman' }))
})

it.each([
  ['in the middle', ownLine(), 'center'],
  ['at the left', ownLine('<m:oMathParaPr><m:jc m:val="left"/></m:oMathParaPr>'), 'left'],
  ['where its text does', `<a:r><a:t>a</a:t></a:r>${ownLine()}`, 'right'],
])('has an equation stand %s', (_, inside, align) => {
  // The paragraph itself is aligned right. An equation alone in it overrides that, with the middle
  // as its default, but text beside it brings the paragraph's own alignment back.
  const [paragraph] = paragraphsOf(`<a:p><a:pPr algn="r"/>${inside}</a:p>`)
  expect(paragraph?.attrs?.textAlign).toBe(align)
})

it('leaves out equations of which no slide has room for so many', () => {
  const [paragraph] = paragraphsOf(`<a:p>${inLine.repeat(5000)}</a:p>`)
  // The bounds are loose on purpose: they only prove that far fewer than 5000 are kept, but still
  // hundreds.
  const { length } = paragraph!.content!
  expect(length).toBeGreaterThan(300)
  expect(length).toBeLessThan(1000)
})
