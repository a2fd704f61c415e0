/*
 * Converts small bodies of WordprocessingML, with the styles, notes, headers or comments they
 * need, and compares the resulting JSON. `bodyOf` gives the blocks of the text, while
 * `convertBody` with `rootPart` also reaches the headers, footers and settings. Most results are
 * compared in the short form of `textOf`: a `|` ends a paragraph, `§` is a page break, `→` a tab
 * and `↵` a line break. `marksOf` does the same for the look of the texts, with one entry for each
 * text, so it also shows where texts were joined.
 */
import { describe, expect, it } from 'vitest'
import { itInTestFonts } from '#common/testing/in-test-fonts.ts'
import type { LineBox } from '#common/text/lines/line-box.ts'
import type { PageSection } from '#office/schema/containers/page-sections.ts'
import { bodyOf, convertBody, marksOf, p, rootPart, textOf } from './testing/convert-body.ts'

const run = (content: string) => `<w:r>${content}</w:r>`
/**
 * `xml:space` keeps blanks at the ends, which several cases need between their runs.
 */
const text = (words: string) => run(`<w:t xml:space="preserve">${words}</w:t>`)
/**
 * A field is written as `begin`, its code, `separate`, its result and `end`. Tests leave out
 * `separate` or `end` to get fields without a result or without an end.
 */
const mark = (type: string) => run(`<w:fldChar w:fldCharType="${type}"/>`)
const code = (words: string) => run(`<w:instrText>${words}</w:instrText>`)

/**
 * The settings of a form's field stand inside its `begin`, so this takes the place of
 * `mark('begin')`; the code and the other marks still have to follow.
 */
const form = (field: string) =>
  run(`<w:fldChar w:fldCharType="begin"><w:ffData>${field}</w:ffData></w:fldChar>`)

const mathText = (words: string) => `<m:r><m:t>${words}</m:t></m:r>`
/**
 * With an index this is a part of an equation, without one a whole equation that raises "e" to
 * `inside`. So `indexed(indexed(x, '2'))` is e to the power of x², and the outer call must be the
 * one without an index.
 */
const indexed = (inside: string, index?: string) =>
  index
    ? `<m:sSup><m:e>${inside}</m:e><m:sup>${mathText(index)}</m:sup></m:sSup>`
    : `<m:oMath><m:sSup><m:e>${mathText('e')}</m:e><m:sup>${inside}</m:sup></m:sSup></m:oMath>`

it('says what a page’s end may part, and which rows stand on each page', () => {
  const row = (text: string, properties = '') =>
    `<w:tr><w:trPr>${properties}</w:trPr><w:tc>${p(text)}</w:tc></w:tr>`
  const framed = '<w:keepNext/><w:pBdr><w:top w:val="single" w:sz="8"/></w:pBdr>'
  // The default style turns widow control off, so that paragraphs differ by what they say
  // themselves.
  const styles =
    '<w:style w:type="paragraph" w:styleId="a" w:default="1"><w:pPr><w:widowControl w:val="0"/></w:pPr></w:style>'
  const blocks = bodyOf(
    p('heading', '<w:keepNext/><w:widowControl/>') +
      p('whole', '<w:keepLines/>') +
      p('text') +
      p('framed', `${framed}<w:spacing w:after="400"/>`) +
      `<w:tbl>${row('heading', '<w:tblHeader/>')}${row('text')}</w:tbl>`,
    { styles },
  )
  // Tables tell which of their rows are repeated headings, other blocks how they hold together at
  // a page's end.
  const keeps = blocks.map(({ type, attrs = {}, content }) =>
    type === 'table'
      ? content!.map(({ attrs: own }) => own?.is_heading ?? false)
      : [attrs.keepWithNext, attrs.linesTogether],
  )
  // Five blocks give six, since the paragraph with a line above it becomes a table of one row and
  // is followed by a paragraph that keeps with the next block in its place. "heading" turns widow
  // control on and so needs no `linesTogether`; "whole" gets 1000, more lines than a page has, and
  // "text" gets 1, which lets a page end after any line.
  expect(keeps).toEqual([
    [true, undefined],
    [undefined, 1000],
    [undefined, 1],
    [false],
    [true, undefined],
    [true, false],
  ])
})

// The result of a field is shown and its code is not. In the case with a field inside another, the
// 7 of `PAGE` is a part of the code of `IF`, so "seen" alone is left. Where `end` is missing, no
// text may be taken for code, or the rest of the paragraph would vanish.
describe('text', () => {
  // In equations, signs between two terms have a narrow blank (U+2005) on both sides, but a minus
  // before a number has none after it: `x=-1` keeps "−1" together while `-a` becomes "− a". U+2060
  // keeps a line from ending before an index. With `w:caps`, "ß" stays, as its capital form would
  // be two letters, and Turkish "i" becomes "İ".
  const cases: readonly (readonly [fact: string, inside: string, shown: string])[] = [
    ['is one text where runs look the same', text('one ') + text('word'), 'one word|'],
    [
      'has tabs, breaks and special signs',
      run(
        '<w:t>a</w:t><w:tab/><w:br/><w:noBreakHyphen/><w:softHyphen/><w:sym w:font="Wingdings" w:char="F0FC"/>',
      ),
      'a→↵\u2011\u00ad✓|',
    ],
    [
      'keeps Persian letters apart at a soft hyphen',
      run('<w:t>می</w:t><w:softHyphen/><w:t>کنیم</w:t>'),
      'می\u200cکنیم|',
    ],
    ['has breaks without a run', `${text('a')}<w:br/>${text('b')}`, 'a↵b|'],
    [
      'leaves out what fields keep for others',
      `${mark('begin')}${code('SET x "a"')}${mark('separate')}${text('a')}${mark('end')}${text('b')}`,
      'b|',
    ],
    [
      'says the day and the section where no program did',
      `${mark('begin')}${code(String.raw`DATE \@ "'today' yyyy"`)}${mark('end')}<w:fldSimple w:instr=" SECTION "/>`,
      `today ${new Date().getFullYear()}1|`,
    ],
    ['has tabs and breaks among its letters', run('<w:t>a\tb<w:br/>c</w:t>'), 'a→b↵c|'],
    [
      'shows changes as accepted',
      `<w:ins>${text('new')}</w:ins><w:del><w:r><w:delText>old</w:delText></w:r></w:del><w:moveFrom>${text('x')}</w:moveFrom><w:moveTo>${text(' x')}</w:moveTo>`,
      'new x|',
    ],
    [
      'leaves out what is hidden',
      `${text('a')}<w:r><w:rPr><w:vanish/></w:rPr><w:t>b</w:t></w:r>`,
      'a|',
    ],
    [
      'stands in controls, tags and alternates',
      `<w:sdt><w:sdtPr><w:alias w:val="x"/></w:sdtPr><w:sdtContent>${text('a')}</w:sdtContent></w:sdt><w:smartTag>${text('b')}</w:smartTag><mc:AlternateContent><mc:Choice>${text('c')}</mc:Choice><mc:Fallback>${text('d')}</mc:Fallback></mc:AlternateContent>`,
      'abc|',
    ],
    [
      'is the fallback of signs that came later',
      run(
        '<mc:AlternateContent><mc:Choice Requires="w16se"><w16se:symEx w16se:char="1F60A"/></mc:Choice><mc:Fallback><w:t>😊</w:t></mc:Fallback></mc:AlternateContent>',
      ),
      '😊|',
    ],
    [
      'shows a field by its result alone, within others too',
      `${mark('begin')}${code('IF ')}${mark('begin')}${code('PAGE')}${mark('separate')}${text('7')}${mark('end')}${code(' = 1')}${mark('separate')}${text('seen')}${mark('end')}`,
      'seen|',
    ],
    [
      'is not swallowed by a field without an end',
      mark('begin') + code('PAGE') + text('kept'),
      'kept|',
    ],
    [
      'shows the boxes of a form, with or without a stored result',
      form('<w:checkBox><w:default w:val="0"/><w:checked/></w:checkBox>') +
        code('FORMCHECKBOX') +
        mark('end') +
        form('<w:checkBox><w:default w:val="0"/></w:checkBox>') +
        code('FORMCHECKBOX') +
        mark('separate') +
        mark('end'),
      '☒☐|',
    ],
    [
      'shows what is chosen in a form, once',
      form(
        '<w:ddList><w:result w:val="1"/><w:listEntry w:val="a"/><w:listEntry w:val="b"/></w:ddList>',
      ) +
        code('FORMDROPDOWN') +
        mark('separate') +
        text('b') +
        mark('end'),
      'b|',
    ],
    [
      'keeps the wide blanks that forms are filled in on',
      run('<w:t> a </w:t>') + run('<w:t>\u2002\u00a0\u2002</w:t>'),
      'a\u2002\u00a0\u2002|',
    ],
    [
      'follows a word with its reading',
      run(`<w:ruby><w:rt>${text('kan')}</w:rt><w:rubyBase>${text('漢')}</w:rubyBase></w:ruby>`),
      '漢(kan)|',
    ],
    [
      'tells fractions as people type them',
      '<m:oMath><m:f><m:num><m:r><m:t>a+b</m:t></m:r></m:num><m:den><m:r><m:t>2</m:t></m:r></m:den></m:f></m:oMath>',
      '(a + b)/2|',
    ],
    [
      'leaves room around the signs of an equation, but not before a number',
      '<m:oMath><m:r><m:t>x=-1</m:t></m:r><m:sSub><m:e><m:r><m:t>-a</m:t></m:r></m:e><m:sub><m:r><m:t>i+1</m:t></m:r></m:sub></m:sSub></m:oMath>',
      'x\u2005=\u2005−1\u2005−\u2005a\u2060_(i+1)|',
    ],
    [
      'tells the rows of a matrix one after the other',
      '<m:oMath><m:m><m:mr><m:e><m:r><m:t>1</m:t></m:r></m:e><m:e><m:r><m:t>2</m:t></m:r></m:e></m:mr><m:mr><m:e><m:r><m:t>-3</m:t></m:r></m:e></m:mr></m:m></m:oMath>',
      '1 2; −3|',
    ],
    [
      'tells "n over k" as two rows between its brackets',
      '<m:oMath><m:d><m:e><m:f><m:fPr><m:type m:val="noBar"/></m:fPr><m:num><m:r><m:t>n</m:t></m:r></m:num><m:den><m:r><m:t>k</m:t></m:r></m:den></m:f></m:e></m:d></m:oMath>',
      '(\u2060n; k\u2060)|',
    ],
    [
      'tells the index of an index from its text',
      indexed(indexed(mathText('-x'), '2')) + indexed(indexed(mathText('x'), 'a+1')),
      'e\u2060^(−x²)e\u2060^(x^(a+1))|',
    ],
    [
      'writes small letters as capitals that have one',
      '<w:r><w:rPr><w:caps/></w:rPr><w:t>Straße</w:t></w:r>',
      'STRAßE|',
    ],
    [
      'keeps the dots of Turkish capitals',
      '<w:r><w:rPr><w:caps/><w:lang w:val="tr-TR"/></w:rPr><w:t>iı</w:t></w:r>',
      'İI|',
    ],
    ['holds no control characters', text('a\u0085b'), 'a b|'],
  ]
  it.each(cases)('%s', (_fact, inside, shown) => {
    // The XML of a case is the inside of one paragraph, hence the single `|` at the end of its
    // result.
    expect(textOf(bodyOf(`<w:p>${inside}</w:p>`))).toBe(shown)
  })

  // `w:bidi` decides the direction, whatever the letters are and wherever `w:jc` puts the lines.
  // Without it, Hebrew text needs an explicit `ltr`, as its letters alone would suggest the
  // opposite; Latin text needs nothing.
  it.each([
    ['begins with a word of another direction', '<w:bidi/>', 'Word שלום', 'rtl'],
    ['stands at the left', '<w:bidi/><w:jc w:val="end"/>', 'שלום', 'rtl'],
    ['is empty', '<w:bidi/>', '', 'rtl'],
    ['runs to the right', '<w:jc w:val="center"/>', 'שלום.', 'ltr'],
    ['has Latin letters alone', '', 'Word', undefined],
  ])('says its direction where it %s', (_fact, properties, words, direction) => {
    expect(bodyOf(p(words, properties))[0]!.attrs?.direction).toBe(direction)
  })

  it('has one line below capitals of two sizes', () => {
    const run = '<w:r><w:rPr><w:smallCaps/><w:u w:val="single"/></w:rPr><w:t>Ab</w:t></w:r>'
    const [paragraph] = bodyOf(`<w:p>${run}</w:p>`)
    // Small capitals split "Ab" into two texts of different sizes. Their underlines say which part
    // they belong to, so that they can be drawn at one height.
    const lines = paragraph!.content!.map(({ marks }) => marks!.find(({ _ }) => _ === 'underline'))
    expect(lines).toMatchObject([{ capitals: 'large' }, { capitals: 'small' }])
  })

  it('has a digit and the key around it in one text, whatever font they are in', () => {
    // U+FE0F and U+20E3 make a key of the digit before them, but only within one text. The second
    // run has another font, so these two signs must move to the text of the "1", and " a" stays
    // behind.
    const key = `<w:r><w:rPr><w:rFonts w:ascii="Segoe UI Emoji"/></w:rPr><w:t>\ufe0f\u20e3 a</w:t></w:r>`
    const [paragraph] = bodyOf(`<w:p>${text('1')}${key}</w:p>`)
    expect(paragraph!.content!.map(node => node.text)).toEqual(['1\ufe0f\u20e3', ' a'])
  })

  it('writes matrices as text where a browser has enough of them to lay out', () => {
    // Each matrix has 30 × 30 = 900 cells, so seven have 6300.
    const matrix = `<m:oMath><m:m>${`<m:mr>${`<m:e>${mathText('1')}</m:e>`.repeat(30)}</m:mr>`.repeat(30)}</m:m></m:oMath>`
    const [paragraph] = bodyOf(`<w:p>${matrix.repeat(7)}</w:p>`)
    // Six matrices, 5400 cells, are still equations and the seventh is text. Counting the ones
    // afterwards shows that no cell is lost by that.
    expect(paragraph!.content!.filter(({ type }) => type === 'equation')).toHaveLength(6)
    expect(textOf([paragraph!]).match(/1/g)).toHaveLength(7 * 900)
  })

  itInTestFonts('writes letters of equations in an italic serif font of their own size', () => {
    // `w:sz` counts half points, so 36 is 18 pt.
    const look = '<w:rPr><w:rFonts w:ascii="Cambria Math"/><w:sz w:val="36"/></w:rPr>'
    const [letter, rest] = marksOf(
      bodyOf(`<w:p><m:oMath><m:r>${look}<m:t>x=</m:t></m:r></m:oMath></w:p>`),
    )
    // The patterns cover the whole entry, so another mark would fail. The name of the font is left
    // open; "x" is slanted and "=" is not.
    expect(letter).toMatch(/^font_size 18,font_family [^,]+,em$/)
    expect(rest).toMatch(/^font_size 18,font_family [^,]+$/)
  })

  it.each([
    ['the end of its own was deleted', '<w:rPr><w:del/></w:rPr>'],
    ['it is the initial of that', '<w:framePr w:dropCap="drop"/>'],
  ])('goes on in the next paragraph when %s', (_reason, properties) => {
    // A single `|` means that both texts are in one paragraph, and that the initial got no box.
    expect(textOf(bodyOf(p('a', properties) + p('b')))).toBe('ab|')
  })

  it('keeps its size where it goes on in a paragraph of another kind', () => {
    const styles =
      '<w:style w:type="paragraph" w:styleId="H"><w:name w:val="heading 1"/><w:pPr><w:outlineLvl w:val="0"/></w:pPr><w:rPr><w:sz w:val="32"/></w:rPr></w:style>'
    const [heading, hidden] = ['<w:pStyle w:val="H"/>', '<w:rPr><w:vanish/></w:rPr>']
    // The `$` in the pattern matches where there is no size, so `exec` never gives null and the
    // group is undefined then.
    const sizesOf = (body: string) =>
      marksOf(bodyOf(body, { styles })).map(marks => /font_size (\d+)|$/.exec(marks)![1])
    // The joined paragraph is of the kind of its last part. "b" therefore needs no size, while "a"
    // has to name the 16 pt of its heading.
    expect(sizesOf(p('a', heading + hidden) + p('b'))).toEqual(['16', undefined])
    const three = p('a', hidden) + p('b', heading + hidden) + p('c')
    expect(sizesOf(three)).toEqual(['10', '16', undefined])
    // This part has another outline level but the size of "a", so both become one text with 10 pt.
    // The heading that comes last says nothing, as its size is that of the whole.
    const sameSize = p('b', `<w:outlineLvl w:val="1"/>${hidden}`)
    const title = p('c', heading)
    expect(sizesOf(p('a', hidden) + sameSize + title)).toEqual(['10', undefined])
  })
})

it('writes the number of a note on the line where its style has it there', () => {
  const style = (align: string) =>
    `<w:style w:type="character" w:styleId="n"><w:rPr><w:vertAlign w:val="${align}"/></w:rPr></w:style>`
  const body = `<w:p><w:r><w:rPr><w:rStyle w:val="n"/></w:rPr><w:endnoteReference w:id="1"/></w:r></w:p>`
  const endnotes = `<w:endnote w:id="1">${p('note')}</w:endnote>`
  // `slice(0, 1)` keeps to the paragraph with the reference, since the note itself also has a
  // number with marks of its own.
  const raised = ['baseline', 'superscript'].map(align =>
    marksOf(bodyOf(body, { endnotes, styles: style(align) }).slice(0, 1))
      .join()
      .includes('script'),
  )
  expect(raised).toEqual([false, true])
})

it('keeps the boxes of a form upright among slanted words', () => {
  const field = form('<w:checkBox/>') + code('FORMCHECKBOX') + mark('end')
  const slanted = field.replaceAll('<w:r>', '<w:r><w:rPr><w:i/></w:rPr>')
  const words = '<w:r><w:rPr><w:i/></w:rPr><w:t>yes</w:t></w:r>'
  // Two entries: the box without `em`, then the slanted word.
  expect(marksOf(bodyOf(`<w:p>${slanted}${words}</w:p>`))).toEqual(['', 'em'])
  // Among others it needs no text of its own.
  expect(marksOf(bodyOf(`<w:p>${field}${text('yes')}</w:p>`))).toEqual([''])
})

it('numbers lines as its section says, but for paragraphs that don’t count', () => {
  // This `w:sectPr` ends the body and so holds for both paragraphs. `countBy` gives the step, and
  // `continuous` means that a new page doesn't begin at 1 again.
  const numbers = '<w:sectPr><w:lnNumType w:countBy="5" w:restart="continuous"/></w:sectPr>'
  const title = p('title', '<w:suppressLineNumbers/>')
  const { attrs, content } = rootPart(convertBody(title + p('a') + numbers), 'edit_area')
  expect(attrs).toMatchObject({ lineNumberStep: 5, lineNumbersGoOn: true })
  expect(content!.map(block => block.attrs?.skipsLineNumbers)).toEqual([true, undefined])
})

// 9000 twips are an indent of 600 px. The "5" fits into the 24 px beside it, so its indent stays.
// The long words don't, so theirs shrinks to 541, which leaves them 59 px more.
it.each([
  ['long words', 541, 541],
  ['5', 600, 600],
])('has indents give way to what can’t be read beside them: %s', (words, start, first) => {
  // Beside it, the page has 24 px left.
  const [block] = bodyOf(p(words, '<w:ind w:left="9000"/>'))
  expect([block?.attrs?.indentLeft, block?.attrs?.indentFirst]).toEqual([start, first])
})

it('finds tab stops in the margin of the page', () => {
  const [block] = bodyOf(
    `<w:p><w:pPr><w:ind w:left="-1080"/></w:pPr>${run('<w:tab/>')}${text('a')}</w:p>`,
  )
  // 1080 twips to the left are -72 px. The default stops are 48 px apart and count from the text's
  // edge, not from the indent, so the first one after -72 is -48.
  const stops = block?.attrs?.tabStops as { pos: number }[]
  expect(stops.slice(0, 3).map(({ pos }) => pos)).toEqual([-48, 0, 48])
})

describe('links', () => {
  const cases: readonly (readonly [address: string, href: string | undefined])[] = [
    ['https://example.org/a', 'https://example.org/a'],
    ['mailto:a@example.org', 'mailto:a@example.org'],
    ['javascript:alert(1)', undefined],
    ['file:///etc/passwd', undefined],
  ]
  it.each(cases)('to %s', (address, href) => {
    const [paragraph] = bodyOf(`<w:p><w:hyperlink r:id="link">${text('a')}</w:hyperlink></w:p>`, {
      links: { link: address },
    })
    // The chain gives undefined both for a text without marks and for a mark without an address,
    // so the test leaves open in which way a link is dropped.
    expect(paragraph?.content?.[0]?.marks?.[0]?.href).toBe(href)
  })

  it('lead to the paragraph of their bookmark, before or after them', () => {
    // The field stands before its bookmark, so its target isn't known yet when the link is read.
    const field = `${mark('begin')}${code('HYPERLINK \\l "there"')}${mark('separate')}${text('go')}${mark('end')}`
    // Two bookmarks begin in one paragraph, and the second must lead there as well as the first.
    const blocks = bodyOf(
      `<w:p>${field}</w:p><w:p><w:bookmarkStart w:name="other"/><w:bookmarkStart w:name="there"/>${text('x')}</w:p>`,
    )
    const href = blocks[0]?.content?.[0]?.marks?.[0]?.href
    expect(href).toBe(`#${blocks[1]?.attrs?.headingId}`)
  })
})

it('shows the links of a table of contents like its other text', () => {
  const styles =
    '<w:style w:type="character" w:styleId="L"><w:name w:val="Hyperlink"/><w:rPr><w:u w:val="single"/></w:rPr></w:style>'
  // Taking off the tags of the paragraph leaves the run alone, so the same run can stand inside
  // the field and after it.
  const entry = p('a', '', '<w:rStyle w:val="L"/>').replace(/<.?w:p>/g, '')
  const contents = `<w:p>${mark('begin')}${code('TOC')}${mark('separate')}${entry}${mark('end')}${entry}</w:p>`
  // Only the run behind the end of the field shows the underline of the style "Hyperlink".
  expect(marksOf(bodyOf(contents, { styles }))).toEqual(['', 'underline'])
})

it.each([
  ['double', { style: 'double' }],
  ['wave', { style: 'wavy' }],
  ['dotDash', { style: 'dashed' }],
  ['thick', { thick: true }],
])('draws a %s line under a text as the browser can', (name, look) => {
  const [paragraph] = bodyOf(p('a', '', `<w:u w:val="${name}" w:color="FFFFFF"/>`))
  const line = paragraph?.content?.[0]?.marks?.find(({ _ }) => _ === 'underline')
  // `toEqual` takes the mark as a whole, so a line that is `thick` must not name a style too. The
  // colour comes out in small letters with a `#`.
  expect(line).toEqual({ _: 'underline', ...look, color: '#ffffff' })
})

it('draws the lines of outlined letters in the colour of their outline', () => {
  const [paragraph] = bodyOf(p('a', '', '<w:outline/><w:u w:val="single"/><w:strike/>'))
  // The lines are the last two marks, and both name their colour instead of leaving it to that of
  // the letters.
  expect(paragraph?.content?.[0]?.marks?.slice(-2)).toEqual([
    { _: 'underline', color: '#000000' },
    { _: 'strike', color: '#000000' },
  ])
})

describe('pages', () => {
  // A section's properties stand at its end, but their type says how that same section begins. For
  // a break between "a" and "b" it is thus the type of the second section that counts: `nextPage`
  // then `continuous` gives "a|b|".
  const section = (type: string) => `<w:sectPr><w:type w:val="${type}"/></w:sectPr>`
  // It is `continuous`, but lies on its side, and one page can't be both, so a break comes before
  // it all the same.
  const turned =
    '<w:sectPr><w:pgSz w:w="16838" w:h="11906"/><w:type w:val="continuous"/></w:sectPr>'
  const pageBreak = run('<w:br w:type="page"/>')
  // A break that is said twice for one place, such as by a run and `w:pageBreakBefore`, must come
  // out once. An empty section does give an empty page, "§|§", but two of them in a row that hold
  // nothing but breaks still give one. A break inside a table is dropped, as its rows can't be
  // parted there.
  const cases: readonly (readonly [fact: string, body: string, shown: string])[] = [
    ['end inside a paragraph', `<w:p>${text('a')}${pageBreak}${text('b')}</w:p>`, 'a|§b|'],
    ['end with a paragraph', `<w:p>${text('a')}${pageBreak}</w:p>${p('b')}`, 'a|§b|'],
    ['end before a paragraph', p('a') + p('b', '<w:pageBreakBefore/>'), 'a|§b|'],
    [
      'end once before a paragraph that says it twice',
      `${p('a')}<w:p><w:pPr><w:pageBreakBefore/></w:pPr>${pageBreak}${text('b')}</w:p>`,
      'a|§b|',
    ],
    ['end with a section', p('a', section('nextPage')) + p('b') + section('nextPage'), 'a|§b|'],
    ['go on over a section', p('a', section('nextPage')) + p('b') + section('continuous'), 'a|b|'],
    [
      'keep what follows a section off the table that ends it',
      `<w:tbl><w:tr><w:tc>${p('a')}</w:tc></w:tr></w:tbl>${p('', section('nextPage'))}${p('b')}${section('continuous')}`,
      '|a||b|',
    ],
    [
      'end once at a break with the end of a section below it',
      `${p('a')}<w:p>${pageBreak}</w:p><w:p><w:pPr>${section('nextPage')}</w:pPr></w:p>${p('b')}`,
      'a|§b|',
    ],
    [
      'stay free where a section holds nothing',
      `${p('a', section('nextPage'))}<w:p><w:pPr>${section('nextPage')}</w:pPr></w:p>${p('b')}`,
      'a|§|§b|',
    ],
    [
      'are free only once where sections hold nothing but breaks',
      `${p('a')}${`<w:p>${pageBreak}</w:p><w:p><w:pPr>${section('nextPage')}</w:pPr></w:p>`.repeat(2)}${p('b')}`,
      'a|§|§b|',
    ],
    ['end where the paper is turned', p('a', section('continuous')) + p('b') + turned, 'a|§b|'],
    [
      'never end inside a table',
      `<w:tbl><w:tr><w:tc><w:p>${text('a')}${pageBreak}${text('b')}</w:p></w:tc></w:tr></w:tbl>`,
      '|ab|',
    ],
  ]
  it.each(cases)('%s', (_fact, body, shown) => {
    expect(textOf(bodyOf(body))).toBe(shown)
  })

  it('end in a heading, which keeps its look on both', () => {
    // The first break ends the page of "0" and the second parts the heading, so "a" and "b" become
    // two headings on two pages.
    const heading = `<w:p><w:pPr><w:outlineLvl w:val="0"/></w:pPr>${pageBreak}${text('a')}${pageBreak}${text('b')}</w:p>`
    const headings = bodyOf(p('0') + heading).filter(({ attrs }) => attrs?.headingLevel === 0)
    expect(textOf(headings)).toBe('a|b|')
    // The two parts need different ids, as an id has to name one place.
    expect(new Set(headings.map(({ attrs }) => attrs?.headingId)).size).toBe(2)
  })

  it('are as wide as those of nearly all of the text', () => {
    const size = (w: number, h: number) =>
      `<w:sectPr><w:pgSz w:w="${w}" w:h="${h}"/><w:pgMar w:left="1134" w:right="1134" w:top="567" w:bottom="567"/></w:sectPr>`
    // One paragraph is on upright A4 and five are on Letter lying on its side, so the five decide
    // the pages.
    const payload = convertBody(p('a', size(11906, 16838)) + p('b').repeat(5) + size(15840, 12240))
    const setup = payload.content.data.attrs?.page_setup as Record<string, unknown>
    expect(setup).toMatchObject({ page_type: 'letter', orientation: 'landscape' })
    // 1134 twips are 2 cm, the unit of the margins in `page_setup`.
    expect(setup.left).toBeCloseTo(2, 1)
  })

  // The first size has no name of its own: it is called `a5`, and `paper` holds its real size,
  // 8640 twips or 576 px by 864. For the two others the name says enough. 720 twips of margin are
  // 1.27 cm.
  it.each([
    // 6 × 9 in
    [8640, 12960, { page_type: 'a5', paper: { width: 576, height: 864 }, left: 1.27 }],
    [8391, 11906, { page_type: 'a5', paper: undefined }],
    [12240, 15840, { page_type: 'letter', paper: undefined }],
  ])('are as large as the file says: %d × %d', (w, h, setup) => {
    const margins = '<w:pgMar w:left="720" w:right="720" w:top="720" w:bottom="720"/>'
    const payload = convertBody(
      `${p('a')}<w:sectPr><w:pgSz w:w="${w}" w:h="${h}"/>${margins}</w:sectPr>`,
    )
    // `toMatchObject` wants a key to be there even where undefined is expected, so `paper` is put
    // in first, and the setup's own value replaces it where there is one.
    expect({
      paper: undefined,
      ...(payload.content.data.attrs?.page_setup as object),
    }).toMatchObject(setup)
  })

  it('stand upright where most do, whatever lies among them', () => {
    const size = (w: number, h: number) => `<w:sectPr><w:pgSz w:w="${w}" w:h="${h}"/></w:sectPr>`
    const chapter = p('a') + p('b', size(11906, 16838))
    // Six empty rows and one short paragraph lie on their side, against four upright paragraphs of
    // text. Rows without text must not outweigh those.
    const rows = '<w:tr><w:tc><w:p/></w:tc></w:tr>'.repeat(6)
    const table = `<w:tbl>${rows}</w:tbl>${p('1', size(16838, 11906))}`
    const payload = convertBody(chapter + table + chapter)
    expect(payload.content.data.attrs?.page_setup).toMatchObject({ orientation: 'portrait' })
  })

  // The margins are 567 twips or 1 cm, and the gutter of 1134 twips adds 2 cm: to the left one, or
  // to the top one if the settings of the document say so.
  it.each([
    ['at the side', '', [3, 1]],
    ['at the top', '<w:gutterAtTop/>', [1, 3]],
  ])('are bound %s', (_case, settings, [left, top]) => {
    const margins =
      '<w:pgMar w:left="567" w:right="567" w:top="567" w:bottom="567" w:gutter="1134"/>'
    const section = `<w:sectPr><w:pgSz w:w="11906" w:h="16838"/>${margins}</w:sectPr>`
    const payload = convertBody(p('a') + section, { settings })
    const setup = payload.content.data.attrs?.page_setup as Record<string, number>
    expect([Math.round(setup.left!), Math.round(setup.top!)]).toEqual([left, top])
  })
})

describe('headers and footers', () => {
  const pageField = `<w:fldSimple w:instr=" PAGE ">${text('3')}</w:fldSimple>`

  it('stand as far from the paper’s edge as their own section says', () => {
    const section = (distance: number) =>
      `<w:sectPr><w:footerReference w:type="default" r:id="foot"/><w:pgMar w:footer="${distance}"/></w:sectPr>`
    const body = p('a', section(1440)) + p('b', section(720)) + p('c') + section(60)
    const { content } = rootPart(convertBody(body, { footers: { foot: p('x') } }), 'page_decorate')
    const footers = content!.filter(node => node.type === 'footer' && textOf([node]) === 'x|')
    // The distances are 96, 48 and 4 px, and 12 px of each are room that is there already: 96 - 12
    // = 84 and 48 - 12 = 36. The third would be negative, so it ends at 0 and its footer names an
    // `edge_distance` instead.
    expect(footers.map(node => node.content!.at(-1)!.attrs?.paddingBottom)).toEqual([84, 36, 0])
    expect(footers.map(({ attrs }) => attrs!.edge_distance)).toEqual([undefined, undefined, 3.24])
  })

  it('keep the numbers of the page in their line, also without a stored text', () => {
    // This field has no text between `separate` and `end`, so its number has to be made up: the
    // "1" in the result.
    const instruction = run('<w:instrText> NUMPAGES \\* roman </w:instrText>')
    const mark = (type: string) => run(`<w:fldChar w:fldCharType="${type}"/>`)
    const footer = `<w:p>${text('Page ')}${pageField}${text(' of ')}${mark('begin')}${instruction}${mark('separate')}${mark('end')}</w:p>`
    const payload = convertBody(
      `${p('a')}<w:sectPr><w:footerReference w:type="default" r:id="foot"/><w:pgNumType w:start="5"/></w:sectPr>`,
      { footers: { foot: footer } },
    )
    const { attrs, content } = rootPart(payload, 'page_decorate')
    expect(attrs?.sections).toMatchObject([{ number: 5, footer: { normal: 'normal' } }])
    // The normal footer comes after the headers and after the footers of other kinds.
    const footerNode = content![5]!
    expect(textOf([footerNode])).toBe('Page 3 of 1|')
    // The words between the fields keep texts of their own, without the mark that lets a number
    // change from page to page.
    expect(marksOf([footerNode])).toEqual(['', 'page_field page', '', 'page_field pages'])
  })

  it.each([
    ['SECTIONPAGES', { value: 'sectionPages' }],
    ['PAGE \\# "00"', { value: 'page', signs: expect.stringMatching(/^01\n02\n.*\n500$/s) }],
  ])('write what their field asks for (%s)', (code, mark) => {
    const foot = `<w:p><w:fldSimple w:instr='${code}'/></w:p>`
    const section = '<w:sectPr><w:footerReference w:type="default" r:id="foot"/></w:sectPr>'
    const payload = convertBody(p('a') + section, { footers: { foot } })
    const number = rootPart(payload, 'page_decorate').content![5]!.content![0]!.content![0]!
    // The field stores no result, so its text begins as "1" and the mark does the rest.
    expect(number.text).toBe('1')
    expect(number.marks).toContainEqual({ _: 'page_field', ...mark })
  })

  it('are named in the text, where its file leaves that to them', () => {
    const field = (result: string) => `<w:fldSimple w:instr="PAGE">${result}</w:fldSimple>`
    const section = '<w:sectPr><w:pgNumType w:fmt="lowerRoman"/></w:sectPr>'
    const payload = convertBody(`<w:p>${field('')}</w:p><w:p>${field(text('7'))}</w:p>${section}`)
    const { content = [] } = rootPart(payload, 'edit_area')
    // A field without a result gets a blank as wide as a digit and a mark by which its page fills
    // it in. The one with a stored "7" keeps that as plain text.
    expect([textOf(content), marksOf(content)]).toEqual(['\u2007|7|', ['page_field page', '']])
    const { attrs } = rootPart(payload, 'page_decorate')
    expect(attrs?.sections).toMatchObject([{ numberFormat: 'lowerRoman' }])
  })

  // The number itself stays the stored "3", and the mark carries its format. Dashes are no format
  // but texts around the number, so three texts come out and no format. The third case shows a
  // format that goes by another name in the mark.
  it.each([
    ['upperRoman', ['3'], 'upperRoman'],
    ['numberInDash', ['- ', '3', ' -'], undefined],
    ['japaneseCounting', ['3'], 'taiwaneseCountingThousand'],
  ])('write numbers as the section says (%s)', (format, texts, name) => {
    const payload = convertBody(
      `${p('a')}<w:sectPr><w:footerReference w:type="default" r:id="foot"/><w:pgNumType w:fmt="${format}"/></w:sectPr>`,
      { footers: { foot: `<w:p>${pageField}</w:p>` } },
    )
    const written = rootPart(payload, 'page_decorate').content![5]!.content![0]!.content!
    const field = written.flatMap(node => node.marks ?? []).find(({ _ }) => _ === 'page_field')
    expect([written.map(node => node.text), field?.format]).toEqual([texts, name])
  })

  it('are those of each section from its first block on', () => {
    // Takes pairs such as "default=one first=two", the type of a header and the id of its part.
    const section = (references: string, more = '') => {
      const headers = references.split(' ').map(reference => {
        const [type, id] = reference.split('=')
        return `<w:headerReference w:type="${type}" r:id="${id}"/>`
      })
      return `<w:sectPr>${headers.join('')}${more}</w:sectPr>`
    }
    const goesOn = '<w:type w:val="continuous"/>'
    const payload = convertBody(
      [
        p('title', '<w:sectPr><w:pgNumType w:fmt="lowerRoman"/></w:sectPr>'),
        p('a') + p('b', section('default=one first=two', '<w:titlePg/>')),
        // A section goes on with the headers that it doesn't name.
        `<w:tbl><w:tr><w:tc>${p('c')}</w:tc></w:tr></w:tbl>${p('d', '<w:sectPr><w:pgNumType w:start="1"/></w:sectPr>')}`,
        p('e', '<w:sectPr><w:type w:val="oddPage"/></w:sectPr>'),
        p(
          'f',
          `<w:pageBreakBefore/>${section('default=two', `${goesOn}<w:pgNumType w:start="9"/>`)}`,
        ),
        // Its first paragraph ends the page before.
        `<w:p>${run('<w:br w:type="page"/>')}</w:p>${p('g')}${section('default=one', goesOn)}`,
      ].join(''),
      { headers: { one: p('1'), two: `<w:p>${pageField}</w:p>` } },
    )
    const { attrs, content } = rootPart(payload, 'page_decorate')
    const blocks = rootPart(payload, 'edit_area').content!
    // A section without a header of some kind gives no name or an empty one, which fits no node,
    // so the text is then empty.
    const textOfType = (name = '') =>
      textOf(content!.filter(({ type, attrs: own }) => type === 'header' && own?.type === name))
    // `block` is the index of a section's first block in the text, so its words show that each
    // section begins where it should. A section shows the number it starts with or, failing that,
    // the side of the sheet that it asks for.
    const shown = (attrs!.sections as PageSection[]).map(({ block, header, number, side }) => [
      textOf([blocks[block]!]),
      textOfType(header.cover),
      textOfType(header.normal),
      number ?? side,
    ])
    // "one" holds "1" and "two" the page's number, stored as "3". `titlePg` holds for the section
    // of "a" alone, so "c" has no cover any more but goes on with "one", as does "e". "f" changes
    // to "two", and the last section goes back to "one"; it begins with the page break that its
    // own first paragraph makes.
    expect(shown).toEqual([
      ['title|', '', '', undefined],
      ['a|', '3|', '1|', undefined],
      ['c|', '', '1|', 1],
      ['e|', '', '1|', 'odd'],
      ['f|', '', '3|', 9],
      ['§', '', '1|', undefined],
    ])
  })

  it('are read once where each section has a copy', () => {
    const sections = ['one', 'two', 'three'].map(
      id => `<w:sectPr><w:headerReference w:type="default" r:id="${id}"/></w:sectPr>`,
    )
    // Copies differ in the ids that programs give to paragraphs, which say nothing about their
    // looks and must not keep them from being taken as equal.
    const copy = (id: string, text: string) =>
      `<w:p w:rsidR="${id}" w14:paraId="${id}"><w:r><w:t>${text}</w:t></w:r></w:p>`
    const payload = convertBody(p('a', sections[0]) + p('b', sections[1]) + p('c') + sections[2], {
      headers: { one: copy('1', 'x'), two: copy('2', 'x'), three: copy('3', 'y') },
    })
    const { attrs, content } = rootPart(payload, 'page_decorate')
    const names = (attrs!.sections as PageSection[]).map(({ header }) => header.normal)
    // "one" and "two" have the same text and share `normal`, while "y" becomes a header of its
    // own. The two empty lines in the text are the headers of other kinds.
    expect(names).toEqual(['normal', 'normal', 'header2'])
    expect(textOf(content!.filter(({ type }) => type === 'header'))).toBe('||x|y|')
  })

  it('go on on later pages where there is more in them than any real file has', () => {
    const [first, last] = ['one', 'two'].map(
      id => `<w:sectPr><w:headerReference w:type="default" r:id="${id}"/></w:sectPr>`,
    )
    // The first header alone has 10,000 tabs. The second section names a header with "x", yet goes
    // on with the first, since no more are read after so much.
    const payload = convertBody(p('a', first) + p('b') + last, {
      headers: { one: `<w:p>${run('<w:tab/>'.repeat(10_000))}</w:p>`, two: p('x') },
    })
    const { sections } = rootPart(payload, 'page_decorate').attrs!
    expect((sections as PageSection[]).slice(-2)).toMatchObject([
      { header: { normal: 'normal' } },
      { header: { normal: 'normal' } },
    ])
  })

  // Of 3000 paragraphs, between 50 and 300 remain, enough to fill a page. A part of over two
  // million characters is left out whole, including its "x", even though nearly all of it is a
  // comment that nobody would see.
  it.each([
    ['end where no page has room for more', p('x').repeat(3000), /^(x\|){50,300}$/],
    [
      'are left out where they are larger than any text',
      `${p('x')}<!--${' '.repeat(2e6)}-->`,
      /^\|$/,
    ],
  ])('%s', (_fact, head, shown) => {
    const section = '<w:sectPr><w:footerReference w:type="default" r:id="head"/></w:sectPr>'
    const payload = convertBody(p('a') + section, { headers: { head } })
    const { content } = rootPart(payload, 'page_decorate')
    const footer = content!.find(({ type, attrs }) => type === 'footer' && attrs?.type === 'normal')
    expect(textOf([footer!])).toMatch(shown)
  })

  it('draw the lines around the page, on the first one alone where the file says so', () => {
    const line = (side: string) => `<w:${side} w:val="single" w:sz="6" w:space="24"/>`
    const payload = convertBody(
      `${p('a')}<w:sectPr><w:pgSz w:w="12240" w:h="15840"/><w:pgBorders w:offsetFrom="page" w:display="firstPage">${line('top')}${line('bottom')}</w:pgBorders></w:sectPr>`,
    )
    const { attrs, content } = rootPart(payload, 'page_decorate')
    // A footer lies over the header of its page, and the lines over both.
    expect(attrs?.sections).toMatchObject([{ footer: { cover: 'cover', normal: '' } }])
    const footers = content!.filter(({ type }) => type === 'footer')
    // The footers come as cover, another kind and normal. The lines around the page are drawn in
    // the first block of one, if at all.
    const [cover, , normal] = footers.map(({ content: blocks }) => blocks?.[0]?.content?.[0])
    // 24 pt from the paper's edge are 32 px, and `w:sz` 6 is a line of 1 px, whose middle lies at
    // 32.5.
    expect(cover?.attrs?.config).toMatchObject({ alignment: 'over-page', top: 32.5 })
    expect(normal).toBe(undefined)
  })

  itInTestFonts('tell of the watermark', () => {
    // The watermark is a shape in the header; its words, colour and angle come from the shape, its
    // font and opacity from the elements inside.
    const shape =
      '<w:pict><v:shape id="PowerPlusWaterMarkObject1" style="width:400pt;rotation:315" fillcolor="#c00000"><v:fill opacity=".5"/><v:textpath style="font-family:&quot;Calibri&quot;" string="SECRET"/></v:shape></w:pict>'
    const convert = (more: string) =>
      convertBody(
        `${p('a')}<w:sectPr><w:headerReference w:type="default" r:id="head"/>${more}</w:sectPr>`,
        { headers: { head: `<w:p>${run(shape)}</w:p>` } },
      )
    // `titlePg` gives the first page a header of its own, and as only the default one has the
    // shape, the watermark has to skip that page.
    const withCover = rootPart(convert('<w:titlePg/>'), 'settings').attrs
    expect(withCover).toMatchObject({
      finalSection: { watermark: { config: { skipsFirst: true } } },
    })
    // `toEqual` here also proves that `skipsFirst` is missing where the first page has no header
    // of its own.
    expect(rootPart(convert(''), 'settings').attrs).toEqual({
      finalSection: {
        watermark: {
          type: 'text',
          config: {
            angle: 315,
            content: 'SECRET',
            color: '#c00000',
            opacity: 0.5,
            fontFamily: 'Calibri',
          },
        },
      },
    })
  })
})

it('puts footnotes behind the block that refers to them, endnotes behind the text, and numbers both', () => {
  const blocks = bodyOf(
    `<w:p>${run('<w:footnoteReference w:customMarkFollows="1" w:id="7"/><w:t>*</w:t>')}${text('a')}${run('<w:footnoteReference w:id="5"/>')}${run('<w:footnoteReference w:id="2"/>')}${run('<w:endnoteReference w:id="1"/>')}</w:p>${p('below')}`,
    {
      footnotes: `<w:footnote w:id="2"><w:p>${run('<w:footnoteRef/>')}${text(' two')}</w:p></w:footnote><w:footnote w:id="5">${p('five')}</w:footnote><w:footnote w:id="7">${p('* own sign')}</w:footnote>`,
      endnotes: `<w:endnote w:id="1">${p('end')}</w:endnote>`,
    },
  )
  // The note with its own sign uses up no number, so note 5 is the first and note 2 the second;
  // endnotes count apart, as "i". Notes stand in the order of their references, not in that of the
  // file. "five" shows no number because its text has no `w:footnoteRef`.
  expect(textOf(blocks)).toBe('*a12i|* own sign|five|2 two|below|end|')
  // Seven blocks: the paragraph, its three notes, "below", and then the rule above the endnotes
  // and the endnote, which name no footnote.
  expect(blocks.map(({ attrs }) => attrs?.footnote ?? '').join()).toBe(',7,5,2,,,')
  // `at` counts characters of the paragraph "*a12i": the sign stands at 0, the numbers at 2 and 3.
  expect(blocks[0]!.attrs?.footnotes).toEqual([
    { at: 0, id: '7' },
    { at: 2, id: '5' },
    { at: 3, id: '2' },
  ])
  // "*" and "a" look the same and are one text; the number after them is raised and smaller.
  expect(marksOf(blocks).slice(0, 2)).toEqual(['', 'font_size 8,superscript'])
})

it('has endnotes below a drawing that reaches over the end of the text, however long the footnotes are', () => {
  // 1828800 EMU are 192 px of height, far more than the one line of text that the drawing is
  // anchored to.
  const size = 'cx="914400" cy="1828800"'
  const drawing = `<w:drawing><wp:anchor><wp:positionV relativeFrom="paragraph"><wp:posOffset>0</wp:posOffset></wp:positionV><wp:extent ${size}/><wp:wrapNone/><a:graphic><a:graphicData><wps:wsp><wps:spPr><a:xfrm><a:ext ${size}/></a:xfrm><a:prstGeom prst="rect"/></wps:spPr><wps:bodyPr/></wps:wsp></a:graphicData></a:graphic></wp:anchor></w:drawing>`
  const spaceAboveNotes = (footnotes: string) => {
    const blocks = bodyOf(
      `<w:p>${run(drawing)}${run('<w:footnoteReference w:id="1"/><w:endnoteReference w:id="1"/>')}</w:p>`,
      { footnotes, endnotes: `<w:endnote w:id="1">${p('end')}</w:endnote>` },
    )
    // The block before the rule is the one that makes room for the drawing.
    return blocks[blocks.findIndex(({ type }) => type === 'horizontal_rule') - 1]
  }
  const space = spaceAboveNotes('')
  // An "i", the endnote's number, would mean that this is the paragraph with the references itself
  // and that no block makes room.
  expect(textOf([space!])).not.toContain('i')
  // Footnotes follow the paragraph among the blocks, but they must not be counted as text beside
  // the drawing, or the endnotes would move up under it.
  expect(spaceAboveNotes(`<w:footnote w:id="1">${p('a').repeat(5)}</w:footnote>`)).toEqual(space)
})

it('numbers notes as their section does', () => {
  // The commas of `join()` fall between runs, where they are no text, so they don't show in the
  // result.
  const references = (...ids: number[]) =>
    ids
      .map(id => run(`<w:footnoteReference w:id="${id}"/><w:endnoteReference w:id="${id}"/>`))
      .join()
  const section = (format: string) =>
    `<w:sectPr><w:footnotePr><w:numFmt w:val="${format}"/><w:numRestart w:val="eachSect"/></w:footnotePr><w:type w:val="continuous"/></w:sectPr>`
  const blocks = bodyOf(
    `<w:p><w:pPr>${section('lowerLetter')}</w:pPr>${references(1, 2)}</w:p><w:p>${references(3, 4)}</w:p>${section('chicago')}`,
    {
      settings: '<w:endnotePr><w:numFmt w:val="decimal"/><w:numStart w:val="5"/></w:endnotePr>',
    },
  )
  // Footnotes begin anew in the second section and change from letters to signs: a, b, then *, †.
  // Endnotes start at 5 as the settings say and run on over both sections to 8.
  expect(textOf(blocks)).toBe('a5b6|*7†8|')
})

it('leaves it to the pages to number their footnotes where each begins anew', () => {
  const [paragraph] = bodyOf(
    `<w:p>${run('<w:footnoteReference w:id="4"/>')}${run('<w:footnoteReference w:id="7"/>')}</w:p>`,
    { settings: '<w:footnotePr><w:numRestart w:val="eachPage"/></w:footnotePr>' },
  )
  const marks = paragraph!.content!.map(node => node.marks?.find(({ _ }) => _ === 'page_field'))
  // The final number depends on where a page ends, so the text has a mark instead, whose `target`
  // is the id of the note.
  const mark = { _: 'page_field', value: 'footnote', format: 'decimal' }
  expect(marks).toEqual([
    { ...mark, target: '4' },
    { ...mark, target: '7' },
  ])
})

it('ties comments to their text and answers to their comment', () => {
  // Comment 0 spans "b". Comment 7 has a reference but no range, so it takes the way of
  // `markOfUnanchored`.
  const payload = convertBody(
    `<w:p>${text('a')}<w:commentRangeStart w:id="0"/>${text('b')}<w:commentRangeEnd w:id="0"/>${text('c')}${run('<w:commentReference w:id="7"/>')}</w:p>`,
    {
      comments: `<w:comment w:id="0" w:author="Ann" w:date="2020-01-02T03:04:05Z"><w:p w14:paraId="A1">${text('Why?')}</w:p></w:comment><w:comment w:id="1" w:author="Bob"><w:p w14:paraId="B2">${text('Because')}</w:p></w:comment><w:comment w:id="2" w:author="Dee"><w:p w14:paraId="C3">${text('I see')}</w:p></w:comment><w:comment w:id="7" w:author="Cid">${p('no range')}</w:comment>`,
      commentsExtended:
        '<w15:commentEx w15:paraId="A1" w15:done="1"/><w15:commentEx w15:paraId="B2" w15:paraIdParent="A1" w15:done="0"/><w15:commentEx w15:paraId="C3" w15:paraIdParent="B2" w15:done="0"/>',
    },
  )
  const [first, second] = payload.comment.data
  expect(first).toMatchObject({
    author: 'Ann',
    status: 1,
    text: 'Why?',
    timestamp: 1577934245000,
    replies: [
      { author: 'Bob', status: 0, text: 'Because' },
      { author: 'Dee', status: 0, text: 'I see' },
    ],
  })
  const [paragraph] = rootPart(payload, 'edit_area').content!
  const tracked = paragraph?.content?.map(node => node.marks?.find(({ _ }) => _ === 'tracking')?.id)
  // The reference gives no text of its own, so the second comment is tied to "c", the text before
  // it.
  expect(tracked).toEqual([undefined, [first?.id], [second?.id]])
})

it('has a text name no more comments than anybody can read, if they never end', () => {
  const ids = [...Array(1000).keys()]
  // The ranges begin but never end. Without a limit, the n-th text would name n comments, 500,500
  // ids over the 1000 texts.
  const begin = (id: number) => `<w:commentRangeStart w:id="${id}"/>${text('a')}`
  const comments = ids.map(id => `<w:comment w:id="${id}">${p('b')}</w:comment>`).join('')
  const [paragraph] = bodyOf(`<w:p>${ids.map(begin).join('')}</w:p>`, { comments })
  const named = paragraph!.content!.map(({ marks }) => (marks!.at(-1)!.id as string[]).length)
  // Exactly 100 shows that `Comments` fills up to `mostAtOnce` and then takes no more.
  expect(Math.max(...named)).toBe(100)
})

it('shrinks a table that would leave the paper until it stands on it', () => {
  // The columns are 3000 twips or 200 px wide.
  const table = (columns: number) =>
    `<w:tbl><w:tblGrid>${'<w:gridCol w:w="3000"/>'.repeat(columns)}</w:tblGrid><w:tr>${`<w:tc>${p('a')}</w:tc>`.repeat(columns)}</w:tr></w:tbl>`
  const size = '<w:sectPr><w:pgSz w:w="12240" w:h="15840"/></w:sectPr>'
  const widths = [3, 4].map(columns => {
    const [table_] = bodyOf(table(columns) + p('') + size).filter(({ type }) => type === 'table')
    const columnWidths = table_?.attrs?.colgroup as readonly { width: number }[]
    return Math.round(columnWidths.reduce((sum, { width }) => sum + width, 0))
  })
  // From 90 px, where the text of its cells lines up with the margin, to 12 px before the paper's edge at 816.
  expect(widths).toEqual([600, 714])
})

describe('files made to do harm', () => {
  it('end in a document for styles in a circle and absurd numbers', () => {
    // The two styles are based on each other, so following them has to stop at one that was met
    // before.
    const styles =
      '<w:style w:type="paragraph" w:styleId="a"><w:basedOn w:val="b"/></w:style><w:style w:type="paragraph" w:styleId="b"><w:basedOn w:val="a"/></w:style>'
    // `1e999` is infinite as a number, and `__proto__` is a key that plain objects have without
    // being given it.
    const properties =
      '<w:pStyle w:val="a"/><w:ind w:left="1e999" w:hanging="99999999999999999999"/><w:spacing w:line="-99999999" w:lineRule="exact"/><w:tabs><w:tab w:pos="999999999" w:leader="dot"/></w:tabs><w:numPr><w:ilvl w:val="99"/><w:numId w:val="__proto__"/></w:numPr>'
    const blocks = bodyOf(p('a', properties, '<w:sz w:val="99999999"/>'), { styles })
    expect(textOf(blocks)).toBe('a|')
    const { indentLeft = 0, indentFirst = 0, lineBox } = blocks[0]?.attrs ?? {}
    for (const number of [indentLeft, indentFirst, (lineBox as LineBox).height]) {
      // The comparison also fails for NaN and for infinite numbers, so it proves that the lengths
      // are real ones.
      expect(Math.abs(Number(number))).toBeLessThan(50_000)
    }
  })

  it('keep the text of tables nested without end', () => {
    const depth = 60
    const open = '<w:tbl><w:tr><w:tc>'.repeat(depth)
    // A cell has to end with a paragraph, hence the `w:p` after each inner table.
    const close = '</w:tc></w:tr></w:tbl><w:p/>'.repeat(depth)
    // How deep the result is nested is left open; what counts is that the innermost text is still
    // there.
    expect(textOf(bodyOf(open + p('inside') + close))).toContain('inside')
  })
})
