/*
 * Converts small decks and compares the nodes that come out, mainly for objects whose look or
 * place is kept outside the slide. Two cases follow a slide's link to an older drawing part, and
 * others let a placeholder fall back on its layout or on a usual place. Lists compared by
 * toMatchObject must agree in length, so an object too many fails, while attributes that aren't
 * named may be anything.
 */
import { expect, it } from 'vitest'
import { relationshipsXml } from '../../testing/make-package.ts'
import { convertDeck, nodesOfType, place, shape } from '../testing/convert-deck.ts'

// The control gives only the number 7, while the shape has a name as its id and _x0000_s7 beside
// it, so the match has to be made by the latter. The control has no frame, so the place is the
// drawing's own: 30pt by 4/3 is 40 px.
it('shows the picture that a file keeps of a control', () => {
  const { objects } = convertDeck({
    slides: [
      '<p:sld><p:cSld><p:spTree/><p:controls><p:control spid="7"/></p:controls></p:cSld></p:sld>',
    ],
    links: { drawing: ['vmlDrawing', '../drawings/a.vml'] },
    parts: {
      'ppt/drawings/a.vml': `<xml><v:shape id="Player" o:spid="_x0000_s7"
        style="position:absolute;left:30pt;top:15pt;width:60pt;height:45pt">
        <v:imagedata o:relid="picture"/></v:shape></xml>`,
      'ppt/drawings/_rels/a.vml.rels': relationshipsXml({ picture: ['image', '../media/a.png'] }),
      'ppt/media/a.png': new Uint8Array(1),
    },
  })
  expect(objects()).toMatchObject([
    { type: 'image_box', attrs: { transform: { left: 40, top: 20, width: 80, height: 60 } } },
  ])
})

it('shows what was written by hand, which older files keep apart, over all else on its slide', () => {
  // Only the shape with an o:ink child may come out; its twin without one must not. Being last in
  // the list puts the ink in front of the text.
  const drawn = (id: string, more: string) =>
    `<v:shape id="${id}" style="position:absolute;left:30pt;top:15pt;width:60pt;height:45pt"
      coordsize="10,10" path="m0,0l10,10e" filled="f" strokecolor="red">${more}</v:shape>`
  const { objects } = convertDeck({
    slides: [shape(place(0, 0, 9, 9), 'below')],
    links: { drawing: ['vmlDrawing', '../drawings/a.vml'] },
    parts: {
      'ppt/drawings/a.vml': `<xml>${drawn('a', '<o:ink i="A"/>')}${drawn('left over', '')}</xml>`,
    },
  })
  const transform = { left: 40, top: 20, width: 80, height: 60 }
  expect(objects()).toMatchObject([{ type: 'text_box' }, { attrs: { transform } }])
})

it('keeps the middle and the end of a text where they are in a field that is lower than its insets', () => {
  // Insets of 30 px each leave a field of 10 px a height of -50. Half of that is -25, so the
  // distance must be allowed below 0 and not stop there.
  const topOf = (anchor: string) => {
    const insets = `<a:bodyPr anchor="${anchor}" tIns="${30 * 9525}" bIns="${30 * 9525}"/>`
    const field = shape(place(0, 0, 90, 10), 'a').replace('<a:bodyPr/>', insets)
    const { objects } = convertDeck({ slides: [field] })
    const { padding } = nodesOfType(objects()[0]!, 'text_block')[0]!.attrs!
    return (padding as { top: number }).top
  }
  // From 30 px below the upper border to its middle, and to 30 px above the lower one
  expect([topOf('ctr'), topOf('b')].map(top => top - topOf('t'))).toEqual([-25, -50])
})

it('gives a placeholder that has no place anywhere the usual one of its kind', () => {
  const { objects } = convertDeck({ slides: [shape('', 'a', '<p:ph type="title"/>')] })
  const [holder] = objects()
  expect(holder?.attrs?.transform).toMatchObject({ left: 48, width: 864 })
  expect(nodesOfType(holder!, 'text')).toHaveLength(1)
})

it('takes from the layout what a placeholder leaves open of its outline', () => {
  const names = '<p:ph type="body" idx="1"/>'
  const frame = place(0, 0, 100, 50)
  const color = '<a:solidFill><a:srgbClr val="FF0000"/></a:solidFill>'
  // The slide's outline names only a colour, and the layout's a width of 38100 EMU, which is 4 px.
  // They have to be merged piece by piece: if the slide's outline replaced the layout's as a
  // whole, the width would be lost.
  const { objects } = convertDeck({
    layout: shape(`${frame}<a:ln w="38100"><a:prstDash val="dash"/></a:ln>`, '', names),
    slides: [shape(`<a:ln>${color}</a:ln>`, 'a', names)],
  })
  expect(objects()[0]!.content![0]!.attrs).toMatchObject({
    stroke_config: { stroke: '#ff0000', 'stroke-width': 4 },
  })
})
