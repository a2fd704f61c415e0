/*
 * Builds small bodies out of paragraphs, has `readTop` cut them, and counts the paragraphs that
 * stay above the mark it puts before a table of contents. Each case gives the paragraphs' contents
 * and that count.
 */
import { expect, it } from 'vitest'
import { BuiltDocument } from '../container/built-document.ts'
import { ReadingBudget } from '../container/reading-budget.ts'
import { parseXml } from '../xml/parse-xml.ts'
import { childElement, elements } from '../xml/xml-element.ts'
import { readTop } from './read-top.ts'

const paragraph = (content: string) => `<w:p>${content}</w:p>`
const text = '<w:r><w:t>Text</w:t></w:r>'
const mark = (type: string) => `<w:r><w:fldChar w:fldCharType="${type}"/></w:r>`
/**
 * The result stands between "separate" and "end". One of `</w:p><w:p>` closes the paragraph
 * midway, so the field ends in the next one.
 */
const contents = (result: string) =>
  `${mark('begin')}<w:r><w:instrText> TOC \\o </w:instrText></w:r>${mark('separate')}${result}${mark('end')}`

// With that split, three entries make four paragraphs; the cut falls before the field's second
// one, hence 2.
it.each<[string, readonly string[], number | undefined]>([
  ['goes on over a table of contents', [text, contents(text), text], 3],
  ['ends above one that is to be made of all headings', [text, contents(''), text], 1],
  ['ends within one that takes two paragraphs', [text, contents('</w:p><w:p>'), text], 2],
  [
    'ends above a note that it is still to be made',
    [text, contents(text).replace('"begin"', '$& w:dirty="1"'), text],
    1,
  ],
  ['ends above a short one', [text, text, '<w:fldSimple w:instr="TOC"/>', text], 2],
  ['is none where that comes first', ['', contents(''), text], undefined],
])('the top of a text %s', (_case, paragraphs, count) => {
  const file = new BuiltDocument(new ReadingBudget(() => {}))
  const xml = `<w:body>${paragraphs.map(paragraph).join('')}</w:body>`
  file.addText(elements(parseXml(new TextEncoder().encode(xml))!))
  const body = childElement(readTop(file), 'w:body')
  // -1 means that no mark was put in, so all children count. Without a top, `undefined` passes
  // through to the last case.
  const read = body && elements(body).findIndex(({ name }) => name !== 'w:p')
  expect(read === -1 ? body?.children.length : read).toBe(count)
})
