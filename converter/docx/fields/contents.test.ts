import { expect, it } from 'vitest'
import { bodyOf, p, textOf } from '../testing/convert-body.ts'

/**
 * Nothing stands between "separate" and "end", so the result is empty and the entries have to be
 * made.
 */
const field = (code: string) =>
  `<w:p><w:r><w:fldChar w:fldCharType="begin"/><w:instrText>${code}</w:instrText><w:fldChar w:fldCharType="separate"/><w:fldChar w:fldCharType="end"/></w:r></w:p>`
const styles = [1, 2, 3]
  .map(level => `<w:style w:styleId="H${level}"><w:name w:val="heading ${level}"/></w:style>`)
  .join('')
const heading = (level: number, text: string) => p(text, `<w:pStyle w:val="H${level}"/>`)
/**
 * The caption has no heading style: its `SEQ` field is what makes it an entry for `\c "Figure"`.
 */
const caption = `<w:p><w:r><w:t xml:space="preserve">Figure </w:t></w:r><w:fldSimple w:instr="SEQ Figure"><w:r><w:t>1</w:t></w:r></w:fldSimple></w:p>`

// With `\t` and no `\o`, only the styles named there count: "heading 3,1" lists "Three" at level 1
// and leaves out the other headings.
it.each([
  ['TOC \\o "1-2"', 'One|Two|'],
  ['TOC', 'One|Two|Three|'],
  ['TOC \\t "heading 3,1"', 'Three|'],
  ['TOC \\c "Figure"', 'Figure 1|'],
])('makes the contents that a file leaves to its reader (%s)', (code, entries) => {
  const text = heading(1, 'One') + heading(2, 'Two') + heading(3, 'Three') + caption
  const blocks = bodyOf(field(code) + text, { styles })
  const shown = entries.replaceAll('|', '→\u2007|')
  expect(textOf(blocks)).toBe(`${shown}One|Two|Three|Figure 1|`)
  // The link of the first entry has to lead to the block of the first title listed, so its `href`
  // is compared with "#" and the heading's id.
  const target = blocks.find(({ attrs }) => `#${attrs?.headingId}` === linkOf(blocks[0]!))
  expect(textOf([target!])).toBe(`${entries.split('|')[0]}|`)
})

it('lists figures whose numbers have their code in pieces', () => {
  const [begin, end] = ['begin', 'end'].map(
    type => `<w:r><w:fldChar w:fldCharType="${type}"/></w:r>`,
  )
  // No single run holds "SEQ Figure": the pieces must be joined before the code can be recognised.
  const code = ['SE', 'Q Fig', 'ure'].map(text => `<w:r><w:instrText>${text}</w:instrText></w:r>`)
  const counted = `<w:p><w:r><w:t>A</w:t></w:r>${begin}${code.join('')}${end}</w:p>`
  expect(textOf(bodyOf(field('TOC \\c "Figure"') + counted))).toMatch(/^A→/)
})

const linkOf = (block: ReturnType<typeof bodyOf>[number]) =>
  block.content![0]!.marks!.find(({ _ }) => _ === 'link')?.href

it('keeps the contents that a file has, but for a note that they are still to be made', () => {
  // Puts a text before the "end" mark, so that the field has a result of its own.
  const stored = field('TOC').replace('<w:fldChar w:fldCharType="end"/>', '<w:t>Stored</w:t>$&')
  const shown = (contents: string, settings?: string) =>
    textOf(bodyOf(contents + heading(1, 'One'), { styles, settings }))
  expect(shown(stored)).toBe('Stored|One|')
  expect(shown(stored, '<w:updateFields/>')).toBe('One→\u2007|One|')
  expect(shown(stored.replace('"begin"', '$& w:dirty="1"'))).toBe('One→\u2007|One|')
  // A tab makes the stored text look like a real entry rather than a note, so it is kept even when
  // the settings ask for an update.
  const entry = stored.replace('</w:t>', '$&<w:tab/>')
  expect(shown(entry, '<w:updateFields/>')).toBe('Stored→|One|')
})

it('finds out the pages of which a file only keeps the places', () => {
  const page = (...texts: string[]) =>
    `<w:fldSimple w:instr="PAGEREF one \\h">${texts.map(text => `<w:r><w:t>${text}</w:t></w:r>`).join('')}</w:fldSimple>`
  const target = `<w:p><w:bookmarkStart w:name="one"/><w:r><w:t>One</w:t></w:r></w:p>`
  // A "?" is no page and gives way to the figure space, while "4" stays. The three runs of "2-4"
  // have to be read as one result.
  const shown = [['?'], ['4'], ['2', '-', '4']].map(texts =>
    textOf(bodyOf(`<w:p>${page(...texts)}</w:p>${target}`)),
  )
  expect(shown).toEqual(['\u2007|One|', '4|One|', '2-4|One|'])
})

it.each([
  ['only its code', field('TOC').replace('<w:fldChar w:fldCharType="separate"/>', '')],
  ['an empty result', field('TOC')],
])('makes no second list beside a written one for a field with %s', (_, code) => {
  // The name "toc 1" is what tells `hasOwnList` that a list is already written out; the id "T1"
  // plays no part in that.
  const toc = '<w:style w:styleId="T1"><w:name w:val="toc 1"/></w:style>'
  const own = p('Own', '<w:pStyle w:val="T1"/>')
  // `split` gives one part more than there are "|", so 1 is taken off to get the number of blocks.
  const linesOf = (body: string, settings?: string) =>
    textOf(bodyOf(body + heading(1, 'One'), { styles: styles + toc, settings })).split('|').length -
    1
  expect(linesOf(own + code)).toBe(3)
  expect(linesOf(own + code, '<w:updateFields/>')).toBe(3)
  expect(linesOf(code)).toBe(2)
})

it('names titles without a number that are counted unseen', () => {
  const numbering =
    '<w:abstractNum w:abstractNumId="0"><w:lvl w:ilvl="0"><w:numFmt w:val="none"/><w:lvlText w:val="%1"/></w:lvl></w:abstractNum><w:num w:numId="1"><w:abstractNumId w:val="0"/></w:num>'
  const title = p('One', '<w:pStyle w:val="H1"/><w:numPr><w:numId w:val="1"/></w:numPr>')
  // An empty number brings no tab with it either: the entry begins with the title itself.
  expect(textOf(bodyOf(field('TOC') + title, { styles, numbering }))).toBe('One→\u2007|One|')
})

it('numbers titles as they are in the text, without the bullets of higher levels', () => {
  const level = (at: number, format: string, text: string) =>
    `<w:lvl w:ilvl="${at}"><w:start w:val="1"/><w:numFmt w:val="${format}"/><w:lvlText w:val="${text}"/></w:lvl>`
  // The text of level 1 names both levels, "%1%2)". The bullet of level 0 adds nothing to it, so
  // the entry has "1)" and not "•1)".
  const numbering = `<w:abstractNum w:abstractNumId="0">${level(0, 'bullet', '•')}${level(1, 'decimal', '%1%2)')}</w:abstractNum><w:num w:numId="1"><w:abstractNumId w:val="0"/></w:num>`
  const item = '<w:numPr><w:ilvl w:val="1"/><w:numId w:val="1"/></w:numPr>'
  const title = p('One', `<w:pStyle w:val="H1"/>${item}`)
  const [entry] = bodyOf(field('TOC') + title, { styles, numbering })
  expect(textOf([entry!])).toBe('1)→One→\u2007|')
})

it('begins the page that the place of its contents asks for', () => {
  const place = field('TOC').replace('<w:p>', '$&<w:pPr><w:pageBreakBefore/></w:pPr>')
  const blocks = bodyOf(p('Title') + place + heading(1, 'One'), { styles })
  // "§" is the page break. It was asked for by the paragraph of the field, and has to pass to the
  // first entry that takes its place.
  expect(textOf(blocks)).toBe('Title|§One→\u2007|One|')
})
