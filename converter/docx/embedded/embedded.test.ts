/*
 * Puts small files of several formats into a Word document by `w:altChunk` and checks the blocks
 * that the whole conversion gives. `embed` packs the file, has the readers loaded and converts;
 * the tests then compare texts, marks or attributes of blocks. In the texts of `textOf`, `|` ends
 * a paragraph, `→` stands for a tab or follows a list marker, `↵` is a line break and `§` a page
 * break.
 */
import { expect, it } from 'vitest'
import type { OfficePackage } from '../../container/office-package.ts'
import type { NodeJson } from '../../document-json.ts'
import { makePackage, packParts, relationshipsXml } from '../../testing/make-package.ts'
import { convertDocx } from '../convert-docx.ts'
import { marksOf, p, rootPart, textOf } from '../testing/convert-body.ts'
import { loadReadersOfEmbedded } from './read-embedded.ts'

/** The blocks of a document that has this file between two paragraphs. */
async function embed(
  name: string,
  content: string | Uint8Array,
  place = chunk,
): Promise<NodeJson[]> {
  const file = packageWith(name, content, place)
  // Has to be awaited before the conversion, which is synchronous and can't load anything itself:
  // without the readers, only embedded Word files would be read, and the other texts would be
  // missing between "before" and "after".
  await loadReadersOfEmbedded(file)
  return blocksOf(file)
}

const chunk = '<w:altChunk r:id="chunk"/>'

function packageWith(name: string, content: string | Uint8Array, place = chunk): OfficePackage {
  return makePackage({
    'word/document.xml': `<w:document><w:body>${p('before')}${place}${p('after')}</w:body></w:document>`,
    'word/_rels/document.xml.rels': relationshipsXml({ chunk: ['aFChunk', name] }),
    [`word/${name}`]: content,
  })
}

const blocksOf = (file: OfficePackage): NodeJson[] =>
  rootPart(convertDocx(file, { nameOf: part => part, nameOfDrawing: svg => svg }), 'edit_area')
    .content!

/**
 * Leaves out end tags, as pages do, and holds what must not show or count: a title, and a print
 * style that would hide the heading. The cell "c" reaches into the second row, which therefore
 * begins with an empty part: `c|d||e|`.
 */
const page = `<!DOCTYPE html><html><head><title>no</title><style media="print">h1 { display: none }</style></head><body>
  <h1>A  <i>b</i></h1> <ol><li>one<li>two</ol>
  <table><tr><td rowspan="2">c<td>d<tr><td>e</table>
  <a href="javascript:alert(1)">f</a> <a href="https://a.example/">g</a>&nbsp;&ouml;<br>h</body></html>`
/**
 * In quoted-printable, `=C3=A4` are the two UTF-8 bytes of "ä", and a `=` at the end of a line
 * joins it to the next, hence "äb" without a space.
 */
const mail = [
  'MIME-Version: 1.0',
  'Content-Type: multipart/related; boundary="x"',
  '',
  '--x',
  'Content-Type: text/html; charset="utf-8"',
  'Content-Transfer-Encoding: quoted-printable',
  '',
  '<p>=C3=A4=\r\nb</p>',
  '--x--',
].join('\r\n')

// Numbers count on from the one before the start: `start=2` with letters keeps 1 and gives "b."
// first, and `start=0` keeps -1 and gives "0.", so zero must not be taken for a missing value. An
// inner list counts by itself, which is why "z" is "c." after the inner "I.". The attributes
// repeated 300,000 times must neither hold up the reading nor change the text.
it.each([
  ['page.htm', page, 'A b|1.→one|2.→two|c|d||e|f g\u00a0ö↵h|'],
  ['page.mht', mail, 'äb|'],
  ['unescaped.mht', mail.replace('=C3', 'ü合 =C3'), 'ü合 äb|'],
  ['slow.htm', `<table style="${'border'.repeat(300_000)}"><td>a</table>`, 'a|'],
  ['wide.htm', `<table width=${'1'.repeat(300_000)}><td>a</table>`, 'a|'],
  ['list.htm', '<p><input type=checkbox checked> a <input type=checkbox> b <input>', '☒ a ☐ b |'],
  ['letters.htm', '<ol type=a start=2><li>x<ol type=I><li>y</ol><li>z</ol>', 'b.→x|I.→y|c.→z|'],
  [
    'counting.htm',
    '<ol style="list-style-type: decimal-leading-zero"><li>x</ol><ol style="list-style: trad-chinese-informal"><li>y</ol>',
    '01.→x|一、→y|',
  ],
  ['zero.htm', '<ol start=0><li>x<li>y</ol>', '0.→x|1.→y|'],
  ['values.htm', '<ol><li>x<li value=5>y<li>z</ol>', '1.→x|5.→y|6.→z|'],
  ['menu.htm', '<ul style="list-style: none"><li>x</ul><ul><li>y<ul><li>z</ul></ul>', 'x|•→y|◦→z|'],
  [
    'capitals.htm',
    '<ul type=CIRCLE><li>x</ul><ol type=A><li>y</ol><input type=CheckBox>',
    '◦→x|A.→y|☐|',
  ],
  ['frame.htm', '<ul><li>on<span style="float: left"><p>a<p>b</span>e</ul>', 'a|b|•→one|'],
  ['initial.htm', '<p>a <span style="float: left">O</span>nce', 'a Once|'],
  ['empty.htm', '<ul><li>x<li></ul><p>y', '•→x|y|'],
  ['notes.txt', 'a\r\nb\tc\r\n', 'a|b→c|'],
  ['old-mac.txt', 'a\rb\r', 'a|b|'],
  ['script.txt', 'a\r\r\nb', 'a|b|'],
])('reads the text of %s in its place', async (name, content, text) => {
  expect(textOf(await embed(name, content))).toBe(`before|${text}after|`)
})

it('shows a text that stands in a paragraph below what that says itself', async () => {
  const read = async (text: string) =>
    textOf(await embed('notes.txt', 'a', `<w:p>${text}${chunk}</w:p>`))
  expect(await read('<w:r><w:t>see:</w:t></w:r>')).toBe('before|see:|a|after|')
  // A paragraph with nothing but the chunk leaves no empty line behind, while one with a page
  // break has to keep the break, here right before the text.
  expect(await read('')).toBe('before|a|after|')
  expect(await read('<w:r><w:br w:type="page"/></w:r>')).toBe('before|§a|after|')
})

const rtf = '{\\rtf1{\\b in it}\\par}'
/**
 * The outer file names just a .docx, so nothing there tells that RTF is inside. It works because
 * the loader goes by the relationship's type and loads all readers at once; `readEmbedded` then
 * runs a second time for the inner chunk.
 */
const wordFileWithRtf = packParts({
  'word/document.xml': `<w:document><w:body>${chunk}</w:body></w:document>`,
  'word/_rels/document.xml.rels': relationshipsXml({ chunk: ['aFChunk', 'a.rtf'] }),
  'word/a.rtf': rtf,
})

// What is loaded stays so: the names that don't tell come first.
it.each([
  ['inner.docx', wordFileWithRtf],
  ['a.doc', rtf],
  ['a.rtf', rtf],
])('reads an RTF text in %s', async (name, content) => {
  expect(textOf(await embed(name, content))).toBe('before|in it|after|')
})

it('underlines what a page underlines, and its links', async () => {
  const blocks = await embed('page.htm', '<p><u>a</u> b <a href="https://a.example/">c</a>')
  const lines = marksOf(blocks).map(marks => marks.includes('underline'))
  // The first entry belongs to "before", so the three from index 1 are "a", " b " and "c".
  expect(lines.slice(1, 4)).toEqual([true, false, true])
})

it('keeps the look and the notes of another document', async () => {
  const inner = packParts({
    'word/document.xml': `<w:document><w:body><w:p><w:r><w:t>in</w:t><w:footnoteReference w:id="1"/></w:r></w:p></w:body></w:document>`,
    'word/styles.xml':
      '<w:styles><w:docDefaults><w:rPrDefault><w:rPr><w:b/></w:rPr></w:rPrDefault></w:docDefaults></w:styles>',
    'word/footnotes.xml': `<w:footnotes><w:footnote w:id="1">${p('note')}</w:footnote></w:footnotes>`,
    'word/_rels/document.xml.rels': relationshipsXml({
      a: ['styles', 'styles.xml'],
      b: ['footnotes', 'footnotes.xml'],
    }),
  })
  const blocks = await embed('inner.docx', inner)
  expect(textOf(blocks)).toBe('before|in1|after|note|')
  // Bold comes from the inner file's defaults, so it must reach "in" but not the "before" of the
  // outer one. The note, too, is found by the inner relationships, though it ends up after all the
  // text.
  expect(marksOf(blocks).slice(0, 2)).toEqual(['', 'strong'])
})

it('has the lines of a box at the edges of the text, and its padding inside', async () => {
  const box = '<div style="border: 1px solid; padding: 8px"><p style="border: none">a</p></div>'
  const [, table] = await embed('page.htm', box)
  const { colgroup, indent } = table!.attrs as { colgroup: { width: number }[]; indent: number }
  // Half of each line may stand outside.
  expect(indent).toBeCloseTo(0, -1)
  // With -1 digits, `toBeCloseTo` allows for almost 5 px either way, enough for the halves of the
  // lines.
  expect(colgroup[0]!.width).toBeCloseTo(624, -1)
  // Of the 8 px of padding, 2 are left for the paragraph at each side, as 8 - 6 = 2. Above and
  // below, it has the full 8.
  const [text] = table!.content![0]!.content![0]!.content!
  // Cells keep 6 px themselves.
  expect(text!.attrs).toMatchObject({
    indentLeft: 2,
    indentRight: 2,
    paddingTop: 8,
    paddingBottom: 8,
  })
})

it('ends a cell that reaches down with its last row, though that has no cells up to it', async () => {
  const rows = '<tr><td>a<td>b<td rowspan=2>c<tr><td>d<tr><td>e<td>f<td>g'
  const [, table] = await embed('page.htm', `<table>${rows}</table>`)
  const texts = table!.content!.map(row => textOf(row.content!))
  expect(texts).toEqual(['a|b|c|', 'd|||', 'e|f|g|'])
})

it('gives no height to rows that only have parts of the cells above', async () => {
  const rows = '<tr><td rowspan=3>a<td rowspan=4>b<tr><tr><tr><td>c'
  const [, table] = await embed('page.htm', `<table>${rows}</table>`)
  expect(table!.content!.map(row => textOf(row.content!))).toEqual(['a|b|', 'c||'])
})

it('keeps the cells beside a long one in their columns', async () => {
  // The first row and 149 more make 150, so the last row is also the last one that "a" reaches
  // into. Its empty part must still come before "c".
  const rows = `<tr><td rowspan=150>a<td>b${'<tr><td>c'.repeat(149)}`
  const [, table] = await embed('page.htm', `<table>${rows}</table>`)
  expect(textOf(table!.content!.at(-1)!.content!)).toBe('|c|')
})

it('takes the words of attributes in any case', async () => {
  // The table begins inside the open paragraph but becomes a block of its own after it.
  const [, paragraph, table] = await embed(
    'page.htm',
    '<P ALIGN=CENTER>a<TABLE ALIGN=RIGHT><TD VALIGN=TOP>b</TABLE>',
  )
  expect(paragraph!.attrs).toMatchObject({ textAlign: 'center' })
  expect(table!.attrs).toMatchObject({ align: 'right' })
  expect(table!.content![0]!.content![0]!.attrs).toMatchObject({ verticalAlign: 'top' })
})
