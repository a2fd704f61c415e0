/*
 * Writes small slides as XML, converts them with `convertDeck` and reads the attributes and marks
 * of the nodes that come out; only the look of a number is also asked for directly. The helpers
 * `line` and `paragraphs` build such a slide and flatten its result, and they keep no state
 * between tests. Files count 9525 units to a px, hundredths of a point for sizes and thousandths
 * of a percent for shares, whereas indents, stops and paddings come out in px and font sizes in
 * pt. Where widths of letters decide, bounds stand in place of exact numbers, or the test runs in
 * the test fonts.
 */
import { expect, it } from 'vitest'
import { itInTestFonts } from '#common/testing/in-test-fonts.ts'
import type { LineBox } from '#common/text/lines/line-box.ts'
import type { NodeJson } from '../../document-json.ts'
import { markedSize } from '../../fonts/size-mark.ts'
import { relationshipsXml } from '../../testing/make-package.ts'
import { convertDeck, nodesOfType, place, shape, textOf } from '../testing/convert-deck.ts'
import { numberLook } from './number-look.ts'

const box = place(0, 0, 400, 300)

/**
 * `deck` is spread last, so slides given there would replace the one that is built from `text`.
 * Paragraphs of all objects come in one flat list, which hides whether a text was parted into
 * several blocks.
 */
const paragraphs = (text: string, deck = {}): NodeJson[] => {
  const { objects } = convertDeck({ slides: [shape(box, text)], ...deck })
  return objects().flatMap(object => nodesOfType(object, 'paragraph'))
}

/**
 * `properties` begins inside the opening tag of `a:pPr` and has to bring the `>` that closes it;
 * child elements such as bullets may follow that sign. `run` can hold attributes only, as its
 * element is closed right behind them.
 */
const line = (properties: string, text = 'a', run = '') =>
  `<a:p><a:pPr ${properties}</a:pPr><a:r><a:rPr ${run}/><a:t>${text}</a:t></a:r></a:p>`

/** Room for the engine's marker before the text. */
const hanging = 'marL="457200" indent="-457200"'

/**
 * Gives undefined both for a mark that is missing and for one without a `value`, such as a plain
 * underline. Tests of those look for the whole mark instead.
 */
const markOf = (node: NodeJson | undefined, name: string) =>
  node?.marks?.find(({ _ }) => _ === name)?.value

// The stop lies at 952500 / 9525 = 100 px and is written as one that aligns to the right. For "3"
// that is the same place; for "3.50" it has to move on by the width of what stands behind the
// point.
it('lets numbers end behind their points at a stop for these', () => {
  const tabs = '<a:tabLst><a:tab pos="952500" algn="dec"/></a:tabLst>'
  const stopFor = (text: string) => {
    const [paragraph] = paragraphs(
      `<a:p><a:pPr>${tabs}</a:pPr><a:r><a:t>Tea\t${text}</a:t></a:r></a:p>`,
    )
    return (paragraph!.attrs!.tabStops as readonly { pos: number; type: string }[])[0]!
  }
  expect(stopFor('3')).toEqual({ pos: 100, type: 'right' })
  expect(stopFor('3.50').pos).toBeGreaterThan(120)
})

// At 20 pt, or 26.67 px, a single line is 1.2 times as high: 32 px. Half of that less a quarter of
// it is 8 px. The second paragraph is read, since above the first one only the margin of the box
// counts.
it('keeps paragraphs apart by a share of a whole line', () => {
  const apart = (share: number) =>
    line(`><a:spcBef><a:spcPct val="${share}"/></a:spcBef>`, 'a', 'sz="2000"')
  const topOf = (share: number) => Number(paragraphs(apart(share).repeat(2))[1]?.attrs?.paddingTop)
  expect(topOf(50_000) - topOf(25_000)).toBeCloseTo(8, 1)
})

// `sideRoom` halves what the widest line leaves free, so both sides are equal although the lines
// are aligned to the left. The bounds are wide because the width of the letters depends on the
// font.
it('puts a text in the middle of its room as a whole, with its lines as they are aligned', () => {
  const sides = (text: string) => {
    const drawn = shape(box, text).replace('<a:bodyPr/>', '<a:bodyPr anchorCtr="1"/>')
    const [block] = nodesOfType(convertDeck({ slides: [drawn] }).objects()[0]!, 'text_block')
    return block?.attrs?.padding as { left: number; right: number }
  }
  const { left, right } = sides(line('algn="l">', 'Short') + line('algn="l">', 'A longer one'))
  expect(left).toBe(right)
  expect(left).toBeGreaterThan(100)
  expect(left).toBeLessThan(170)
  // A page number gets no side room, as its width isn't known here. What remains is the box's
  // usual inset of 9.6 px, hence the bound of 10; the same goes for the text that wraps.
  expect(sides('<a:p><a:fld type="slidenum"><a:t>12</a:t></a:fld></a:p>').left).toBeLessThan(10)
  // Its lines fill the room.
  expect(sides(line('algn="l">', 'Many words '.repeat(20))).left).toBeLessThan(10)
})

// `RunningNumbers` keeps a sequence for each level, so the item of level 1 leaves the one of level
// 0 as it is, and the third item joins the first one's list. The paragraph without a marker ends
// that sequence: the last item gets a new list although its scheme and start are the same.
it('counts on where the file does, and anew after another paragraph of that level', () => {
  const numbered = (level: number) =>
    line(`lvl="${level}" ${hanging}><a:buAutoNum type="arabicParenR" startAt="3"/>`)
  const found = paragraphs(
    numbered(0) + numbered(1) + numbered(0) + line('><a:buNone/>') + numbered(0),
  )
  const ids = found.map(({ attrs }) => attrs?.listId)
  expect(ids[2]).toBe(ids[0])
  expect(new Set([ids[0], ids[1], ids[4]]).size).toBe(3)
  expect(ids[3]).toBeUndefined()
})

// A list has one look for its numbers, so another colour needs a new list, but the count goes on.
// The second item joins the first list and has no entry of its own; the red one begins at 3 and
// the next black one at 4, not at 1 again.
it('counts on in the colour of each number', () => {
  const numbered = (color: string) =>
    line(
      `${hanging}><a:buClr><a:srgbClr val="${color}"/></a:buClr><a:buAutoNum type="arabicPeriod"/>`,
    )
  const text = ['000000', '000000', 'ff0000', '000000'].map(numbered).join('')
  const { objects } = convertDeck({ slides: [shape(box, text)] })
  const [block] = nodesOfType(objects()[0]!, 'text_block')
  const lists = Object.values(block!.attrs!.listMap as object).map(({ configs: [first] }) => [
    first.start,
    markOf(first, 'color'),
  ])
  expect(lists).toEqual([
    [1, '#000000'],
    [3, '#ff0000'],
    [4, '#000000'],
  ])
})

// Both fonts hold signs at the codes of plain letters. Only the letter from Symbol is Greek here,
// so the sign from Wingdings shows that other symbol fonts still go to Arial.
it('gives the Greek letters of a symbol font their serifs', () => {
  const fontOf = (typeface: string) => {
    const letters = `<a:p><a:r><a:rPr><a:latin typeface="${typeface}"/></a:rPr><a:t>s</a:t></a:r></a:p>`
    const [letter] = paragraphs(letters)[0]!.content!
    return [letter!.text, markOf(letter, 'font_family')]
  }
  expect(fontOf('Symbol')).toEqual(['σ', 'Times New Roman'])
  expect(fontOf('Wingdings')[1]).toBe('Arial')
})

// A number that is written as a bullet has its text fixed in the format, so the engine can't count
// it on. Two items of one sequence therefore need two lists, iii. and iv.
it('writes Roman numbers itself, which the engine would align to the right', () => {
  const roman = line(`${hanging}><a:buAutoNum type="romanLcPeriod" startAt="3"/>`)
  const { objects } = convertDeck({ slides: [shape(box, roman + roman)] })
  const [block] = nodesOfType(objects()[0]!, 'text_block')
  expect(Object.values(block?.attrs?.listMap as object)).toMatchObject([
    { configs: [{ format: 'bullet_iii.' }] },
    { configs: [{ format: 'bullet_iv.' }] },
  ])
})

// The line break within the name makes it no known scheme. The answer has to be a complete look
// all the same, with digits and a point, so that the item keeps a number.
it('counts by plain numbers where a scheme is none', () => {
  expect(numberLook('arabic\nPeriod')).toEqual({ format: 'decimal', before: '', after: '.' })
})

// Sizes of 12 and 6 pt keep the two numbers narrow: a marker that is too wide for the engine's
// room would be written into the text and have no list to look at. The number itself stands apart
// in `start`, and `%1` marks its place between the brackets.
it('writes the number or sign of a list as the file has it', () => {
  const { objects } = convertDeck({
    slides: [
      shape(
        box,
        line(`${hanging}><a:buAutoNum type="alphaLcParenBoth" startAt="5"/>`, 'a', 'sz="1200"') +
          line(`${hanging}><a:buFont typeface="Wingdings"/><a:buChar char="ü"/>`) +
          line(`${hanging}><a:buAutoNum type="ea1JpnChsDbPeriod"/>`, 'a', 'sz="600"') +
          line(`${hanging}><a:buChar char="•"/>`),
      ),
    ],
  })
  const [block] = nodesOfType(objects()[0]!, 'text_block')
  expect(Object.values(block?.attrs?.listMap as object)).toMatchObject([
    { type: 'ol', configs: [{ format: 'lowerLetter', text: '(%1)', start: 5 }] },
    { type: 'ul', configs: [{ format: 'bullet_✓' }] },
    { type: 'ol', configs: [{ format: 'chineseCounting', text: '%1．' }] },
    // In the text's font, as where the dot is a part of the text
    { type: 'ul', configs: [{ format: 'bullet_•', text: '•' }] },
  ])
})

// The engine moves text behind its marker by 30 px, so an `indentLeft` of 15 puts the words at 45
// in both. The markers begin at 45 - 30 = 15 px and at 45 - 45 = 0. From 0, the engine's 30 px
// don't reach the words, and the tab has to bridge the rest up to the stop at 45.
it('lets text begin where it stands in the file, with its marker before it', () => {
  const bullet = '<a:buChar char="•"/>'
  const px = (indent: number) => `marL="${45 * 9525}" indent="${indent * 9525}">${bullet}`
  const [near, far] = paragraphs(line(px(-30)) + line(px(-45)))
  expect(near?.attrs).toMatchObject({ indentLeft: 15, indentFirst: 15 })
  // A tab leads from the marker to the text.
  expect(far?.attrs).toMatchObject({ indentLeft: 15, indentFirst: 0, tabStops: [{ pos: 45 }] })
  expect(far?.content?.map(({ type }) => type)).toEqual(['tab', 'text'])
})

// A picture can't be written into the text as a letter can, so it stays a marker of the engine
// even where the file leaves no room before the words. One byte is enough for the file, as only
// the name of the picture is looked at.
it('names the picture that stands before a text, whose first line makes room for it if there is none', () => {
  const blip = '<a:buBlip><a:blip r:embed="sign"/></a:buBlip>'
  const { objects } = convertDeck({
    slides: [
      shape(
        box,
        line(`${hanging}>${blip}`) +
          line(`marL="0" indent="0">${blip}`) +
          line(`${hanging} algn="r" rtl="1">${blip}`),
      ),
    ],
    links: { sign: ['image', '../media/a.png'] },
    parts: { 'ppt/media/a.png': new Uint8Array(1) },
  })
  const [block] = nodesOfType(objects()[0]!, 'text_block')
  const [list, ...others] = Object.values(block?.attrs?.listMap as object)
  expect(list).toMatchObject({
    type: 'ul',
    configs: [{ format: expect.stringMatching(/^picture_./) }],
  })
  // All three paragraphs show the same picture and share one list, whatever their indents and
  // direction.
  expect(others).toEqual([])
  const crowded = nodesOfType(block!, 'paragraph')[1]!
  expect(textOf(crowded)).toBe('a')
  // The engine adds 30 px to the lines, and as many to the first one's text, behind the picture.
  expect(crowded.attrs).toMatchObject({ indentLeft: -30, indentFirst: 0 })
  const atRight = nodesOfType(block!, 'paragraph')[2]!
  expect(atRight.attrs?.listId).toBe(crowded.attrs?.listId)
})

// The id `sign` stands for one picture in the master and for another on the slide. The first
// paragraph inherits its marker from the master's body style, the second names it itself. Looked
// up among the slide's relationships alone, both would show the slide's picture.
it('takes the pictures before paragraphs from the part that names them', () => {
  const blip = '<a:buBlip><a:blip r:embed="sign"/></a:buBlip>'
  const holder = (text: string) => shape(box, text, '<p:ph type="body" idx="1"/>')
  const sign = relationshipsXml({ sign: ['image', '../media/master.png'] })
  const { objects, images } = convertDeck({
    slides: [holder(line('>') + line(`>${blip}`))],
    master: `<p:sldMaster><p:cSld><p:spTree>${holder('')}</p:spTree></p:cSld><p:txStyles><p:bodyStyle><a:lvl1pPr ${hanging}>${blip}</a:lvl1pPr></p:bodyStyle></p:txStyles></p:sldMaster>`,
    links: { sign: ['image', '../media/slide.png'] },
    parts: {
      'ppt/slideMasters/_rels/slideMaster1.xml.rels': sign,
      'ppt/media/master.png': new Uint8Array(1),
      'ppt/media/slide.png': new Uint8Array(2),
    },
  })
  const [block] = nodesOfType(objects()[0]!, 'body_slide_holder_text_block')
  const formats = Object.values(block!.attrs!.listMap as object).map(
    ({ configs }) => configs[0].format,
  )
  expect(formats).toEqual(
    ['master', 'slide'].map(name => `picture_${images.nameOf(`ppt/media/${name}.png`)}`),
  )
})

// No indent hangs out in the first two items, and 18 px in the third are less than the 30 px that
// the engine takes. The count goes on in written markers too, past the end of the alphabet: 26 is
// Z and 27 is AA.
it('writes a marker into the text that has no room before it, with a tab between them', () => {
  const numbered = line('marL="0"><a:buAutoNum type="alphaUcParenR" startAt="26"/>')
  const sign = `marL="${18 * 9525}" indent="${-18 * 9525}"><a:buChar char="•"/>`
  const found = paragraphs(numbered + numbered + line(sign))
  // A node without a text, such as a tab, is shown by its type.
  const pieces = found.map(({ content }) => content?.map(({ type, text = type }) => text))
  expect(pieces).toEqual([
    // No line ends behind the joiner.
    ['Z)\u2060', 'tab', 'a'],
    ['AA)\u2060', 'tab', 'a'],
    ['•\u2060', 'tab', 'a'],
  ])
  // A list id would make the engine draw a second marker beside the written one.
  expect(found.map(({ attrs }) => attrs?.listId)).toEqual([undefined, undefined, undefined])
  // Where the sign is wider than its room, the text begins right behind it.
  expect(found[2]?.attrs).toMatchObject({ indentFirst: 0 })
  // `tabStopsFor` puts a stop where the other lines begin, at 18 px. `stopsBehind` adds others at
  // every twelfth of an em, which is 24 / 12 = 2 px for this marker: the next one is at 20.
  const [start, next] = found[2]!.attrs!.tabStops as { pos: number }[]
  expect([start, next]).toMatchObject([{ pos: 18 }, { pos: 20 }])
})

// Stops close behind the marker would catch the tabs of the text itself. So only the place where
// the other lines begin may be a stop before the default ones, and a marker in a line that doesn't
// hang out gets no tab at all.
it('leaves the tabs of a text to it that has a marker before it', () => {
  const sign = 'marL="0"><a:buChar char="•"/>'
  const close = `marL="${18 * 9525}" indent="${-18 * 9525}"><a:buChar char="•"/>`
  const found = paragraphs(line(sign, 'a\tb') + line(close, 'a\tb'))
  const pieces = found.map(({ content }) => content?.map(({ type, text = type }) => text))
  expect(pieces).toEqual([
    ['•\u2060', 'a', 'tab', 'b'],
    ['•\u2060', 'tab', 'a', 'tab', 'b'],
  ])
  // Default stops lie at multiples of 96 px, behind the paragraph's own ones. Without any, they
  // begin at 96 and 192; behind the one at 18 the first is still 96, as floor(18 / 96) + 1 is 1.
  const stops = found.map(({ attrs }) => (attrs!.tabStops as { pos: number }[]).slice(0, 2))
  expect(stops).toMatchObject([
    [{ pos: 96 }, { pos: 192 }],
    [{ pos: 18 }, { pos: 96 }],
  ])
})

// At 40 pt, letters are 53 px high, and "8." doesn't fit into the engine's 30 px, while "7." at 18
// pt does. The written number still counts, but it parts the list: "c" has to begin another one,
// as the engine knows nothing of the 8 between them.
it('writes a marker into the text that begins at the right, or that the engine has no room for', () => {
  const sign = 'marL="457200" indent="-457200" algn="r" rtl="1"><a:buChar char="•"/>'
  const number = `${hanging}><a:buAutoNum type="arabicPeriod" startAt="7"/>`
  const found = paragraphs(
    line(sign, 'שלום') +
      line(number, 'a', 'sz="1800"') +
      line(number, 'b', 'sz="4000"') +
      line(number, 'c', 'sz="1800"'),
  )
  expect(found.map(textOf)).toEqual(['•\u2060שלום', 'a', '8.\u2060b', 'c'])
  // The first line reaches 48 px further to the right than the others, which the tab leads back.
  expect(found[0]?.attrs).toMatchObject({ indentLeft: 0, indentFirst: -48, indentRight: 48 })
  expect(found[0]?.attrs?.tabStops).toContainEqual({ pos: 48, type: 'left' })
  const lists = found.map(({ attrs }) => attrs?.listId)
  expect(lists[3]).not.toBe(lists[1])
})

// The text has 36 pt, and the room for the sign is 24 px. Only the sign of Wingdings 3 is shrunk;
// the same letter in Arial is just a bracket and keeps the size of the text.
it('draws a sign smaller that stands in for a narrower one and leaves no room for itself', () => {
  const sized = (font: string) =>
    line(
      `marL="${24 * 9525}" indent="${-24 * 9525}"><a:buFont typeface="${font}"/><a:buChar char="}"/>`,
      'a',
      'sz="3600"',
    )
  const arrow = sized('Wingdings').replace('char="}"', 'char="à"')
  const found = paragraphs(sized('Wingdings 3') + sized('Arial') + arrow)
  const [symbol, ...others] = found.map(({ content }) => markOf(content?.[0], 'font_size'))
  expect(symbol).toBeLessThan(24)
  // The arrow was as wide for its author, and moved the text.
  expect(others).toEqual([36, 36])
})

// Without an indent the marker is written into the text, where its size can be read from the first
// node; the index behind `text` leaves out the joiner. As plain shares of 20 pt the sizes would be
// 13, 18 and 9. The solid circle is drawn at 18 instead of 13, and at 90 % stops at the 20 pt of
// the text. At 45 % a small dot in full size takes its place, while Arial keeps its letter and its
// 13 pt.
it('draws solid signs of symbol fonts as large as those are, and small dots in the middle of their line', () => {
  const marker = (font: string, percent: number) => {
    const bullet = `<a:buSzPct val="${percent}000"/><a:buFont typeface="${font}"/><a:buChar char="l"/>`
    const [found] = paragraphs(line(`marL="0">${bullet}`, 'a', 'sz="2000"'))
    return [found?.content?.[0]?.text?.[0], markOf(found?.content?.[0], 'font_size')]
  }
  expect(marker('Wingdings', 65)).toEqual(['●', 18])
  expect(marker('Wingdings', 90)).toEqual(['●', 20])
  expect(marker('Wingdings', 45)).toEqual(['•', 20])
  expect(marker('Arial', 65)).toEqual(['l', 13])
})

// The run names a fill, but a link is drawn in another colour than that. The marker has to follow
// the fill, so the first and the last node differ.
it('shows the marker before a link in the colour of its text', () => {
  const click = '<a:solidFill><a:srgbClr val="112233"/></a:solidFill><a:hlinkClick r:id="a"/>'
  const [found] = paragraphs(
    `<a:p><a:pPr><a:buChar char="•"/></a:pPr><a:r><a:rPr>${click}</a:rPr><a:t>a</a:t></a:r></a:p>`,
    { links: { a: ['hyperlink', 'https://example.org/'] } },
  )
  expect(markOf(found?.content?.[0], 'color')).toBe('#112233')
  expect(markOf(found?.content?.at(-1), 'color')).not.toBe('#112233')
})

// Columns are (410 - 2 * 10) / 3 = 130 px wide, and lines are 15 pt, or 20 px, high. The 11 lines
// need 220 px, so `spreadOverColumns` begins with 220 / 3 = 73.3 px instead of 62. That holds
// three lines, too few, and five steps of 2 % lead to 81 px, which hold four.
it('spreads a text over the columns of its box, and counts on in each', () => {
  const number = `${hanging}><a:lnSpc><a:spcPts val="1500"/></a:lnSpc><a:buAutoNum type="arabicPeriod"/>`
  const text =
    line(number, 'a') + line(number, 'b') + line(number, 'c '.repeat(30)) + line(number, 'd')
  const inColumns = '<a:bodyPr numCol="3" spcCol="95250" lIns="0" rIns="0" tIns="0" bIns="0"/>'
  const columnsOf = (settings: string) =>
    convertDeck({
      slides: [shape(place(0, 0, 410, 62), text).replace('<a:bodyPr/>', settings)],
    }).objects()
  const columns = columnsOf(inColumns)
  // The third item has eight letters to a line, spaces included. Two of its lines stand in the
  // first column below "a" and "b", four in the second, and the last 12 letters above "d".
  expect(
    columns.map(column => nodesOfType(column, 'paragraph').map(one => textOf(one).length)),
  ).toEqual([[1, 1, 16], [32], [12, 1]])
  const blocks = columns.map(column => nodesOfType(column, 'text_block')[0]!.attrs!)
  // A column stands in its box by padding alone: from one to the next it is 130 + 10 = 140 px, and
  // the sides and the 130 px between them make up the 410 px of the box.
  expect(blocks.map(({ padding }) => padding)).toMatchObject([
    { left: 0, right: 280 },
    { left: 140, right: 140 },
    { left: 280, right: 0 },
  ])
  // Every column is a block with a list map of its own, in which the engine would count from the
  // start again. So the map of the third one has to say that "d" is number 4.
  const last = nodesOfType(columns[2]!, 'paragraph').at(-1)!.attrs!.listId as string
  expect(blocks[2]!.listMap).toMatchObject({ [last]: { configs: [{ start: 4 }] } })
  // With columns that run from the right, the first one has the free 280 px at its left.
  const [atRight] = columnsOf(inColumns.replace('/>', ' rtlCol="1"/>'))
  expect(nodesOfType(atRight!, 'text_block')[0]!.attrs!.padding).toMatchObject({ left: 280 })
})

// The space before a paragraph is 9 pt, or 12 px. It must not push down the top of a column,
// neither where the second paragraph begins there nor where the rest of it goes on.
it('begins a paragraph at the top of its column, although it goes on in the next one', () => {
  const spaced =
    '><a:lnSpc><a:spcPts val="1500"/></a:lnSpc><a:spcBef><a:spcPts val="900"/></a:spcBef>'
  const text = line(spaced, 'a '.repeat(23)) + line(spaced, 'b '.repeat(34))
  const settings = '<a:bodyPr numCol="3" spcCol="95250" lIns="0" rIns="0" tIns="0" bIns="0"/>'
  const columns = convertDeck({
    slides: [shape(place(0, 0, 410, 62), text).replace('<a:bodyPr/>', settings)],
  }).objects()
  const tops = columns.map(column => nodesOfType(column, 'paragraph')[0]?.attrs?.paddingTop)
  expect(tops.slice(1)).toEqual([0, 0])
})

// The largest upright box in an ellipse has 0.7071 of its width: 141.42 px. Two columns without a
// gap get 70.71 px each, and the padding counts from the edge of that box, not from that of the
// shape.
it('has columns share the room that an outline leaves', () => {
  const ellipse = `${place(0, 0, 200, 100)}<a:prstGeom prst="ellipse"/>`
  const settings = '<a:bodyPr numCol="2" lIns="0" rIns="0" tIns="0" bIns="0"/>'
  const { objects } = convertDeck({
    slides: [shape(ellipse, line('>', 'a b')).replace('<a:bodyPr/>', settings)],
  })
  // Of its 200 px, an ellipse has 141 for text.
  const [block] = nodesOfType(objects()[0]!, 'shape_text_block')
  expect(block?.attrs?.padding).toMatchObject({ left: 0, right: 70.71 })
})

// The first line of the first case would begin at 20 - 400 = -380 px and is held at 0. In the
// second one the blank sign is dropped together with its tab, so the words themselves have to
// begin at 36 px. The single node of the content shows that neither was written.
it.each([
  ['a first line that would begin outside of its box', 20, -400, '', 0],
  ['a text after a sign that nobody sees', 36, -36, '<a:buChar char=" "/>', 36],
])('keeps %s inside', (_, left, first, bullet, start) => {
  const [found] = paragraphs(line(`marL="${left * 9525}" indent="${first * 9525}">${bullet}`))
  expect(found?.attrs).toMatchObject({ indentLeft: left, indentFirst: start })
  expect(found?.content).toHaveLength(1)
})

// Twice the size of the text would be 20 pt, which would stretch the line. The marker keeps 10 pt
// and becomes a larger sign instead, and it takes the font of the text, as another one might have
// higher lines.
it('makes no line higher by a marker that is larger than its text or has a higher font', () => {
  const bullet = '<a:buSzPct val="200000"/><a:buFont typeface="Segoe UI"/><a:buChar char="•"/>'
  const [found] = paragraphs(line(`marL="0">${bullet}`, 'a', 'sz="1000"'))
  const [marker, text] = [found?.content?.[0], found?.content?.at(-1)]
  expect(marker).toMatchObject({ text: '●\u2060' })
  expect(markOf(marker, 'font_size')).toBe(10)
  expect(markOf(marker, 'font_family')).toBe(markOf(text, 'font_family'))
})

it('draws the signs of open programs alike before texts in any font', () => {
  const sign = '<a:buFont typeface="OpenSymbol"/><a:buChar char="■"/>'
  const item = (font: string) =>
    `<a:p><a:pPr marL="0">${sign}</a:pPr><a:r><a:rPr><a:latin typeface="${font}"/></a:rPr><a:t>a</a:t></a:r></a:p>`
  const found = paragraphs(item('Courier New') + item('Georgia'))
  const fonts = found.map(({ content }) => markOf(content?.[0], 'font_family'))
  expect(fonts).toEqual(['Arial', 'Arial'])
})

// The first break ends a line that has letters of 9 pt, so it takes their size. The second one is
// all that its line holds and keeps its 18 pt, as nothing else gives that line a height.
it('makes no line higher by the break that ends it, but an empty one', () => {
  const run = '<a:r><a:rPr sz="900"/><a:t>a</a:t></a:r>'
  const end = '<a:br><a:rPr sz="1800"/></a:br>'
  const [found] = paragraphs(`<a:p>${run}${end}${end}${run}</a:p>`)
  expect(found?.content?.map(node => markOf(node, 'font_size'))).toEqual([9, 9, 18, 9])
})

// Behind the last break stands a line without any node, whose height can only come from
// `textMarks`. The end of the paragraph says 6 pt in the first case; where it says nothing, the 12
// pt of the break count. The expression needs `value` right behind the name of its mark.
it('makes the line behind the last break as high as the end of its paragraph', () => {
  const text = '<a:r><a:rPr sz="1200"/><a:t>a</a:t></a:r><a:br><a:rPr sz="1200"/></a:br>'
  const found = paragraphs(`<a:p>${text}<a:endParaRPr sz="600"/></a:p><a:p>${text}</a:p>`)
  const marks = found.map(({ attrs }) => JSON.stringify(attrs?.textMarks))
  expect(marks.map(text => /"font_size","value":(\d+)/.exec(text)?.[1])).toEqual(['6', '12'])
})

// In a box without any width, wrapping would part the words wherever it can. A narrow width of 50
// px is still taken as meant, and its text wraps.
it('keeps the words of a box without any width in one line', () => {
  const blockIn = (width: number) => {
    const slides = [shape(place(10, 10, width, 20), line('>', 'Some words'))]
    return nodesOfType(convertDeck({ slides }).objects()[0]!, 'text_block')[0]
  }
  expect([0, 50].map(width => blockIn(width)?.attrs?.unwrapped)).toEqual([true, undefined])
})

// `splitScripts` puts the font for complex scripts in place of the Latin one. The space and the
// stop in the later runs hold no Hebrew letters of their own, so their font depends on what stands
// before them, across the borders of runs.
it('takes Hebrew and Arabic words from the font for them', () => {
  const run = '<a:rPr><a:latin typeface="Arial"/><a:cs typeface="Times New Roman"/></a:rPr>'
  const runs = ['to שלום עולם 5', ' שלום', '.'].map(text => `<a:r>${run}<a:t>${text}</a:t></a:r>`)
  const [found] = paragraphs(`<a:p>${runs.join('')}</a:p>`)
  const fonts = found?.content?.map(node => [node.text, markOf(node, 'font_family')])
  expect(fonts).toEqual([
    ['to ', 'Arial'],
    // Numbers, spaces and stops look like the words that they follow.
    ['שלום עולם 5', 'Times New Roman'],
    [' ', 'Times New Roman'],
    ['שלום', 'Times New Roman'],
    ['.', 'Times New Roman'],
  ])
})

it('shrinks text as much as its author saw it shrunk', () => {
  const shrunk = '<a:bodyPr><a:normAutofit fontScale="50000"/></a:bodyPr>'
  const text = `<a:p><a:r><a:rPr sz="2000"/><a:t>a</a:t></a:r></a:p>`
  const { objects } = convertDeck({
    slides: [shape(box, text).replace('<a:bodyPr/>', shrunk)],
  })
  expect(markOf(nodesOfType(objects()[0]!, 'text')[0], 'font_size')).toBe(10)
})

// The size in the file is 10.5 pt and stays so without shrinking. At 90 % it would be 9.45 pt,
// which is drawn as 9.
it('draws text in the size that its file names, and in whole points where a program shrank it', () => {
  const sizeIn = (settings: string) => {
    const text = `<a:p><a:r><a:rPr sz="1050"/><a:t>a</a:t></a:r></a:p>`
    const { objects } = convertDeck({
      slides: [shape(box, text).replace('<a:bodyPr/>', `<a:bodyPr>${settings}</a:bodyPr>`)],
    })
    return markedSize(nodesOfType(objects()[0]!, 'text')[0]?.marks)
  }
  expect(sizeIn('')).toBe(10.5)
  expect(sizeIn('<a:normAutofit fontScale="90000"/>')).toBe(9)
})

// The shifts are about 1.5, 6 and 30 % of the size. Only the last one is a real superscript; a
// script mark for the others would make them smaller than their neighbours.
it('leaves words in their line that stand above it by a hair, as large as those beside them', () => {
  const run = (look: string) => `<a:r><a:rPr ${look}/><a:t>a</a:t></a:r>`
  const looks = ['sz="1800"', 'sz="2700" baseline="1543"', 'sz="1800" baseline="-6000"']
  const [paragraph] = paragraphs(
    `<a:p>${looks.map(run).join('')}${run('sz="1800" baseline="30000"')}</a:p>`,
  )
  const letters = paragraph!.content!
  expect(letters.slice(0, 3).map(({ marks }) => markedSize(marks!))).toEqual([18, 18, 18])
  expect(letters.map(({ marks }) => marks!.some(({ _ }) => /script/.test(_)))).toEqual([
    false,
    false,
    false,
    true,
  ])
})

// Almost 14 % down is more than the 6 % that still count as standing in the line. The nominal 15
// pt beside 14.5 must not hide that it is an index.
it('lowers an index that is no larger than the letters beside it', () => {
  const index = '<a:r><a:rPr sz="1500" baseline="-13888"/><a:t>1</a:t></a:r>'
  const [found] = paragraphs(`<a:p><a:r><a:rPr sz="1450"/><a:t>x</a:t></a:r>${index}</a:p>`)
  expect(found!.content![1]!.marks).toContainEqual({ _: 'subscript' })
})

// The letters stay in the text and keep their room in the line, in a colour whose last two digits
// make it fully transparent. The set has one member only if the marker has that colour, too.
it('hides letters without filling, and the marker before them', () => {
  const hidden = '<a:r><a:rPr><a:noFill/></a:rPr><a:t>a</a:t></a:r>'
  const [found] = paragraphs(`<a:p><a:pPr><a:buChar char="•"/></a:pPr>${hidden}</a:p>`)
  const colors = found!.content!.map(node => markOf(node, 'color'))
  expect(new Set(colors)).toEqual(new Set(['#00000000']))
})

// The foot is given in thousandths of the size. 30 pt are 40 px, so 300 in place of 200 lifts the
// baseline by 0.1 * 40 = 4 px, while the height of the line stays as it is.
it('has letters stand as far above the foot of their line as those of their font do', () => {
  const baselineOf = (foot: number) => {
    const [paragraph] = paragraphs(line(`foot="${foot}">`, 'a', 'sz="3000"'))
    return (paragraph!.attrs!.lineBox as LineBox).baseline
  }
  expect(baselineOf(200) - baselineOf(300)).toBeCloseTo(4, 1)
})

// A space at the beginning of the words already keeps them apart from the marker, so nothing is
// added there; otherwise they begin 6 px further on.
it('gives markers room before their words where nothing else does', () => {
  const startOf = (words: string) => {
    const text = line('><a:buChar char="-"/>', words)
    return paragraphs(text)[0]?.attrs?.indentLeft
  }
  // The engine adds its own 30 px.
  expect([startOf('word'), startOf(' word')]).toEqual([6, 0])
})

// With no size in the run or any style, `splitCapitals` has to shrink from `usualSize`; a share of
// an undefined size would be no number at all.
it('draws small capitals smaller where nothing says how large the text is', () => {
  const [found] = paragraphs(line('>', 'Mac', 'cap="small"'))
  const [large, small] = nodesOfType(found!, 'text').map(({ marks }) => markedSize(marks)!)
  expect(small).toBeLessThan(large!)
})

// `_x000B_` is how the file writes a line break within a text. Tabs and breaks are pieces of their
// own and keep 10 pt, and so does the capital M; only letters that were small come out in 8 pt.
it('parts text at tabs, breaks and small capitals', () => {
  const [found] = paragraphs(line('>', 'one\ttwo_x000B_Mac', 'cap="small" sz="1000"'))
  const pieces = found?.content?.map(node => [node.text ?? node.type, markOf(node, 'font_size')])
  expect(pieces).toEqual([
    ['ONE', 8],
    ['tab', 10],
    ['TWO', 8],
    ['hard_break', 10],
    ['M', 10],
    ['AC', 8],
  ])
})

// In Turkish the i with a dot and the one without are two letters, each with a capital of its own.
// Elsewhere both become the same I.
it.each([
  ['tr-TR', 'İI'],
  ['en-US', 'II'],
])('writes capitals as their language has them: %s', (language, capitals) => {
  const [found] = paragraphs(line('>', 'iı', `cap="all" lang="${language}"`))
  expect(textOf(found!)).toBe(capitals)
})

// A plain line needs no style, and "none" leaves out the mark altogether. The engine's styles are
// fewer than the file's names: dots and dashes together become dashes, and a heavy line is told by
// `thick`.
it.each([
  ['none', undefined],
  ['sng', { _: 'underline' }],
  ['dbl', { _: 'underline', style: 'double' }],
  ['dottedHeavy', { _: 'underline', style: 'dotted', thick: true }],
  ['dotDash', { _: 'underline', style: 'dashed' }],
])('underlines text with the line that its file names: %s', (name, mark) => {
  const [found] = paragraphs(line('>', 'a', `u="${name}"`))
  expect(found?.content?.[0]?.marks?.find(({ _ }) => _ === 'underline')).toEqual(mark)
})

// The paragraph's own setting decides, not its letters: the first begins with a Latin word and
// still runs from the right, while the second, all in Hebrew, runs from the left.
it('says which way a text runs', () => {
  const found = paragraphs(line('algn="r" rtl="1">', 'Word שלום') + line('algn="r">', 'שלום'))
  expect(found.map(({ attrs }) => attrs?.direction)).toEqual(['rtl', 'ltr'])
})

// Three fills stand in one run, and each must end up in its own mark: the one within `a:ln` around
// the letters, the one in `a:uFill` below them, and the bare one inside. The outline is 25400 /
// 12700 = 2 pt wide.
it('draws the line around letters and the one below them in their own colours', () => {
  const fill = (color: string) => `<a:solidFill><a:srgbClr val="${color}"/></a:solidFill>`
  const look = `<a:ln w="25400">${fill('FF0000')}</a:ln>${fill('FFFFFF')}<a:uFill>${fill('0000FF')}</a:uFill>`
  const [paragraph] = paragraphs(`<a:p><a:r><a:rPr u="sng">${look}</a:rPr><a:t>a</a:t></a:r></a:p>`)
  expect(nodesOfType(paragraph!, 'text')[0]?.marks).toMatchObject([
    {},
    {},
    { _: 'underline', color: '#0000ff' },
    { _: 'color', value: '#ffffff' },
    { _: 'text_outline', value: '#ff0000', width: 2 },
  ])
})

// Without a width, an edge is 9525 / 12700 = 0.75 pt wide. Letters without filling have to be
// transparent rather than left out, as their edge is still seen.
it.each([
  ['white with an edge that has the usual width', '', 'FFFFFF', '#ffffff', 0.75],
  ['hollow', 'w="12700"', '', '#00000000', 1],
])('draws letters that are %s', (_, width, inside, color, points) => {
  const fill = (value: string) => `<a:solidFill><a:srgbClr val="${value}"/></a:solidFill>`
  const edge = `<a:ln ${width}>${fill('FF0000')}</a:ln>`
  const look = edge + (inside ? fill(inside) : '<a:noFill/>')
  const [paragraph] = paragraphs(`<a:p><a:r><a:rPr>${look}</a:rPr><a:t>a</a:t></a:r></a:p>`)
  expect(nodesOfType(paragraph!, 'text')[0]?.marks?.slice(-2)).toEqual([
    { _: 'color', value: color },
    { _: 'text_outline', value: '#ff0000', width: points },
  ])
})

// The gradient comes from the style of the deck, and its angle is 5400000 / 60000 = 90 degrees. A
// plain colour in the run has to remove it, not just stand beside it.
it('lets the colours of letters run as their file says, until a plain one is named', () => {
  const stop = (at: number, color: string) => `<a:gs pos="${at}"><a:srgbClr val="${color}"/></a:gs>`
  const fill = `<a:gradFill><a:gsLst>${stop(0, 'FF0000')}${stop(100000, '0000FF')}</a:gsLst><a:lin ang="5400000"/></a:gradFill>`
  const plain = '<a:solidFill><a:srgbClr val="00FF00"/></a:solidFill>'
  const [paragraph] = paragraphs(
    `<a:p><a:r><a:t>a</a:t></a:r><a:r><a:rPr>${plain}</a:rPr><a:t>b</a:t></a:r></a:p>`,
    {
      settings: `<p:defaultTextStyle><a:lvl1pPr><a:defRPr>${fill}</a:defRPr></a:lvl1pPr></p:defaultTextStyle>`,
    },
  )
  const gradients = nodesOfType(paragraph!, 'text').map(({ marks }) =>
    marks?.find(({ _ }) => _ === 'text_gradient'),
  )
  expect(gradients).toEqual([
    { _: 'text_gradient', value: '#ff0000 0%,#0000ff 100%', deg: 90 },
    undefined,
  ])
})

/**
 * Language and font stand in different elements of the style, so a reader has to bring both
 * together before it can pick a font by script.
 */
const deckStyle = (language: string) =>
  `<p:defaultTextStyle><a:defPPr><a:defRPr lang="${language}"/></a:defPPr><a:lvl1pPr><a:defRPr><a:ea typeface="+mn-ea"/></a:defRPr></a:lvl1pPr></p:defaultTextStyle>`

// The theme has Times New Roman for Japanese and Verdana for traditional Chinese, so the font
// tells which language was chosen. In the third case it is the run's `altLang`, not its English
// `lang`; in the last one, the deck's Japanese outweighs the run's Chinese.
it.each([
  ['a run', '<a:rPr lang="ja-JP"><a:ea typeface="+mn-ea"/></a:rPr>', ''],
  ['a run for its Latin letters', '<a:rPr lang="ja-JP"><a:latin typeface="+mn-ea"/></a:rPr>', ''],
  [
    'a style below the run, which has the language',
    '<a:rPr lang="en-US" altLang="ja-JP"/>',
    deckStyle('en-US'),
  ],
  // Programs note single words in Japanese text as Chinese.
  ['a style of a Japanese deck', '<a:rPr lang="zh-TW"/>', deckStyle('ja-JP')],
])('takes fonts of the theme that %s names by the language', (_, run, settings) => {
  const theme = `<a:theme><a:themeElements><a:fontScheme><a:minorFont><a:latin typeface="Georgia"/>
    <a:ea typeface=""/><a:font script="Jpan" typeface="Times New Roman"/>
    <a:font script="Hant" typeface="Verdana"/></a:minorFont></a:fontScheme>
    </a:themeElements></a:theme>`
  const [found] = paragraphs(`<a:p><a:r>${run}<a:t>a</a:t></a:r></a:p>`, {
    settings,
    parts: {
      'ppt/slideMasters/_rels/slideMaster1.xml.rels':
        '<Relationships><Relationship Id="t" Type="x/theme" Target="/ppt/theme.xml"/></Relationships>',
      'ppt/theme.xml': theme,
    },
  })
  const font = found?.content?.[0]?.marks?.find(({ _ }) => _ === 'font_family')
  expect(font?.eastAsia).toBe('Times New Roman')
})

// These signs have the same codes in Latin and Chinese text, so only the language can tell which
// font they need. An apostrophe between two Latin letters is excepted even in a Chinese run.
it('has Chinese quotes, dashes and dots in the font of Chinese letters, and English words in their own', () => {
  const hintOf = (language: string, text: string) => {
    const [found] = paragraphs(line('>', text, `lang="${language}"`))
    return found?.content?.[0]?.marks?.find(({ _ }) => _ === 'font_family')?.hint
  }
  expect(hintOf('zh-CN', '“今天”……')).toBe('eastAsia')
  expect(hintOf('en-US', '“今天”……')).toBeUndefined()
  expect(hintOf('zh-CN', 'don’t')).toBeUndefined()
})

// The nearest setting counts: a paragraph that allows hanging points overrides a style that
// forbids it. The attribute is written only where it is true.
it('keeps points within their lines where the text or its style forbids them to hang', () => {
  const style = '<p:defaultTextStyle><a:lvl1pPr hangingPunct="0"/></p:defaultTextStyle>'
  const isInside = (properties: string, settings = '') =>
    paragraphs(line(properties, '好。'), { settings })[0]?.attrs?.keepsPointsInside
  expect(isInside('hangingPunct="0">')).toBe(true)
  expect(isInside('>', style)).toBe(true)
  expect(isInside('hangingPunct="1">', style)).toBeUndefined()
})

// Insets of 9.6 px at either side and two letters of 24 px leave 132.8 of the 200 px, which is
// 99.6 pt; the spacing stays just below that. The last letter gets none, as space is added behind
// a letter and would go beyond the edge. Plain justifying leaves a short line alone.
itInTestFonts('spreads a short line up to the edge of its box where the text asks for that', () => {
  const text = (align: string) =>
    `<a:p><a:pPr algn="${align}"/><a:r><a:rPr lang="ja-JP"/><a:t>氏名</a:t></a:r></a:p>`
  const { objects } = convertDeck({
    slides: ['dist', 'just'].map(align => shape(place(0, 0, 200, 40), text(align))),
  })
  const spacings = [0, 1].map(slide =>
    nodesOfType(objects(slide)[0]!, 'text').map(
      ({ marks }) => marks?.find(({ _ }) => _ === 'letter_spacing')?.value ?? 0,
    ),
  )
  // 200 px without the box's own room and the letters themselves
  expect(spacings).toEqual([[expect.closeTo(98.9, 0), 0], [0]])
})

// Seven letters on top of each other need far more than 50 px, so in the low shape they stay a
// line of editable text. The tall one has room for them and gets a picture.
it('lets letters that stand on each other lie where their shape has no height for that', () => {
  const standing = (width: number, height: number) =>
    shape(place(0, 0, width, height), 'letters').replace(
      '<a:bodyPr/>',
      '<a:bodyPr vert="wordArtVert" wrap="none"/>',
    )
  const { objects } = convertDeck({ slides: [standing(400, 50), standing(50, 400)] })
  expect([0, 1].map(slide => objects(slide).map(({ type }) => type))).toEqual([
    ['text_box'],
    ['image_box'],
  ])
})

itInTestFonts(
  'shows all of a column that is longer than its shape and may not be broken',
  async () => {
    const { objects, images } = convertDeck({
      slides: [
        shape(place(0, 0, 50, 60), '도토리나무').replace(
          '<a:bodyPr/>',
          '<a:bodyPr vert="eaVert" wrap="none" tIns="0" bIns="0"/>',
        ),
      ],
    })
    const { content, attrs } = objects(0)[0]!
    const picture = attrs?.transform as Record<'top' | 'height', number>
    // Five letters of 24 px, from the top of the shape on
    expect(picture.top + picture.height).toBeGreaterThan(120)
    const image = new Image()
    image.src = (await images.urlOf(content![0]!.attrs!.file_id as string))!
    await image.decode()
    const context = new OffscreenCanvas(image.width, image.height).getContext('2d')!
    context.drawImage(image, 0, 0)
    // This strip reaches from 100 to 120 px on the slide, well below the shape's foot at 60, where
    // the fifth letter stands. Pixels without ink are all zero, so a single other byte proves that
    // the letter was not cut off.
    const { data } = context.getImageData(0, 100 - picture.top, image.width, 20)
    expect(data.some(byte => byte > 0)).toBe(true)
  },
)

// The turned box has the shape's sides swapped, 40 by 100, and begins at its upper right corner. A
// turn by 90 degrees about that point lays it over the shape again. The shape itself keeps its
// fill but loses the text, which would else be seen twice.
it('turns text apart from its shape, and sets East Asian columns as a picture', async () => {
  const turned = (vert: string) =>
    shape(
      `${place(0, 0, 100, 40)}<a:solidFill><a:srgbClr val="FF0000"/></a:solidFill>`,
      '<b> &',
    ).replace(
      '<a:bodyPr/>',
      `<a:bodyPr vert="${vert}" lIns="9525" tIns="19050" rIns="28575" bIns="38100"/>`,
    )
  const text = '<a:p><a:r><a:t>&lt;b&gt;</a:t></a:r></a:p>'
  const { objects, images } = convertDeck({
    slides: ['vert', 'eaVert', 'wordArtVert'].map(vert => turned(vert).replace('<b> &', text)),
  })
  expect(objects(0)).toMatchObject([
    { type: 'shape_box' },
    {
      type: 'text_box',
      attrs: { transform: { left: 100, top: 0, width: 40, height: 100, deg: 90 } },
    },
  ])
  expect(textOf(objects(0)[0]!)).toBe('')
  // The picture is a data URL, so what follows the comma is the SVG in base64.
  const drawn = async (slide: number) => {
    const name = objects(slide)[1]?.content?.[0]?.attrs?.file_id as string
    return atob((await images.urlOf(name))!.split(',')[1]!)
  }
  // Letters that stand on each other read from left to right.
  expect(await drawn(2)).toContain('vertical-lr')
  const svg = await drawn(1)
  // The letters `<b>` have to be escaped in the SVG: taken as a tag, they would vanish or leave
  // the picture unreadable.
  expect(svg).toContain('&lt;b>')
  const parsed = new DOMParser().parseFromString(svg, 'image/svg+xml')
  expect(parsed.querySelector('parsererror')).toBeNull()
})

// Without any style, markers go to the engine, and the second level is moved by 18 px. As soon as
// a style describes the level without naming an indent, there is no room before the words, so the
// marker is written into the text and has no list.
it('keeps markers apart from their words where nothing says anything of indents', () => {
  const marked = ['', 'lvl="1"'].map(level => line(`${level}><a:buChar char="•"/>`)).join('')
  const places = (deck = {}) =>
    paragraphs(marked, deck).map(({ attrs }) => [attrs?.indentFirst, Boolean(attrs?.listId)])
  expect(places()).toEqual([
    [0, true],
    [18, true],
  ])
  const settings = '<p:defaultTextStyle><a:lvl1pPr algn="l"/></p:defaultTextStyle>'
  expect(places({ settings })[0]).toEqual([0, false])
})

// At 18 pt the closest spacing around a stop is -0.08 * 18 = -1.44 pt, and the file asks for
// -2.45. The letter before a stop is widened together with it, as space is added behind each
// letter. The emoji shows that a letter of two code units isn't torn apart.
it('keeps stops clear of the digits around them where others are set closer than the stand-in has room for', () => {
  const look = '<a:rPr sz="1800" spc="-245"><a:latin typeface="Trebuchet MS"/></a:rPr>'
  const [found] = paragraphs(`<a:p><a:r>${look}<a:t>12.4😀.</a:t></a:r></a:p>`)
  const texts = nodesOfType(found!, 'text').map(node => [node.text, markOf(node, 'letter_spacing')])
  expect(texts).toEqual([
    ['1', -2.45],
    ['2.', -1.44],
    ['4', -2.45],
    ['😀.', -1.44],
  ])
})

// Four letters at -0.9 pt should make the Arabic word 3.6 pt shorter. That is about 5 % of its
// width, so 40 pt become 38 and the spacing is dropped. Thai letters aren't joined and keep their
// spacing.
it('draws joined letters smaller that should be closer, as browsers never move them', () => {
  const looks = ['سلام', 'สวัสดี'].map(word => {
    const [found] = paragraphs(line('>', word, 'sz="4000" spc="-90"'))
    const [text] = nodesOfType(found!, 'text')
    return [markOf(text, 'font_size'), markOf(text, 'letter_spacing')]
  })
  expect(looks).toEqual([
    [38, undefined],
    [40, -0.9],
  ])
})

// Forty dots would take 640 px. Of the nearly 17 that fit into 270 px, the heading and the number
// use up a few, hence the bounds of 8 and 14. Where the heading alone is longer than the line,
// fewer dots couldn't bring it into one line, so all stay.
it.each([
  ['to as many as the line has room for', 'Injection ', 'one line'],
  ['to none where the text itself is longer than a line', 'Injection '.repeat(8), 'all'],
])('shortens the dots of a contents line %s', (_, heading, kept) => {
  const tabs = '<a:tabLst><a:tab pos="952500" algn="r"/><a:tab pos="1047750" algn="l"/></a:tabLst>'
  const dots = '…'.repeat(40)
  const [found] = paragraphs(line(`>${tabs}`, `\tA1\t${heading}${dots} 7`, 'sz="1200"'))
  const text = textOf(found!)
  expect(text).toMatch(/^A1Injection .*… 7$/)
  const count = text.split('…').length - 1
  // An ellipsis is as wide as its font is high, 16 px, and 270 px are left behind the second tab.
  if (kept === 'all') expect(count).toBe(40)
  else {
    expect(count).toBeGreaterThan(8)
    expect(count).toBeLessThan(14)
  }
})

// Two lines hold 170 dots, and the last three would stand alone in a third. Only about that many
// may go, hence the bound of 165.
it('leaves out the last few dots that would have a line of their own', () => {
  // Each is 4.4 px wide, so 85 fill a line.
  const [found] = paragraphs(line('>', `${'.'.repeat(173)} `, 'sz="1200"'))
  expect(textOf(found!).length).toBeLessThan(173)
  expect(textOf(found!).length).toBeGreaterThan(165)
})

// 300 dots are about 1320 px, more than three lines. The rest in the last line is no small
// overhang, so the space for an answer keeps its length.
it('keeps dots that are there to be written on, however many lines they fill', () => {
  const dots = '.'.repeat(300)
  const [found] = paragraphs(line('>', `The answer is ${dots}`, 'sz="1200"'))
  expect(textOf(found!)).toBe(`The answer is ${dots}`)
})

// The map of the master says which theme colour stands for text. Swapped, the letters are white
// and need a mark; in the usual order they have none, with or without a style for the deck.
it.each([
  ['none', ''],
  ['an empty one', '<p:defaultTextStyle/>'],
])('writes in the colour of the page’s texts where the deck’s usual look is %s', (_, settings) => {
  const colorOf = (map: string) => {
    const master = `<p:sldMaster><p:cSld><p:spTree/></p:cSld><p:clrMap ${map}/></p:sldMaster>`
    const [paragraph] = paragraphs(line('>'), { settings, master })
    return markOf(nodesOfType(paragraph!, 'text')[0], 'color')
  }
  expect(colorOf('tx1="lt1" bg1="dk1"')).toBe('#ffffff')
  expect(colorOf('tx1="dk1" bg1="lt1"')).toBeUndefined()
})

// Joined letters can't be moved apart, so Arabic gets its stretch at the spaces, up to the end of
// the last line, too. Thai letters stand alone and can be spread.
it('stretches full lines of Thai between all letters, and joined letters at their spaces', () => {
  const [thai, arabic] = paragraphs(line('algn="thaiDist">', 'ไทย') + line('algn="dist">', 'شعر'))
  expect(thai?.attrs).toMatchObject({ textAlign: 'justify', spreadsLetters: true })
  expect(arabic?.attrs).toMatchObject({ textAlign: 'justify', stretchesEnd: true })
})
