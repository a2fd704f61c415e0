/*
 * Converts bodies of small linked text boxes and checks which part of the text each one ends up
 * with. Helpers build the drawing XML; textsOf converts a body and reads its shapes back in
 * document order. One word fills a line of these narrow boxes, so their heights alone decide where
 * a text breaks. In the expected strings, "|" stands where a paragraph ends. The later tests read
 * list starts instead of words.
 */
import { expect, it } from 'vitest'
import type { NodeJson } from '../../document-json.ts'
import { convertBody, p, rootPart, textOf } from '../testing/convert-body.ts'

/** 96 px wide */
const box = (height: number, text: string, fill = '') =>
  `<w:p><w:r><w:drawing><wp:inline><wp:extent cx="914400" cy="${height * 9525}"/><a:graphic><a:graphicData><wps:wsp><wps:spPr><a:xfrm><a:off x="0" y="0"/><a:ext cx="914400" cy="${height * 9525}"/></a:xfrm><a:prstGeom prst="rect"/>${fill}</wps:spPr>${text}<wps:bodyPr/></wps:wsp></a:graphicData></a:graphic></wp:inline></w:drawing></w:r></w:p>`
const first = (height: number, text: string) =>
  box(height, `<wps:txbx id="3"><w:txbxContent>${text}</w:txbxContent></wps:txbx>`)
/**
 * It has no text of its own. The shared id ties it to the first box, and `seq` gives its turn in
 * the chain, wherever it stands in the body.
 */
const follower = (height: number, seq: number, fill = '') =>
  box(height, `<wps:linkedTxbx id="3" seq="${seq}"/>`, fill)

/**
 * Doesn't look inside a shape that it has found.
 */
const shapesIn = (node: NodeJson): NodeJson[] =>
  node.type === 'shape' ? [node] : (node.content ?? []).flatMap(shapesIn)
type Lists = Record<string, { readonly configs: readonly { readonly start: number }[] }>
const textsOf = (body: string) =>
  shapesIn(rootPart(convertBody(body), 'edit_area')).map(shape => textOf(shape.content!))

it('goes on with a text in the next box', () => {
  // Each word takes a line.
  const words = ['important', 'necessary', 'something', 'different']
  const text = p(words.join(' '))
  const [one, two, three] = textsOf(first(30, text) + follower(45, 1) + follower(20, 2))
  expect(one).toBe('important |')
  expect(two).toBe('necessary something |')
  // The last box goes on nowhere, so it takes all that is left without being measured, even at 20
  // px.
  expect(three).toBe('different|')
  // What no box is left for stays in the last one.
  expect(textsOf(first(30, text))).toEqual([`${words.join(' ')}|`])
  // An empty rest is passed on, too: the follower then gets one empty paragraph, as a box can't be
  // without any.
  expect(textsOf(first(300, text) + follower(45, 1))).toEqual([`${words.join(' ')}|`, '|'])
})

it('counts the space above a text as room that it takes', () => {
  // 300 twips are 20 px, which leaves 30 of the 50 px: one line, as in the test above. Without the
  // space, two words would fit.
  const spaced = p('important necessary different', '<w:spacing w:before="300"/>')
  expect(textsOf(first(50, spaced) + follower(50, 1))).toEqual([
    'important |',
    'necessary different|',
  ])
})

it('goes on with a text in boxes that stand before its own', () => {
  const text = p('important necessary different')
  const texts = textsOf(follower(30, 2) + follower(30, 1) + first(30, text))
  expect(texts).toEqual(['different|', 'necessary |', 'important |'])
  // Here the first follower waits, empty, until the text is read, while the second finds its part
  // kept under its name.
  const mixed = textsOf(follower(30, 1) + first(30, text) + follower(30, 2))
  expect(mixed).toEqual(['necessary |', 'important |', 'different|'])
})

it('gives the rest of a text to one box, not to its copies', () => {
  // Whichever copy is read first uses up the rest, so the second finds none and stays empty.
  const boxes = first(30, p('important necessary')) + follower(30, 1) + follower(30, 1)
  expect(textsOf(boxes)).toEqual(['important |', 'necessary|', '|'])
})

it('leaves no text to a box in a group', () => {
  const text = p('important necessary')
  const whole = 'important necessary|'
  // `$&` is the matched box itself, which so becomes a member of the group.
  const group = follower(30, 1).replace(/<wps:wsp>.*<\/wps:wsp>/, '<wpg:wgp>$&</wpg:wgp>')
  expect(textsOf(first(30, text) + group)[0]).toBe(whole)
  // The same part of a text twice
  const both = first(30, text) + follower(30, 1)
  // The first pair has used up its rest before the second begins, so the same id doesn't mix them.
  expect(textsOf(both + both).join('')).toBe('important |necessary|'.repeat(2))
})

it('goes on with a text in a box that is filled with a picture', () => {
  // Positions are thousandths of a percent: 100,000 is the end of the blend.
  const stop = (at: number, color: string) => `<a:gs pos="${at}"><a:srgbClr val="${color}"/></a:gs>`
  const blend = `<a:gradFill><a:gsLst>${stop(0, 'FF0000')}${stop(100_000, '0000FF')}</a:gsLst><a:lin ang="0"/></a:gradFill>`
  const texts = textsOf(first(30, p('important necessary')) + follower(30, 1, blend))
  expect(texts).toEqual(['important |', 'necessary|'])
})

it('counts on in the next box', () => {
  const item = (text: string) => p(text, '<w:numPr><w:numId w:val="1"/></w:numPr>')
  const numbering = `<w:abstractNum w:abstractNumId="0"><w:lvl w:ilvl="0"><w:start w:val="1"/><w:numFmt w:val="decimal"/><w:lvlText w:val="%1."/></w:lvl></w:abstractNum><w:num w:numId="1"><w:abstractNumId w:val="0"/></w:num>`
  const body = first(45, ['one', 'two', 'three'].map(item).join('')) + follower(90, 1)
  const boxes = shapesIn(rootPart(convertBody(body, { numbering }), 'edit_area'))
  // For each box, the number of its paragraphs and the number at which its list starts.
  const lists = boxes.map(({ content }) => {
    const [box] = content!
    const { listId } = box!.content![0]!.attrs!
    return [box!.content!.length, (box!.attrs!.listMap as Lists)[String(listId)]?.configs[0]?.start]
  })
  expect(lists).toEqual([
    [2, 1],
    [1, 3],
  ])
})

it('begins deeper levels anew below the next item, and has the numbers above them go on', () => {
  const item = (level: number) =>
    p('x', `<w:numPr><w:ilvl w:val="${level}"/><w:numId w:val="1"/></w:numPr>`)
  const level = (ilvl: number, text: string) =>
    `<w:lvl w:ilvl="${ilvl}"><w:start w:val="1"/><w:numFmt w:val="decimal"/><w:lvlText w:val="${text}"/></w:lvl>`
  // The lower level shows the number of the upper one, so a box that begins with 1.3 needs the
  // right start for both.
  const numbering = `<w:abstractNum w:abstractNumId="0">${level(0, '%1')}${level(1, '%1.%2')}</w:abstractNum><w:num w:numId="1"><w:abstractNumId w:val="0"/></w:num>`
  // 1, 1.1 and 1.2 in the first box, 1.3, 2, 2.1 and 3 in the second one
  const body = first(65, [0, 1, 1, 1, 0, 1, 0].map(item).join('')) + follower(200, 1)
  const [, box] = shapesIn(rootPart(convertBody(body, { numbering }), 'edit_area'))
  const { attrs, content } = box!.content![0]!
  const starts = content!.map(one => {
    const { configs } = (attrs!.listMap as Lists)[String(one.attrs!.listId)]!
    return configs.slice(0, 2).map(({ start }) => start)
  })
  // 1.3 needs a list of its own, with 1 above and 3 below. The items from 2 on share starts of 2
  // and 1, from which 2, 2.1 and 3 follow by counting.
  expect(starts).toEqual([
    [1, 3],
    [2, 1],
    [2, 1],
    [2, 1],
  ])
})

it('finds the next box in older drawings by its name', () => {
  const old = (name: string, next: string, text: string) =>
    `<w:p><w:r><w:pict><v:rect id="${name}" style="width:96px;height:30px"><v:textbox style="mso-next-textbox:#${next}"><w:txbxContent>${text}</w:txbxContent></v:textbox></v:rect></w:pict></w:r></w:p>`
  const text = p('important necessary')
  expect(textsOf(old('a', 'b', text) + old('b', 'c', p('')))).toEqual(['important |', 'necessary|'])
  // No box bears the name "b" here, so the text stays whole.
  expect(textsOf(old('a', 'b', text))).toEqual(['important necessary|'])
  expect(textsOf(old('b', 'c', p('')) + old('a', 'b', text))).toEqual(['necessary|', 'important |'])
  // Boxes that stand alone name themselves, and copies of them have the same names.
  const alone = old('a', 'a', text)
  // A box whose next name is its own goes on nowhere, so the second copy isn't taken for the next
  // box of the first.
  expect(textsOf(alone + alone)).toEqual(['important necessary|', 'important necessary|'])
})
