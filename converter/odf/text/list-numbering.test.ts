/*
 * Checks how lists and numbered headings of ODF texts come out: which number and look each item
 * gets, and where numbers and the text behind them stand. Each test builds a file with `makeOdf`
 * and opens it. Numbering and tab stops that only the Word parts show are read from their JSON by
 * patterns, while final numbers and indents are read from the converted `edit_area`. Lengths are
 * in 1/20 pt in the first kind, so 1in is 1440, and in px in the second, so 1in is 96.
 */
import { expect, it } from 'vitest'
import { markerIndent } from '#common/text/engine-measures.ts'
import { ReadingBudget } from '../../container/reading-budget.ts'
import { convertDocx } from '../../docx/convert-docx.ts'
import { FileImages } from '../../images/file-images.ts'
import { openOfficeFile } from '../../open-office-file.ts'
import { nodesOfType } from '../../pptx/testing/convert-deck.ts'
import { makeOdf } from '../testing/make-odf.ts'

/**
 * The suffix is what tells the lists apart in the results: "1." comes from A and "1)" from B.
 */
const style = (name: string, suffix: string) =>
  `<text:list-style style:name="${name}"><text:list-level-style-number text:level="1" style:num-format="1" style:num-suffix="${suffix}"/></text:list-style>`
const item = (attributes = '') =>
  `<text:list-item ${attributes}><text:p>x</text:p></text:list-item>`
/**
 * Gives a single item the look of list B while it stays within its own list.
 */
const other = 'text:style-override="B"'

// The items are put inside an open list `a`. A case that needs a further list therefore closes
// that one itself and leaves its own last list open, for the closing tag of the template.
it.each([
  [
    'items look like those of another list',
    `${item()}${item(other)}${item(other)}${item()}`,
    '1. 2) 3) 4.',
  ],
  ['the first item does', `${item(other)}${item()}${item(other)}`, '1) 2. 3)'],
  [
    'all that follow do',
    `${item()}</text:list><text:list text:continue-list="a" text:style-name="B">${item()}${item()}`,
    '1. 2) 3)',
  ],
  [
    'those behind the one that begins them anew do',
    `${item('text:start-value="4"')}</text:list><text:list text:continue-list="a" text:style-name="B">${item()}`,
    '4. 5)',
  ],
  [
    'a list that continues it names no style',
    `${item()}</text:list><text:list text:continue-list="a">${item()}`,
    '1. 2.',
  ],
])('counts on where %s', async (_which, items, numbers) => {
  // The list before `a` has the same style and one item, so numbers that wrongly ran on from it
  // would begin at 2.
  const bytes = makeOdf('text', {
    content: `<text:list text:style-name="A">${item()}</text:list><text:list text:style-name="A" xml:id="a">${items}</text:list>`,
    styles: style('A', '.') + style('B', ')'),
  })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  const { data } = convertDocx(file, new FileImages(file)).content
  const area = nodesOfType(data!, 'edit_area')[0]!
  const lists = area.attrs!.listMap as Record<
    string,
    { configs: { start: number; text: string }[] }
  >
  // Counts as a reader of `listMap` would: each list id has its own counter, which begins at the
  // `start` of its first level. In the first case the last item must have another id than the
  // first, with a start of 4, since under the same id it would show 2.
  const counts = new Map<string, number>()
  const shown = nodesOfType(area, 'paragraph').map(({ attrs }) => {
    const id = String(attrs!.listId)
    const { start, text } = lists[id]!.configs[0]!
    const number = counts.get(id) ?? start
    counts.set(id, number + 1)
    return text.replace('%1', String(number)).trim()
  })
  // The first paragraph belongs to the list before `a` and is left out.
  expect(shown.slice(1).join(' ')).toBe(numbers)
})

// The heading's list continues `a` but is styled by Outline, for which the file describes no
// levels. The one `w:numPr` expected is that of the plain item.
it('gives headings no number of the list before theirs', async () => {
  const bytes = makeOdf('text', {
    content: `<text:list text:style-name="A" xml:id="a">${item()}</text:list><text:list text:style-name="Outline" text:continue-list="a"><text:list-item><text:h text:outline-level="1">x</text:h></text:list-item></text:list>`,
    styles: style('A', '.'),
  })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  expect(JSON.stringify(file.readXml('word/document.xml')).match(/"w:numPr"/g)).toHaveLength(1)
})

// The level's own stop is at 1.1in, or 1584. Usual stops are 720 apart, so the next one beyond it
// is 3 × 720 = 2160, where text goes if the number has passed the first.
it('has the text behind a number that is longer than its place begin at the next stop', async () => {
  const label =
    '<style:list-level-label-alignment text:label-followed-by="listtab" fo:margin-left="1in" text:list-tab-stop-position="1.1in"/>'
  const bytes = makeOdf('text', {
    content: `<text:list text:style-name="A">${item()}</text:list>`,
    styles: `<text:list-style style:name="A"><text:list-level-style-number text:level="1" style:num-format="1"><style:list-level-properties>${label}</style:list-level-properties></text:list-level-style-number></text:list-style>`,
    masters:
      '<office:styles><style:default-style style:family="paragraph"><style:paragraph-properties style:tab-stop-distance="0.5in"/></style:default-style></office:styles>',
  })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  const numbering = JSON.stringify(file.readXml('word/numbering.xml'))
  // The quote is optional in the pattern because positions may be numbers or strings in the JSON.
  const stops = Array.from(numbering.matchAll(/"w:pos":"?(\d+)/g), ([, stop]) => Number(stop))
  expect(stops.slice(0, 2)).toEqual([1584, 2160])
})

// Of the headings at levels 1 to 3 only the second has a level described. The enormous level must
// not get as far as `textOf`: it shows the lesser of `text:display-levels` and the level, here
// four billion both, and would build an array of that length.
it('numbers the headings of the levels that their list describes, however few these are', async () => {
  const levels =
    '<text:outline-level-style text:level="2" style:num-format="1"/><text:outline-level-style text:level="4000000000" text:display-levels="4000000000" style:num-format="1"/>'
  const bytes = makeOdf('text', {
    content: [1, 2, 3].map(level => `<text:h text:outline-level="${level}">x</text:h>`).join(''),
    masters: `<office:styles><text:outline-style style:name="Outline">${levels}</text:outline-style></office:styles>`,
  })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  const text = JSON.stringify(file.readXml('word/document.xml'))
  const numbered = Array.from(
    text.matchAll(/"w:ilvl","attributes":\{"w:val":"(\d+)/g),
    ([, at]) => at,
  )
  // `w:ilvl` counts from 0, so the heading of level 2 has 1.
  expect(numbered).toEqual(['1'])
})

// The level sets its items in by 0.5in + 0.25in = 0.75in. The paragraph's own style names the list
// but no indent, so the 1in of its parent style counts for the first line: 0.75in + 1in = 1.75in,
// or 168 px.
it('has the room of a number in an older list begin by the indents that its paragraph takes from other styles', async () => {
  const bytes = makeOdf('text', {
    content:
      '<text:list text:style-name="L"><text:list-item><text:p text:style-name="P1">x</text:p></text:list-item></text:list>',
    styles:
      '<style:style style:name="P1" style:family="paragraph" style:parent-style-name="Item" style:list-style-name="L"/>' +
      '<text:list-style style:name="L"><text:list-level-style-number text:level="1" style:num-format="1"><style:list-level-properties text:space-before="0.5in" text:min-label-width="0.25in"/></text:list-level-style-number></text:list-style>',
    masters:
      '<office:styles><style:style style:name="Item" style:family="paragraph"><style:paragraph-properties fo:text-indent="1in"/></style:style></office:styles>',
  })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  const { data } = convertDocx(file, new FileImages(file)).content
  const [item] = nodesOfType(nodesOfType(data!, 'edit_area')[0]!, 'paragraph')
  expect(markerIndent + Number(item!.attrs!.indentFirst)).toBeCloseTo(1.75 * 96, 0)
})

// The margin of 1in and the first line's -1in cancel each other, which leaves the 0.25in that the
// level keeps for its number, or 24 px.
it('has the text of an older list follow its number, however far its other lines are set in', async () => {
  const bytes = makeOdf('text', {
    content:
      '<text:list text:style-name="L"><text:list-item><text:p text:style-name="Item">x</text:p></text:list-item></text:list>',
    styles:
      '<text:list-style style:name="L"><text:list-level-style-number text:level="1" style:num-format="1"><style:list-level-properties text:min-label-width="0.25in"/></text:list-level-style-number></text:list-style>',
    masters:
      '<office:styles><style:style style:name="Item" style:family="paragraph"><style:paragraph-properties fo:margin-left="1in" fo:text-indent="-1in"/></style:style></office:styles>',
  })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  const { data } = convertDocx(file, new FileImages(file)).content
  const [item] = nodesOfType(nodesOfType(data!, 'edit_area')[0]!, 'paragraph')
  // No tab may come before the text, as it would push the text on toward the deep indent of the
  // other lines.
  expect(item!.content!.map(({ type }) => type)).toEqual(['text'])
  expect(markerIndent + Number(item!.attrs!.indentFirst)).toBeCloseTo(0.25 * 96, 0)
})

// The level names neither an indent nor a stop, so its usual stop is at 720 from the margin. The
// heading is set in by 0.2in, or 288, and needs its stop at 288 + 720 = 1008. The one at 720 has
// to be cleared, or the text would halt there first.
it('has the text behind the numbers of headings begin at a stop that counts from their own indent', async () => {
  const level =
    '<text:outline-level-style text:level="1" style:num-format="1"><style:list-level-properties><style:list-level-label-alignment text:label-followed-by="listtab"/></style:list-level-properties></text:outline-level-style>'
  const bytes = makeOdf('text', {
    content: '<text:h text:outline-level="1" text:style-name="H">x</text:h>',
    masters:
      '<office:styles><style:default-style style:family="paragraph"><style:paragraph-properties style:tab-stop-distance="0.5in"/></style:default-style>' +
      `<style:style style:name="H" style:family="paragraph"><style:paragraph-properties fo:margin-left="0.2in"/></style:style><text:outline-style style:name="Outline">${level}</text:outline-style></office:styles>`,
  })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  const text = JSON.stringify(file.readXml('word/document.xml'))
  // Takes the kind along with the place, since a cleared stop and a set one differ only in
  // `w:val`.
  const stops = text.matchAll(/"w:tab","attributes":{"w:val":"(\w+)","w:pos":"?(\d+)/g)
  expect(Array.from(stops, ([, kind, place]) => `${kind} ${place}`)).toEqual([
    'clear 720',
    'left 1008',
  ])
})
