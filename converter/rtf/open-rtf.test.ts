/*
 * Runs small RTF texts through `openRtf`, which yields a package of modern word-processing parts,
 * and then through `convertDocx`, which turns that package into the editor's document JSON. Most
 * checks look at the JSON, by way of the helpers that search nodes and join their texts. Where a
 * detail shows better in the parts, the test reads the XML, often serialised to a string and
 * matched in document order. Lengths in RTF are mostly 1/20 pt, so 15 of them make one pixel of
 * the JSON and one of them makes 635 units of a drawing.
 */
import { expect, it } from 'vitest'
import { itInTestFonts } from '#common/testing/in-test-fonts.ts'
import { timeAtOnce } from '#common/testing/time-by-size.ts'
import { ReadingBudget } from '../container/reading-budget.ts'
import type { NodeJson } from '../document-json.ts'
import { convertDocx } from '../docx/convert-docx.ts'
import { FileImages } from '../images/file-images.ts'
import { childElement, descendant, elements, ownText } from '../xml/xml-element.ts'
import { openRtf } from './open-rtf.ts'

/**
 * Puts `content` inside the outermost group, so an extra `}` in it ends the file early and leaves
 * the last bracket over, while a missing one leaves a group open. `behind` stands after that last
 * bracket. The damage cases depend on both.
 */
function read(content: string, budget = new ReadingBudget(), behind = '') {
  const text = `{\\rtf1\\ansi ${content}}${behind}`
  const bytes = Uint8Array.from(text, character => character.charCodeAt(0))
  const file = openRtf(bytes, budget)
  // The body is only the `edit_area`. Headers and footers are its siblings in the document, so
  // tests about those need `document` or `file` instead.
  const document = convertDocx(file, new FileImages(file)).content.data!
  return { file, document, body: document.content!.find(({ type }) => type === 'edit_area')! }
}

/**
 * Gives a node before its descendants and goes on searching inside a match. An outer table thus
 * comes before the one in its cell, which the destructuring in the tests relies on.
 */
const find = (node: NodeJson, type: string): NodeJson[] => [
  ...(node.type === type ? [node] : []),
  ...(node.content ?? []).flatMap(child => find(child, type)),
]
/**
 * Joins without any separator, and a node with neither text nor content, such as a tab, adds
 * nothing. Text of a nested table runs straight on from the cell around it.
 */
const textOf = (node: NodeJson): string =>
  node.type === 'text' ? node.text! : (node.content ?? []).map(textOf).join('')
const paragraphsOf = (node: NodeJson) => find(node, 'paragraph').map(textOf)

// Two cases show when `mendBrackets` leaves a file alone. In the one written over a longer file,
// the six characters up to the first end, `\par}` with its line end, equal those at the last
// bracket, so the rest is old text. In the one written over lines, the endings differ, but the
// depth at the end is -1 and the rest has no `\par` or `\pard`, which is then required as proof.
// Among the numbers, -10179 and -8704 are 55357 and 56832 as unsigned 16 bits, the two halves of
// one emoji.
it.each([
  ['a group that ends', '{\\b bold} plain\\par next', ['bold plain', 'next']],
  ['groups too deep', `a${'{'.repeat(2000)}b${'}'.repeat(2000)}\\par c`, ['a', 'c']],
  ['numbers with a fallback', "\\uc1 \\u26085?\\u26412\\'3f \\u-10179?\\u-8704?", ['日本 😀']],
  ['bytes of the font', "{\\fonttbl{\\f1\\fcharset128 MS;}}\\f1 \\'93\\'fa", ['日']],
  [
    'the letters of the West among others',
    "\\ansicpg936{\\fonttbl{\\f0\\fcharset0 A;}{\\f1 B;}}\\f0 \\'fc\\f1 \\'c4\\'e3",
    ['ü你'],
  ],
  ['the letters of older systems', "\\pc\\'81", ['ü']],
  ['signs', "\\ansicpg936{\\fonttbl{\\f0\\fcharset2 Wingdings;}}\\f0 \\'fc", ['✓']],
  ['signs and hidden groups', '{\\*\\unknown no}a\\~b\\emdash c{\\info no}', ['a\u00a0b—c']],
  ['capitals as their language has them', '\\deflang1055\\caps i{\\lang1033 i}', ['İI']],
  ['what was deleted', 'kept {\\deleted gone}', ['kept ']],
  ['nothing behind its end', 'text}\\par {garbage', ['text']],
  ['a file with another behind it', 'a\0}{\\rtf1\\pard b\\par', ['a']],
  ['a file written over a longer one', 'a\\par\n}er\\par\n\\pard deleted\\par\n', ['a']],
  ['a short file written over lines', 'a\\\nnew}b\\\ndeleted', ['a', 'new']],
  ['a file that lacks its last bracket', '{{\\b Gr\xfc\xdfe}\\par', ['Grüße']],
  ['a file that is cut off', '{\\b one{\\i two', ['onetwo']],
  [
    'a file whose brackets never come right',
    `a${'{'.repeat(2000)}\\pard ${'}'.repeat(2001)}\\pard \\bin3 `,
    ['a'],
  ],
])('reads the text of %s', (_, content, paragraphs) => {
  // Compares the whole list, so a stray empty paragraph or text from behind the end fails as well
  // as a lost one.
  expect(paragraphsOf(read(content).body)).toEqual(paragraphs)
})

// The first case has depth 1 at the zeros and -1 at the end. That makes 1 - (-1) = 2 groups open
// behind the place against 1 before it, and as the rest reads like words of a paragraph,
// `bracketsBetween` puts in a single `{`. The fonts have 3 groups before and 1 behind, hence `}}`.
// For the styles, `withCutWord` also takes away `{\styl`, which leaves 1 before and 3 behind, and
// the two new beginnings go into a `\lost` group that isn't shown.
it.each([
  ['a group without its beginning', '\\pard a\\par\0\0b c}\\par d', ['a', 'b c', 'd']],
  ['fonts without their end', '{\\fonttbl{\\f0 A;\0\0\\pard b\\par c', ['b', 'c']],
  ['styles without their name', '{\\styl\0\0 A;}{\\s1 B;}}\\pard b\\par c', ['b', 'c']],
  ['a picture with other signs', '{\\pict\\pngblip 89\x01}\x0250}\\pard b\\par c', ['b', 'c']],
  ['a link', '\\pard a\\par\0\0LINK "b"}{\\fldrslt b}}c\\par d', ['a', 'c', 'd']],
  ['words with a bracket', '\\pard {\\b a\\{\0 b\\par c', ['a{ b', 'c']],
  ['a group that ends like the file', '\\pard {\\b a\0}\\par }\\pard b\\par ', ['a', 'b']],
  ['lines that end with a backslash', '\\pard a\0}b\\\nc', ['ab', 'c']],
  ['a text, by other letters', '\\pard a}b}{\\pard\\par c', ['ab', 'c']],
  ['fonts, by other letters', '{\\fonttbl{\\f0 A;{B\\pard b\\par c', ['b', 'c']],
  ['hidden text', '{\\v b}\\pard a\\par\0\0b c}d\\par e', ['a', 'd', 'e']],
])('shows what stands behind the damage in %s', (_, content, paragraphs) => {
  // A line end and a zero may follow the last bracket. The zero would itself count as an unusual
  // sign, but `mendBrackets` searches for damage only up to the last `}`, so both rounds must give
  // the same text.
  for (const behind of ['', '\r\n\0']) {
    expect(paragraphsOf(read(content, undefined, behind).body)).toEqual(paragraphs)
  }
})

itInTestFonts('knows fonts whose names are written in their own characters', () => {
  // Takes the font mark of the first text, which is set in the font with the given name. Charset
  // 134 tells how the bytes of that name are to be read.
  const fontOf = (name: string) =>
    find(read(`{\\fonttbl{\\f1\\fcharset134 ${name};}}\\f1 text`).body, 'text')[0]!.marks!.find(
      ({ _ }) => _ === 'font_family',
    )
  expect(fontOf("\\'cb\\'ce\\'cc\\'e5")).toEqual(fontOf('\\u23435 ?\\u20307 ?'))
  // Without this, the line above would also pass if every unknown name led to the same substitute
  // font or to no mark at all.
  expect(fontOf("\\'cb\\'ce\\'cc\\'e5")).not.toEqual(fontOf("\\'ba\\'da"))
})

it('shows nothing of the mark of UTF-8 before a file', () => {
  // Built by hand because `read` puts `{\rtf1` first, and here three bytes have to stand in front
  // of it.
  const bytes = Uint8Array.from('\xef\xbb\xbf{\\rtf1 text}', character => character.charCodeAt(0))
  const file = openRtf(bytes, new ReadingBudget())
  const { data } = convertDocx(file, new FileImages(file)).content
  // If the three bytes were taken for text, they would appear at the head of this first paragraph.
  expect(paragraphsOf(data!)[0]).toBe('text')
})

it('reads tables with cells that reach over columns, and tables in them', () => {
  // The first row has edges at 2000 and 4000, the second only at 4000, so its one cell covers both
  // columns. The inner table is written the other way round from the outer one: its text comes
  // first, and `\nesttableprops` describes the row afterwards. `\nonesttables` holds a substitute
  // for programs without nested tables, whose `\par` must not add a paragraph.
  const { body } = read(
    '\\trowd\\cellx2000\\cellx4000\\pard\\intbl a\\cell b\\cell\\row' +
      '\\trowd\\cellx4000\\pard\\intbl wide' +
      '\\par\\itap2 in\\nestcell{\\nonesttables\\par}' +
      '{\\*\\nesttableprops\\trowd\\trgaph90\\cellx900\\nestrow}{\\nonesttables\\par}' +
      '\\pard\\intbl\\cell\\row\\pard after',
  )
  const [outer, inner] = find(body, 'table')
  // The covered column still has an entry of its own, an empty one, and `widein` is the text of
  // the cell joined with that of the table in it.
  expect(outer!.content!.map(row => row.content!.map(textOf))).toEqual([
    ['a', 'b'],
    ['widein', ''],
  ])
  expect(outer!.content![1]!.content![0]!.attrs).toMatchObject({ colspan: 2 })
  expect(inner!.content!.map(row => paragraphsOf(row))).toEqual([['in']])
  // The outer cell has no room around its text.
  expect(inner!.attrs!.indent).toBe(-6.5)
  // `\pard` without `\intbl` has to lead out of both tables again.
  expect(paragraphsOf(body).at(-1)).toBe('after')
})

// The row describes one cell but ends three. Surplus cells are dropped if they are empty to the
// end of the row. In the second case the third has text, so the empty one before it must stay, or
// `c` would move to another column.
it.each([
  ['no empty cells beyond those that a row describes', 'a\\cell\\cell\\cell', 1],
  ['all cells with text', 'a\\cell\\cell c\\cell', 3],
])('has %s', (_, cells, count) => {
  const { body } = read(`\\trowd\\cellx2000\\pard\\intbl ${cells}\\row`)
  expect(find(body, 'table_cell')).toHaveLength(count)
})

it('takes cells that are described where their texts begin', () => {
  // Descriptions of cells stand between the texts here, with `\pard` in the middle, so neither
  // `\pard` nor `\cell` may discard what is known of the row. `\brdrt` belongs to the second
  // paragraph and not to its cell.
  const { body } = read(
    '\\trowd\\pard\\qc\\clbrdrb\\brdrs\\brdrw20 \\cellx1500\\intbl a\\cell' +
      '\\pard\\brdrt\\brdrs\\cltxbtlr\\cellx4500\\intbl b\\cell\\row',
  )
  const [table] = find(body, 'table')
  const [first, second] = table!.content![0]!.content!
  // The edges are at 1500 and 4500, which gives widths of 1500 / 15 = 100 and 3000 / 15 = 200
  // pixels.
  expect(table!.attrs!.colgroup).toEqual([{ width: 100 }, { width: 200 }])
  expect([first!.attrs!.borderBottomWidth, second!.attrs!.borderBottomWidth]).toEqual([1, 0])
  // Text that runs upwards is put into a turned shape inside the cell, as the cell itself has no
  // direction.
  expect(find(second!, 'shape')[0]!.attrs!.config).toMatchObject({ deg: 270 })
})

it('puts paragraphs with a place of their own there', () => {
  const place = '\\phpg\\pvpg\\posx1500\\posy300\\absw3000\\absh-600\\dxfrtext150'
  const { body } = read(`{\\pard${place} a\\par}\\pard b\\par`)
  const [box] = find(body, 'shape')
  // In pixels, `\posy300` is 20, `\absw3000` is 200 and `\absh-600` is 40, where the minus sign
  // marks an exact height. `\dxfrtext150` keeps other text 10 away, so the obstacle reaches from
  // 20 - 10 = 10 to 20 + 40 + 10 = 70.
  expect(box!.attrs!.config).toMatchObject({
    top: 20,
    width: 200,
    height: 40,
    obstacle: { top: 10, bottom: 70 },
  })
  expect(textOf(body)).toBe('ab')
})

it('keeps the room in cells, as rows and cells say it', () => {
  // A width counts by the unit word that goes with it: 3 means 1/20 pt, and with 0 the width is
  // void, which is why `\trpaddt50` gives 0.
  const { file } = read(
    '\\trowd\\trgaph90\\trpaddl200\\trpaddfl3\\trpaddt50\\trpaddft0\\cellx2000' +
      '\\clpadt0\\clpadft3\\clpadl70\\cellx4000\\pard\\intbl a\\cell b\\cell\\row',
  )
  // Depends on `w:w` being written before `w:type`, as the attributes are matched in their
  // serialised order.
  const widths = (text: string) =>
    [...text.matchAll(/"w:(\w+)","attributes":{"w:w":"(\d+)","w:type"/g)].map(
      ([, side, width]) => `${side} ${width}`,
    )
  // The properties of the table stand before its grid and those of the cells behind it, so
  // splitting there keeps the two kinds of margins apart.
  const margins = JSON.stringify(file.readXml('word/document.xml')).split('"w:tblGrid"')
  // The right side isn't named in the file and falls back to the 90 of `\trgaph`, while the left
  // has its own 200.
  expect(widths(margins[0]!)).toEqual(['tblInd 200', 'top 0', 'left 200', 'bottom 0', 'right 90'])
  // Where cells say it, top and left have each other's names.
  expect(widths(margins[1]!)).toEqual(['tcW 2000', 'tcW 2000', 'top 70', 'left 0'])
})

it('keeps links, notes, pictures and lists', () => {
  // The text uses list number 0. `ListNumbers` maps that to 1, the count of overrides so far,
  // because 0 would mean no list in the new file. The `\'01` in the level text is its length,
  // which `makeLevel` cuts off along with the semicolon.
  const { body, file } = read(
    "{\\*\\listtable{\\list{\\listlevel\\levelnfc23{\\leveltext\\'01\\u8226 ?;}{\\levelnumbers;}}\\listid5}}" +
      '{\\*\\listoverridetable{\\listoverride\\listid5\\ls0}}' +
      '{\\field{\\*\\fldinst HYPERLINK "https://a.example/"}{\\fldrslt link}}{\\footnote note}\\par' +
      '{\\pard\\ls0{\\listtext x}item\\par}{\\pict\\pngblip\\picwgoal300\\pichgoal150 89504e47}',
  )
  expect(JSON.stringify(body)).toContain('https://a.example/')
  // The list is known, so the `x` in `\listtext`, a marker written out for simpler programs, has
  // to disappear.
  expect(paragraphsOf(body)).toContain('item')
  expect(JSON.stringify(find(body, 'paragraph')[2])).toContain('list')
  expect(find(body, 'picture')).toHaveLength(1)
  expect(file.has('word/footnotes.xml')).toBe(true)
})

it('tells headings and the markers of lists from other text', () => {
  // `\ls9` has no override, so `idOf` gives undefined and the written marker `4.` is the only one
  // there is: it stays. The level text is a length, a place for the number and a dot; in a bullet
  // `makeLevel` drops the place, which leaves `·`. The 4 comes from the override and replaces the
  // start that the list itself has. The shortcut in `\keycode` must not get into the name of the
  // style, or the heading wouldn't be recognised.
  const { body } = read(
    '{\\stylesheet{\\s0 Normal;}{\\s3{\\*\\keycode \\ctrl n}heading 2;}}' +
      "{\\*\\listtable{\\list{\\listlevel\\levelnfc23{\\leveltext\\'02\\'00\\'b7;}}\\listid5}}" +
      '{\\*\\listoverridetable{\\listoverride\\listid5{\\lfolevel\\listoverridestartat\\levelstartat4}\\ls1}}' +
      '\\pard\\s3 Part\\par{\\pntext -\\tab}\\pard\\ls1 counted\\par' +
      '{\\listtext 4.}\\pard\\ls9 written\\par',
  )
  // Levels are counted from 0 in the JSON, so `heading 2` is 1.
  expect(find(body, 'paragraph').map(({ attrs }) => attrs?.headingLevel)[0]).toBe(1)
  expect(paragraphsOf(body)).toEqual(['Part', 'counted', '4.written'])
  expect(JSON.stringify(body.attrs!.listMap)).toContain('{"start":4,"format":"bullet_·"')
})

it('has numbers as bold as their list says', () => {
  const { body } = read(
    "{\\*\\listtable{\\list{\\listlevel\\levelnfc0{\\leveltext\\'02\\'00.;}\\b\\fi-360\\li720}\\listid5}}" +
      '{\\*\\listoverridetable{\\listoverride\\listid5\\ls1}}\\pard\\ls1 Tent\\par',
  )
  // `\b` has no number, and `ListTable` takes anything but an explicit 0 as on. The mark belongs
  // to the number alone, as the text of the paragraph isn't bold.
  expect(find(body, 'paragraph')[0]!.attrs!.listMarks).toEqual([{ _: 'strong' }])
})

it('has numbers at the tab stop before them', () => {
  // The number would begin at 720 - 720 = 0, but the tab in front of `1.` moves it to the stop at
  // 220. From there to the text at 720 it is 500, the hanging indent expected below.
  const { file } = read(
    "{\\*\\listtable{\\list{\\listlevel\\levelnfc0{\\leveltext\\'02\\'00.;}}\\listid5}}" +
      '{\\*\\listoverridetable{\\listoverride\\listid5\\ls1}}' +
      '\\pard\\tx220\\tx720\\li720\\fi-720\\ls1{\\listtext\t1.\t}Tent\\par',
  )
  const [body] = elements(file.readXml('word/document.xml')!)
  const properties = childElement(elements(body!)[0]!, 'w:pPr')!
  expect(childElement(properties, 'w:ind')?.attributes).toEqual({
    'w:left': '720',
    'w:hanging': '500',
  })
})

// LibreOffice counts on readers to apply the style, while for other programs the words at the text
// itself are taken as complete. The bold look comes from style 2, on which style 3 is based, so
// inheritance is covered as well.
it.each([
  ['LibreOffice/7.4', 'strong'],
  ['Other', undefined],
])('takes from a style what %s leaves to it', (program, look) => {
  const { body } = read(
    `{\\stylesheet{\\s0 Normal;}{\\s2\\b Loud;}{\\s3\\sbasedon2 Louder;}}{\\*\\generator ${program};}` +
      '\\pard\\plain\\s3 text\\par',
  )
  const marks = find(body, 'text')[0]!.marks?.map(({ _ }) => _) ?? []
  // `find` gives either the name or undefined, which lets one expectation serve both rows.
  expect(marks.find(name => name === 'strong')).toBe(look)
})

it('paints no ground in the first colour, whatever it is', () => {
  const { file } = read(
    '{\\colortbl\\red0\\green0\\blue0;\\red9;}\\pard\\cbpat0\\cb0 a{\\cb1 b}\\par',
  )
  const fills = JSON.stringify(file.readXml('word/document.xml')).match(/"w:fill":"\w+"/g)
  // Exactly one fill is expected, that of `\cb1`. Number 0 gives none for the paragraph or the
  // text, although the table defines it as black here.
  expect(fills).toEqual(['"w:fill":"090000"'])
})

it('darkens grounds by the points on them', () => {
  // These words count in 1/100 of a percent: 2500 becomes `pct25`. `\chcfpat1` colours the points,
  // whereas `\cbpat1` colours the ground beneath them.
  const cell = '\\trowd\\clshdng2500\\cellx1000\\pard\\intbl\\chshdng5000\\chcfpat1 a\\cell\\row'
  const { file } = read(`{\\colortbl;\\red9;}${cell}\\pard\\plain\\shading1000\\cbpat1 b\\par`)
  const grounds = JSON.stringify(file.readXml('word/document.xml')).matchAll(
    /"w:shd","attributes":(\{.*?\})/g,
  )
  // Sets are compared because the same ground may be written at more than one element, and its
  // order doesn't matter here.
  expect(new Set(Array.from(grounds, ([, ground]) => ground))).toEqual(
    new Set([
      '{"w:val":"pct25"}',
      '{"w:val":"pct50","w:color":"090000"}',
      '{"w:val":"pct10","w:fill":"090000"}',
    ]),
  )
})

it('shows the colour of the shape behind all pages', () => {
  const ground =
    '{\\*\\background{\\shp{\\*\\shpinst{\\sp{\\sn shapeType}{\\sv 1}}{\\sp{\\sn fillColor}{\\sv 13431551}}}}}'
  // Red is in the lowest byte of such colours: 13431551 is 0xccf2ff, which reads `#fff2cc` from
  // red to blue. The shape alone isn't enough, `\viewbksp1` has to turn it on.
  expect(read(`\\viewbksp1${ground}a\\par`).body.attrs!.pageColor).toBe('#fff2cc')
  expect(read(`${ground}a\\par`).body.attrs!.pageColor).toBeUndefined()
  // `$&` puts the matched text back, so the fill type is added before the colour and doesn't
  // replace it.
  const blend = ground.replace('{\\sp{\\sn fillColor}', '{\\sp{\\sn fillType}{\\sv 7}}$&')
  // A blend is shown as one colour, here halfway to white: f2 and ff give f9, cc and ff give e6.
  expect(read(`\\viewbksp1${blend}a\\par`).body.attrs!.pageColor).toBe('#fff9e6')
})

it('keeps comments on the text that they are about', () => {
  // The number 7 ties the start, the end and the note together. `A` is the short sign of the
  // author and `Ann` the name, which is the one to keep.
  const { file, body } = read(
    'a{\\*\\atrfstart 7}b{\\*\\atrfend 7}{\\*\\atnid A}{\\*\\atnauthor Ann}\\chatn' +
      '{\\*\\annotation{\\*\\atnref 7}{\\*\\atndate 2080374784}\\pard why?\\par}c',
  )
  const { comment } = convertDocx(file, new FileImages(file))
  expect(comment.data).toMatchObject([{ author: 'Ann', text: 'why?' }])
  // The words of the comment must not run into the text of the body.
  expect(textOf(body)).toBe('abc')
  const marked = find(body, 'text').filter(({ marks }) =>
    JSON.stringify(marks)?.includes('tracking'),
  )
  expect(marked.map(({ text }) => text)).toEqual(['b'])
})

it('leads links to their places, and has notes at the end of the text', () => {
  const { body } = read(
    '{\\field{\\*\\fldinst HYPERLINK \\\\l "there"}{\\fldrslt go}}\\par{\\*\\bkmkstart there}here' +
      '{\\super\\chftn{\\footnote\\ftnalt\\pard{\\chftn} last}}\\par',
  )
  const [link, place] = find(body, 'paragraph')
  // The link finds its target by an id that the paragraph with the bookmark gets, so both sides
  // have to carry the same one.
  expect(JSON.stringify(link)).toContain(place!.attrs!.headingId)
  // Endnotes count in small Roman numerals unless the document says otherwise, as in the next
  // test, and come behind the last paragraph.
  expect(paragraphsOf(body).at(-1)).toBe('i last')
})

it('counts notes as the document says', () => {
  const { body } = read('\\aftnnauc x{\\super\\chftn{\\footnote\\ftnalt\\pard{\\chftn} last}}\\par')
  expect(paragraphsOf(body).at(-1)).toBe('A last')
})

it('gives East Asian text and the ends of paragraphs sizes of their own', () => {
  // Words for size are in half points. `\fs30` ends with its group, so it holds for the first
  // paragraph mark and the second has the 24 from before. After `\dbch`, `\afs18` sets the size of
  // East Asian letters alone.
  const { file } = read('\\pard\\fs24\\dbch\\afs18 {\\fs30\\par}\\u26085?{\\loch\\fs40 a}\\par')
  const [body] = elements(file.readXml('word/document.xml')!)
  const sizes = [...JSON.stringify(body).matchAll(/"w:sz","attributes":{"w:val":"(\d+)"/g)]
  // An empty paragraph, then the mark and the texts of the other one
  expect(sizes.map(([, size]) => size)).toEqual(['30', '24', '18', '40'])
})

it('lines up text that runs to the left at the side that it names', () => {
  // The first and third paragraphs must agree although they run in opposite directions: `\qr`
  // names a side and not the end of the line.
  const { body } = read('\\pard\\rtlpar\\qr a\\par\\pard\\rtlpar\\ql b\\par\\pard\\qr c\\par')
  const sides = find(body, 'paragraph').map(({ attrs }) => attrs?.textAlign)
  expect(sides).toEqual(['right', undefined, 'right'])
})

it.each([
  ['outl', 'text_outline'],
  ['embo', 'text_outline'],
  ['shad', 'text_shadow'],
  ['up8', 'superscript'],
  ['dn8', 'subscript'],
  ['charscalex150', 'letter_spacing'],
])('draws letters as \\%s says', (word, mark) => {
  // The group ends before `b`, so the first text is the one that has the word.
  const [text] = find(read(`\\pard{\\${word} a}b\\par`).body, 'text')
  expect(text!.marks!.map(({ _ }) => _)).toContain(mark)
})

it('sets letters closer from the size on that \\kerning names', () => {
  // The number is a least size in half points. Text of 24 reaches 20 but not 56.
  const { body } = read('\\pard{\\f0\\fs24\\kerning20 a}{\\f0\\fs24\\kerning56 b}\\par')
  const fits = find(body, 'text').map(({ text, marks }) => [
    text,
    marks?.find(({ _ }) => _ === 'font_family')?.fit,
  ])
  expect(fits).toEqual([
    ['a', 'kerned'],
    ['b', undefined],
  ])
})

it('takes the usual number where a word has none', () => {
  const marksIn = (words: string) => find(read(`\\pard{${words} a}\\par`).body, 'text')[0]!.marks
  expect(marksIn('\\up\\fs')).toEqual(marksIn('\\up6\\fs24'))
  expect(marksIn('\\dn\\charscalex\\expndtw\\cf')).toEqual(marksIn('\\dn6'))
})

it('gives text that runs to the left a look of its own', () => {
  // Words with `a` describe the script that wasn't chosen last, so `\ltrch` and `\rtlch` swap what
  // `\fs` and `\afs` mean. `c` has 22 half points and `ג` the 36 given before. For `ה`, `\afs20`
  // comes after `\dbch` and concerns East Asian letters, so it keeps 36, which is 18 pt.
  const { body } = read(
    '\\ltrch\\fs22 a {\\rtlch\\ab\\afs40 \\u1488?}{\\rtlch\\afs40\\ltrch b}{\\rtlch\\b\\fs30 \\u1489?}\\par' +
      '\\rtlch\\afs36\\ltrch\\fs22 c {\\ltrch\\rtlch\\ab \\u1490?}{\\ltrch\\afs22\\rtlch\\fs30 \\u1491?}{\\dbch\\afs20 \\u1492?}\\par',
  )
  const looks = find(body, 'text').map(({ text, marks = [] }) => [
    text!.trim(),
    marks.some(({ _ }) => _ === 'strong'),
    marks.find(({ _ }) => _ === 'font_size')?.value,
  ])
  expect(looks).toEqual([
    ['a', false, 11],
    ['א', true, 20],
    ['b', false, 11],
    ['ב', true, 15],
    ['c', false, 11],
    ['ג', true, 18],
    ['ד', false, 15],
    ['ה', false, 18],
  ])
})

it('numbers the pages of a section as it says', () => {
  const { document } = read(
    '\\sectd\\pgnlcrm{\\footer\\chpgn}a\\par\\sect\\sectd\\pgnrestart{\\footer\\chpgn}b\\par',
  )
  const decorations = document.content!.find(({ type }) => type === 'page_decorate')!
  // The first section goes on counting and so has no number, while `\pgnrestart` begins again at
  // 1. `\sectd` must also clear the Roman format, which the last expectation checks.
  expect(decorations.attrs?.sections).toMatchObject([{ number: undefined }, { number: 1 }])
  const fields = find(decorations, 'text').flatMap(({ marks = [] }) =>
    marks.filter(({ _ }) => _ === 'page_field'),
  )
  expect(fields.map(({ format }) => format)).toEqual(['lowerRoman', undefined])
})

it('keeps the place of a picture in a header, and the side at which text stands', () => {
  const { file } = read(
    '{\\header {\\shp{\\*\\shpinst\\shpleft100\\shptop-40\\shpright700\\shpbottom500\\shpbxpage\\shpwr2\\shpwrk1' +
      '{\\sp{\\sn pib}{\\sv {\\pict\\pngblip 89504e47}}}}}\\par}text',
  )
  const header = [...file.relationshipsOf('word/document.xml').values()].find(
    ({ type }) => type === 'header',
  )!
  const text = JSON.stringify(file.readXml(header.target))
  const id = /"r:embed":"(\w+)"/.exec(text)![1]!
  // Each part has its own relationships. The id in the header has to lead to the image there,
  // since the same id in the main document could mean something else.
  expect(file.relationshipsOf(header.target).get(id)?.type).toBe('image')
  const anchor = descendant(file.readXml(header.target)!, 'w:p', 'w:r', 'w:drawing', 'wp:anchor')
  // in 1/12700 pt
  expect(childElement(anchor, 'wp:extent')?.attributes).toMatchObject({
    cx: '381000',
    cy: '342900',
  })
  const across = childElement(anchor, 'wp:positionH')!
  expect([across.attributes.relativeFrom, ownText(elements(across)[0]!)]).toEqual(['page', '63500'])
  expect(childElement(anchor, 'wp:wrapSquare')?.attributes.wrapText).toBe('left')
})

const looksOf = (node: NodeJson) => {
  const { type, fill, stroke, width, height } = node.attrs!.config as Record<string, unknown>
  return [type, fill, stroke, width, height, textOf(node)]
}
/**
 * Writes properties in the form that shapes have them, each as a group with a name and a value.
 */
const say = (properties: Readonly<Record<string, string | number>>) =>
  Object.entries(properties)
    .map(([name, value]) => `{\\sp{\\sn ${name}}{\\sv ${value}}}`)
    .join('')

it('draws shapes and groups of them, with their texts', () => {
  const place = '\\shpleft0\\shptop0\\shpright3000\\shpbottom1500\\shpbxpage\\shpbypage\\shpwr3'
  const member = (properties: string) => `{\\shp{\\*\\shpinst${properties}}}`
  // `\shprslt` repeats the shape for older programs, so drawing it too would give a fourth one.
  // The members are measured in the 300 by 150 units of their group, which is 200 by 100 pixels: a
  // width of 100 becomes 66.667, and a height of 75 becomes 50. 0xff0000 is blue, as red is the
  // lowest byte.
  const { body } = read(
    `{\\shp{\\*\\shpinst${place}${say({ shapeType: 3, fillColor: 255, fLine: 0 })}` +
      '{\\shptxt in it\\par}}{\\shprslt{\\*\\do\\dprect\\dpxsize9\\dpysize9}}}' +
      `{\\shpgrp{\\*\\shpinst${place}${say({ groupRight: 300, groupBottom: 150 })}` +
      member(say({ shapeType: 1, relRight: 100, relBottom: 150, fFilled: 0 })) +
      member(say({ relLeft: 100, relRight: 300, relBottom: 75, fillColor: 0xff0000 })) +
      '}}text',
  )
  const shapes = find(body, 'shape')
  expect(shapes.map(looksOf)).toEqual([
    ['ellipse', '#ff0000', 'none', 200, 100, 'in it'],
    ['rect', 'none', '#000000', 66.667, 100, ''],
    ['rect', '#0000ff', '#000000', 133.333, 50, ''],
  ])
})

it('has a shape of a field stand in its line, at its own place, or in the corner of the paper', () => {
  const inField = (place: string) =>
    `{\\field{\\*\\fldinst SHAPE }{\\fldrslt{\\shp{\\*\\shpinst${place}{\\sp{\\sn shapeType}{\\sv 1}}{\\sp{\\sn posrelh}{\\sv 3}}}}}}`
  // Ends just above the line, at -2, so it can stand in the line like a letter. The next one
  // reaches 300 below and needs a place of its own.
  const onLine = inField('\\shptop-900\\shpright3000\\shpbottom-2')
  const beside = inField('\\shptop-900\\shpright3000\\shpbottom300')
  // One unit narrower than the paper, which is near enough to count as a cover and be placed from
  // the corner of the page.
  const cover = inField('\\shptop700\\shpright11905\\shpbottom900')
  const { file } = read(`\\paperw11906 ${onLine}${beside}${cover}\\par`)
  const places = JSON.stringify(file.readXml('word/document.xml')).match(
    /wp:inline|(?<="relativeFrom":")\w+/g,
  )
  expect(places).toEqual(['wp:inline', 'character', 'paragraph', 'page', 'page'])
})

it('turns the text of shapes as the file does', () => {
  const look = say({ shapeType: 202, txflTextFlow: 2 })
  const { file } = read(
    `{\\shp{\\*\\shpinst\\shpright3000\\shpbottom1500${look}{\\shptxt up\\par}}}text`,
  )
  expect(JSON.stringify(file.readXml('word/document.xml'))).toContain('"vert":"vert270"')
})

it('shows words in their shape that some programs write where others have drawn letters', () => {
  // Sizes and angles of shapes are fixed-point numbers with 16 bits behind the point, hence the
  // factor 65,536.
  const words = { gtextUNICODE: 'in it', gtextSize: 11 * 65_536, fillColor: 255 }
  const { body } = read(
    `{\\shp{\\*\\shpinst\\shpright3000\\shpbottom1500${say({ shapeType: 1, ...words })}}}` +
      `{\\shp{\\*\\shpinst\\shpright3000\\shpbottom1500${say({ shapeType: 136, ...words })}}}text`,
  )
  // The plain rectangle keeps its fill and line around the words. For type 136 the shape has
  // neither, as only letters are meant to be seen.
  expect(find(body, 'shape').map(looksOf)).toEqual([
    ['rect', '#ff0000', '#000000', 200, 100, 'in it'],
    ['rect', 'none', 'none', 200, 100, 'in it'],
  ])
})

it('keeps a watermark, which stands in a header', () => {
  const mark = { wzName: 'PowerPlusWaterMarkObject', gtextUNICODE: 'DRAFT', rotation: 315 * 65_536 }
  const { file } = read(
    `{\\header{\\shp{\\*\\shpinst\\shpright3000\\shpbottom900${say({ ...mark, fillColor: 255 })}}}\\par}text`,
  )
  const settings = convertDocx(file, new FileImages(file)).content.data!.content![0]
  expect(JSON.stringify(settings)).toMatch(/"angle":315,"content":"DRAFT","color":"#ff0000"/)
})

it('shows the part of a picture that is left of it', () => {
  const { body } = read(
    '{\\pict\\pngblip\\picwgoal3000\\pichgoal1500\\piccropl750\\picscaley50 89504e47}',
  )
  const { width, height, crop } = find(body, 'picture')[0]!.attrs!.config as Record<string, unknown>
  // The picture is 200 wide, and 750 of 3000 are cut off at the left: a quarter, or 25,000 of
  // 100,000, which leaves 150. The height is half of 100.
  expect([width, height, crop]).toEqual([150, 50, { l: 25_000, t: 0, r: 0, b: 0 }])
})

// 900 from each side is more than the 1500 there are, so the crop would leave less than nothing
// and is ignored.
it.each([
  ['cut away as a whole', '\\picwgoal1500\\piccropl900\\piccropr900'],
  ['less wide than nothing', '\\picwgoal-900\\picw100'],
])('shows all of a picture that a damaged file has %s', (_, words) => {
  const { body } = read(`{\\pict\\pngblip\\pichgoal1500${words} 89504e47}`)
  expect(find(body, 'picture')[0]!.attrs!.config).toMatchObject({ width: 100, height: 100 })
})

it('writes equations as modern files have them, with letters in the font of their own script', () => {
  // The font is given for each run, because `\'f0` is π only by the Greek charset of font 1.
  const run = (text: string, font = 0) => `{\\f${font}{\\mr\\mscr0\\msty2 ${text}}}`
  const power = `{\\msSup{\\me${run('r')}}{\\msup${run('2')}}}`
  const sum = `{\\mnary{\\mnaryPr{\\mchr \\u8721 ?}}{\\me${run("\\'f0", 1)}}}`
  const fonts = '{\\fonttbl{\\f0 Cambria;}{\\f1\\fcharset161 Cambria Greek;}}'
  const picture = '{\\mmathPict{\\*\\shppict{\\pict\\pngblip 89504e47}}}'
  const { file } = read(
    `${fonts}a{\\mmath{\\*\\moMath${power}{\\*\\other x}${sum}}${picture}}b\\par`,
  )
  const part = JSON.stringify(file.readXml('word/document.xml'))
  // Pictures are in the pattern although none is expected: the one in `\mmathPict` is a substitute
  // for the equation and would show up as an extra entry. So would the `x` of the unknown group.
  const words = part.match(
    /"w:(?:pict|drawing)"|"m:(?:sSup|sup|nary|chr)"|"m:val":"∑"|"children":\["."\]/gu,
  )
  const letter = (text: string) => `"children":["${text}"]`
  expect(words).toEqual([
    letter('a'),
    '"m:sSup"',
    letter('r'),
    '"m:sup"',
    letter('2'),
    '"m:nary"',
    '"m:chr"',
    '"m:val":"∑"',
    letter('π'),
    letter('b'),
  ])
})

it('shows a picture as large as it is where the text doesn’t say it', () => {
  // The beginning of a PNG, with its width and height as the last two numbers: 0a is 10 and 14 is
  // 20.
  const size = '0000000d49484452 0000000a 00000014'
  const { body } = read(`{\\pict\\pngblip 89504e470d0a1a0a ${size}}`)
  expect(find(body, 'picture')[0]!.attrs!.config).toMatchObject({ width: 10, height: 20 })
})

it('keeps what stands before a field that was deleted', () => {
  const field = '{\\deleted{\\field{\\*\\fldinst PAGE}{\\fldrslt 1}}}'
  const { body } = read(
    `{\\pict\\pngblip 89504e470d0a1a0a 0000000d49484452 0000000a 00000014}${field}`,
  )
  // Dropping the field must not drop the picture that was finished just before it.
  expect(find(body, 'picture')).toHaveLength(1)
})

it('gives a bitmap the head of a file', () => {
  const head =
    '28000000 01000000 01000000 0100 1800 00000000 00000000 00000000 00000000 00000000 00000000'
  const { file } = read(`{\\pict\\dibitmap\\picwgoal300\\pichgoal150 ${head} 0000ff00}`)
  const pictures = [...file.relationshipsOf('word/document.xml').values()].filter(
    ({ type }) => type === 'image',
  )
  const [picture] = pictures.map(({ target }) => file.readBytes(target)!)
  expect(String.fromCharCode(...picture!.subarray(0, 2))).toBe('BM')
  // 14 bytes of file header that RTF leaves out, the 40 of `head`, and one pixel of three bytes
  // filled up to four.
  expect(picture).toHaveLength(14 + 40 + 4)
})

it('takes the outline of a free form from its points', () => {
  // The list begins with the size of an entry and the number of points, which must not be taken
  // for coordinates.
  const points = '8;3;(0,0);(100,0);(50,100)'
  const { file } = read(
    '{\\shp{\\*\\shpinst\\shpright2000\\shpbottom2000' +
      `${say({ shapeType: 0, geoRight: 100, geoBottom: 100, pVerticies: points })}}}text`,
  )
  const commands = JSON.stringify(file.readXml('word/document.xml'))
  const found = [...commands.matchAll(/"a:pt","attributes":{"x":"(\d+)","y":"(\d+)"}/g)]
  expect(found.map(([, x, y]) => `${x},${y}`)).toEqual(['0,0', '100,0', '50,100'])
})

it('draws the objects of the oldest files, also those in groups', () => {
  const color = '\\dpfillbgcr0\\dpfillbgcg255\\dpfillbgcb0\\dpfillpat1'
  const { body, file } = read(
    `{\\*\\do\\dobxpage\\dobypage\\dpellipse\\dpx200\\dpxsize1500\\dpysize750${color}}` +
      '{\\*\\do\\dobxpage\\dpgroup\\dpcount2\\dpx1000\\dpy0\\dptxbx{\\dptxbxtext note\\par}' +
      '\\dpx40\\dpxsize600\\dpysize300\\dplinehollow\\dpendgroup}text',
  )
  expect(find(body, 'shape').map(looksOf)).toEqual([
    ['ellipse', '#00ff00', '#000000', 100, 50, ''],
    ['rect', 'none', 'none', 40, 20, 'note'],
  ])
  const places = JSON.stringify(file.readXml('word/document.xml')).match(/"wp:posOffset".*?\]/g)!
  // Dividing by 635 leads back to the units of the file. The member stands at 1000 + 40 = 1040, as
  // its own place counts from that of the group.
  expect(places.map(place => Number(/"(\d+)"\]/.exec(place)![1]) / 635)).toEqual([200, 0, 1040, 0])
})

// A number in the file can't be relied on: here one point is present where 99,999,999 are
// announced, and a list may lack its size altogether. The groups are left open 400 deep.
it.each([
  ['deep groups', '{\\shpgrp{\\*\\shpinst'.repeat(400)],
  ['more points than there are', `{\\shp{\\*\\shpinst${say({ pVerticies: '8;99999999;(1,2)' })}}}`],
  ['entries without a size', `{\\shp{\\*\\shpinst${say({ pVerticies: ';;', pGuides: '8;1' })}}}`],
])('keeps the text beside a shape with %s', (_, shape) => {
  expect(paragraphsOf(read(`before\\par ${shape}`).body)[0]).toBe('before')
})

// A few bytes can ask for very many elements. The tab stops make 64 × 400 = 25,600, and the 200
// rows have 400 different edges between them, so each row covers hundreds of columns.
it.each([
  ['tables in tables', '\\pard\\intbl\\itap20 a\\par\\pard b\\par'.repeat(50)],
  [
    'cells over all columns of others',
    Array.from(
      { length: 200 },
      (_, row) => `\\trowd\\cellx${row + 1}\\cellx${row + 9000}\\cell\\cell\\row`,
    ).join(''),
  ],
  ['tab stops', `${'\\tx9'.repeat(64)}${'\\par'.repeat(400)}`],
])('refuses a short file that would become a giant of %s', (_, content) => {
  // The other limits are wide enough that the count of elements is the one to stop the work, which
  // the message confirms.
  const budget = new ReadingBudget(undefined, { unpacked: 1e6, text: 1e6, elements: 20_000 })
  expect(() => read(content, budget)).toThrow('too many elements')
})

it('shows what was ticked and chosen in a form', () => {
  const blank = (code: string, form: string) =>
    `{\\field{\\*\\fldinst {${code} }{{\\*\\datafield 0100}{\\*\\formfield{${form}}}}}{\\fldrslt }}`
  const box = (state: string) =>
    blank('FORMCHECKBOX', `\\fftype1\\ffhps20{\\*\\ffname Check1}${state}`)
  // 25 means that nothing was chosen, so the first box takes its default and is ticked, while an
  // explicit 0 beats the same default. Choices count from 0, so 1 is `two`. The results of the
  // fields are empty and can't supply these texts.
  const { body } = read(
    box('\\ffres25\\ffdefres1') +
      box('\\ffres0\\ffdefres1') +
      blank('FORMDROPDOWN', '\\fftype2\\ffres1{\\*\\ffl one}{\\*\\ffl two}') +
      '\\par',
  )
  expect(paragraphsOf(body)[0]).toBe('☒☐two')
})

it('shows the texts that stand in instructions: of buttons, and with the reading of a word', () => {
  // The label comes from the instruction only where the result is empty; the second button has a
  // result, and `type` must appear once.
  const { body } = read(
    '{\\field{\\*\\fldinst MACROBUTTON NoMacro [Click here]}{\\fldrslt }} and {\\field{\\*\\fldinst MACROBUTTON None type}{\\fldrslt type}} ' +
      '{\\field{\\*\\fldinst EQ \\\\* jc2 \\\\o\\\\ad(\\\\s\\\\up 10(kan),Kanji)}{\\fldrslt }}\\par',
  )
  expect(paragraphsOf(body)[0]).toBe('[Click here] and type ')
  expect(find(body, 'equation')[0]?.attrs?.text).toBe('Kanji(kan)')
})

it('shows the header of a page without any text', () => {
  const { file } = read('{\\header Letterhead\\par}')
  // Reads the document's own content, as the header stands beside the body and not in it.
  const { content } = convertDocx(file, new FileImages(file)).content.data!
  expect(content!.filter(({ type }) => type === 'page_decorate').map(textOf)).toEqual([
    'Letterhead',
  ])
})

it('takes tabs as words and as characters', () => {
  // The blank behind `\tab` ends the word and belongs to no text.
  const [paragraph] = find(read('a\tb\\tab c').body, 'paragraph')
  expect(paragraph!.content!.map(({ type }) => type)).toEqual([
    'text',
    'tab',
    'text',
    'tab',
    'text',
  ])
})

it.each([
  ['\\box\\brdrs', 'top single, left single, bottom single, right single'],
  ['\\brdrb\\brdrthtnlg', 'bottom thickThinLargeGap'],
])('draws the lines that %s names around a paragraph', (words, lines) => {
  const text = JSON.stringify(
    read(`\\pard${words}\\brdrw20 a\\par`).file.readXml('word/document.xml'),
  )
  // `\brdrw20` is 1 pt, which modern files write as 8 eighths, so this finds just the lines with
  // that width.
  const found = text.matchAll(/"w:(\w+)","attributes":{"w:val":"(\w+)","w:sz":"8"/g)
  expect(Array.from(found, ([, side, line]) => `${side} ${line}`).join(', ')).toBe(lines)
})

it('draws lines around a word or its paragraph, whichever was named last', () => {
  // `\brdrs` and its like belong to the side or `\chbrdr` named before them. `\pard` resets the
  // paragraph but not the letters, so `b` and the paragraph's end keep the double line. The dotted
  // line has no width and gets the usual 4 eighths.
  const text = '{\\chbrdr\\brdrs\\brdrw10 a}\\chbrdr\\brdrdb\\brdrw20\\pard\\brdrb\\brdrdot b\\par'
  const parts = JSON.stringify(read(text).file.readXml('word/document.xml'))
  const found = parts.matchAll(/"w:(\w+)","attributes":{"w:val":"(\w+)","w:sz":"(\d+)"/g)
  expect(Array.from(found, ([, ...line]) => line.join(' '))).toEqual([
    'bottom dotted 4',
    // of the paragraph's end
    'bdr double 8',
    'bdr single 4',
    'bdr double 8',
  ])
})

it('has columns as wide as it says, with a line between them', () => {
  const { document } = read(
    '\\sectd\\cols2\\linebetcol\\colno1\\colw2000\\colsr640\\colno2\\colw6000 a\\par',
  )
  const { attrs } = document.content!.find(({ type }) => type === 'edit_area')!
  // The second column begins at (2000 + 640) / 15 = 176. The line is in the middle of the gap, at
  // (2000 + 320) / 15 = 154.67.
  expect(attrs?.columnSections).toMatchObject([
    { lines: [154.67], columns: [{ width: 133.33 }, { left: 176, width: 400 }] },
  ])
})

it.each([
  ['fonts', '{\\fonttbl{\\f0\\fcharset2 ', 'x', ';}}', '\\b a\\b0 b'],
  ['styles', '{\\stylesheet{\\s0 ', ' '.repeat(10), 'x;}}', 'a\\par '],
])('reads a text at once whose %s have endless names', (_, start, letter, end, text) => {
  // The name and the number of texts grow together, so going through the whole name again for each
  // text would cost the square of `count`. Calls `openRtf` alone, which leaves the later
  // conversion out of the measurement.
  const read = (count: number) => {
    const content = start + letter.repeat(100 * count) + end + text.repeat(count)
    openRtf(new TextEncoder().encode(`{\\rtf1 ${content}}`), new ReadingBudget())
  }
  expect(timeAtOnce(500, read)).toBeLessThan(5)
})
