/*
 * Checks how a paragraph is parted around equations that have a line to themselves, and when it
 * has to stay whole. Most tests convert a paragraph and compare the text and attributes of the
 * blocks that come out. The last one calls `partAtEquations` directly to time it.
 */
import { expect, it } from 'vitest'
import { timeAtOnce } from '#common/testing/time-by-size.ts'
import { makeElement } from '../../xml/make-element.ts'
import { bodyOf, textOf } from '../testing/convert-body.ts'
import { partAtEquations } from './equation-lines.ts'

const text = (letters: string) => `<w:r><w:t>${letters}</w:t></w:r>`
/**
 * `end` goes inside the equation's own run, so a break given here belongs to the equation and not
 * to the text beside it.
 */
const equation = (end = '') =>
  `<m:oMathPara><m:oMath><m:r><m:t>x</m:t>${end}</m:r></m:oMath></m:oMathPara>`
const lineEnd = '<w:r><w:br/></w:r>'

// Each expected string is a block's text and its alignment. Two equations with no text stay one
// paragraph, with the break still in it, and so does an equation without a break between it and
// the text.
it.each([
  ['above text', equation('<w:br/>') + text('a'), ['x| center', 'a| left']],
  ['below text', text('a') + lineEnd + equation(), ['a| left', 'x| center']],
  [
    'amid text',
    text('a') + lineEnd + equation() + lineEnd + text('b'),
    ['a| left', 'x| center', 'b| left'],
  ],
  ['below another one', equation('<w:br/>') + equation(), ['x↵x| center']],
  ['in a line of text', text('a') + equation(), ['ax| left']],
])('aligns an equation by itself only where it has a line to itself: %s', (_, content, shown) => {
  const blocks = bodyOf(`<w:p>${content}</w:p>`)
  expect(blocks.map(node => `${textOf([node])} ${node.attrs?.textAlign ?? 'left'}`)).toEqual(shown)
})

it('has text below an equation go on in its list item, without a number or space of its own', () => {
  const numbering =
    '<w:abstractNum w:abstractNumId="0"><w:lvl w:ilvl="0"><w:numFmt w:val="decimal"/><w:lvlText w:val="%1."/><w:pPr><w:ind w:left="720" w:hanging="360"/></w:pPr></w:lvl></w:abstractNum><w:num w:numId="1"><w:abstractNumId w:val="0"/></w:num>'
  const look =
    '<w:pPr><w:numPr><w:numId w:val="1"/></w:numPr><w:spacing w:before="150" w:after="300"/></w:pPr>'
  const content = text('a') + lineEnd + equation('<w:br/>') + text('b')
  const [first, , last] = bodyOf(`<w:p>${look}${content}</w:p>`, { numbering }).map(
    ({ attrs }) => attrs!,
  )
  // 720 twips are 48 px, less the engine's 30 for list items; 150 twips above are 10 px.
  expect(first).toMatchObject({ indentLeft: 18, paddingTop: 10 })
  // The 300 twips below, 20 px, belong to the last part.
  expect(first).not.toHaveProperty('paddingBottom')
  // The engine gives list items 30 px more.
  expect(last).toEqual({ indentLeft: 48, indentFirst: 48, paddingBottom: 20 })
})

it('leaves a paragraph as it looked around its equation', () => {
  const linesOf = (look: string) =>
    bodyOf(`<w:p><w:pPr>${look}</w:pPr>${text('a b')}${lineEnd}${equation()}</w:p>`)
  // A justified line is as wide above a break as any other, and none of two lines stands alone on a page.
  const [above] = linesOf('<w:jc w:val="both"/>')
  expect(above!.attrs).toEqual({ textAlign: 'justify', stretchesEnd: true, keepWithNext: true })
  const hanging = '<w:ind w:left="720" w:hanging="360"/>'
  const border = '<w:pBdr><w:top w:val="single" w:sz="4"/></w:pBdr>'
  // A hanging first line together with a border keeps the paragraph whole, so there is one table
  // with both lines in it.
  const tables = linesOf(hanging + border).filter(({ type }) => type === 'table')
  expect(tables.map(table => textOf([table]))).toEqual(['a b↵x|'])
})

it('is still found by the table of contents that names its paragraph', () => {
  const contents =
    '<w:p><w:r><w:fldChar w:fldCharType="begin"/><w:instrText>TOC</w:instrText><w:fldChar w:fldCharType="separate"/><w:fldChar w:fldCharType="end"/></w:r></w:p>'
  const heading = `<w:p><w:pPr><w:outlineLvl w:val="0"/></w:pPr>${text('a')}${lineEnd}${equation()}</w:p>`
  const [entry, title] = bodyOf(contents + heading)
  // The heading's id has to be on its first part, as the entry links there.
  expect(entry!.content![0]!.marks![0]!.href).toBe(`#${title!.attrs!.headingId}`)
})

it('goes through any number of marks behind an equation at once', () => {
  const goThrough = (count: number) => {
    const marks = new Array(count).fill(makeElement('w:proofErr'))
    const paragraph = makeElement('w:p', {}, [makeElement('m:oMathPara'), ...marks])
    // An equation with nothing but unseen marks has no text to be parted from, so the very same
    // element comes back and the look is not asked for.
    expect(partAtEquations(paragraph, () => ({}), false)[0]).toBe(paragraph)
  }
  expect(timeAtOnce(5000, goThrough)).toBeLessThan(5)
})
