/*
 * Checks how OpenDocument texts, sheets and slides come out of the converters that also serve the
 * Office formats. Each test builds a package in memory with makeOdf, opens it with openOfficeFile
 * under a new ReadingBudget, and looks at one of two stages. One is the XML that file.readXml
 * gives under Word's part names, such as word/document.xml; the other is the node tree that a
 * converter makes of the same file, searched with find and textOf. Lengths change unit between the
 * two: an inch is 1440 in Word's paragraph and page measures and 96 px in the tree. Tests share
 * helpers but no opened files, so their order doesn't matter.
 */
import { strToU8, unzipSync, zipSync } from 'fflate'
import { expect, it } from 'vitest'
import type { ColumnSection } from '#office/schema/containers/column-sections.ts'
import type { PageSection } from '#office/schema/containers/page-sections.ts'
import type { OfficePackage } from '../container/office-package.ts'
import { ReadingBudget } from '../container/reading-budget.ts'
import type { DrawingJson, NodeJson } from '../document-json.ts'
import { convertDocx } from '../docx/convert-docx.ts'
import { FileImages } from '../images/file-images.ts'
import { openOfficeFile } from '../open-office-file.ts'
import { convertPptx } from '../pptx/convert-pptx.ts'
import { convertEditableXlsx } from '../xlsx/convert-editable-xlsx.ts'
import { convertXlsx } from '../xlsx/convert-xlsx.ts'
import { contentXml, makeOdf, type OdfKind } from './testing/make-odf.ts'

/**
 * Serves the tests that need nothing but content and styles. Those with master pages, settings or
 * further parts call makeOdf and openOfficeFile themselves. Each call has a budget of its own, so
 * that nothing counted while reading one file carries over to the next.
 */
function open(kind: OdfKind, content: string, styles = '') {
  return openOfficeFile(makeOdf(kind, { content, styles }), new ReadingBudget())
}

/**
 * Goes depth first and puts a node before what it holds, so results stand in document order and
 * the first of nested tables or cells is the outermost. It searches on inside a match, hence
 * paragraphs of a frame turn up next to the paragraph that the frame stands in. Without a match
 * the result is empty, and a destructured first element is undefined.
 */
const find = (node: NodeJson, type: string): NodeJson[] => [
  ...(node.type === type ? [node] : []),
  ...(node.content ?? []).flatMap(child => find(child, type)),
]
/**
 * Joins texts with nothing in between: cells a and b of a row read as ab. A leaf of another type,
 * such as a page break or a tab, adds an empty string, so it has to be looked for by its type
 * instead.
 */
const textOf = (node: NodeJson): string =>
  node.type === 'text' ? node.text! : (node.content ?? []).map(textOf).join('')

it('begins the text of each cell below its own margin', async () => {
  const cell = (style: string) =>
    `<table:table-cell table:style-name="${style}"><text:p>a</text:p></table:table-cell>`
  const style = (name: string, padding: string) =>
    `<style:style style:name="${name}" style:family="table-cell"><style:table-cell-properties fo:padding="${padding}"/></style:style>`
  const file = await open(
    'text',
    `<table:table><table:table-row>${cell('A')}${cell('B')}</table:table-row></table:table>`,
    style('A', '0.2in') + style('B', '0in'),
  )
  const cells = find(convertDocx(file, new FileImages(file)).content.data!, 'table_cell')
  // 0.2 in × 96 is 19.2 px. Both cells stand in one row, so this fails if the larger padding of A
  // were spread over its neighbour. A cell without padding may leave the attribute out, hence the
  // fallback to 0.
  expect(cells.map(({ attrs }) => attrs?.marginTop ?? 0)).toEqual([expect.closeTo(19.2, 1), 0])
})

it('reads a text with its spaces, styles of styles, lists and notes', async () => {
  // The first paragraph mixes all kinds of white space: at its beginning, on both sides of a
  // span's border, around a change mark, as text:s and as a line break with an indent. T2 gives
  // its size as a share of that of its parent T1, though only its weight is checked below. The
  // second list item begins with a list of its own and goes on with a paragraph after it.
  const file = await open(
    'text',
    '<text:p> a <text:span text:style-name="T2">b</text:span> <text:change-start/> <text:span> c</text:span><text:s text:c="2"/>d\n  e</text:p>' +
      '<text:list text:style-name="L"><text:list-item><text:p>one</text:p><text:p>more</text:p></text:list-item>' +
      '<text:list-item><text:list><text:list-item><text:p>inner</text:p></text:list-item></text:list><text:p>below \ue4c1</text:p></text:list-item></text:list>' +
      '<text:p>x<text:note text:note-class="footnote"><text:note-citation>1</text:note-citation>' +
      '<text:note-body><text:p>note</text:p></text:note-body></text:note></text:p>',
    '<style:style style:name="T1" style:family="text"><style:text-properties fo:font-size="20pt"/></style:style>' +
      '<style:style style:name="T2" style:family="text" style:parent-style-name="T1">' +
      '<style:text-properties fo:font-weight="bold" fo:font-size="50%"/></style:style>' +
      '<text:list-style style:name="L"><text:list-level-style-bullet text:level="1" text:bullet-char="-">' +
      '<style:list-level-properties text:space-before="0.5in"/></text:list-level-style-bullet></text:list-style>',
  )
  const body = find(convertDocx(file, new FileImages(file)).content.data!, 'edit_area')[0]!
  const paragraphs = find(body, 'paragraph')
  expect(paragraphs.slice(0, 6).map(textOf)).toEqual([
    'a b c  d e',
    'one',
    'more',
    'inner',
    'below ✗',
    'x1',
  ])
  const bold = find(body, 'text').find(({ text }) => text === 'b')
  expect(JSON.stringify(bold)).toMatch(/bold|strong/)
  // The style says nothing of a second level, which has usual numbers then.
  expect(paragraphs.slice(1, 5).map(({ attrs }) => attrs?.listId !== undefined)).toEqual([
    true,
    false,
    true,
    false,
  ])
  // The paragraph "more" has no sign, but it still stands at the 0.5 in of its item, which is 48
  // px.
  expect(paragraphs[2]!.attrs).toMatchObject({ indentLeft: 48 })
  // ODF writes a note inline, in the middle of the paragraph that refers to it. The opened file
  // gives it in a part of its own, as a Word package has it.
  expect(JSON.stringify(file.readXml('word/footnotes.xml'))).toContain('note')
})

it('turns the text of cells whose lines run up, and draws the lines through them', async () => {
  const file = await open(
    'text',
    '<table:table><table:table-column/><table:table-row><table:table-cell table:style-name="C"><text:p>a</text:p></table:table-cell></table:table-row></table:table>',
    '<style:style style:name="C" style:family="table-cell"><style:table-cell-properties loext:writing-mode="bt-lr" style:diagonal-tl-br="0.5pt solid #000000"/></style:style>',
  )
  const data = convertDocx(file, new FileImages(file)).content.data!
  // The two properties of one cell style end up in different places: the diagonal stays with the
  // cell, while the text that runs from bottom to top moves into a shape that is turned by 270
  // degrees.
  expect(find(data, 'table_cell')[0]!.attrs).toMatchObject({ diagonals: 'down' })
  expect(find(data, 'shape')[0]!.attrs!.config).toMatchObject({ deg: 270 })
})

it('writes capitals as the language of the text has them, also on slides', async () => {
  const words = '<text:p><text:span text:style-name="T">iı</text:span></text:p>'
  const look =
    '<style:style style:name="T" style:family="text"><style:text-properties fo:text-transform="uppercase" fo:language="tr"/></style:style>'
  const text = await open('text', words, look)
  // Slides take the same words and the same style, only inside of a page and a frame, so both
  // converters are held to one result.
  const page = `<draw:page><draw:frame svg:width="2in" svg:height="1in"><draw:text-box>${words}</draw:text-box></draw:frame></draw:page>`
  const slides = await open('presentation', page, look)
  const shown = [
    convertDocx(text, new FileImages(text)).content.data!,
    convertPptx(slides, new FileImages(slides)).content.data,
  ]
  // Turkish pairs i with İ and ı with I. Capitals made without regard to the language would be II.
  // The capitals are in the text nodes themselves and not just a look put on them, as textOf reads
  // nothing else.
  expect(shown.map(textOf)).toEqual(['İI', 'İI'])
})

it('leaves out hidden sections, and has a title look like one that its file only names', async () => {
  const file = await open(
    'text',
    '<text:p text:style-name="Title">a</text:p><text:section text:display="none"><text:p>b</text:p></text:section>',
  )
  const paragraphs = find(convertDocx(file, new FileImages(file)).content.data!, 'paragraph')
  expect(paragraphs.map(textOf).join('')).toBe('a')
  // The file defines no style called Title, so the centring can only come from what is known of
  // that name.
  expect(paragraphs[0]!.attrs).toMatchObject({ textAlign: 'center' })
})

it('has headings that name no style look like others of their level', async () => {
  // ODF writes a space in a style name as _20_, so this is the style "Heading 2". The headings
  // below name no style and only give their level.
  const own =
    '<style:style style:name="Heading_20_2" style:family="paragraph"><style:text-properties fo:font-size="33pt"/></style:style>'
  const heading = (level: number) => `<text:h text:outline-level="${level}">a</text:h>`
  const file = await open('text', heading(1) + heading(2), own)
  // Word counts w:sz in half points, which the division below undoes: 66 stands for 33 pt. The
  // pattern relies on the order in which name and attributes are serialised.
  const sizes = JSON.stringify(file.readXml('word/document.xml')).matchAll(
    /"w:sz","attributes":\{"w:val":"(\d+)"/g,
  )
  // The set keeps the order in which sizes first appear. Level 1 has no style in the file and gets
  // the usual 18 pt, and level 2 finds the file's own 33 pt by its level.
  expect([...new Set(Array.from(sizes, ([, size]) => Number(size) / 2))]).toEqual([18, 33])
})

it('places items of older lists by their own indent and that of their number', async () => {
  const style = (name: string, left: string) =>
    `<style:style style:name="${name}" style:family="paragraph"><style:paragraph-properties fo:margin-left="${left}"/></style:style>`
  const item = (name: string) =>
    `<text:list-item><text:p text:style-name="${name}">${name}</text:p></text:list-item>`
  // The level uses the older way to give its place, space-before and min-label-width, and not a
  // label alignment. In this way the indent of the paragraph and that of the list add up.
  const file = await open(
    'text',
    `<text:list text:style-name="L">${item('A')}${item('B')}</text:list>`,
    `${style('A', '0in')}${style('B', '0.5in')}<text:list-style style:name="L"><text:list-level-style-number text:level="1" style:num-format="1"><style:list-level-properties text:space-before="0.5in" text:min-label-width="0.25in"/></text:list-level-style-number></text:list-style>`,
  )
  const paragraphs = find(convertDocx(file, new FileImages(file)).content.data!, 'paragraph')
  const [first, second] = paragraphs.map(({ attrs }) => Number(attrs?.indentLeft))
  // A has no indent of its own, so all of its place comes from the list. The label's least width
  // of 0.25 in is 24 px, so a value above that shows that more than the label counts. The 0.5 in
  // that B adds must then show in full, as 48 px.
  expect(first).toBeGreaterThan(24)
  expect(second! - first!).toBe(48)
})

it('takes from a list what the style of a paragraph doesn’t say of its place', async () => {
  // Without properties the paragraph refers to no style by name, so the first case below shows the
  // place that the list gives on its own.
  const content = (properties: string) =>
    `<text:list text:style-name="L"><text:list-item><text:p text:style-name="${properties ? 'P' : ''}">a</text:p></text:list-item></text:list>`
  const label =
    '<style:list-level-label-alignment fo:margin-left="1in" fo:text-indent="-0.5in" text:list-tab-stop-position="1in"/>'
  const placeOf = async (properties: string) => {
    const file = await open(
      'text',
      content(properties),
      `<style:style style:name="P" style:family="paragraph"><style:paragraph-properties ${properties}/></style:style>
      <text:list-style style:name="L"><text:list-level-style-number text:level="1" style:num-format="1"><style:list-level-properties>${label}</style:list-level-properties></text:list-level-style-number></text:list-style>`,
    )
    const text = JSON.stringify(file.readXml('word/document.xml'))
    // Gives left, right and hanging in twentieths of a point. If one is absent or the order
    // differs, the result is undefined and the comparison fails, so no half match gets through.
    return /"w:left":"(\d+)","w:right":"(\d+)","w:hanging":"(\d+)"/.exec(text)?.slice(1).map(Number)
  }
  // The list's margin of 1 in is 1440, and its text indent of −0.5 in is a hanging of 720.
  expect(await placeOf('')).toEqual([1440, 0, 720])
  // The margin of the paragraph replaces that of the list and isn't added to it: 2880, not 4320.
  // The hanging, of which the paragraph says nothing, stays that of the list.
  expect(await placeOf('fo:margin-left="2in"')).toEqual([2880, 0, 720])
  // The other way round, the indent of −0.25 in gives a hanging of 360 and the right margin gives
  // 1440, while the left margin still comes from the list. Each value is chosen for itself.
  expect(await placeOf('fo:text-indent="-0.25in" fo:margin-right="1in"')).toEqual([1440, 1440, 360])
})

// The second value is the list that the text stands in, the third the expected left margin in
// twentieths of a point. The paragraph's style P1 inherits from Item, which names list N and a
// margin of 2 in. In list L the list wins with 1 in, as Item's margin goes with another list. In
// N, the list that Item brings along, Item's own 2 in hold.
it.each([
  ['the list that the text stands in', 'L', 1440],
  ['a style that brings the list along', 'N', 2880],
])('places items by %s', async (_, list, left) => {
  // L and N have the same margin of 1 in, so a result of 2880 can only come from the style Item.
  const listStyle = (name: string) =>
    `<text:list-style style:name="${name}"><text:list-level-style-number text:level="1" style:num-format="1"><style:list-level-properties><style:list-level-label-alignment fo:margin-left="1in"/></style:list-level-properties></text:list-level-style-number></text:list-style>`
  const named =
    '<style:style style:name="Item" style:family="paragraph" style:list-style-name="N"><style:paragraph-properties fo:margin-left="2in"/></style:style>'
  // P1 says nothing of its place. List and margin both reach it through its parent, which stands
  // among the named styles in office:styles, apart from P1.
  const bytes = makeOdf('text', {
    content: `<text:list text:style-name="${list}"><text:list-item><text:p text:style-name="P1">a</text:p></text:list-item></text:list>`,
    styles: `${listStyle('L')}<style:style style:name="P1" style:family="paragraph" style:parent-style-name="Item"/>`,
    masters: `<office:styles>${listStyle('N')}${named}</office:styles>`,
  })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  const text = JSON.stringify(file.readXml('word/document.xml'))
  expect(Number(/"w:left":"(\d+)"/.exec(text)?.[1])).toBe(left)
})

it('writes the numbers of notes as their styles say, and has the text behind them where it has room', async () => {
  const note = (style: string) =>
    `<text:note text:note-class="footnote"><text:note-citation>1</text:note-citation><text:note-body><text:p text:style-name="${style}">a</text:p></text:note-body></text:note>`
  const hanging = (name: string, length: string) =>
    `<style:style style:name="${name}" style:family="paragraph"><style:paragraph-properties fo:margin-left="${length}" fo:text-indent="-${length}"/></style:style>`
  // This gives the look of note numbers for the whole document: the text style N, which is bold,
  // and a closing bracket behind the number.
  const configuration =
    '<text:notes-configuration text:note-class="footnote" text:citation-style-name="N" style:num-suffix=")"/>'
  const bytes = makeOdf('text', {
    content: `<text:p>x${note('Wide')}${note('Narrow')}</text:p>`,
    styles: `${hanging('Wide', '1in')}${hanging('Narrow', '0.05in')}<style:style style:name="N" style:family="text"><style:text-properties fo:font-weight="bold"/></style:style>`,
    masters: `<office:styles>${configuration}</office:styles>`,
  })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  const { data } = convertDocx(file, new FileImages(file)).content
  // The first paragraph that has text is that of the body, and the notes follow in the order of
  // their marks. Empty paragraphs are dropped so that they can't shift these positions.
  const [text, ...notes] = find(data!, 'paragraph').filter(one => textOf(one) !== '')
  const looks = (one: NodeJson) => find(one, 'text').map(({ marks }) => marks?.map(({ _ }) => _))
  // Both citations in the file say 1, yet the second note shows 2, so numbers are counted and not
  // copied. The tab behind the number stands only where the hanging indent has room for it: 1 in
  // is plenty for "1)", while 0.05 in is about 5 px, too little for "2)".
  expect(notes.map(one => one.content!.map(part => part.text ?? part.type))).toEqual([
    ['1)', 'tab', 'a'],
    ['2)', 'a'],
  ])
  // Index 1 is the mark of the first note, right behind the x. The mark in the text is raised; the
  // number in front of the note itself takes the bold of N and is not raised.
  expect(looks(text!)[1]).toContain('superscript')
  expect(looks(notes[0]!)[0]).toContain('strong')
  expect(looks(notes[0]!)[0]).not.toContain('superscript')
})

it('keeps the ground and lines of a header, and the line above footnotes', async () => {
  // The text names no master page and gets the one called Standard. The ground of the header and
  // the line above footnotes are not written there but in the page layout L, to which the master
  // page points.
  const bytes = makeOdf('text', {
    content: '<text:p>a</text:p>',
    masters: `<office:automatic-styles><style:page-layout style:name="L">
      <style:page-layout-properties><style:footnote-sep style:width="0.1in" style:rel-width="50%" style:color="#ff0000" style:adjustment="right"/></style:page-layout-properties>
      <style:header-style><style:header-footer-properties fo:background-color="#ffcc00"/></style:header-style></style:page-layout></office:automatic-styles>
      <office:master-styles><style:master-page style:name="Standard" style:page-layout-name="L"><style:header><text:p>head</text:p></style:header></style:master-page></office:master-styles>`,
  })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  const { data } = convertDocx(file, new FileImages(file)).content
  expect(JSON.stringify(find(data!, 'header'))).toContain('#ffcc00')
  // The width of 50% becomes a share of 0.5 and the adjustment to the right becomes place 1. The
  // thickness of 0.1 in is 9.6 px, expected as 10.
  const line = { share: 0.5, thickness: 10, color: '#ff0000', place: 1 }
  expect(find(data!, 'edit_area')[0]!.attrs).toMatchObject({ footnoteLine: line })
})

it('shows the signs that notes have of their own', async () => {
  const note = (citation: string) =>
    `<text:note text:note-class="footnote">${citation}<text:note-body><text:p>a</text:p></text:note-body></text:note>`
  const own = '<text:note-citation text:label="*">*</text:note-citation>'
  const counted = '<text:note-citation>1</text:note-citation>'
  const file = await open('text', `<text:p>x${note(own)}${note(counted)}</text:p>`, '')
  const body = find(convertDocx(file, new FileImages(file)).content.data!, 'edit_area')[0]!
  // A sign of its own uses up no number: the note behind the one with * is still 1. The paragraphs
  // of the notes follow that of the text, each beginning with the sign that the text shows for it.
  expect(find(body, 'paragraph').map(textOf)).toEqual(['x*1', '*a', '1a'])
})

it('numbers notes, headings and lists, which may go on where another one ended', async () => {
  // Attributes go in as they are, so a list can go on from the one before it, and an item can set
  // its own number.
  const list = (attributes: string, ...items: string[]) =>
    `<text:list text:style-name="L" ${attributes}>${items.join('')}</text:list>`
  const item = (text: string, attributes = '') =>
    `<text:list-item ${attributes}><text:p>${text}</text:p></text:list-item>`
  const file = await open(
    'text',
    '<text:h text:outline-level="1">Title</text:h><text:h text:outline-level="2">Part</text:h>' +
      list('', item('1'), item('2')) +
      list('text:continue-numbering="true"', item('3'), item('7', 'text:start-value="7"')) +
      list('', item('1')) +
      '<text:p>x<text:note text:note-class="endnote"><text:note-citation>i</text:note-citation>' +
      '<text:note-body><text:p>end</text:p></text:note-body></text:note></text:p>',
    '<text:list-style style:name="L"><text:list-level-style-number text:level="1" style:num-format="1"/></text:list-style>' +
      '<text:outline-style style:name="Outline"><text:outline-level-style text:level="1" style:num-format=""/>' +
      '<text:outline-level-style text:level="2" style:num-format="1"/></text:outline-style>',
  )
  const body = find(convertDocx(file, new FileImages(file)).content.data!, 'edit_area')[0]!
  const paragraphs = find(body, 'paragraph')
  const listOf = (index: number) => paragraphs[index]!.attrs?.listId as string | undefined
  // Levels count from 0 in the tree and from 1 in ODF.
  expect(paragraphs.slice(0, 2).map(({ attrs }) => attrs?.headingLevel)).toEqual([0, 1])
  // The outline gives level 1 no number format, so that heading belongs to no list. Level 2 has
  // the format 1 and is numbered by a list, just as list items are.
  expect([listOf(0), typeof listOf(1)]).toEqual([undefined, 'string'])
  // The engine counts up from each list's start.
  const lists = body.attrs!.listMap as Record<string, { configs: { start: number }[] }>
  const starts = [2, 3, 4, 5, 6].map(at => lists[listOf(at)!]!.configs[0]!.start)
  // Index 0 and 1 are the headings. Items 2 and 3 are the first list, and item 4 goes on with it,
  // so its start is still 1. The item with a start value of 7 needs a list that starts there, and
  // the last list begins at 1 again because it doesn't ask to continue.
  expect(starts).toEqual([1, 1, 1, 7, 1])
  // The note's number i and its text "end" stand together in the last paragraph of the text.
  expect(textOf(paragraphs.at(-1)!)).toBe('iend')
  // The endnotes begin a page.
  expect(body.content!.at(-2)!.type).toBe('page_break')
})

it('has the pictures of a list as its bullets, and dots for those that are missing', async () => {
  const level = (number: number, picture: string) =>
    `<text:list-level-style-image text:level="${number}" xlink:href="Pictures/${picture}"/>`
  const bytes = makeOdf('text', {
    content:
      '<text:list text:style-name="L"><text:list-item><text:p>one</text:p></text:list-item></text:list>',
    styles: `<text:list-style style:name="L">${level(1, 'a.gif')}${level(2, 'gone.gif')}</text:list-style>`,
    parts: { 'Pictures/a.gif': 'GIF89a' },
  })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  // Held in a variable because nameOf below has to be asked of the same instance that the
  // conversion used.
  const images = new FileImages(file)
  const body = find(convertDocx(file, images).content.data!, 'edit_area')[0]!
  // The ids of lists aren't known beforehand. The text has a single list, so the first entry is
  // taken whatever its key.
  const [list] = Object.values(body.attrs!.listMap as Record<string, { configs: object[] }>)
  // The configs stand in the order of levels. Level 1 has its picture in the package; the one for
  // level 2 is named but not packed, so a dot takes its place.
  expect(list!.configs.slice(0, 2)).toMatchObject([
    { format: `picture_${images.nameOf('Pictures/a.gif')}` },
    { format: 'bullet_•' },
  ])
})

it('shows what a text without styles and settings looks like', async () => {
  const file = await open(
    'text',
    '<text:p>plain</text:p><text:list text:style-name="Gone"><text:list-item><text:p>item</text:p><text:p>below</text:p></text:list-item></text:list>' +
      '<text:list><text:list-item><text:h>heading</text:h></text:list-item></text:list>',
  )
  const body = find(convertDocx(file, new FileImages(file)).content.data!, 'edit_area')[0]!
  const paragraphs = find(body, 'paragraph')
  const lists = paragraphs.map(({ attrs }) => typeof attrs?.listId)
  // A list whose style isn't defined still gets signs, but "below" goes on in its item and has
  // none. A heading in a list that names no style stays a plain heading, with neither a sign nor
  // an indent.
  expect(lists).toEqual(['undefined', 'string', 'undefined', 'undefined'])
  expect(paragraphs.map(({ attrs }) => attrs?.indentFirst)).toEqual([undefined, 18, 48, undefined])
  expect(JSON.stringify(body.attrs!.listMap)).toContain('"format":"bullet_•"')
  // 24 half points are 12 pt, the size of text for which no style says anything.
  expect(JSON.stringify(file.readXml('word/styles.xml'))).toContain(
    '"w:sz","attributes":{"w:val":"24"}',
  )
  // Both spaces between two paragraphs count.
  expect(JSON.stringify(file.readXml('word/settings.xml'))).toContain('AutoSpacing')
})

/** px of 12 pt text */
const lineHeight = 18.4

/**
 * Gives the height in px of the first shape in the text. It converts the file anew on each call
 * and takes the opened file, so that a test can look at the XML of the same file as well. It
 * throws if the text has no shape.
 */
function frameHeightIn(file: OfficePackage): number {
  const body = find(convertDocx(file, new FileImages(file)).content.data!, 'edit_area')[0]!
  return (find(body, 'shape')[0]!.attrs!.config as { height: number }).height
}

it('gives a frame the height of the list in it, and has text at the side that it names', async () => {
  // Letters without a space between them can only be broken inside the word, so the number of
  // lines depends on the room beside the indent alone.
  const item = `<text:list-item><text:p>${'x'.repeat(30)}</text:p></text:list-item>`
  const indent =
    '<style:list-level-properties text:list-level-position-and-space-mode="label-alignment"><style:list-level-label-alignment fo:margin-left="3in"/></style:list-level-properties>'
  // The least height is just 1 pt, so the height found has to be that of the text. The width is
  // given, as it decides how many lines the text takes: two items of four lines make 8 × 18.4 =
  // 147.2 px.
  const file = await open(
    'text',
    '<text:p><draw:frame text:anchor-type="paragraph" draw:style-name="F" svg:width="4in"><draw:text-box fo:min-height="1pt">' +
      `<text:list text:style-name="L">${item.repeat(2)}</text:list></draw:text-box></draw:frame></text:p>`,
    '<style:style style:name="F" style:family="graphic"><style:graphic-properties style:wrap="left"/></style:style>' +
      `<text:list-style style:name="L"><text:list-level-style-bullet text:level="1" text:bullet-char="•">${indent}</text:list-level-style-bullet></text:list-style>`,
  )
  const text = JSON.stringify(file.readXml('word/document.xml'))
  // Each item takes four lines of 12 pt beside its indent and the 2 cm behind its sign.
  expect(frameHeightIn(file)).toBeCloseTo(8 * lineHeight, 0)
  // The wrap "left" of ODF names the side on which text may stand, and so does wrapText, hence the
  // word passes through unchanged.
  expect(text).toContain('"wp:wrapSquare","attributes":{"wrapText":"left"}')
})

it('makes a frame without a width as wide as its text', async () => {
  const frame = (text: string) =>
    `<text:p><draw:frame text:anchor-type="paragraph"><draw:text-box fo:min-height="0in" fo:min-width="0in"><text:p>${text}</text:p></draw:text-box></draw:frame></text:p>`
  const sizeOf = async (text: string) => {
    const file = await open('text', frame(text))
    const body = find(convertDocx(file, new FileImages(file)).content.data!, 'edit_area')[0]!
    return find(body, 'shape')[0]!.attrs!.config as { width: number; height: number }
  }
  // The long text has the word five times with four spaces in between; trim takes off the last
  // space, which would be measured too.
  const [short, long] = [await sizeOf('Page'), await sizeOf('Page '.repeat(5).trim())]
  // The room that a frame keeps around its text is there once for either text, so the ratio
  // needn't reach 5 and only a lower bound is checked. The same height for both shows that the
  // longer text stayed on one line.
  expect(long.width / short.width).toBeGreaterThan(4)
  expect(long.height).toBe(short.height)
})

it('gives a frame the height of the table in it', async () => {
  // One letter to a cell keeps each row at one line, so that five rows make 5 × 18.4 = 92 px. The
  // 0.15 cm that the frame keeps free count above and below: 0.3 cm are 11.3 px.
  const row = `<table:table-row>${'<table:table-cell><text:p>x</text:p></table:table-cell>'.repeat(4)}</table:table-row>`
  const file = await open(
    'text',
    '<text:p><draw:frame text:anchor-type="paragraph" svg:width="8in"><draw:text-box fo:min-height="1pt">' +
      `<table:table><table:table-column table:number-columns-repeated="4"/>${row.repeat(5)}</table:table>` +
      '</draw:text-box></draw:frame></text:p>',
  )
  // Rows of 18.4 px add up. A paragraph of 1 px stands above them, and the frame keeps 0.15 cm off its text.
  expect(frameHeightIn(file)).toBeCloseTo(92 + 1 + 11.3, 0)
})

it('parts the width of a table by what its columns say where the file leaves them open', async () => {
  // One column holds a single digit, the other 200 words, which are 1200 characters with their
  // spaces and so need many lines.
  const cells = ['1', 'words '.repeat(200)].map(
    text => `<table:table-cell><text:p>${text}</text:p></table:table-cell>`,
  )
  const file = await open(
    'text',
    `<table:table><table:table-column/><table:table-column/><table:table-row>${cells.join('')}</table:table-row></table:table>`,
  )
  const [table] = find(convertDocx(file, new FileImages(file)).content.data!, 'table')
  const [number, words] = table!.attrs!.colgroup as { width: number }[]
  // Neither column names a width, so only the contents can tell them apart. An even split would
  // give both the same and fail one of the two bounds.
  expect(number!.width).toBeLessThan(40)
  expect(words!.width).toBeGreaterThan(500)
})

it('parts the width of a table as its columns say', async () => {
  const cells = '<table:table-cell/><table:table-cell/>'
  const file = await open(
    'text',
    '<table:table table:style-name="T"><table:table-column table:style-name="A"/><table:table-column table:style-name="B"/>' +
      `<table:table-row>${cells}</table:table-row></table:table>`,
    '<style:style style:name="T" style:family="table"><style:table-properties style:width="4in"/></style:style>' +
      '<style:style style:name="A" style:family="table-column"><style:table-column-properties style:rel-column-width="1*"/></style:style>' +
      '<style:style style:name="B" style:family="table-column"><style:table-column-properties style:rel-column-width="3*"/></style:style>',
  )
  const [table] = find(convertDocx(file, new FileImages(file)).content.data!, 'table')
  // The table is 4 in wide, which is 384 px. The widths 1* and 3* are shares, here of four parts
  // with 96 px each.
  expect(table!.attrs!.colgroup).toEqual([{ width: 96 }, { width: 288 }])
})

it('needs no cells where another one reaches over them', async () => {
  const cell = (text: string, spans = '') =>
    `<table:table-cell ${spans}><text:p>${text}</text:p></table:table-cell>`
  const covered = '<table:covered-table-cell/>'
  const wide = cell('wide', 'table:number-columns-spanned="2"')
  // A cell that spans two columns is followed by a covered cell in ODF. The first row leaves it
  // out and the second has it.
  const rows = [wide + cell('a'), wide + covered + cell('b'), cell('c') + cell('d') + cell('e')]
  const file = await open(
    'text',
    `<table:table><table:table-column table:number-columns-repeated="3"/>${rows.map(row => `<table:table-row>${row}</table:table-row>`).join('')}</table:table>`,
  )
  const [table] = find(convertDocx(file, new FileImages(file)).content.data!, 'table')
  // Both ways to write the span give the same three places, with an empty one under the wide cell.
  // If the place weren't filled in where the file leaves it out, a would slide below the wide
  // cell, into the second column.
  expect(table!.content!.map(row => row.content!.map(textOf))).toEqual([
    ['wide', '', 'a'],
    ['wide', '', 'b'],
    ['c', 'd', 'e'],
  ])
})

it('keeps comments, on the text that they are about or at their place', async () => {
  const comment = (name: string, text: string) =>
    `<office:annotation office:name="${name}"><dc:creator xmlns:dc="http://purl.org/dc/elements/1.1/">Ann</dc:creator><text:p>${text}</text:p></office:annotation>`
  // Comment 1 has an end mark with its name, so it is about the text in between, the b. Comment 2
  // has no end and only marks a place.
  const file = await open(
    'text',
    `<text:p>a${comment('1', 'on b')}b<office:annotation-end office:name="1"/>c${comment('2', 'here')}</text:p>`,
  )
  // The comments come beside the content and not within it. They are renamed here because the
  // helper is called comment already.
  const { content, comment: about } = convertDocx(file, new FileImages(file))
  const { data } = content
  expect(about.data.map(({ author, text }) => `${author}: ${text}`)).toEqual([
    'Ann: on b',
    'Ann: here',
  ])
  const marked = find(data!, 'text').filter(({ marks }) =>
    JSON.stringify(marks)?.includes('tracking'),
  )
  // The mark covers just what stands between the beginning and the end of comment 1.
  expect(marked[0]?.text).toBe('b')
  // The words of the comments and the name of their author must not run into the text.
  expect(textOf(find(data!, 'edit_area')[0]!)).toBe('abc')
})

it('begins pages where the styles of tables and paragraphs say so', async () => {
  // The family serves twice, as the value of style:family and as the name of the properties
  // element, such as style:table-properties.
  const style = (name: string, family: string, look: string) =>
    `<style:style style:name="${name}" style:family="${family}"><style:${family}-properties ${look}/></style:style>`
  const file = await open(
    'text',
    '<text:p text:style-name="End">1</text:p><text:p>2</text:p>' +
      '<table:table table:style-name="New"><table:table-row><table:table-cell><text:p>3</text:p></table:table-cell></table:table-row></table:table>' +
      '<text:p text:style-name="End">4</text:p><text:p text:style-name="Top">5</text:p>',
    style('End', 'paragraph', 'fo:break-after="page"') +
      style('Top', 'paragraph', 'fo:break-before="page"') +
      style('New', 'table', 'fo:break-before="page"'),
  )
  const body = find(convertDocx(file, new FileImages(file)).content.data!, 'edit_area')[0]!
  const pages = body.content!.map(node => (node.type === 'page_break' ? '|' : textOf(node)))
  // The break behind 1 comes from its style, and the one before 3 from the style of the table. No
  // style asks for one between 3 and 4. The break behind 4 and that before 5 fall on the same
  // place and make one page break, not an empty page.
  expect(pages.join('')).toBe('1|2|34|5')
})

it('measures tab stops from the indent, and keeps headings with the room above a table', async () => {
  const paragraph = (name: string, look: string, stops = '') =>
    `<style:style style:name="${name}" style:family="paragraph"><style:paragraph-properties ${look}>${stops}</style:paragraph-properties></style:style>`
  const stops =
    '<style:tab-stops><style:tab-stop style:position="4in" style:type="right"/></style:tab-stops>'
  const file = await open(
    'text',
    '<text:p text:style-name="In">a<text:tab/>1</text:p><text:p text:style-name="Head">b</text:p>' +
      '<table:table table:style-name="T"><table:table-row><table:table-cell/></table:table-row></table:table>',
    paragraph('In', 'fo:margin-left="1in"', stops) +
      paragraph('Head', 'fo:keep-with-next="always"') +
      '<style:style style:name="T" style:family="table"><style:table-properties fo:margin-top="1in"/></style:style>',
  )
  const body = find(convertDocx(file, new FileImages(file)).content.data!, 'edit_area')[0]!
  const [first, ...others] = body.content!
  // The stop at 4 in counts from the paragraph's indent of 1 in, so it lies 5 in from the margin,
  // at 480 px.
  expect(JSON.stringify(first!.attrs!.tabStops)).toContain('480')
  // The room of 1 in above the table is a paragraph of its own between heading and table. It has
  // to stay with the next block as well, or a page could end between the heading and the table.
  expect(others.slice(0, 3).map(({ type, attrs }) => [type, attrs?.keepWithNext])).toEqual([
    ['paragraph', true],
    ['paragraph', true],
    ['table', undefined],
  ])
})

it('leaves out the spaces in cells and at the tops of pages that older programs left out', async () => {
  // The break puts the paragraph "top" at the top of a page, and the same style is used for the
  // first paragraph in a cell. These are the two places where the space above is left out.
  const space = 'fo:break-before="page" fo:margin-top="1in" fo:margin-bottom="2in"'
  const content =
    '<text:p>first</text:p><text:p text:style-name="P">top</text:p>' +
    '<table:table><table:table-row><table:table-cell><text:p text:style-name="P">a</text:p></table:table-cell></table:table-row></table:table>'
  const styles = `<style:style style:name="P" style:family="paragraph"><style:paragraph-properties ${space}/></style:style>`
  const setting = (name: string) =>
    `<config:config-item config:name="${name}">false</config:config-item>`
  const settings = `<a xmlns:config="urn:oasis:names:tc:opendocument:xmlns:config:1.0">${setting('AddParaTableSpacingAtStart')}</a>`
  const bytes = makeOdf('text', { content, styles, parts: { 'settings.xml': settings } })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  const document = convertDocx(file, new FileImages(file)).content.data!
  const top = find(document, 'paragraph').find(paragraph => textOf(paragraph) === 'top')
  const [cell] = find(document, 'table_cell')
  const spaces = [top!, cell!.content![0]!].map(({ attrs }) => [
    attrs!.paddingTop ?? 0,
    attrs!.paddingBottom,
  ])
  // With AddParaTableSpacingAtStart set to false, the 1 in above is dropped at both places. The 2
  // in below, 192 px, stays, so the setting touches one side only.
  expect(spaces).toEqual([
    [0, 192],
    [0, 192],
  ])
})

it('has drawings in a line stand as high as their style or place says', async () => {
  const shape = (look: string, place = '') =>
    `<draw:rect text:anchor-type="as-char" draw:style-name="${look}" svg:width="1in" svg:height="2in" ${place}/>`
  const style = (name: string, look: string) =>
    `<style:style style:name="${name}" style:family="graphic"><style:graphic-properties ${look}/></style:style>`
  // The style Silent is named by the last shape but isn't defined, so that shape has a svg:y and
  // no style that gives it a meaning.
  const file = await open(
    'text',
    `<text:p>${shape('Middle')}${shape('Text')}${shape('Free', 'svg:y="-0.5in"')}${shape('On')}${shape('Silent', 'svg:y="0in"')}</text:p>`,
    style('Middle', 'style:vertical-pos="middle" style:vertical-rel="baseline"') +
      style('Text', 'style:vertical-pos="middle" style:vertical-rel="text"') +
      style('Free', 'style:vertical-pos="from-top"') +
      style('On', 'style:vertical-pos="top" style:vertical-rel="baseline"'),
  )
  const shapes = find(convertDocx(file, new FileImages(file)).content.data!, 'shape')
  const depths = shapes.map(({ attrs }) => (attrs!.config as DrawingJson).paddingBottom)
  // A negative value is how far the shape reaches below the baseline. Each is 2 in high, 192 px.
  // Its middle on the baseline puts 96 below, and the middle of the text lies 5.33 px higher, so
  // 90.67 remain. A top 0.5 in above the line leaves 192 − 48 = 144 below. The fourth stands on
  // the line, and so does the last, whose svg:y of 0 counts for nothing; counted as for the third,
  // it would give −192.
  expect(depths).toEqual([-96, -90.67, -144, 0, 0])
})

it('draws the heads of lines and places the text of shapes as a drawing in a text says', async () => {
  // The paragraphs are centred by their own style while the shape puts its text area at the left,
  // so the two alignments meet in one box.
  const file = await open(
    'text',
    '<text:p><draw:line draw:style-name="Arrow" svg:x1="0in" svg:y1="0in" svg:x2="2in" svg:y2="0in"/>' +
      '<draw:rect draw:style-name="Left" svg:width="4in" svg:height="1in"><text:p text:style-name="P">a</text:p><text:p text:style-name="P">bbb</text:p></draw:rect></text:p>',
    '<style:style style:name="Arrow" style:family="graphic"><style:graphic-properties draw:marker-end="Arrow" draw:marker-end-width="0.5in"/></style:style>' +
      '<style:style style:name="Left" style:family="graphic"><style:graphic-properties draw:textarea-horizontal-align="left"/></style:style>' +
      '<style:style style:name="P" style:family="paragraph"><style:paragraph-properties fo:text-align="center"/></style:style>',
  )
  const [line, box] = find(convertDocx(file, new FileImages(file)).content.data!, 'shape')
  expect(line!.attrs!.config).toMatchObject({ type: 'customGeometry' })
  // Three letters of 18 pt are some 40 px wide, in a box of 384.
  const { lIns, rIns } = find(box!, 'text_box')[0]!.attrs!
  // The text area is only as wide as its widest paragraph and stands at the left, so the rest of
  // the box becomes room at its right: 384 − 40 is about 344 px, or 34 tens. That way "a" is
  // centred above "bbb" and not in the whole box.
  expect([lIns, Math.round(Number(rIns) / 10)]).toEqual([0, 34])
})

it.each([
  ['outline', '0,0 2,0 2,2 0,2'],
  ['angle of two lines', '0,0 2,0 2,2'],
])('writes the text once of an %s whose arrow heads are lines of their own', async (_, points) => {
  const file = await open(
    'text',
    `<text:p><draw:polyline draw:style-name="Arrows" svg:width="2in" svg:height="2in" svg:viewBox="0 0 2 2" draw:points="${points}"><text:p>label</text:p></draw:polyline></text:p>`,
    '<style:style style:name="Arrows" style:family="graphic"><style:graphic-properties draw:marker-start="Arrow" draw:marker-end="Arrow" draw:marker-end-width="0.5in"/></style:style>',
  )
  // The heads are shapes beside the line itself. If each shape took the text along, textOf would
  // join the copies to "labellabel". The four points of the outline and the three of the angle
  // have to give the same.
  expect(textOf(convertDocx(file, new FileImages(file)).content.data!)).toBe('label')
})

it('keeps the line below a table in a cell where older programs did', async () => {
  const inCell = (inner: string) =>
    `<table:table><table:table-row><table:table-cell>${inner}</table:table-cell></table:table-row></table:table>`
  // The outer cell holds a table and then an empty paragraph, which is the line in question.
  const content = inCell(`${inCell('<text:p>a</text:p>')}<text:p/>`)
  const blocksWith = async (setting: string) => {
    const settings = `<a xmlns:config="urn:oasis:names:tc:opendocument:xmlns:config:1.0">${setting}</a>`
    const bytes = makeOdf('text', { content, parts: { 'settings.xml': settings } })
    const file = await openOfficeFile(bytes, new ReadingBudget())
    // The first cell is the outer one, as find puts a node before what it holds.
    const [cell] = find(convertDocx(file, new FileImages(file)).content.data!, 'table_cell')
    return cell!.content!.map(({ type }) => type).join(' ')
  }
  const older = '<config:config-item config:name="AddFrameOffsets">false</config:config-item>'
  // The paragraph before the table isn't in the file and comes in both cases. The difference is at
  // the end: the empty line below the inner table stays only if AddFrameOffsets is false. Without
  // the setting it goes, so the cell ends with its table.
  expect(await blocksWith(older)).toBe('paragraph table paragraph')
  expect(await blocksWith('')).toBe('paragraph table')
})

it('draws the line beside a cell that is parted again around all of it', async () => {
  const file = await open(
    'text',
    '<table:table><table:table-row><table:table-cell><table:table table:is-sub-table="true"><table:table-row>' +
      '<table:table-cell table:style-name="C"><text:p>a</text:p></table:table-cell></table:table-row></table:table></table:table-cell></table:table-row></table:table>',
    '<style:style style:name="C" style:family="table-cell"><style:table-cell-properties fo:border="1pt solid #ff0000"/></style:style>',
  )
  const cells = find(convertDocx(file, new FileImages(file)).content.data!, 'table_cell')
  // The first cell is the outer one, which only holds the table that parts it; the border is
  // written on the inner one. The line has to move to the outer cell, and the inner one gives 0 so
  // that it isn't drawn twice.
  expect(cells.map(({ attrs }) => attrs!.borderLeftWidth)).toEqual([1, 0])
})

it('runs lines along words alone where the style says so', async () => {
  const file = await open(
    'text',
    '<text:p><text:span text:style-name="U">a b</text:span></text:p>',
    '<style:style style:name="U" style:family="text"><style:text-properties style:text-underline-style="solid" style:text-underline-mode="skip-white-space"/></style:style>',
  )
  const texts = find(convertDocx(file, new FileImages(file)).content.data!, 'text')
  const isUnderlined = texts.map(({ text, marks }) => [text, marks?.length])
  // The style covers "a b" in one span, so the span is split at its space into three texts. The
  // space has no marks at all, not an empty list of them.
  expect(isUnderlined).toEqual([
    ['a', 1],
    [' ', undefined],
    ['b', 1],
  ])
})

it('reads sheets with values, formulas and cells that are written once for many', async () => {
  // With an empty text the cell has no text:p either, like a cell that was never filled.
  const cell = (attributes: string, text = '') =>
    `<table:table-cell ${attributes}>${text && `<text:p>${text}</text:p>`}</table:table-cell>`
  // The repeats fill the sheet to its full size, 16384 columns and 1 + 1 + 1048574 = 1048576 rows.
  // The replace puts a line break into the last repeated cell, which must not count as a content.
  const file = await open(
    'spreadsheet',
    '<table:table table:name="One"><table:table-column table:number-columns-repeated="16384"/><table:table-row>' +
      cell('office:value-type="float" office:value="1.5"', '1,5') +
      cell('office:value-type="date" office:date-value="2020-01-01"', '1.1.20') +
      cell('table:number-columns-repeated="2" office:value-type="string"', 'two  spaces') +
      '</table:table-row><table:table-row>' +
      cell(
        'table:formula="of:=IF([.A1]&gt;1;SUM([.A1:.B1];[$\'My; sheet\'.$C$3]);&quot;;&quot;)" office:value-type="float" office:value="2"',
      ) +
      cell('table:number-columns-repeated="16383"') +
      '</table:table-row><table:table-row table:number-rows-repeated="1048574">' +
      `${cell('table:number-columns-repeated="16384"', '').replace('></', '>\n</')}</table:table-row></table:table>` +
      '<table:table table:name="My; sheet"/>',
  )
  const { content } = convertEditableXlsx(file, new FileImages(file)) as unknown as {
    content: { sh_1: { cells: Record<number, Record<number, { v?: unknown }>>; rowCount: number } }
  }
  // Object.values goes through integer keys in ascending order, so the values come out by row and
  // column, whatever the order in which the cells were written.
  const rows = Object.values(content.sh_1.cells).map(row => Object.values(row).map(({ v }) => v))
  // Values come from the attributes and not from the shown text: 1.5 and not "1,5", and the date
  // as the day number 43831. A cell written once with a repeat of 2 stands twice. In the formula,
  // semicolons between arguments become commas, but those in the quoted sheet name and in the
  // string stay. Only two rows come out, as the repeated empty ones hold nothing.
  expect(rows).toEqual([
    [1.5, 43_831, 'two  spaces', 'two  spaces'],
    [`=IF(A1>1,SUM(A1:B1,'My; sheet'!$C$3),";")`],
  ])
})

it('keeps the text of frames, which float beside the text that they are anchored in', async () => {
  const file = await open(
    'text',
    '<text:p>before<draw:frame text:anchor-type="paragraph" draw:style-name="F" svg:width="4cm">' +
      '<draw:text-box fo:min-height="1cm"><text:p>in the frame</text:p></draw:text-box></draw:frame> after</text:p>',
    '<style:style style:name="F" style:family="graphic"><style:graphic-properties style:wrap="run-through" ' +
      'style:horizontal-pos="right" fo:margin-left="3cm" fo:border="1pt solid #ff0000"/></style:style>',
  )
  const body = find(convertDocx(file, new FileImages(file)).content.data!, 'edit_area')[0]!
  const [shape] = find(body, 'shape')
  expect(textOf(shape!)).toBe('in the frame')
  // 4 cm wide, and at least 1 cm high; the margins are those around the frame, not of its text.
  expect(shape!.attrs?.config).toMatchObject({ width: 151.181, stroke: '#ff0000' })
  expect(JSON.stringify(shape!.content)).not.toContain('indentLeft')
  // The shape hangs in the paragraph that it is anchored in, so its words are part of this text
  // too. That is why only the beginning is looked for.
  expect(textOf(body)).toContain('before')
})

it('has frames without an anchor stand in their line, and makes the contents that scripts leave open', async () => {
  // The table of contents has its source and title but no text of its own, as a script would write
  // it. Its outline level of 2 leaves out headings below the second level.
  const file = await open(
    'text',
    '<text:table-of-content><text:table-of-content-source text:outline-level="2">' +
      '<text:index-title-template>Contents</text:index-title-template>' +
      '</text:table-of-content-source></text:table-of-content>' +
      '<text:h text:outline-level="1">First</text:h><text:h text:outline-level="3">Third</text:h>' +
      '<text:p>a<draw:frame svg:width="4cm" svg:height="1cm"><draw:text-box/></draw:frame>b</text:p>',
  )
  const body = find(convertDocx(file, new FileImages(file)).content.data!, 'edit_area')[0]!
  // The first two lines are made up: the title and an entry for "First". "Third" has level 3 and
  // gets no entry, so it appears once, as the heading itself. The frame without an anchor parts a
  // from b but doesn't move either to another line.
  expect(body.content!.map(block => textOf(block).trim())).toEqual([
    'Contents',
    'First',
    'First',
    'Third',
    'ab',
  ])
  // A shape that floats has a place of its own; one in the line has none, so there is no top.
  expect(find(body, 'shape')[0]!.attrs?.config).not.toHaveProperty('top')
})

it('writes formulas into the line that they stand in, with brackets as high as what they enclose', async () => {
  const bracket = (form: string, sign: string) => `<mo form="${form}" stretchy="true">${sign}</mo>`
  // The MathML holds the formula in two ways, as elements and as an annotation in another
  // notation. The expected text can only come from the elements.
  const formula =
    '<math xmlns="http://www.w3.org/1998/Math/MathML"><semantics><mrow>' +
    `${bracket('prefix', '[')}<mfrac><mrow><msup><mi>c</mi><mn>2</mn></msup><mo>+</mo>` +
    `<mn>1</mn></mrow><msqrt><mi>x</mi></msqrt></mfrac>${bracket('postfix', ']')}</mrow>` +
    '<annotation>[{c^2+1} over sqrt x]</annotation></semantics></math>'
  const content =
    '<text:h>y = <draw:frame text:anchor-type="as-char"><draw:object xlink:href="./Object 1"/></draw:frame>!</text:h>'
  const settings =
    '<office:settings><config:config-item config:name="BaseFontHeight">10</config:config-item></office:settings>'
  // The frame refers to the folder ./Object 1, whose content and settings are parts of the package
  // with that folder in their names.
  const parts = { 'Object 1/content.xml': formula, 'Object 1/settings.xml': settings }
  const bytes = makeOdf('text', { content, parts })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  const [body] = find(convertDocx(file, new FileImages(file)).content.data!, 'edit_area')
  const equations = find(body!, 'equation')
  // The brackets that stretch are equations of their own around the fraction, so the line holds
  // three. The words around them, "y = " and "!", are ordinary text and not among these.
  expect(equations.map(({ attrs }) => attrs!.text)).toEqual(['[', '(c^2 + 1)/(√x)', ']'])
  // The size comes from BaseFontHeight in the settings of the object and not from the heading
  // around it.
  expect(JSON.stringify(equations)).toContain('"value":10')
})

it.each([
  ['in the middle of its own line', 'paragraph', 'center'],
  ['at its beginning', 'as-char', undefined],
])('has a formula %s', async (_, anchor, align) => {
  const style =
    '<style:style style:name="F" style:family="graphic"><style:graphic-properties style:horizontal-pos="center"/></style:style>'
  const content = `<text:p><draw:frame draw:style-name="F" text:anchor-type="${anchor}"><draw:object xlink:href="./Object 1"/></draw:frame></text:p>`
  const parts = {
    'Object 1/content.xml': '<math xmlns="http://www.w3.org/1998/Math/MathML"><mi>x</mi></math>',
  }
  const bytes = makeOdf('text', { content, styles: style, parts })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  const [body] = find(convertDocx(file, new FileImages(file)).content.data!, 'edit_area')
  // The formula is the only thing in its paragraph. Anchored to the paragraph, its place in the
  // middle becomes the alignment of the paragraph. As a character in the line, the same horizontal
  // position has no effect, and no alignment is set.
  expect(find(body!, 'paragraph')[0]!.attrs?.textAlign).toBe(align)
})

it.each([
  [-90, 90],
  [-270, 270],
])('turns the text in a shape by %s degrees', async (angle, deg) => {
  // The shape is 1 in wide and 2 in high, so a quarter turn can be told from none by its sides.
  const file = await open(
    'text',
    `<text:p><draw:custom-shape text:anchor-type="char" svg:width="1in" svg:height="2in"><text:p>a</text:p>
      <draw:enhanced-geometry draw:type="rectangle" draw:text-rotate-angle="${angle}"/></draw:custom-shape></text:p>`,
  )
  const { data } = convertDocx(file, new FileImages(file)).content
  const text = find(data!, 'shape').find(shape => textOf(shape) === 'a')!
  // The sign of the angle turns around: −90 becomes 90. As the text lies across, its box has the
  // sides swapped, 192 by 96 px, and covers the 96 by 192 px of the shape once it is turned.
  expect(text.attrs!.config).toMatchObject({ deg, width: 192, height: 96 })
})

it('has pictures as wide as their share of the room, whatever their own size is', async () => {
  const frame = (share: string, width: string) =>
    `<text:p><draw:frame style:rel-width="${share}" style:rel-height="scale" svg:width="${width}" svg:height="400pt"><draw:text-box/></draw:frame></text:p>`
  const shape =
    '<text:p><draw:rect style:rel-width="50%" svg:width="1cm" svg:height="1cm"/></text:p>'
  // 800 pt are some 28 cm, more than an A4 page is wide, so the file's own width can't be what
  // comes out. The height has "scale" and must follow the width, in the ratio 400 to 800.
  const file = await open('text', frame('50%', '800pt') + frame('50%', '100pt') + shape)
  const extents = [
    ...JSON.stringify(file.readXml('word/document.xml')).matchAll(/"cx":"?(\d+)"?,"cy":"?(\d+)/g),
  ]
  // A4 with margins of 2 cm
  const [[, width, height] = []] = extents
  // 360000 units make a centimetre. The page of 21 cm less two margins of 2 cm leaves 17, of which
  // half is 8.5. The shape at the end takes half of the full 21 instead, 10.5.
  expect(Number(width) / 360_000).toBeCloseTo(8.5, 1)
  expect(Number(height) / Number(width)).toBeCloseTo(0.5, 2)
  // Shapes have theirs of the whole page.
  expect(Number(extents.at(-1)![1]) / 360_000).toBeCloseTo(10.5, 1)
})

it('has pages in their colour, where all have the same', async () => {
  const layout = (name: string, color: string) =>
    `<style:page-layout style:name="${name}"><style:page-layout-properties fo:background-color="${color}"/></style:page-layout>`
  // A paragraph of this style turns to the master page Other, whose layout is white, while a text
  // begins on Standard.
  const styles = `<style:style style:name="Turn" style:family="paragraph" style:master-page-name="Other"/>`
  const layouts = layout('L', '#fff2cc') + layout('M', '#ffffff')
  const masters = `<office:automatic-styles>${layouts}</office:automatic-styles><office:master-styles><style:master-page style:name="Standard" style:page-layout-name="L"/><style:master-page style:name="Other" style:page-layout-name="M"/></office:master-styles>`
  const colorOf = async (content: string) => {
    const bytes = makeOdf('text', { content, styles, masters })
    const file = await openOfficeFile(bytes, new ReadingBudget())
    const data = convertDocx(file, new FileImages(file)).content.data!
    return find(data, 'edit_area')[0]!.attrs?.pageColor
  }
  expect(await colorOf('<text:p>a</text:p>')).toBe('#fff2cc')
  const note =
    '<text:note text:note-class="footnote"><text:note-body><text:p text:style-name="Turn">b</text:p></text:note-body></text:note>'
  // A paragraph in a note can't begin a page, even if its style names a master page. The whole
  // text stays on Standard and keeps its colour.
  expect(await colorOf(`<text:p>a${note}</text:p>`)).toBe('#fff2cc')
  // Here the text does use both master pages. The tree has one pageColor for the whole edit_area,
  // so with two colours none is given.
  expect(
    await colorOf('<text:p>a</text:p><text:p text:style-name="Turn">b</text:p>'),
  ).toBeUndefined()
})

it('has links, frames and tables look as usual, of which scripts say nothing', async () => {
  const frame =
    '<draw:frame text:anchor-type="paragraph" svg:width="3cm" svg:height="1cm"><draw:text-box><text:p>b</text:p></draw:text-box></draw:frame>'
  const table =
    '<table:table><table:table-column table:style-name="C"/><table:table-row><table:table-cell><text:p>c</text:p></table:table-cell></table:table-row></table:table>'
  const file = await open(
    'text',
    `<text:p><text:a xlink:href="https://a.example">a</text:a>${frame}</text:p>${table}`,
    '<style:style style:name="C" style:family="table-column"><style:table-column-properties style:column-width="3cm"/></style:style>',
  )
  const text = JSON.stringify(file.readXml('word/document.xml'))
  // The link has no style, yet it gets the usual dark blue. The frame gives no horizontal position
  // and is centred. The table has a column of 3 cm but no width of its own, and takes the full
  // room: 5000 fiftieths of a percent are 100%.
  expect(text).toContain('"w:color","attributes":{"w:val":"000080"}')
  expect(text).toContain('"wp:align","attributes":{},"children":["center"]')
  expect(text).toContain('"w:tblW","attributes":{"w:type":"pct","w:w":"5000"}')
})

it('has the reading of a word with it', async () => {
  const part = (name: string, text: string) => `<text:ruby-${name}>${text}</text:ruby-${name}>`
  const ruby = `<text:ruby>${part('base', '漢字')}${part('text', 'かんじ')}</text:ruby>`
  const file = await open('text', `<text:p>今日は${ruby}。</text:p>`)
  const [word] = find(convertDocx(file, new FileImages(file)).content.data!, 'equation')
  // The word and its reading are one equation, whose plain text puts the reading in brackets. The
  // rest of the sentence isn't part of it.
  expect(word?.attrs?.text).toBe('漢字(かんじ)')
})

it('writes an embedded sheet as far as it is filled, and once if it holds itself', async () => {
  const frame =
    '<draw:frame text:anchor-type="as-char" svg:width="9cm" svg:height="1cm"><draw:object xlink:href="./Object 1"/></draw:frame>'
  const cell = (text: string) => `<table:table-cell><text:p>${text}</text:p></table:table-cell>`
  // The second cell holds the same frame as the text, so the object refers to itself. The row
  // below is repeated 1048575 times without any content.
  const sheet = contentXml(
    'spreadsheet',
    `<table:table><table:table-column/><table:table-row>${cell('a')}${cell(`b${frame}`)}</table:table-row>
    <table:table-row table:number-rows-repeated="1048575"><table:table-cell table:number-columns-repeated="1024"/></table:table-row></table:table>`,
  )
  const content = `<text:p>${frame}</text:p>`
  const bytes = makeOdf('text', { content, parts: { 'Object 1/content.xml': sheet } })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  const [table] = find(convertDocx(file, new FileImages(file)).content.data!, 'table')
  // Only the filled row is left. The object within itself adds no text, so the row reads "ab" and
  // the nesting ends there. The first table found is the outer one.
  expect(table!.content!.map(row => textOf(row))).toEqual(['ab'])
})

it('lays shapes and charts over the cells that they are anchored in', async () => {
  const chart =
    '<chart:chart chart:class="chart:bar"><chart:plot-area><chart:axis chart:dimension="x" chart:name="primary-x">' +
    '<chart:categories table:cell-range-address="One.A1:.A2"/></chart:axis>' +
    '<chart:series chart:values-cell-range-address="One.B1:.B2"/></chart:plot-area></chart:chart>'
  const number = (value: number) =>
    `<table:table-cell office:value-type="float" office:value="${value}"><text:p>${value}</text:p></table:table-cell>`
  // Both drawings stand inside the third cell of the second row, C2. The frame has only its size,
  // while the shape also names D4 as the cell where it ends.
  const file = await openOfficeFile(
    makeOdf('spreadsheet', {
      content:
        `<table:table table:name="One"><table:table-row>${number(1)}${number(5)}</table:table-row>` +
        `<table:table-row>${number(2)}${number(7)}<table:table-cell>` +
        '<draw:frame svg:x="1cm" svg:width="5cm" svg:height="3cm"><draw:object xlink:href="./Object 1"/></draw:frame>' +
        '<draw:rect table:end-cell-address="One.D4" table:end-x="0cm" table:end-y="0cm" svg:width="2cm" svg:height="1cm"/>' +
        '</table:table-cell></table:table-row></table:table>',
      parts: { 'Object 1/content.xml': contentXml('chart', chart) },
    }),
    new ReadingBudget(),
  )
  const { content } = convertXlsx(file, new FileImages(file)) as unknown as {
    content: { sh_1: { drawing: { type: string; pos: object; chartObj?: { ownData: unknown } }[] } }
  }
  const [over, shape] = content.sh_1.drawing
  // Rows and columns count from 0, so C2 is row 1, column 2. With no end cell, the chart has a
  // position of type 1, given here by its beginning.
  expect(over).toMatchObject({ type: 'chart', pos: { type: 1, from: { row: 1, col: 2 } } })
  // The first row has the categories from A1:A2 as texts, the second the values from B1:B2 as
  // numbers. The series names no title and gets the name Series1.
  expect(over!.chartObj!.ownData).toEqual([
    ['', '1', '2'],
    ['Series1', 5, 7],
  ])
  // The end cell D4 is row 3, column 3, and gives the position its type 2. The shape comes as an
  // img here, unlike the chart.
  expect(shape).toMatchObject({ type: 'img', pos: { type: 2, to: { row: 3, col: 3 } } })
})

it.each(['', 'Content-Length: 9\r\n'])(
  'knows a file that another program packed anew, behind "%s"',
  async before => {
    // Takes the mimetype entry out, so that the kind of the file must be told by something else,
    // and packs the others again.
    const { mimetype: _kind, ...entries } = unzipSync(
      makeOdf('text', { content: '<text:p>a</text:p>' }),
    )
    // The 19 bytes of the second case shift the archive, so the offsets that its directory records
    // no longer match the places in the file.
    const bytes = Uint8Array.of(...strToU8(before), ...zipSync(entries))
    const file = await openOfficeFile(bytes, new ReadingBudget())
    // Having this main part shows that the file was recognised as a text.
    expect(file.mainPart).toBe('word/document.xml')
  },
)

it('brings over what sheets know of their cells: filters, rules for looks and for contents', async () => {
  const cell = (value: number) =>
    `<table:table-cell table:style-name="C" table:content-validation-name="V" office:value-type="float" office:value="${value}"/>`
  // The first row is empty, so the rules apply to A2 and A3, though both are written as seen from
  // A1. B1 and $C1 must therefore move down by one row.
  const file = await open(
    'spreadsheet',
    '<table:content-validations><table:content-validation table:name="V" table:base-cell-address="One.A1" ' +
      'table:condition="of:cell-content-is-whole-number() and cell-content-is-between(1;[.B1])"/></table:content-validations>' +
      `<table:table table:name="One"><table:table-row/><table:table-row>${cell(1)}</table:table-row><table:table-row>${cell(2)}</table:table-row></table:table>` +
      '<table:database-ranges><table:database-range table:target-range-address="One.A1:One.A3" table:display-filter-buttons="true">' +
      '<table:filter><table:filter-condition table:field-number="0" table:operator="&gt;" table:value="1"/></table:filter>' +
      '</table:database-range></table:database-ranges>',
    '<style:style style:name="C" style:family="table-cell"><style:map style:base-cell-address="One.A1" ' +
      'style:condition="cell-content()&lt;[.$C1]" style:apply-style-name="R"/></style:style>' +
      '<style:style style:name="R" style:family="table-cell" style:parent-style-name="S"/>' +
      '<style:style style:name="S" style:family="table-cell"><style:table-cell-properties fo:background-color="#ff0000"/></style:style>',
  )
  // For the range A2:A3 the condition begins at A2: $C1 becomes $C2, with the column held by its $
  // sign, and B1 becomes B2. The style R has no colour itself and gets it from its parent S. The
  // filter's range lists first row, first column, last row, last column, so A1:A3 is 0, 0, 2, 0.
  const { content } = convertXlsx(file, new FileImages(file)) as unknown as { content: object }
  // Rules are written for one cell; where they hold further down, what isn't fixed moves along.
  expect(content).toMatchObject({
    sh_1: {
      cfs: [{ op: 'lessThan', f1: '$C2', style: { bgColor: 'ff0000' }, ranges: ['A2:A3'] }],
      validation: { v1: { operator: 'between', f1: 1, f2: 'B2', ranges: ['A2:A3'] } },
      filter: { range: [0, 0, 2, 0], filters: [{ operator: ['greaterThan'], value: [1] }] },
    },
  })
})

it('colours cells by days, and shows empty ones that only have a diagonal line', async () => {
  const rule = (day: string) =>
    `<calcext:date-is calcext:style="R" calcext:date="${day}" xmlns:calcext="urn:org:documentfoundation:names:experimental:calc:xmlns:calcext:1.0"/>`
  const file = await open(
    'spreadsheet',
    '<table:table table:name="One"><table:table-row><table:table-cell table:style-name="D"/></table:table-row>' +
      '<calcext:conditional-formats><calcext:conditional-format calcext:target-range-address="One.A2:One.A3">' +
      `${rule('last-7-days')}${rule('next-year')}</calcext:conditional-format></calcext:conditional-formats></table:table>`,
    '<style:style style:name="D" style:family="table-cell"><style:table-cell-properties style:diagonal-tl-br="thin solid #000000"/></style:style>' +
      '<style:style style:name="R" style:family="table-cell"><style:text-properties fo:font-weight="700"/></style:style>',
  )
  const { content } = convertXlsx(file, new FileImages(file)) as unknown as { content: object }
  // A weight of 700 is bold, and both rules use the same style R.
  const style = { bold: true }
  // The formulas are written for A2, the first cell of the range. The last seven days include
  // today and exclude the day seven days ago; INT cuts off the time of day. Next year means that
  // the years differ by exactly 1. The cell A1 has neither text nor value, but must exist because
  // its diagonal line has to be shown.
  expect(content).toMatchObject({
    sh_1: {
      cells: { 0: { 0: {} } },
      cfs: [
        { f1: 'AND(INT(A2)<=TODAY(),INT(A2)>TODAY()-7)', style },
        { f1: 'AND(ISNUMBER(A2),YEAR(A2)-YEAR(TODAY())=1)', style },
      ],
    },
  })
})

it('gives a title page its own margins where the next page begins', async () => {
  const layout = (name: string, margin: string) =>
    `<style:page-layout style:name="${name}"><style:page-layout-properties fo:margin="${margin}"/></style:page-layout>`
  const masters =
    `<office:automatic-styles>${layout('L1', '1in')}${layout('L2', '2in')}</office:automatic-styles>` +
    '<office:master-styles><style:master-page style:name="Title" style:page-layout-name="L1" style:next-style-name="Rest"/>' +
    '<style:master-page style:name="Rest" style:page-layout-name="L2"/></office:master-styles>'
  const styles =
    '<style:style style:name="First" style:family="paragraph" style:master-page-name="Title"/>' +
    '<style:style style:name="Next" style:family="paragraph"><style:paragraph-properties fo:break-before="page"/></style:style>'
  const meta =
    '<office:document-meta><office:meta><meta:document-statistic meta:page-count="1"/></office:meta></office:document-meta>'
  // Gives the left margin of each section in order. The parameter between stands after the title's
  // paragraph. The style Next begins a page, while Other isn't defined and so begins none.
  const marginsOf = async (between: string, next = 'Next', parts = {}) => {
    const content = `<text:p text:style-name="First">a</text:p>${between}<text:p text:style-name="${next}">b</text:p>`
    const bytes = makeOdf('text', { content, styles, masters, parts })
    const file = await openOfficeFile(bytes, new ReadingBudget())
    const text = JSON.stringify(file.readXml('word/document.xml'))
    // Indents of paragraphs have w:left too. Only the margins of a page have w:header behind left
    // and right, which tells them apart.
    return [...text.matchAll(/"w:left":"?(\d+)"?,"w:right":"?\d+"?,"w:header"/g)].map(
      ([, left]) => left,
    )
  }
  // The break before b is where the title page ends, so there are two sections: 1 in, then the 2
  // in of the master page that follows.
  expect(await marginsOf('')).toEqual(['1440', '2880'])
  // A text that flows on leaves its title page somewhere before the break.
  expect(await marginsOf('<text:soft-page-break/>')).toEqual(['2880'])
  // No break shows where the title page ends, so the whole text takes the margins of the pages
  // that follow it.
  expect(await marginsOf('', 'Other')).toEqual(['2880'])
  // With a page count of 1 there is no following page, and the title page's own margins hold for
  // everything.
  expect(await marginsOf('', 'Other', { 'meta.xml': meta })).toEqual(['1440'])
})

it('repeats no headings that are higher than a page', async () => {
  const row =
    '<table:table-row><table:table-cell><text:p>a</text:p></table:table-cell></table:table-row>'
  const headingsIn = async (between: string) => {
    const heading = `<table:table-header-rows>${row}${between}${row}</table:table-header-rows>`
    const file = await open('text', `<table:table>${heading}${row}</table:table>`)
    // Splitting at the word gives one piece more than it occurs, so this counts the rows marked
    // for repeating.
    return JSON.stringify(file.readXml('word/document.xml')).split('w:tblHeader').length - 1
  }
  expect(await headingsIn('')).toBe(2)
  // A soft page break between heading rows shows that they ran over a page. Repeated on each page
  // they would leave no room, so neither row is marked, not even the first.
  expect(await headingsIn('<text:soft-page-break/>')).toBe(0)
})

it('notes where its author saw pages begin, also between rows and after breaks', async () => {
  const row = (text: string) =>
    `<table:table-row><table:table-cell><text:p>${text}</text:p></table:table-cell></table:table-row>`
  const start = '<text:soft-page-break/>'
  // Capitals are the paragraphs that begin a page: B and D behind a soft break, F through its
  // style. The others are in small letters, so a wrong place shows at once.
  const content = `<text:p>a</text:p>${start}<text:p>B</text:p><table:table><table:table-column/>${row('c')}${start}${row('D')}${row('e')}</table:table><text:p text:style-name="Next">F</text:p>`
  const styles =
    '<style:style style:name="Next" style:family="paragraph"><style:paragraph-properties fo:break-before="page"/></style:style>'
  const xml = contentXml('text', content, styles)
  // $& puts the matched beginning of the tag back and adds the attribute behind it. It says that
  // the file notes its soft page breaks.
  const noting = xml.replace('<office:text', '$& text:use-soft-page-breaks="true"')
  const settingsWith = (name: string) =>
    `<office:document-settings xmlns:office="urn:oasis:names:tc:opendocument:xmlns:office:1.0" xmlns:config="urn:oasis:names:tc:opendocument:xmlns:config:1.0"><config:config-item config:name="${name}">1</config:config-item></office:document-settings>`
  const notedPages = async (setting: string) => {
    // The attribute and the style Next are only in this content.xml, which is handed over as a
    // part.
    const parts = { 'content.xml': noting, 'settings.xml': settingsWith(setting) }
    const bytes = makeOdf('text', { content, parts })
    const file = await openOfficeFile(bytes, new ReadingBudget())
    const text = JSON.stringify(file.readXml('word/document.xml'))
    const noted = text.split('w:lastRenderedPageBreak').slice(1)
    // The first single character in quotes behind a noted break is the letter of the paragraph
    // that begins the page.
    return noted.map(rest => /"(\w)"/.exec(rest)?.[1])
  }
  // ViewId in the settings is what makes the noted breaks count, including the one between two
  // table rows and the one that a style asks for.
  expect(await notedPages('ViewId')).toEqual(['B', 'D', 'F'])
  // A program that had no window open only guessed.
  expect(await notedPages('Other')).toEqual([])
})

it('keeps the room below a header where left and right pages take turns', async () => {
  const side = (name: string, next: string, header = '') =>
    `<style:master-page style:name="${name}" style:page-layout-name="${name}" style:next-style-name="${next}">${header}</style:master-page>`
  const layout = (name: string) =>
    `<style:page-layout style:name="${name}"><style:page-layout-properties fo:margin="1in"/><style:header-style><style:header-footer-properties fo:min-height="1in"/></style:header-style></style:page-layout>`
  const bytes = makeOdf('text', {
    content: '<text:p text:style-name="P">a</text:p>',
    styles: '<style:style style:name="P" style:family="paragraph" style:master-page-name="R"/>',
    masters:
      `<office:automatic-styles>${layout('R')}${layout('L')}</office:automatic-styles>` +
      `<office:master-styles>${side('R', 'L', '<style:header><text:p>b</text:p></style:header>')}${side('L', 'R')}</office:master-styles>`,
  })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  // The margin of 1 in and the least height of the header of 1 in add up to 2 in, or 2880. R and L
  // each name the other as the next page, so the text alternates between them, and only R has a
  // header.
  expect(JSON.stringify(file.readXml('word/document.xml'))).toMatch(/"w:top":"?2880/)
})

it('has a text begin at a stop counted from its indent after a number that is too long', async () => {
  const level =
    '<text:list-level-style-number text:level="1" style:num-format="1"><style:list-level-properties><style:list-level-label-alignment text:label-followed-by="listtab" fo:margin-left="0.75in" fo:text-indent="-0.25in"/></style:list-level-properties></text:list-level-style-number>'
  const file = await open(
    'text',
    '<text:list text:style-name="L"><text:list-item><text:p>a</text:p></text:list-item></text:list>',
    '<style:default-style style:family="paragraph"><style:paragraph-properties style:tab-stop-distance="0.5in"/></style:default-style>' +
      `<text:list-style style:name="L">${level}</text:list-style>`,
  )
  // The text begins at 0.75 in and the next stop lies 0.5 in behind that: 1.25 in are 1800.
  // Counted from the page margin instead, the next stop would be at 1 in, or 1440.
  expect(JSON.stringify(file.readXml('word/numbering.xml'))).toMatch(/"w:pos":"?1800/)
})

it('has the letterhead on the first page alone, and pages numbered as their layout says', async () => {
  const layout = (name: string, look: string) =>
    `<style:page-layout style:name="${name}"><style:page-layout-properties ${look}/></style:page-layout>`
  const master = (attributes: string, header: string) =>
    `<style:master-page ${attributes}>${header && `<style:header><text:p>${header}</text:p></style:header>`}</style:master-page>`
  // P begins on First, whose next page is Standard. Q only begins a new page and stays with
  // Standard. R turns to Bare, which has no header, and sets the page number to 5.
  const bytes = makeOdf('text', {
    content:
      '<text:p text:style-name="P">a</text:p><text:p text:style-name="Q">b</text:p><text:p text:style-name="R">c</text:p>',
    styles:
      '<style:style style:name="P" style:family="paragraph" style:master-page-name="First"/>' +
      '<style:style style:name="Q" style:family="paragraph"><style:paragraph-properties fo:break-before="page"/></style:style>' +
      '<style:style style:name="R" style:family="paragraph" style:master-page-name="Bare"><style:paragraph-properties style:page-number="5"/></style:style>',
    masters:
      `<office:automatic-styles>${layout('L1', 'fo:margin="1in"')}${layout('L2', 'fo:margin="2in" style:num-format="i"')}</office:automatic-styles>` +
      `<office:master-styles>${master('style:name="First" style:page-layout-name="L1" style:next-style-name="Standard"', 'letterhead')}` +
      `${master('style:name="Standard" style:page-layout-name="L2"', '<text:page-number>1</text:page-number>')}` +
      `${master('style:name="Bare" style:page-layout-name="L2"', '')}</office:master-styles>`,
  })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  const { data } = convertDocx(file, new FileImages(file)).content
  const [decorations] = find(data!, 'page_decorate')
  // Sections refer to headers by their type, so they are looked up by it.
  const headers = new Map(find(decorations!, 'header').map(node => [node.attrs?.type, node]))
  // Gives the header's text, a space and the format of its page number. The format is empty if
  // none is set, hence the trailing space in "letterhead ". A section without such a header gives
  // undefined.
  const shown = (name?: string) => {
    const header = headers.get(name)
    const marks = header ? find(header, 'text').flatMap(node => node.marks ?? []) : []
    return header && `${textOf(header)} ${marks.find(({ _ }) => _ === 'page_field')?.format ?? ''}`
  }
  const sections = decorations!.attrs!.sections as PageSection[]
  // The letterhead is the cover of the first section alone, whose other pages already have the
  // header of Standard. The format i comes from the layout L2, so it appears as lowerRoman only
  // once a section uses that layout. The last section has no header and begins at 5.
  expect(
    sections.map(({ header, number }) => [shown(header.cover), shown(header.normal), number]),
  ).toEqual([
    ['letterhead ', '1 ', undefined],
    [undefined, '1 lowerRoman', undefined],
    [undefined, undefined, 5],
  ])
})

it('keeps a framed text as far from its lines as the file says, inside of the margins', async () => {
  const file = await open(
    'text',
    '<text:p text:style-name="P">x</text:p>',
    '<style:style style:name="P" style:family="paragraph">' +
      '<style:paragraph-properties fo:padding="0.5in" fo:border="1pt solid #000000"/></style:style>',
  )
  // A paragraph with lines around it becomes a table, with the text in its cell.
  const [table] = find(convertDocx(file, new FileImages(file)).content.data!, 'table')
  const [paragraph] = find(table!, 'paragraph')
  // 48 px, of which the cell itself keeps 6
  expect(paragraph!.attrs).toMatchObject({ indentLeft: 42, indentRight: 42, paddingTop: 48 })
  // The lines stand at the margins of the page and the room is taken from the inside. Shifting the
  // table outwards by the padding would give it an indent of some −48 px.
  expect(Math.abs(table!.attrs!.indent as number)).toBeLessThan(2)
})

it('aligns a text that runs to the left as its program does, inside of a line at its beginning', async () => {
  const file = await open(
    'text',
    '<text:p text:style-name="P">x</text:p>',
    '<style:style style:name="P" style:family="paragraph"><style:paragraph-properties ' +
      'style:writing-mode="rl-tb" fo:text-align="end" fo:padding="1in" fo:border-right="1pt solid #000000"/></style:style>',
  )
  const properties = JSON.stringify(file.readXml('word/document.xml'))
  // The padding of 1 in is 1440 and the line of 1 pt adds 20. In a paragraph that runs to the
  // left, w:left is the side where it begins, which is the right one, where the line stands.
  expect(properties).toContain('{"w:left":"1460","w:right":"0"')
  const paragraphs = find(convertDocx(file, new FileImages(file)).content.data!, 'paragraph')
  const [paragraph] = paragraphs.filter(({ content }) => content)
  // The alignment "end" comes out at the right, though for a text running to the left its end
  // would be the left side.
  expect(paragraph!.attrs).toMatchObject({ textAlign: 'right' })
})

it('colours cells like their row, unless they have a colour of their own', async () => {
  const ground = (name: string, family: string, color: string) =>
    `<style:style style:name="${name}" style:family="${family}"><style:${family}-properties fo:background-color="${color}"/></style:style>`
  const file = await open(
    'text',
    '<table:table><table:table-column table:number-columns-repeated="2"/><table:table-row table:style-name="R">' +
      '<table:table-cell/><table:table-cell table:style-name="C"/></table:table-row></table:table>',
    ground('R', 'table-row', '#dde8f4') + ground('C', 'table-cell', '#ff0000'),
  )
  const cells = find(convertDocx(file, new FileImages(file)).content.data!, 'table_cell')
  // The first cell has no style and takes the ground of its row. The second has one of its own,
  // which wins over the row.
  expect(cells.map(({ attrs }) => attrs?.backgroundColor)).toEqual(['#dde8f4', '#ff0000'])
})

it('has the text of a section between its margins, over its ground', async () => {
  const section = (name: string, attributes: string) =>
    `<style:style style:name="${name}" style:family="section"><style:section-properties ${attributes}/></style:style>`
  const inSection = (name: string, content: string) =>
    `<text:section text:style-name="${name}">${content}</text:section>`
  const file = await open(
    'text',
    '<text:p>a</text:p>' +
      inSection('A', `<text:p>b</text:p>${inSection('B', '<text:p>c</text:p>')}`) +
      inSection('C', '<text:p>d</text:p>'),
    section('A', 'fo:margin-left="1in" fo:margin-right="0.5in" fo:background-color="#ffff99"') +
      section('B', 'fo:margin-left="1.5in"') +
      section('C', 'fo:background-color="transparent"'),
  )
  const body = find(convertDocx(file, new FileImages(file)).content.data!, 'edit_area')[0]!
  const looks = find(body, 'paragraph').map(({ attrs }) => [
    attrs?.indentLeft,
    attrs?.indentRight,
    attrs?.backgroundColor,
  ])
  // The margin of the inner section replaces that of the outer one: 1.5 in are 144 px, not 96 +
  // 144. The right margin of A isn't passed on to B either, but the ground behind it is. A
  // transparent ground counts as none.
  expect(looks.slice(0, 4)).toEqual([
    [undefined, undefined, undefined],
    [96, 48, '#ffff99'],
    [144, undefined, '#ffff99'],
    [undefined, undefined, undefined],
  ])
})

it('draws the line of all drawings around no frame that names none', async () => {
  const frame = (style: string) =>
    `<text:p><draw:frame draw:style-name="${style}" svg:width="1in" svg:height="1in"><draw:text-box><text:p>a</text:p></draw:text-box></draw:frame></text:p>`
  const look = (name: string, attributes: string) =>
    `<style:style style:name="${name}" style:family="graphic"><style:graphic-properties ${attributes}/></style:style>`
  // The default style gives a line to all drawings. None and Width state a border of none, one of
  // them with a width, and say nothing of the stroke. Own asks for the stroke itself.
  const file = await open(
    'text',
    frame('None') + frame('Width') + frame('Own'),
    '<style:default-style style:family="graphic"><style:graphic-properties draw:stroke="solid" draw:fill="solid"/></style:default-style>' +
      look('None', 'fo:border="none"') +
      look('Width', 'fo:border="0.01042in none"') +
      look('Own', 'draw:stroke="solid"'),
  )
  const drawn = JSON.stringify(file.readXml('word/document.xml'))
  // Each match runs from the line of a drawing to the first fill behind it, and true means that
  // nothing is drawn. Only the frame that names a stroke has one; the default doesn't reach the
  // others.
  expect(
    drawn
      .match(/"name":"a:ln".*?"name":"a:(?:noFill|solidFill)"/g)
      ?.map(line => line.endsWith('noFill"')),
  ).toEqual([true, true, false])
})

it('begins no new pages after a frame in the first paragraph', async () => {
  const file = await open(
    'text',
    '<text:p text:style-name="P"><draw:frame text:anchor-type="paragraph"><draw:text-box><text:p>logo</text:p></draw:text-box></draw:frame>a</text:p>',
    '<style:style style:name="P" style:family="paragraph" style:master-page-name="First"/>',
  )
  // The style of the paragraph names a master page, which would begin a new page elsewhere. At the
  // beginning of the text there is nothing to part, and the paragraph inside the frame must not
  // count as text before it. One section is left.
  expect(JSON.stringify(file.readXml('word/document.xml')).match(/"w:sectPr"/g)).toHaveLength(1)
})

it('has its pages as their master says: lines around them, and more room above the text of the first', async () => {
  const layout = (name: string, look: string) =>
    `<style:page-layout style:name="${name}"><style:page-layout-properties ${look}/></style:page-layout>`
  const bytes = makeOdf('text', {
    content: '<text:p text:style-name="P">a</text:p>',
    styles: '<style:style style:name="P" style:family="paragraph" style:master-page-name="First"/>',
    masters:
      `<office:automatic-styles>${layout('L1', 'fo:margin-top="3in"')}${layout('L2', 'fo:margin-top="1in" fo:border="1pt solid #ff0000" fo:padding="0.1in"')}</office:automatic-styles>` +
      '<office:master-styles><style:master-page style:name="First" style:page-layout-name="L1" style:next-style-name="Standard"/>' +
      '<style:master-page style:name="Standard" style:page-layout-name="L2"/></office:master-styles>',
  })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  const { data } = convertDocx(file, new FileImages(file)).content
  // The larger margin of the first page becomes an empty paragraph with room above it. Margin and
  // padding of Standard make 1.1 in, so 1.9 in or 182.4 px remain. The line and the empty
  // paragraph take 20 twentieths of a point each; 15 of these are a pixel, so 40 / 15 = 2.67 px go
  // off.
  const [room, text] = find(find(data!, 'edit_area')[0]!, 'paragraph')
  expect(textOf(text!)).toBe('a')
  // 3 in less 1.1 in, less the line of 1 pt and that of the empty paragraph, which is as high
  expect(Number(room!.attrs!.paddingTop)).toBeCloseTo(1.9 * 96 - 40 / 15, 1)
  // The border of the page is drawn with connectors and not kept as a property of the page.
  expect(find(data!, 'connector')[0]?.attrs?.config).toMatchObject({ stroke: '#ff0000' })
})

it('has tabs lead to stops that count from the indent, and drawings stay at their height of the page in columns', async () => {
  const frame =
    '<draw:frame draw:style-name="F" text:anchor-type="paragraph" svg:width="1in" svg:height="1in" svg:y="5in"><draw:text-box><text:p>b</text:p></draw:text-box></draw:frame>'
  const styles =
    '<style:default-style style:family="paragraph"><style:paragraph-properties style:tab-stop-distance="0.5in"/></style:default-style>' +
    '<style:style style:name="P" style:family="paragraph"><style:paragraph-properties fo:margin-left="0.2in"/></style:style>' +
    '<style:style style:name="F" style:family="graphic"><style:graphic-properties style:vertical-rel="page" style:wrap="parallel"/></style:style>' +
    '<style:style style:name="S" style:family="section"><style:section-properties><style:columns fo:column-count="2"/></style:section-properties></style:style>'
  const content = `<text:section text:style-name="S"><text:p text:style-name="P">${frame}<text:tab/>a</text:p></text:section>`
  const file = await open('text', content, styles)
  const [body] = find(convertDocx(file, new FileImages(file)).content.data!, 'edit_area')
  const [paragraph] = find(body!, 'paragraph')
  // The stops come every 0.5 in behind the indent of 0.2 in: the first lies at 0.7 in, which is
  // 67.2 px.
  expect(paragraph!.attrs!.tabStops).toContainEqual({ pos: 67.2, type: 'left', leader: 'none' })
  // The drawing's 5 in count from the page, 480 px, although its paragraph stands in a column of
  // the section.
  expect(find(body!, 'shape')[0]!.attrs!.config).toMatchObject({ alignment: 'over-page', top: 480 })
})

// Two lines with a gap need three parts. 0.75 pt would leave 0.25 pt for each, so such a border
// becomes a single line, while 3 pt leave 1 pt for each.
it.each([
  ['0.75pt', 'single'],
  ['3pt', 'double'],
])('draws double lines of %s as %s ones', async (width, kind) => {
  const border = `<style:paragraph-properties fo:border-top="${width} double #808080"/>`
  const styles = `<style:style style:name="P" style:family="paragraph">${border}</style:style>`
  const file = await open('text', '<text:p text:style-name="P">a</text:p>', styles)
  const text = JSON.stringify(file.readXml('word/document.xml'))
  expect(text).toContain(`"name":"w:top","attributes":{"w:val":"${kind}"`)
})

it('shows the answers in a form, and the lines to write on', async () => {
  // Parameters are pairs and not an object because a name may come more than once: each entry of a
  // drop-down list is one.
  const blank = (kind: string, ...values: readonly (readonly [string, string])[]) =>
    `<field:fieldmark xmlns:field="urn:openoffice:names:experimental:ooo-ms-interop:xmlns:field:1.0" field:type="vnd.oasis.opendocument.field.${kind}">` +
    `${values.map(([name, value]) => `<field:param field:name="${name}" field:value="${value}"/>`).join('')}</field:fieldmark>`
  const file = await open(
    'text',
    `<text:p text:style-name="P">${blank('FORMCHECKBOX', ['Checkbox_Checked', 'true'])}${blank('FORMCHECKBOX')}` +
      `${blank('FORMDROPDOWN', ['Dropdown_ListEntry', 'a'], ['Dropdown_ListEntry', 'b'], ['Dropdown_Selected', '1'])}<text:tab/></text:p>`,
    '<style:style style:name="P" style:family="paragraph"><style:paragraph-properties><style:tab-stops>' +
      '<style:tab-stop style:position="2in" style:leader-style="solid" style:leader-text="_"/></style:tab-stops></style:paragraph-properties></style:style>',
  )
  const [paragraph] = find(
    find(convertDocx(file, new FileImages(file)).content.data!, 'edit_area')[0]!,
    'paragraph',
  )
  // The first box is ticked and the second has no parameter, which means not ticked. The selected
  // entry counts from 0, so 1 is b. The tab behind them adds no text.
  expect(textOf(paragraph!)).toBe('☒☐b')
  // The stop at 2 in is 192 px, and its underscores make the line to write on.
  expect(paragraph!.attrs?.tabStops).toContainEqual({
    pos: 192,
    type: 'left',
    leader: 'underscore',
  })
})

it('finds the watermark among the shapes of a header', async () => {
  const shape =
    '<draw:custom-shape draw:name="PowerPlusWaterMarkObject1" draw:transform="rotate (0.785398) translate (1in 1in)">' +
    '<text:p>DRAFT</text:p><draw:enhanced-geometry draw:text-path="true"/></draw:custom-shape>'
  const bytes = makeOdf('text', {
    content: '<text:p>a</text:p>',
    masters: `<office:master-styles><style:master-page style:name="Standard"><style:header><text:p>${shape}</text:p></style:header></style:master-page></office:master-styles>`,
  })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  const [settings] = find(convertDocx(file, new FileImages(file)).content.data!, 'settings')
  // The rotation is in radians: 0.785398 is 45 degrees. The tree counts the other way round, so
  // 360 − 45 = 315. The watermark is found in the settings of the final section and not as a
  // shape.
  expect(settings!.attrs).toMatchObject({
    finalSection: { watermark: { type: 'text', config: { content: 'DRAFT', angle: 315 } } },
  })
})

it('joins the spaces of paragraphs only if their author gave them one style', async () => {
  const style = (name: string, more: string) =>
    `<style:style style:name="${name}" style:family="paragraph" ${more}><style:paragraph-properties fo:margin-bottom="1in" style:contextual-spacing="true"/></style:style>`
  const paragraphs = ['P1', 'P2', 'Other'].map(
    name => `<text:p text:style-name="${name}">a</text:p>`,
  )
  // P1 and P2 are two styles by name, but both come from Item and add nothing to it. Other looks
  // the same and has no such parent.
  const file = await open(
    'text',
    paragraphs.join(''),
    style('Item', '') +
      style('P1', 'style:parent-style-name="Item"') +
      style('P2', 'style:parent-style-name="Item"') +
      style('Other', ''),
  )
  const [body] = find(convertDocx(file, new FileImages(file)).content.data!, 'edit_area')
  const inches = body!.content!.map(({ attrs }) =>
    Math.round(Number(attrs?.paddingBottom ?? 0) / 96),
  )
  // Only the space between the first two paragraphs goes, as they share the style Item. Between P2
  // and Other the 1 in stays, and the last paragraph has none behind it to join with.
  expect(inches).toEqual([0, 1, 1])
})

it('draws the lines and ground of a cell over all rows that it covers', async () => {
  const cell = (attributes: string) =>
    `<table:table-cell ${attributes}><text:p>a</text:p></table:table-cell>`
  // Only this cell has a border. The one that it covers in the second row is written without a
  // style.
  const merged = cell('table:style-name="C" table:number-rows-spanned="2"')
  const file = await open(
    'text',
    `<table:table><table:table-row>${merged}${cell('')}</table:table-row><table:table-row><table:covered-table-cell/>${cell('')}</table:table-row></table:table>`,
    '<style:style style:name="C" style:family="table-cell"><style:table-cell-properties fo:border="1pt solid #ff0000"/></style:style>',
  )
  const document = JSON.stringify(file.readXml('word/document.xml'))
  const lines = [...document.matchAll(/"w:bottom","attributes":\{"w:val":"single"/g)]
  // There is one bottom line in each row: the covered cell must repeat the look of the cell above
  // it, or the lower half of the merged cell would have no lines.
  expect(lines).toHaveLength(2)
})

it('leaves the empty line below a picture outside of the page that the picture ends', async () => {
  const frame = (wrap: string) =>
    `<text:p><draw:frame draw:style-name="${wrap}" text:anchor-type="paragraph" svg:width="1in" svg:height="1in"><draw:image xlink:href="a.png"/></draw:frame></text:p>`
  const look = (wrap: string) =>
    `<style:style style:name="${wrap}" style:family="graphic"><style:graphic-properties style:wrap="${wrap}"/></style:style>`
  // Both paragraphs hold nothing but a picture, so the line below it is empty in either case. They
  // differ in whether text may stand beside the picture.
  const file = await open(
    'text',
    frame('none') + frame('parallel'),
    look('none') + look('parallel'),
  )
  const document = JSON.stringify(file.readXml('word/document.xml'))
  const lines = [...document.matchAll(/"w:line":"(\d+)"/g)].map(([, line]) => Number(line))
  // With no text beside the picture, the empty line shrinks to 20, so little that it hardly needs
  // room on a full page. Where text may run beside it, the line keeps the 240 of a single line.
  expect(lines).toEqual([20, 240])
})

it('has sections run in columns, with the text around them above and below', async () => {
  const column = (share: number, start: number, end: number) =>
    `<style:column style:rel-width="${share}*" fo:start-indent="${start}in" fo:end-indent="${end}in"/>`
  const file = await open(
    'text',
    '<text:p>a</text:p><text:section text:style-name="S"><text:p>b</text:p><text:p>c</text:p></text:section><text:p>d</text:p>',
    `<style:style style:name="S" style:family="section"><style:section-properties><style:columns fo:column-count="2"><style:column-sep/>${column(1, 0, 0.25)}${column(3, 0.25, 0)}</style:columns></style:section-properties></style:style>`,
  )
  const [text] = find(convertDocx(file, new FileImages(file)).content.data!, 'edit_area')
  expect(text!.content!.map(textOf)).toEqual(['a', 'b', 'c', 'd'])
  const [section, ...others] = text!.attrs!.columnSections as ColumnSection[]
  // The section covers the blocks from 1 up to but not including 3, which are b and c. The
  // paragraphs a and d stay outside, and there is no second section.
  expect([section, others]).toMatchObject([{ block: 1, end: 3, isBalanced: true }, []])
  const [first, second] = section!.columns
  // The gap is the end indent of the first column and the start indent of the second, 0.25 in
  // each, together 48 px.
  expect(second!.left - first!.width).toBeCloseTo(48)
  // The shares 1 and 3 hold for the columns with their indents. Each column has one of 24 px,
  // which has to be added back before the widths compare as 1 to 3.
  expect((second!.width + 24) / (first!.width + 24)).toBeCloseTo(3)
})
