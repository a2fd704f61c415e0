/*
 * Converts small decks whose diagrams come as data and colours without a stored drawing, and
 * checks where the resulting shapes stand and how they look. A helper builds the XML from short
 * strings, runs the whole conversion and reduces each object to its edges, fill, inset and letter
 * size. Most expectations are exact numbers that follow from the frame of 600 x 300 px, so another
 * frame size would change them. The order of the shapes matters too, as tests pick them by
 * position.
 */
import { expect, it } from 'vitest'
import { markedSize } from '../../fonts/size-mark.ts'
import { convertDeck, nodesOfType, place, textOf } from '../../pptx/testing/convert-deck.ts'

/**
 * The id doubles as the words, so that tests can find a shape by the name used in the links. It
 * can't hold a space, since the lists of texts are split there.
 */
const point = (id: string) =>
  `<dgm:pt modelId="${id}"><dgm:t><a:p><a:r><a:t>${id}</a:t></a:r></a:p></dgm:t></dgm:pt>`

/**
 * What tests compare of one converted object. Edges are px on the slide, which equal px in the
 * diagram because its frame starts at 0, 0.
 */
interface Shown {
  readonly text: string
  readonly left: number
  readonly top: number
  readonly right: number
  readonly bottom: number
  readonly fill: Record<string, unknown> | undefined
  /** px between its side and its text */
  readonly inset: number | undefined
  /** pt of its first letters */
  readonly size: number | undefined
}

/** The shapes of a diagram of 600 x 300 px that the file doesn't store; `links` are "from > to". */
function shapesOf(layout: string, texts: string, links: string, more = '', colors = ''): Shown[] {
  // The layout is given as "name category", such as "process1 process".
  const [name, category] = layout.split(' ')
  const root = `<dgm:pt modelId="root" type="doc"><dgm:prSet loTypeId="urn:layout/${name}#2" loCatId="${category}"/></dgm:pt>`
  // The position in the list becomes the order among siblings, so the links decide which text
  // comes first, not the order in which the points are written.
  const connections = links.split(', ').map((link, at) => {
    const [from, to] = link.split(' > ')
    return `<dgm:cxn srcId="${from}" destId="${to}" srcOrd="${at}"/>`
  })
  // The helper writes a:xfrm, but a graphic frame has its place in p:xfrm.
  const frame = place(0, 0, 600, 300).replaceAll('a:xfrm', 'p:xfrm')
  const { objects } = convertDeck({
    slides: [
      `<p:graphicFrame>${frame}<a:graphic><a:graphicData><dgm:relIds r:dm="data" r:cs="colors"/></a:graphicData></a:graphic></p:graphicFrame>`,
    ],
    links: {
      data: ['diagramData', '../diagrams/data1.xml'],
      colors: ['diagramColors', '../diagrams/colors1.xml'],
    },
    parts: {
      'ppt/diagrams/data1.xml': `<dgm:dataModel><dgm:ptLst>${root}${texts.split(' ').filter(Boolean).map(point).join('')}${more}</dgm:ptLst>
        <dgm:cxnLst>${connections.join('')}</dgm:cxnLst></dgm:dataModel>`,
      'ppt/diagrams/colors1.xml': `<dgm:colorsDef>${colors}</dgm:colorsDef>`,
    },
  })
  return objects().map(object => {
    const { left, top, width, height } = object.attrs!.transform as Record<string, number>
    const [shape] = nodesOfType(object, 'shape')
    const [block] = nodesOfType(object, 'shape_text_block')
    return {
      text: nodesOfType(object, 'text').length ? textOf(object) : '',
      left: left!,
      top: top!,
      right: left! + width!,
      bottom: top! + height!,
      fill: shape?.attrs?.fill_config as Shown['fill'],
      inset: (block?.attrs?.padding as { left: number } | undefined)?.left,
      size: markedSize(nodesOfType(object, 'text')[0]?.marks),
    }
  })
}

/**
 * Leaves out arrows, empty circles and other shapes without words, so that positions in the result
 * count texts only.
 */
const withText = (shapes: readonly Shown[]) => shapes.filter(({ text }) => text)
const middle = ({ left, right }: Shown) => Math.round((left + right) / 2)

it('puts what belongs to a text in a level below it', () => {
  // The points are listed in reverse below, so the expected order can only come from these links.
  const links = 'root > boss, boss > left, boss > right, right > last'
  const boxes = withText(shapesOf('orgChart1 hierarchy', 'last right left boss', links))
  expect(boxes.map(({ text }) => text)).toEqual(['boss', 'left', 'right', 'last'])
  const [boss, left, right, last] = boxes
  // Two branches get 300 px each, with middles at 150 and 450. The boss stands over the middle of
  // both, and the last one right below its own parent.
  expect(boxes.map(middle)).toEqual([300, 150, 450, 450])
  expect(boss!.bottom).toBeLessThan(left!.top)
  expect(left!.top).toBe(right!.top)
  expect(right!.bottom).toBeLessThan(last!.top)
  expect(last!.bottom).toBeLessThanOrEqual(300)
})

it('puts arrows between steps', () => {
  const shapes = shapesOf('process1 process', 'one two', 'root > one, root > two')
  // The arrow has no words, and there is none after the last step.
  expect(shapes.map(({ text }) => text)).toEqual(['one', '', 'two'])
  const [one, arrow, two] = shapes
  expect(one!.right).toBeLessThan(arrow!.left)
  expect(arrow!.right).toBeLessThan(two!.left)
  expect(one!.top).toBe(two!.top)
})

it('puts headings beside their sheets, on the side and as wide as their author chose', () => {
  const links = 'root > head, head > item'
  const look = (change: string) =>
    `<dgm:pt modelId="look" type="pres"><dgm:prSet presAssocID="head" presStyleLbl="node1" ${change}/></dgm:pt>`
  const [head, item] = withText(shapesOf('vList5 list', 'head item', links))
  // The heading takes 36% of 600 px, which is 216, and its sheet the other 384.
  expect([head!.left, head!.right, item!.left, item!.right]).toEqual([0, 216, 216, 600])
  // Both values are in thousandths of a percent: half of 216 px is 108, and a shift by a full
  // width puts the heading on the other side of its sheet.
  const changed = look('custScaleX="50000" custLinFactNeighborX="100000"')
  const [moved, beside] = withText(shapesOf('vList5 list', 'head item', links, changed))
  expect(moved!.right - moved!.left).toBe(108)
  expect(moved!.left).toBe(beside!.right)
})

it('leaves long words of headings nearly all of their shape', () => {
  // A single word of 20 letters can't be broken, so its size depends on the width that the insets
  // leave.
  const word = 'Internationalization'
  const links = `root > ${word}, ${word} > item`
  const [head] = withText(shapesOf('vList5 list', `${word} item`, links))
  expect(head!.inset).toBeLessThan(8)
})

it("paints shapes in the diagram's own colours", () => {
  const colors = `<dgm:styleLbl name="node1"><dgm:fillClrLst meth="repeat"><a:srgbClr val="112233"/><a:srgbClr val="445566"/></dgm:fillClrLst></dgm:styleLbl>`
  const links = 'root > one, root > two, root > three'
  const shapes = shapesOf('default list', 'one two three', links, '', colors)
  const fills = shapes.map(({ fill }) => fill?.fill)
  // With two colours to repeat, the third shape starts over with the first.
  expect(fills).toEqual(['#112233', '#445566', '#112233'])
})

it('goes through the hues between two colours, past shapes that their author painted', () => {
  const colors = `<dgm:styleLbl name="node1"><dgm:fillClrLst meth="cycle"><a:srgbClr val="FF0000"/><a:srgbClr val="0000FF"/></dgm:fillClrLst></dgm:styleLbl>`
  const painted = `<dgm:pt modelId="four"><dgm:prSet><dgm:style><a:fillRef idx="1"><a:srgbClr val="112233"/></a:fillRef></dgm:style></dgm:prSet><dgm:t><a:p><a:r><a:t>four</a:t></a:r></a:p></dgm:t></dgm:pt>`
  const fillsOf = (links: string) =>
    shapesOf('default list', 'one two three', links, painted, colors).map(({ fill }) => fill?.fill)
  // The second of three shapes is halfway: between red at hue 0 and blue at 240 lies 120, a full
  // green. Mixing the RGB values would give a dull purple.
  expect(fillsOf('root > one, root > two, root > three')).toEqual(['#ff0000', '#00ff00', '#0000ff'])
  // The author's own fill replaces only the colour of that one shape; its neighbours still get
  // both ends of the range.
  expect(fillsOf('root > one, root > four, root > three')).toEqual([
    '#ff0000',
    '#112233',
    '#0000ff',
  ])
})

it('takes the colours of the shape with the words, whatever stands before it', () => {
  const look = (id: string, label: string) =>
    `<dgm:pt modelId="${id}" type="pres"><dgm:prSet presAssocID="one" presStyleLbl="${label}"/></dgm:pt>`
  // Three shapes belong to the same text, in this order, and each label has a colour of its own.
  const shapes = ['alignImgPlace1', 'bgShp', 'node1'].map((label, at) => look(`look${at}`, label))
  const paint = (label: string, color: string) =>
    `<dgm:styleLbl name="${label}"><dgm:fillClrLst><a:srgbClr val="${color}"/></dgm:fillClrLst></dgm:styleLbl>`
  const colors =
    paint('alignImgPlace1', 'eeeeee') + paint('bgShp', '445566') + paint('node1', '112233')
  const fillWith = (more: string) =>
    shapesOf('StepDownProcess process', 'one', 'root > one', shapes.join('') + more, colors)[0]!
      .fill?.fill
  // Without a link that says which shape holds the words, the placeholder for a picture is passed
  // over and the next shape counts.
  expect(fillWith('')).toBe('#445566')
  // This is inserted among the points, so it has to close their list, add the connection and open
  // a list again for the closing tag that follows.
  const shown =
    '</dgm:ptLst><dgm:cxnLst><dgm:cxn type="presOf" srcId="one" destId="look2"/></dgm:cxnLst><dgm:ptLst>'
  expect(fillWith(shown)).toBe('#112233')
})

it('draws letters smaller than their author did where these would run out of their shape', () => {
  const long = `<dgm:pt modelId="long"><dgm:t><a:p><a:r><a:rPr sz="2600"/><a:t>${'Many words in a row. '.repeat(8)}</a:t></a:r></a:p></dgm:t></dgm:pt>`
  // Keeps the size of 26 pt and swaps only the words: the pattern runs up to the last space before
  // the closing tag.
  const short = long.replaceAll('long', 'short').replace(/Many.*? (?=<)/, 'Few')
  const other = short.replaceAll('short', 'other').replace('2600', '3000')
  const links = 'root > long, root > short, root > other'
  const [first, ...rest] = withText(shapesOf('default list', '', links, long + short + other))
  expect(first!.size).toBeLessThan(20)
  expect(first!.size).toBeGreaterThan(8)
  // Those that had one size still have.
  expect(rest.map(({ size }) => size)).toEqual([first!.size, 30])
})

it('gives words that their author turned the height of their shape', () => {
  const links = Array.from({ length: 12 }, (_, at) => `root > p${at}`).join(', ')
  const sizeWith = (body: string) => {
    const points = Array.from({ length: 12 }, (_, at) => point(`p${at}`)).join('')
    // Puts the body properties ahead of the paragraph, and makes each word longer, such as
    // "Standardp0", so that it hardly fits across a box when twelve of them share 600 px.
    const written = points
      .replaceAll('<dgm:t>', `<dgm:t>${body}`)
      .replaceAll('<a:t>', '<a:t>Standard')
    return withText(shapesOf('hierarchy4 hierarchy', '', links, written))[0]!.size!
  }
  expect(sizeWith('<a:bodyPr vert="vert270"/>')).toBeGreaterThan(2 * sizeWith('<a:bodyPr/>'))
})

it('cuts a triangle in slices, which may stand on its point', () => {
  const links = 'root > a, root > b, root > c'
  const slices = (layout: string) => shapesOf(`${layout} pyramid`, 'a b c', links)
  // The slices come first and their words follow as shapes of their own, so the first three are
  // the slices.
  const widths = (shapes: readonly Shown[]) => shapes.slice(0, 3).map(one => one.right - one.left)
  // Each slice is 600 / 3 = 200 px wider at its lower end than the one above it.
  expect(widths(slices('pyramid1'))).toEqual([200, 400, 600])
  expect(widths(slices('pyramid3'))).toEqual([600, 400, 200])
  const words = withText(slices('pyramid1'))
  // Slices are 100 px high, so the quotient is the number of the slice in which a text begins.
  expect(words.map(({ text, top }) => [text, Math.floor(top / 100)])).toEqual([
    ['a', 0],
    ['b', 1],
    ['c', 2],
  ])
})

it('has circles share their middle, with their words outside of it', () => {
  const shapes = shapesOf('venn1 relationship', 'a b c', 'root > a, root > b, root > c')
  const [first, second, third] = shapes
  // The second circle is on the right and the third on the left, yet they overlap; the next check
  // has the first overlap the second from above.
  expect(second!.left).toBeLessThan(third!.right)
  expect(second!.top).toBeLessThan(first!.bottom)
  const [a, b, c] = withText(shapes)
  expect(a!.bottom).toBeLessThan(second!.top + 10)
  expect(b!.left).toBeGreaterThan(third!.right)
  expect(c!.right).toBeLessThan(second!.left)
})

it('puts what belongs to a heading in circles around it', () => {
  const links = 'root > hub, hub > a, hub > b, hub > c, hub > d'
  const [hub, a, b, c, d] = withText(shapesOf('radial1 relationship', 'hub a b c d', links))
  // The circles go clockwise from the top, so the first and the third share the hub's middle.
  expect([hub, a, c].map(one => middle(one!))).toEqual([300, 300, 300])
  expect(a!.bottom).toBeLessThan(hub!.top)
  expect(b!.left).toBeGreaterThan(hub!.right)
  expect(c!.top).toBeGreaterThan(hub!.bottom)
  expect(d!.right).toBeLessThan(hub!.left)
})

it('breaks no word of what stands below headings side by side', () => {
  const links = 'root > Pros, root > Cons, Pros > Inexpensiveness, Cons > Loud'
  const [item] = withText(shapesOf('hList1 list', 'Pros Cons Inexpensiveness Loud', links))
  // 15 letters of half their size and a mark have 280 px.
  expect(item!.size).toBeLessThan(28)
})

it('puts tiles around a heading where their author moved them', () => {
  const look = (id: number, change: string) =>
    `<dgm:pt modelId="look${id}" type="pres"><dgm:prSet presAssocID="root" presName="tile${id}" presStyleLbl="node1" ${change}/></dgm:pt>`
  const links = 'root > head, head > a, head > b, head > c, head > d'
  const moved = look(1, 'custScaleX="50000" custLinFactNeighborX="25000"')
  const [a, b, , d, head] = withText(shapesOf('matrix1 matrix', 'head a b c d', links, moved))
  // The tile was 0 to 300. Half as wide around its middle it is 75 to 225, and a shift by 25% of
  // the original 300 px makes that 150 to 300.
  expect([a!.left, a!.right]).toEqual([150, 300])
  expect([b!.left, b!.top, d!.right, d!.bottom]).toEqual([300, 0, 600, 300])
  expect([head!.text, middle(head!)]).toEqual(['head', 300])
  // It covers none of their letters.
  expect([b!.bottom, d!.top]).toEqual([112.5, 187.5])
})

it('shows no more of hundreds of texts than can be read', () => {
  // Each text has more than 108 letters and no space, as a space would split it into two points.
  const ids = Array.from({ length: 300 }, (_, at) => `${'a-long-text-'.repeat(9)}${at}`)
  const links = ids.map(id => `root > ${id}`).join(', ')
  const shown = withText(shapesOf('process1 process', ids.join(' '), links))
  expect(shown.length).toBeGreaterThan(20)
  expect(shown.length).toBeLessThanOrEqual(50)
})

it('shows texts in blocks where it knows nothing of their layout, whatever that is called', () => {
  // Every plain object inherits a property called "constructor", so looking up this category in
  // one without care would find a function instead of nothing.
  const shapes = shapesOf('mine constructor', 'one two', 'root > one, root > two')
  expect(withText(shapes).map(({ text }) => text)).toEqual(['one', 'two'])
})

it('shows one diagram in no more than a few sizes, and in each as often as a slide has it', () => {
  const frame = (width: number) =>
    `<p:graphicFrame>${place(0, 0, width, 300).replaceAll('a:xfrm', 'p:xfrm')}<a:graphic><a:graphicData><dgm:relIds r:dm="data"/></a:graphicData></a:graphic></p:graphicFrame>`
  const shownIn = (widths: readonly number[]) => {
    const { objects } = convertDeck({
      slides: [widths.map(frame).join('')],
      links: { data: ['diagramData', '../diagrams/data1.xml'] },
      parts: {
        'ppt/diagrams/data1.xml': `<dgm:dataModel><dgm:ptLst>${point('one')}</dgm:ptLst></dgm:dataModel>`,
      },
    })
    return objects().length
  }
  // Five frames of one size all appear, so the limit isn't on frames. Of five different widths
  // only three are drawn.
  expect(shownIn([500, 500, 500, 500, 500])).toBe(5)
  expect(shownIn([500, 510, 520, 530, 540])).toBe(3)
})
