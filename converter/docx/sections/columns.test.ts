/*
 * Checks where the columns of a section stand and what they do to the blocks in them. Each case
 * converts a body and reads its `edit_area` node: `columnSections` for the ranges and places of
 * columns, the content for widths, paddings and breaks. Section properties inside a paragraph end
 * a section there, while those after the last block belong to the last section.
 */
import { expect, it } from 'vitest'
import { convertBody, p, rootPart, textOf } from '../testing/convert-body.ts'

/**
 * The text is 11906 − 1440 − 1466 = 9000 twips wide, which is 600 px. The widths expected below
 * follow from that.
 */
const section = (columns: string, type = 'continuous') =>
  `<w:sectPr><w:type w:val="${type}"/><w:pgSz w:w="11906" w:h="16838"/><w:pgMar w:left="1440" w:right="1466"/>${columns}</w:sectPr>`

const areaOf = (body: string) => rootPart(convertBody(body), 'edit_area')

it('has the text of a section run in its columns, which are equally high above the next one', () => {
  const narrow =
    '<w:cols w:num="3" w:equalWidth="0" w:sep="1"><w:col w:w="2000" w:space="500"/><w:col w:w="6500"/></w:cols>'
  const { attrs } = areaOf(
    p('title', section('')) +
      p('two') +
      p('end', section('<w:cols w:num="2" w:space="600"/>')) +
      p('three', section(narrow)) +
      section('<w:cols w:num="1"/>', 'nextPage'),
  )
  // With 600 twips, or 40 px, between them, two columns get (600 − 40) / 2 = 280 px each. In the
  // other section `w:num` says 3, but its two `w:col` elements decide; the line stands halfway
  // between 133.33 and 166.67, at 150.
  expect(attrs?.columnSections).toMatchObject([
    { block: 1, end: 3, isBalanced: true, columns: [{ left: 0, width: 280 }, { left: 320 }] },
    {
      block: 3,
      end: 5,
      lines: [150],
      columns: [{ width: 133.33 }, { left: 166.67, width: 433.33 }],
    },
  ])
})

it('leaves no columns that lie on each other', () => {
  // A negative distance counts as 0, so each column gets half of the 600 px.
  const { attrs } = areaOf(p('text') + section('<w:cols w:num="2" w:space="-5000"/>'))
  expect(attrs?.columnSections).toMatchObject([
    {
      columns: [
        { left: 0, width: 300 },
        { left: 300, width: 300 },
      ],
    },
  ])
})

it('has one column where the file has no widths for several', () => {
  // Both widths are 0, so the scale becomes infinite and 0 times it is no number, which fails the
  // comparison with the least width.
  const columns = '<w:cols w:num="2" w:equalWidth="0"><w:col/><w:col/></w:cols>'
  expect(areaOf(p('text') + section(columns)).attrs?.columnSections).toBeUndefined()
})

it('gives paragraphs and tables the width of their column', () => {
  const cells = '<w:tc><w:tcPr><w:tcW w:w="4500" w:type="dxa"/></w:tcPr><w:p/></w:tc>'.repeat(2)
  const blocks = areaOf(
    `${p('text')}<w:tbl><w:tblGrid/><w:tr>${cells}</w:tr></w:tbl>${section('<w:cols w:num="2" w:space="600"/>')}`,
  ).content!
  // What the column leaves of the text's width becomes room on the right: 600 − 280 = 320.
  expect(blocks[0]!.attrs).toMatchObject({ indentRight: 320, columnWidth: 280 })
  // The cells ask for 300 px each, 600 together, and have to shrink to the column's 280; the limit
  // leaves 1 px of leeway.
  const columns = blocks[1]!.attrs!.colgroup as { width: number }[]
  expect(Math.round(columns[0]!.width + columns[1]!.width)).toBeLessThanOrEqual(281)
})

it('begins columns below lines around the last paragraph above them', () => {
  const ruled = '<w:pBdr><w:bottom w:val="single" w:sz="8"/></w:pBdr>'
  const two = section('<w:cols w:num="2"/>')
  const { attrs, content } = areaOf(p('title', ruled) + p('', section('')) + p('text') + two)
  const { block, end } = (attrs!.columnSections as { block: number; end: number }[])[0]!
  // Compares text instead of indexes, so it holds however many blocks the title and its line
  // become.
  expect(textOf(content!.slice(block, end))).toBe('text|')
})

it.each([
  ['an equation', '<m:oMath><m:r><m:t>x</m:t></m:r></m:oMath>'],
  ['a symbol', '<w:r><w:sym w:font="Symbol" w:char="F061"/></w:r>'],
])('gives %s below a break the width of its own column', (_name, content) => {
  const columns =
    '<w:cols w:num="2" w:equalWidth="0"><w:col w:w="3000" w:space="500"/><w:col w:w="5500"/></w:cols>'
  // A break counts as above the text only if visible content follows it in the paragraph. Were the
  // equation or symbol not recognised, the paragraph would get the first column's 200 px instead
  // of 5500 twips, or 366.67 px.
  const below = `<w:p><w:r><w:br w:type="column"/></w:r>${content}</w:p>`
  const { content: blocks } = areaOf(p('a') + below + section(columns))
  expect(blocks!.at(-1)!.attrs!.columnWidth).toBe(366.67)
})

it('tells breaks that end a column from those that end the page', () => {
  const breaks = (...types: string[]) =>
    types.map(type => `<w:r><w:br w:type="${type}"/></w:r>`).join('')
  const paragraph = (...types: string[]) => `<w:p>${breaks(...types)}<w:r><w:t>a</w:t></w:r></w:p>`
  const text = paragraph('column') + paragraph('page', 'column') + paragraph('column', 'page')
  const { content } = areaOf(p('first') + text + section('<w:cols w:num="2"/>'))
  // Both kinds become a `page_break` node, told apart by `endsColumn`.
  const kinds = content!.map(({ type, attrs }) =>
    type === 'page_break' ? (attrs?.endsColumn ? 'column' : 'page') : type,
  )
  expect(kinds.filter(kind => kind !== 'paragraph')).toEqual([
    'column',
    ...['page', 'column'],
    ...['column', 'page'],
  ])
})

it.each([
  ['a ground', '<w:shd w:val="clear" w:fill="00ff00"/>'],
  ['lines', '<w:pBdr><w:bottom w:val="single" w:sz="8"/></w:pBdr>'],
])('begins all columns below the distance that a title with %s keeps', (_look, look) => {
  const title = p('title', `${look}<w:spacing w:after="300"/>`)
  const { content, attrs } = areaOf(
    `${title}<w:p><w:pPr>${section('')}</w:pPr></w:p>${p('two', '<w:spacing w:before="360"/>')}${section('<w:cols w:num="2"/>')}`,
  )
  // The title keeps 300 twips, or 20 px, below it: 1 + 19. The text in the columns asks for 360
  // twips, or 24 px, above it, of which 20 are already there, so 4 remain.
  const [{ block: first }] = attrs!.columnSections as [{ block: number }]
  // The paragraph that keeps the distance is 1 px high itself.
  expect(content!.slice(first - 1, first + 1)).toMatchObject([
    { attrs: { paddingTop: 19 } },
    { attrs: { paddingTop: 4 } },
  ])
})

it('begins sections in the next column, or on a new page where there is none', () => {
  const read = (before: string, columns: string) => {
    const { attrs, content } = areaOf(
      p('a', section(before)) + p('b') + section(columns, 'nextColumn'),
    )
    const ranges = (attrs?.columnSections as { block: number; end: number }[] | undefined) ?? []
    const ends = content!.flatMap(({ type, attrs: own }) =>
      type === 'page_break' ? [own?.endsColumn ? 'column' : 'page'] : [],
    )
    return [ends, ranges.map(({ block, end }) => [block, end])]
  }
  const [one, two, three] = [1, 2, 3].map(count => `<w:cols w:num="${count}"/>`)
  // Columns of the same number go on, so both sections share one range of three blocks: a, the
  // break and b. Where the number changes, the break ends the page and belongs to the range before
  // it.
  expect(read(two!, two!)).toEqual([['column'], [[0, 3]]])
  expect(read(one!, one!)).toEqual([['page'], []])
  expect(read(two!, three!)).toEqual([
    ['page'],
    [
      [0, 2],
      [2, 3],
    ],
  ])
})
