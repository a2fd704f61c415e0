import { describe, expect, it } from 'vitest'
import { sendClipboardEvent } from '#common/testing/clipboard-event.ts'
import { itInTestFonts } from '#common/testing/in-test-fonts.ts'
import { openText } from '#office/layout/viewer/testing/open-text.ts'
import { bodyOf, convertBody, marksOf, textOf } from '../docx/testing/convert-body.ts'
import { lettersOfKind } from './letter-kinds.ts'

const run = (text: string) => `<m:r><m:t>${text}</m:t></m:r>`
const over = (above: string, below: string) =>
  `<m:f><m:num>${above}</m:num><m:den>${below}</m:den></m:f>`
const raised = (base: string, index: string) =>
  `<m:sSup><m:e>${base}</m:e><m:sup>${index}</m:sup></m:sSup>`
const root = (inside: string) => `<m:rad><m:deg/><m:e>${inside}</m:e></m:rad>`
const equation = (inside: string) => `<m:oMath>${inside}</m:oMath>`
const ownLine = (inside: string) =>
  `<w:p><m:oMathPara>${equation(inside)}</m:oMathPara></w:p><w:p><w:r><w:t>next</w:t></w:r></w:p>`

/** Gives the place of each text that is shown, and of the drawn lines. */
async function showTexts(body: string) {
  const view = openText({ doc: convertBody(body).content.data })
  await view.nextTick()
  const texts = new Map<string, DOMRect>()
  for (const element of view.content.querySelectorAll('.orli-o-doc-pm-text, svg text')) {
    texts.set(element.textContent.replaceAll('\u2060', '').trim(), element.getBoundingClientRect())
  }
  const lines = [...view.content.querySelectorAll('path')].map(path => path.getBoundingClientRect())
  return { at: (text: string) => texts.get(text)!, lines }
}

const middleAcross = ({ left, right }: DOMRect) => (left + right) / 2
const middle = ({ top, bottom }: DOMRect) => (top + bottom) / 2

describe('an equation', () => {
  it.each([
    ['many runs', 5000, run('x+1=').repeat(5000)],
    ['a single run', 100_000, run('x+1='.repeat(100_000))],
  ])('is a plain text where it is longer than any page, in %s', (_, count, runs) => {
    const [paragraph] = bodyOf(ownLine(runs))
    const text = textOf([paragraph!]).replace(/\s/g, '')
    expect(text === `${'x+1='.repeat(count)}|`).toBe(true)
    expect(paragraph!.content!.length).toBeLessThan(5)
  })

  it('has its fractions above each other, around the middle of its line', async () => {
    const { at, lines } = await showTexts(ownLine(run('x=') + over(run('a'), run('2b'))))
    const [line] = lines
    expect(at('a').bottom).toBeLessThan(middle(at('b')))
    expect(middle(line!)).toBeGreaterThan(middle(at('a')))
    expect(middle(line!)).toBeLessThan(middle(at('b')))
    expect(Math.abs(middle(line!) - middle(at('=')))).toBeLessThan(3)
    expect(
      Math.abs((at('2').left + at('b').right) / 2 - (line!.left + line!.right) / 2),
    ).toBeLessThan(2)
    expect(at('next').top).toBeGreaterThan(middle(at('b')) + 3)
  })

  it('has the line of a root end with what is below it, and its indices where they belong', async () => {
    const inside = raised(run('b'), run('2')) + run('-4ac')
    const { at, lines } = await showTexts(ownLine(root(inside)))
    expect(Math.abs(lines[0]!.right - at('ac').right)).toBeLessThan(4)
    expect(lines[0]!.top).toBeLessThan(middle(at('b')) - 4)
    expect(at('2').left).toBeGreaterThanOrEqual(at('b').right - 1)
    expect(middle(at('2'))).toBeLessThan(middle(at('b')) - 2)
  })

  itInTestFonts('has sums larger than the letters beside them, in any font', async () => {
    const sum = `<m:nary><m:naryPr><m:chr m:val="∑"/></m:naryPr><m:sub>${run('k')}</m:sub><m:sup>${run('n')}</m:sup><m:e>${over(run('a'), run('b'))}</m:e></m:nary>`
    const { at } = await showTexts(ownLine(sum))
    expect(at('∑').height).toBeGreaterThan(1.6 * at('a').height)
  })

  it('has letters of several fonts and sizes on one line', async () => {
    const word = '<m:r><m:rPr><m:nor/></m:rPr><w:rPr><w:sz w:val="18"/></w:rPr><m:t>if</m:t></m:r>'
    const { at, lines } = await showTexts(ownLine(over(run('a') + word, run('2'))))
    expect(Math.abs(middle(at('a')) - middle(at('if')))).toBeLessThan(3)
    expect(middle(at('if'))).toBeLessThan(lines[0]!.top - 3)
  })

  itInTestFonts('runs to the right in a text that runs to the left', async () => {
    const half = equation(over(run('a'), run('2')) + run('=b'))
    const { at } = await showTexts(
      `<w:p><w:pPr><w:bidi/></w:pPr>${half}<w:r><w:rPr><w:rtl/></w:rPr><w:t xml:space="preserve"> שלום</w:t></w:r></w:p>`,
    )
    expect(at('שלום').right).toBeLessThan(at('a').left)
    expect(at('a').right).toBeLessThan(at('=').left)
    expect(at('=').right).toBeLessThanOrEqual(at('b').left)
  })

  it('has no line end between its letters and what is drawn beside them', () => {
    const half = over(run('1'), run('2'))
    const [paragraph] = bodyOf(`<w:p>${equation(run('a=k') + half + run('m+1'))}</w:p>`)
    const texts = paragraph!.content!.map(({ text }) => text)
    expect(texts).toEqual(['a', '\u2005=\u2005', 'k\u2060', undefined, '\u2060m', '\u2005+\u20051'])
  })

  it('ends no line within a name in brackets, but within a sentence', () => {
    const sentence = 'words that go on for longer than a line'
    const [paragraph] = bodyOf(
      `<w:p>${equation(['AES Key', sentence].map(text => `<m:d><m:e>${run(text)}</m:e></m:d>`).join(''))}</w:p>`,
    )
    const [name, ...others] = paragraph!.content!
    expect(name).toMatchObject({ type: 'equation', attrs: { text: '(AES Key)' } })
    expect(others.map(({ text }) => text).join('')).toContain(sentence)
  })

  it('has room between the name of a function and what it is of', () => {
    const blocks = bodyOf(`<w:p>${equation(run('sin\u2061') + run('x=sin\u2061(y)'))}</w:p>`)
    expect(textOf(blocks)).toBe('sin\u2009\u2060x\u2005=\u2005sin\u2061(y)|')
  })

  it('has room between a letter of two code units and the name of a function', () => {
    const log = `<m:func><m:fName>${run('log')}</m:fName><m:e>${run('x')}</m:e></m:func>`
    expect(textOf(bodyOf(`<w:p>${equation(run('𝔼') + log)}</w:p>`))).toBe(
      '𝔼\u2009log\u2009\u2060x|',
    )
  })

  it('has room around the signs between its sides, but not around those of numbers', () => {
    const blocks = bodyOf(`<w:p>${equation(run('A∩B∗=-a·b∗c'))}</w:p>`)
    expect(textOf(blocks).replaceAll('\u2005', ' ')).toBe('A ∩ B∗ = −a · b ∗ c|')
  })

  it('shows no sign before the number that a row of it lacks', () => {
    const rows = ['a=1#', 'b=2'].map(row => `<m:e>${run(row)}</m:e>`).join('')
    expect(textOf(bodyOf(`<w:p>${equation(`<m:eqArr>${rows}</m:eqArr>`)}</w:p>`))).not.toContain(
      '#',
    )
  })

  it('has an "f" keep clear of the words around the equation', () => {
    const blocks = bodyOf(`<w:p><w:r><w:t>of</w:t></w:r>${equation(run('f'))}</w:p>`)
    expect(textOf(blocks)).toBe('of\u2009\u2060f\u2060\u200a\u2060|')
  })

  it('has room between the parts of a list, but not within numbers', () => {
    const blocks = bodyOf(`<w:p>${equation(run('g(i,j;1)=1,') + run('5'))}</w:p>`)
    expect(textOf(blocks).replace(/\s\u2060?/g, ' ')).toBe('g(i, j; 1) = 1,5|')
  })

  it('has its primes beside their letter, as fonts draw them', () => {
    const blocks = bodyOf(`<w:p>${equation(raised(run('q'), run('′′')))}</w:p>`)
    expect([textOf(blocks), marksOf(blocks).join()]).toEqual([
      'q\u200a′′|',
      expect.not.stringContaining('script'),
    ])
  })

  it('lets no line end between a letter that is drawn and its index', () => {
    const accented = `<m:acc><m:accPr><m:chr m:val="⃗"/></m:accPr><m:e>${run('AB')}</m:e></m:acc>`
    const index = `<m:sSub><m:e>${accented}</m:e><m:sub>${run('k')}</m:sub></m:sSub>`
    const [paragraph] = bodyOf(`<w:p>${equation(index)}</w:p>`)
    expect(paragraph!.content!.map(({ text }) => text)).toEqual([undefined, '\u2060', undefined])
  })

  it('has large sums in a matrix, with their limits above and below', async () => {
    const sum = `<m:nary><m:naryPr><m:chr m:val="∑"/><m:limLoc m:val="undOvr"/></m:naryPr><m:sub>${run('k')}</m:sub><m:sup>${run('n')}</m:sup><m:e>${run('a')}</m:e></m:nary>`
    const { at } = await showTexts(ownLine(`<m:m><m:mr><m:e>${sum}</m:e></m:mr></m:m>`))
    expect(at('k').top).toBeGreaterThan(middle(at('∑')))
    expect(Math.abs(middleAcross(at('k')) - middleAcross(at('∑')))).toBeLessThan(4)
  })

  it('has long arrows in its line, with small words above or below them', async () => {
    const arrow = (words: string, place: string) =>
      `<m:groupChr><m:groupChrPr><m:chr m:val="→"/>${place}</m:groupChrPr><m:e>${run(words)}</m:e></m:groupChr>`
    const above = arrow('warm', '<m:vertJc m:val="bot"/>')
    const below = arrow('cold', '<m:pos m:val="top"/>')
    const { at, lines } = await showTexts(ownLine(run('a') + above + run('b') + below + run('c')))
    expect(at('warm').bottom).toBeLessThan(middle(at('a')))
    expect(at('cold').top).toBeGreaterThan(middle(at('a')))
    expect(at('warm').height).toBeLessThan(0.8 * at('a').height)
    expect(middleAcross(lines[0]!)).toBeCloseTo(middleAcross(at('warm')), 0)
    expect(at('b').left).toBeGreaterThan(at('warm').right)
  })

  it('has braces and bars as large as what they belong to, as converters write them', async () => {
    const braced = `<m:limLow><m:e>${run('abcdefgh')}</m:e><m:lim>${run('⏟')}</m:lim></m:limLow>`
    const column = `<m:m><m:mr><m:e>${run('1')}</m:e></m:mr><m:mr><m:e>${run('2')}</m:e></m:mr></m:m>`
    const barred = `<m:d><m:dPr><m:begChr m:val="∣"/><m:endChr m:val=""/></m:dPr><m:e>${column}</m:e></m:d>`
    const { at, lines } = await showTexts(ownLine(braced + barred))
    const widest = Math.max(...lines.map(({ width }) => width))
    expect(widest).toBeGreaterThan(0.9 * at('abcdefgh').width)
    const tallest = Math.max(...lines.map(({ height }) => height))
    expect(tallest).toBeGreaterThan(middle(at('2')) - middle(at('1')))
  })

  itInTestFonts('leans Latin and Greek letters, but no Chinese ones', () => {
    const [paragraph] = bodyOf(`<w:p>${equation(run('v速β'))}</w:p>`)
    const leans = paragraph!.content!.map(({ marks }) =>
      marks!.some(({ _, value }) => _ === 'em' && value !== false),
    )
    expect(leans).toEqual([true, false, true])
  })

  it('has letters of other kinds, which never lean', () => {
    const letters = (text: string, kind: string) =>
      `<m:r><m:rPr><m:scr m:val="${kind}"/></m:rPr><m:t>${text}</m:t></m:r>`
    const all = letters('RA', 'double-struck') + letters('L', 'script') + letters('g', 'fraktur')
    const blocks = bodyOf(`<w:p>${equation(all)}</w:p>`)
    expect([textOf(blocks), marksOf(blocks).join()]).toEqual([
      'ℝ𝔸ℒ𝔤|',
      expect.not.stringContaining('em'),
    ])
  })

  it.each([
    ['double-struck', 'RA1', 'ℝ𝔸𝟙'],
    ['script', 'Re', '𝓡𝓮'],
    ['sans-serif', 'a1', '𝗮𝟭'],
  ])('has bold letters of the kind "%s", where there are any', (kind, text, drawn) => {
    expect(lettersOfKind(text, kind, true)).toBe(drawn)
  })

  it('has accents over the middle of their letters, Greek ones, too', async () => {
    const accented = `<m:acc><m:e>${run('θ')}</m:e></m:acc>`
    const { at } = await showTexts(ownLine(accented + run('=1')))
    expect(Math.abs(middleAcross(at('\u02c6')) - middleAcross(at('θ')))).toBeLessThan(4)
    expect(middle(at('\u02c6'))).toBeLessThan(middle(at('θ')))
  })

  it.each([
    ['', 'x\u0302'],
    ['<m:accPr><m:chr m:val="‾"/></m:accPr>', 'x\u0305'],
  ])('keeps the accents in what is drawn, those of converters, too (%s)', (sign, text) => {
    const accented = `<m:acc>${sign}<m:e>${run('x')}</m:e></m:acc>`
    const [paragraph] = bodyOf(`<w:p>${equation(over(accented, run('2')))}</w:p>`)
    expect(textOf([paragraph!])).toContain(text)
  })

  it('has lines and brackets as white as its letters on a dark ground', () => {
    const inside = `<m:d><m:e>${over(run('a'), run('b'))}</m:e></m:d>`
    const ground = '<w:pPr><w:shd w:val="clear" w:fill="000000"/></w:pPr>'
    const [paragraph] = bodyOf(`<w:p>${ground}${equation(inside)}</w:p>`)
    const colors = paragraph!.content!.map(
      ({ marks }) => marks!.find(({ _ }) => _ === 'color')?.value,
    )
    expect(new Set(colors)).toEqual(new Set(['#ffffff']))
  })

  it('is copied in one line, as people type it', async () => {
    const inside = raised(run('b'), run('2')) + run('-4ac')
    const half = over(run('-b±') + root(inside), run('2a'))
    await showTexts(`<w:p>${equation(run('x=') + half + raised(run('y'), run('n+1')))}</w:p>`)
    const selection = getSelection()!
    const drawings = document.querySelectorAll('.orli-o-doc-pm-equation-text')
    const copy = () => sendClipboardEvent().getData('text/plain').replace(/\s/g, ' ')
    selection.selectAllChildren(document.body)
    expect(copy()).toBe('x = (−b ± √(b^2 − 4ac))/(2a)y^(n+1)')
    selection.setBaseAndExtent(drawings[0]!.firstChild!, 3, drawings[1]!.firstChild!, 2)
    expect(copy()).toBe('(−b ± √(b^2 − 4ac))/(2a)y^(n+1)')
  })

  it('has no brackets around a single letter, whatever it is made of', () => {
    const [paragraph] = bodyOf(
      `<w:p>${equation(over(run('x\u0302'), run('\u{1d49c}')) + run('a'.repeat(200)))}</w:p>`,
    )
    expect(textOf([paragraph!])).toMatch(/^x\u0302\/\u{1d49c}/u)
  })

  it('has its number at the end of the line', async () => {
    const number = `<m:d><m:e>${run('7')}</m:e></m:d>`
    const { at } = await showTexts(
      ownLine(
        `<m:eqArr><m:eqArrPr><m:maxDist m:val="1"/></m:eqArrPr><m:e>${run('a=b#')}${number}</m:e></m:eqArr>`,
      ),
    )
    const page = document.querySelector('.orli-o-doc-pm-page')!.getBoundingClientRect()
    expect(Math.abs(middleAcross(page) - (at('a').left + at('b').right) / 2)).toBeLessThan(3)
    expect(at('next').left - page.left).toBeCloseTo(page.right - at(')').right, -1)
  })

  it('is written in a line where it is wider than the text', () => {
    const [paragraph] = bodyOf(`<w:p>${equation(over(run('a'.repeat(200)), run('b')))}</w:p>`)
    expect(paragraph!.content!.map(({ type }) => type)).not.toContain('equation')
    expect(textOf([paragraph!])).toMatch(/\(a+\)\/b/)
  })
})

describe('an equation that a field describes', () => {
  const mark = (type: string) => `<w:r><w:fldChar w:fldCharType="${type}"/></w:r>`
  const code = (text: string, look = '') =>
    `<w:r><w:rPr>${look}</w:rPr><w:instrText xml:space="preserve">${text}</w:instrText></w:r>`
  const field = (inside: string) => `<w:p>${mark('begin')}${inside}${mark('end')}</w:p>`

  itInTestFonts.each([
    ['fractions, roots and indices', String.raw`x = \f(1,\r(3,b))y\s\do4(2)`, 'x = 1/(^3√b)y_2'],
    ['numbers with a comma', String.raw`\f(1,5;2)`, '(1,5)/2'],
    ['columns between brackets', String.raw`\b\lc\{(\a\al\co2(1,2,3,4))`, '{1 2; 3 4'],
    ['sums up to a limit', String.raw`\i\su(i=0,n,\r(i))`, '∑_(i=0)^n √i'],
    ['signs over each other', String.raw`\* MERGEFORMAT \o\ac(○,1)`, '○1'],
    [
      'framed lists with brackets of their own',
      String.raw`\x\to(p=(x,y,z)\,\))`,
      'p = (x, y, z),)',
    ],
    ['what has no end, or no meaning', String.raw`\q a\f(1,2`, 'q a1/2'],
    ['a letter that only looks like a command', String.raw`\ſ(a)`, 'a'],
  ])('has %s', (_fact, words, shown) => {
    const text = textOf(bodyOf(field(code(`eq ${words}`))))
    expect(text.replaceAll('\u2060', '').replace(/\s/g, ' ')).toBe(`${shown}|`)
  })

  it('has its letters as large and as high as its code has them', async () => {
    const raise = '<w:vertAlign w:val="superscript"/>'
    const { at } = await showTexts(
      field(
        code(String.raw`EQ \f(b`) +
          code('2', raise) +
          code('c', '<w:sz w:val="40"/>') +
          code(',d)'),
      ),
    )
    expect(at('2').bottom).toBeLessThan(at('b').bottom)
    expect(at('2').height).toBeLessThan(at('b').height)
    expect(at('c').height).toBeGreaterThan(1.5 * at('b').height)
    expect(at('d').top).toBeGreaterThan(middle(at('b')))
  })
})
