/*
 * Checks where the texts of a diagram end up when the file holds only its data and no shapes for
 * it. The helper writes the points and connections as XML, sends a one-slide deck through the
 * whole converter and returns the boxes with text as edges in px. The tests then compare order,
 * middles and edges, mostly as relations, so that sizes and gaps may change without breaking them.
 * The last test builds its own data, because it looks at the fill of a shape instead of its place.
 */
import { expect, it } from 'vitest'
import { convertDeck, nodesOfType, place, textOf } from '../pptx/testing/convert-deck.ts'

const point = (id: string) =>
  `<dgm:pt modelId="${id}"><dgm:t><a:p><a:r><a:t>${id}</a:t></a:r></a:p></dgm:t></dgm:pt>`

/** The boxes of a diagram of 600 x 300 px whose shapes the file doesn't store; `links` are "from > to". */
function boxesOf(category: string, texts: string, links: string, left = 0) {
  const root = `<dgm:pt modelId="root" type="doc"><dgm:prSet loCatId="${category}"/></dgm:pt>`
  // The place in `links` becomes the order of the connection, so siblings follow `links` and not
  // the order of `texts`. The tests list texts in another order to prove this.
  const connections = links.split(', ').map((link, at) => {
    const [from, to] = link.split(' > ')
    return `<dgm:cxn srcId="${from}" destId="${to}" srcOrd="${at}"/>`
  })
  const frame = place(left, 0, 600, 300).replaceAll('a:xfrm', 'p:xfrm')
  const { objects } = convertDeck({
    slides: [
      `<p:graphicFrame>${frame}<a:graphic><a:graphicData><dgm:relIds r:dm="data"/></a:graphicData></a:graphic></p:graphicFrame>`,
    ],
    links: { data: ['diagramData', '../diagrams/data1.xml'] },
    parts: {
      'ppt/diagrams/data1.xml': `<dgm:dataModel><dgm:ptLst>${root}${texts.split(' ').map(point).join('')}</dgm:ptLst>
        <dgm:cxnLst>${connections.join('')}</dgm:cxnLst></dgm:dataModel>`,
    },
  })
  // Objects without text are left out, so indexes into the result count just the boxes with words.
  const boxes = objects().filter(object => nodesOfType(object, 'text').length > 0)
  return boxes.map(box => {
    const { left, top, width, height } = box.attrs!.transform as Record<string, number>
    return {
      text: textOf(box),
      left: left!,
      top: top!,
      right: left! + width!,
      bottom: top! + height!,
    }
  })
}

const middle = ({ left, right }: { left: number; right: number }) => Math.round((left + right) / 2)

it('puts what belongs to a text in a level below it', () => {
  const links = 'root > boss, boss > left, boss > right, right > last'
  const boxes = boxesOf('hierarchy', 'last right left boss', links)
  expect(boxes.map(({ text }) => text)).toEqual(['boss', 'left', 'right', 'last'])
  const [boss, left, right, last] = boxes
  // In 600 px, the top text is centred at 300, and the two below it at a quarter and three
  // quarters. The last one stands under its own parent, at 450.
  expect(boxes.map(middle)).toEqual([300, 150, 450, 450])
  expect(boss!.bottom).toBeLessThan(left!.top)
  expect(left!.top).toBe(right!.top)
  expect(right!.bottom).toBeLessThan(last!.top)
  expect(last!.bottom).toBeLessThanOrEqual(300)
})

it('puts steps in rows, each with what belongs to it', () => {
  const links = 'root > one, root > two, root > three, two > more'
  const boxes = boxesOf('process', 'one two three more', links)
  // Four texts give three boxes: "more" belongs to "two" and shares its box, so `textOf` joins
  // both without a space.
  expect(boxes.map(({ text }) => text)).toEqual(['one', 'twomore', 'three'])
  const [one, two, three] = boxes
  expect(one!.right).toBeLessThan(two!.left)
  expect(one!.top).toBe(two!.top)
  expect(one!.bottom).toBeLessThan(three!.top)
})

it('keeps to the part of its frame that the slide has', () => {
  // The frame reaches from -200 to 400 px, so the box has to fit between 0 and 400.
  const [box] = boxesOf('process', 'one', 'root > one', -200)
  expect(box!.left).toBeGreaterThan(0)
  expect(box!.right).toBeLessThan(400)
})

it('puts texts with links on a light ground, where their colours can be seen', () => {
  const grounds = ['', '<a:rPr><a:hlinkClick r:id="none"/></a:rPr>'].map(look => {
    const data = `<dgm:dataModel><dgm:ptLst><dgm:pt modelId="1"><dgm:t><a:p><a:r>${look}<a:t>one</a:t></a:r></a:p></dgm:t></dgm:pt></dgm:ptLst></dgm:dataModel>`
    const { objects } = convertDeck({
      slides: [
        `<p:graphicFrame>${place(0, 0, 600, 300).replaceAll('a:xfrm', 'p:xfrm')}<a:graphic><a:graphicData><dgm:relIds r:dm="data"/></a:graphicData></a:graphic></p:graphicFrame>`,
      ],
      links: { data: ['diagramData', '../diagrams/data1.xml'] },
      parts: { 'ppt/diagrams/data1.xml': data },
    })
    const [shape] = nodesOfType(objects()[0]!, 'shape')
    return (shape!.attrs!.fill_config as Record<string, unknown>)['fill-opacity']
  })
  // Without a link, the fill is opaque, which shows that the low opacity comes from the link and
  // not from the layout.
  expect(grounds[0]).toBe(1)
  expect(grounds[1]).toBeLessThan(0.2)
})
