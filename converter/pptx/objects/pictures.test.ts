/*
 * Converts tiny decks, written as text, and looks at how pictures, gradients, outlines and effects
 * come out. Where colours matter, convertDeck reads the deck, nodesOfType finds the node made from
 * it, the name or address in that node leads to a drawing, and colorsAt samples it at places given
 * as shares of its width and height. The fillUrl helper goes this way for the fill of one shape,
 * and roughly shortens the samples so that they can be compared. Cases about places, names or
 * attributes stop at the nodes, so bytes that are no real picture do for them.
 */
import { expect, it } from 'vitest'
import { isDrawingUrl } from '#common/pictures/data-address.ts'
import type { FileImages } from '../../images/file-images.ts'
import { colorsAt } from '../../images/testing/color-at.ts'
import { relationshipsXml } from '../../testing/make-package.ts'
import { convertDeck, nodesOfType, place, shape } from '../testing/convert-deck.ts'

/** A picture of two halves, white and black. */
async function halves(): Promise<Uint8Array> {
  // Twice as wide as high, like the shape in fillUrl, so that a stretched copy has the border
  // between white and black at half its width. Samples at 0.1 and 0.9 across are then well inside
  // one colour.
  const canvas = new OffscreenCanvas(20, 10)
  const context = canvas.getContext('2d')!
  context.fillStyle = '#fff'
  context.fillRect(0, 0, 10, 10)
  context.fillStyle = '#000'
  context.fillRect(10, 0, 10, 10)
  return new Uint8Array(await (await canvas.convertToBlob()).arrayBuffer())
}

/** Gradients come as addresses, so that no slide waits for them. */
const urlOf = async (images: FileImages, fill: string) =>
  isDrawingUrl(fill) ? fill : (await images.urlOf(fill))!

/**
 * The link has the id that the picture helper embeds; a gradient leaves it unused. The shape has a
 * text and comes as a shape node with its picture in fill_config. The one without text that the
 * theme fills, further down, comes as an image node instead, so this helper wouldn't find its
 * fill.
 */
const fillUrl = async (fill: string, turn = '') => {
  const { objects, images } = convertDeck({
    slides: [shape(`${place(0, 0, 40, 20, turn)}${fill}`, 'a')],
    links: { picture: ['image', '../media/a.png'] },
    parts: { 'ppt/media/a.png': await halves() },
  })
  const [node] = nodesOfType(objects()[0]!, 'shape')
  const { fill: name } = node!.attrs!.fill_config as { fill: string }
  return urlOf(images, name)
}

const color = (value: string) => `<a:srgbClr val="${value}"/>`
/**
 * Red to blue, from top to bottom: angles count 60000 to a degree, so 5400000 is 90 degrees
 * clockwise from rightwards. Several tests replace the a:lin element by its exact text. If that is
 * written differently here, their replacements do nothing and they test this plain gradient.
 */
const gradient = `<a:gradFill><a:gsLst><a:gs pos="0">${color('FF0000')}</a:gs><a:gs pos="100000">${color('0000FF')}</a:gs></a:gsLst><a:lin ang="5400000"/></a:gradFill>`
const picture = (effect: string, more: string) =>
  `<a:blipFill><a:blip r:embed="picture">${effect}</a:blip>${more}</a:blipFill>`
/**
 * The first colour takes the place of black and the second that of white, with greys in between.
 * So the white half turns to FF00FF, which is 101, and the black half to 00FF00, which is 010.
 */
const duotone = `<a:duotone>${color('00FF00')}${color('FF00FF')}</a:duotone>`

const white = color('FFFFFF')
/**
 * The colour is written as an element that closes itself, so the replacement opens it to put an
 * alpha of 0 inside. White thus becomes a white that is seen through, and black stays.
 */
const clear = `<a:clrChange><a:clrFrom>${white}</a:clrFrom><a:clrTo>${white.replace('/>', '><a:alpha val="0"/></a:srgbClr>')}</a:clrTo></a:clrChange>`

/** Light is 1, dark is 0 in red, green and blue. */
const roughly = (color: string) => color.replace(/\d+ ?/g, part => String(Math.round(+part / 255)))

// The last two values of a row are the colours expected near the upper left and lower right
// corners. A tenth of the way down the gradient is about 230 0 26, which roughly makes 100; a
// place that is seen through stays none, as it has no digits. The overlay set to mult is expected
// to show its own blue at the lower right, where a product with the black half would be 000. Red
// at 10% leaves white at about 255 230 230 and black at 26 0 0, hence 111 and 000.
it.each([
  ['a gradient from above', gradient, '100', '001'],
  ['a picture in two colours', picture(duotone, ''), '101', '010'],
  ['a picture that is seen through where it is white', picture(clear, ''), 'none', '000'],
  ['half a picture', picture('', '<a:srcRect l="50000"/><a:stretch/>'), '000', '000'],
  ['pictures side by side', picture('', '<a:tile/>'), '111', '000'],
  [
    'the colours that cover its texture',
    `${picture('', '<a:tile/>')}<a:effectLst><a:fillOverlay blend="mult">${gradient}</a:fillOverlay></a:effectLst>`,
    '100',
    '001',
  ],
  [
    'the texture below a colour that hardly tints it',
    `${picture('', '<a:tile/>')}<a:effectLst><a:fillOverlay blend="over"><a:solidFill><a:srgbClr val="FF0000"><a:alpha val="10000"/></a:srgbClr></a:solidFill></a:fillOverlay></a:effectLst>`,
    '111',
    '000',
  ],
])('fills a shape with %s', async (_, fill, upperLeft, lowerRight) => {
  // On the shape of 40 by 20 px these are the points 4, 2 and 36, 18. They differ in both
  // directions, so that one pair serves gradients that run down as well as pictures that change
  // from left to right.
  const colors = await colorsAt(await fillUrl(fill), [
    [0.1, 0.1],
    [0.9, 0.9],
  ])
  expect(colors.map(roughly)).toEqual([upperLeft, lowerRight])
})

// The samples are taken in the shape's own drawing, before the slide turns or mirrors it. A
// quarter to the right brings the lower side of the shape to the left of the slide, so the white
// half has to be at 0.5, 0.9 there. Mirroring swaps only left and right, so it has to be at 0.9,
// 0.5.
it.each([
  ['turned by a quarter to the right', 'rot="5400000"', [0.5, 0.9], [0.5, 0.1]],
  ['mirrored', 'flipH="1"', [0.9, 0.5], [0.1, 0.5]],
] as const)(
  'keeps a picture as it is that the file leaves out of a shape being %s',
  async (_, turn, left, right) => {
    const upright = picture('', '<a:stretch/>').replace(
      '<a:blipFill',
      '<a:blipFill rotWithShape="0"',
    )
    // Places in the shape of what is at the left and the right of the slide
    const colors = await colorsAt(await fillUrl(upright, turn), [left, right])
    expect(colors.map(roughly)).toEqual(['111', '000'])
  },
)

it('keeps a gradient upright that the file leaves out of the turn of its shape', async () => {
  const upright = gradient.replace('<a:gradFill', '<a:gradFill rotWithShape="0"')
  // Opposite corners tell the two outcomes apart. The shape's left side ends up above, so red
  // belongs at the lower left and blue at the upper right. A gradient that had turned along would
  // still run down the shape's own height and give the reverse, 001 and 100.
  const lowerLeft = [0.1, 0.9] as const
  const upperRight = [0.9, 0.1] as const
  const colors = await colorsAt(await fillUrl(upright, 'rot="5400000"'), [lowerLeft, upperRight])
  // Turned with the shape, the left side is above.
  expect(colors.map(roughly)).toEqual(['100', '001'])
})

it("has the style's colours run as a gradient says that names none", async () => {
  // The shape's own gradient has a direction but no colours, and the style's first fill has
  // colours that run downwards. Angle 0 has to win, from left to right: the lower left is then
  // red, where the theme's own direction would make it blue.
  const level = `${place(0, 0, 40, 20)}<a:gradFill><a:lin ang="0"/></a:gradFill>`
  const style = `<p:style><a:fillRef idx="1">${white}</a:fillRef></p:style>`
  const { objects, images } = convertDeck({
    slides: [shape(level, 'a').replace('<p:txBody>', `${style}<p:txBody>`)],
    parts: {
      'ppt/slideMasters/_rels/slideMaster1.xml.rels': relationshipsXml({
        theme: ['theme', '../theme/theme1.xml'],
      }),
      'ppt/theme/theme1.xml': `<a:theme><a:themeElements><a:fmtScheme><a:fillStyleLst>${gradient}
        </a:fillStyleLst></a:fmtScheme></a:themeElements></a:theme>`,
    },
  })
  const [node] = nodesOfType(objects()[0]!, 'shape')
  const { fill } = node!.attrs!.fill_config as { fill: string }
  const colors = await colorsAt(await urlOf(images, fill), [
    [0.1, 0.9],
    [0.9, 0.1],
  ])
  expect(colors.map(roughly)).toEqual(['100', '001'])
})

it('draws an outline of several colours as a picture, with the text before it', async () => {
  const pale = `<a:solidFill>${color('FFFFFF')}</a:solidFill>`
  // 190500 EMU are 20 px, at 9525 to a pixel. Half of that lies outside the shape, so the picture
  // is 10 px larger on each side: 50, 50, 180, 80 becomes 40, 40, 200, 100.
  const line = `<a:ln w="190500">${gradient.replace('ang="5400000"', 'ang="0"')}</a:ln>`
  const { objects, images } = convertDeck({
    slides: [shape(`${place(50, 50, 180, 80)}${pale}${line}`, 'a')],
  })
  const [picture, text, ...others] = objects()
  expect(others).toEqual([])
  expect(picture?.attrs?.transform).toEqual({ left: 40, top: 40, width: 200, height: 100 })
  expect(text?.content?.[0]?.content?.[0]?.content).toHaveLength(1)
  const [image] = nodesOfType(picture!, 'image')
  const url = (await images.urlOf(image!.attrs!.file_id as string))!
  // At 0.05 and 0.95 of 200 px the samples are 10 px from the picture's sides, in the middle of
  // the 20 px outline. The one at 0.5 hits the pale fill between them.
  const colors = await colorsAt(url, [
    [0.05, 0.5],
    [0.5, 0.5],
    [0.95, 0.5],
  ])
  expect(colors.map(roughly)).toEqual(['100', '111', '001'])
})

it('fades a shape towards its soft edge', async () => {
  const red = `<a:solidFill>${color('FF0000')}</a:solidFill>`
  const falling = `<a:outerShdw blurRad="95250" dist="95250">${color('000000')}</a:outerShdw>`
  // The soft edge reaches 40 px into a shape of 200 px, so a place at 0.01 of its width has faded
  // away, while the middle keeps its full red. The shadow's 95250 EMU are the blur of 10 px
  // expected below.
  const effect = `<a:effectLst>${falling}<a:softEdge rad="381000"/></a:effectLst>`
  const { objects, images } = convertDeck({
    slides: [shape(`${place(50, 50, 200, 200)}${red}${effect}`, '')],
  })
  const [picture] = objects()
  const [image] = nodesOfType(picture!, 'image')
  const url = (await images.urlOf(image!.attrs!.file_id as string))!
  expect(
    await colorsAt(url, [
      [0.01, 0.5],
      [0.5, 0.5],
    ]),
  ).toEqual(['none', '255 0 0'])
  // That of a box would show where the shape has faded.
  expect(picture!.attrs!.shadow).toMatchObject({ blur: 10, corner: undefined })
})

it('shades a shape from its edge inwards, at the side that the file says', async () => {
  // The direction 16200000 is 270 degrees, which is upwards, and the dark edge is expected at the
  // top. With 10 px of distance and blur on a shape of 100 px, the sample 2 px from the top is
  // black, and the one 2 px from the bottom stays white.
  const shade =
    '<a:effectLst><a:innerShdw blurRad="95250" dist="95250" dir="16200000"><a:srgbClr val="000000"/></a:innerShdw></a:effectLst>'
  const { objects, images } = convertDeck({
    slides: [shape(`${place(0, 0, 100, 100)}<a:solidFill>${white}</a:solidFill>${shade}`, 'a')],
  })
  const [drawn, text] = objects()
  expect([drawn?.type, text?.type]).toEqual(['image_box', 'text_box'])
  const [image] = nodesOfType(drawn!, 'image')
  const colors = await colorsAt((await images.urlOf(image!.attrs!.file_id as string))!, [
    [0.5, 0.02],
    [0.5, 0.5],
    [0.5, 0.98],
  ])
  expect(colors.map(roughly)).toEqual(['000', '111', '111'])
})

it('fills a placeholder with the picture that its layout names, not with one of the slide', () => {
  // Slide and layout use the same id, picture, for different files, since an id counts only within
  // the part that has it. The slide's placeholder has no fill of its own and takes the layout's,
  // whose id must then be looked up among the layout's relationships.
  const holder = (fill: string) => shape(place(0, 0, 40, 20) + fill, 'a', '<p:ph idx="1"/>')
  const { objects, images } = convertDeck({
    slides: [holder('')],
    layout: holder(picture('', '')),
    links: { picture: ['image', '../media/slide.png'] },
    parts: {
      'ppt/slideLayouts/_rels/slideLayout1.xml.rels': relationshipsXml({
        picture: ['image', '../media/layout.png'],
      }),
      'ppt/media/layout.png': new Uint8Array(1),
      'ppt/media/slide.png': new Uint8Array(2),
    },
  })
  expect(JSON.stringify(objects()[0])).toContain(images.nameOf('ppt/media/layout.png'))
})

it('draws the line of a picture around it', async () => {
  const look = `${place(10, 10, 40, 20)}<a:prstGeom prst="rect"/><a:ln w="76200"><a:solidFill>${white}</a:solidFill></a:ln>`
  const { objects } = convertDeck({
    slides: [
      `<p:pic>${picture('', '').replaceAll('a:blipFill', 'p:blipFill')}<p:spPr>${look}</p:spPr></p:pic>`,
    ],
    links: { picture: ['image', '../media/a.png'] },
    parts: { 'ppt/media/a.png': await halves() },
  })
  // A line of 76200 EMU is 8 px wide, so the box grows by 4 px on each side, from 40 by 20 to 48
  // by 28. The image's own place is stored in shares of that larger box: 4/48, 4/28, 40/48 and
  // 20/28. Multiplied back, they must give the picture its old size, 4 px further in.
  expect(objects()[0]!.attrs!.transform).toEqual({ left: 6, top: 6, width: 48, height: 28 })
  const [image] = nodesOfType(objects()[0]!, 'image')
  const { left, top, width, height } = image!.attrs!.img_transform as Record<string, number>
  const shown = [left! * 48, top! * 28, width! * 48, height! * 28].map(Math.round)
  expect(shown).toEqual([4, 4, 40, 20])
})

it("fills shapes and slides with the theme's own pictures", async () => {
  const fill = '<a:blipFill><a:blip r:embed="own"/></a:blipFill>'
  // Background styles count from 1001 and shape styles from 1, so both references mean the first
  // entry of their list in the theme. The id own has to be looked up in the theme's relationships,
  // as the slide has a different picture under it.
  const { objects, slides, images } = convertDeck({
    slides: [
      `<p:sld><p:cSld><p:bg><p:bgRef idx="1001">${white}</p:bgRef></p:bg><p:spTree><p:sp>
        <p:spPr>${place(0, 0, 40, 20)}</p:spPr>
        <p:style><a:fillRef idx="1">${white}</a:fillRef></p:style></p:sp></p:spTree></p:cSld></p:sld>`,
    ],
    // What the slide itself calls so is another picture.
    links: { own: ['image', '../media/other.png'] },
    parts: {
      'ppt/slideMasters/_rels/slideMaster1.xml.rels': relationshipsXml({
        theme: ['theme', '../theme/theme1.xml'],
      }),
      'ppt/theme/theme1.xml': `<a:theme><a:themeElements><a:fmtScheme>
        <a:fillStyleLst>${fill}</a:fillStyleLst><a:bgFillStyleLst>${fill}</a:bgFillStyleLst>
        </a:fmtScheme></a:themeElements></a:theme>`,
      'ppt/theme/_rels/theme1.xml.rels': relationshipsXml({ own: ['image', '../media/a.png'] }),
      'ppt/media/a.png': await halves(),
      'ppt/media/other.png': new Uint8Array(1),
    },
  })
  const [background] = nodesOfType(slides[0]!, 'slide_background')
  const [image] = nodesOfType(objects()[0]!, 'image')
  const names = [background, image].map(node => node?.attrs?.file_id as string)
  const colors = await Promise.all(
    names.map(async name =>
      colorsAt((await images.urlOf(name))!, [
        [0.1, 0.5],
        [0.9, 0.5],
      ]),
    ),
  )
  expect(colors.flat().map(roughly)).toEqual(['111', '000', '111', '000'])
})

it('draws a gradient that surrounds a point in frames, not in rings', async () => {
  const frames = gradient.replace(
    '<a:lin ang="5400000"/>',
    '<a:path path="rect"><a:fillToRect l="50000" t="50000" r="50000" b="50000"/></a:path>',
  )
  // Both places are 0.2 of the width from the centre, and the second is also 0.2 of the height
  // away. In frames the larger of the two distances counts, so they have one colour. In rings the
  // second would be further out and bluer.
  const [near, corner] = await colorsAt(await fillUrl(frames), [
    [0.3, 0.5],
    [0.3, 0.3],
  ])
  expect(corner).toBe(near)
})

it('shows an icon in the colours that the theme has today', async () => {
  // The drawing itself is green in both halves, so any green left would mean that the theme's
  // colour wasn't put in. The first class stands for accent 2 as it is, red here. The second
  // multiplies its luminance by 0, which makes it black.
  const [newer, older] = ['MsftOfcThm_Accent2_Fill_v2', 'MsftOfcThm_Accent2_lumMod_0_Fill']
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="20" height="10">
    <style>.${newer}{fill:#00FF00} .${older}{fill:#00FF00}</style>
    <path class="${newer}" d="M0 0h10v10h-10z"/>
    <path class="${older}" d="M10 0h10v10h-10z"/></svg>`
  const svg = '<a:extLst><a:ext><asvg:svgBlip r:embed="drawing"/></a:ext></a:extLst>'
  const { objects, images } = convertDeck({
    slides: [
      `<p:pic>${picture(svg, '').replaceAll('a:blipFill', 'p:blipFill')}
      <p:spPr>${place(0, 0, 40, 20)}</p:spPr></p:pic>`,
    ],
    links: { drawing: ['image', '../media/a.svg'] },
    parts: {
      'ppt/media/a.svg': drawing,
      'ppt/slideMasters/_rels/slideMaster1.xml.rels': relationshipsXml({
        theme: ['theme', '../theme/theme1.xml'],
      }),
      'ppt/theme/theme1.xml': `<a:theme><a:themeElements><a:clrScheme><a:accent2>${color('FF0000')}
        </a:accent2></a:clrScheme></a:themeElements></a:theme>`,
    },
  })
  const [image] = nodesOfType(objects()[0]!, 'image')
  const colors = await colorsAt((await images.urlOf(image!.attrs!.file_id as string))!, [
    [0.2, 0.5],
    [0.8, 0.5],
  ])
  expect(colors).toEqual(['255 0 0', '0 0 0'])
})

it('draws a level line whose colours surround its middle', async () => {
  const rings = gradient.replace('<a:lin ang="5400000"/>', '<a:path path="shape"/>')
  // The box has no height, so a distance from its middle can't be taken as a share of that. The
  // colours are seen on the 10 px of the line's own width, and have to run from red in the middle
  // to blue towards the ends.
  const line = `${place(50, 50, 100, 0)}<a:prstGeom prst="line"/><a:ln w="95250">${rings}</a:ln>`
  const { objects, images } = convertDeck({
    slides: [`<p:cxnSp><p:spPr>${line}</p:spPr></p:cxnSp>`],
  })
  const [image] = nodesOfType(objects()[0]!, 'image')
  const url = (await images.urlOf(image!.attrs!.file_id as string))!
  const colors = await colorsAt(url, [
    [0.5, 0.5],
    [0.9, 0.5],
  ])
  expect(colors.map(roughly)).toEqual(['100', '001'])
})

it('has the rings of a gradient end at the corners, wherever their focus is', async () => {
  // The insets meet in one point: across at 50%, and down at -80%, as 100% less 180% is -80% too.
  // The focus is thus above the shape, yet red must still be seen at the middle of the upper side,
  // and blue near both corners on the left.
  const rings = gradient.replace(
    '<a:lin ang="5400000"/>',
    '<a:path path="circle"><a:fillToRect l="50000" t="-80000" r="50000" b="180000"/></a:path>',
  )
  const colors = await colorsAt(await fillUrl(rings), [
    [0.5, 0.02],
    [0.02, 0.05],
    [0.02, 0.95],
  ])
  expect(colors.map(roughly)).toEqual(['100', '001', '001'])
})

it('has the first colour of rings in the corner that the file spreads it over', async () => {
  // Sides that aren't named have an inset of 0, so the first colour covers a flat strip from 65%
  // to 100% across and from 0 to 2% down. The blue end belongs in the corner opposite to it.
  const rings = gradient.replace(
    '<a:lin ang="5400000"/>',
    '<a:path path="circle"><a:fillToRect l="65000" b="98000"/></a:path>',
  )
  const colors = await colorsAt(await fillUrl(rings), [
    [0.98, 0.02],
    [0.02, 0.95],
  ])
  expect(colors.map(roughly)).toEqual(['100', '001'])
})

it('shows what a picture is filled with where it is transparent', () => {
  const { objects } = convertDeck({
    slides: [
      `<p:pic><p:blipFill><a:blip r:embed="picture"/></p:blipFill><p:spPr>${place(0, 0, 40, 20)}<a:solidFill>${color('00FF00')}</a:solidFill></p:spPr></p:pic>`,
    ],
    links: { picture: ['image', '../media/a.png'] },
    parts: { 'ppt/media/a.png': new Uint8Array(1) },
  })
  // Nodes come back to front, so the green shape has to be first for it to show through the
  // picture.
  const [ground, picture] = objects()
  expect(nodesOfType(ground!, 'shape')[0]?.attrs?.fill_config).toMatchObject({ fill: '#00ff00' })
  expect(picture?.type).toBe('image_box')
})

it('lets words be read through what a marker pen has drawn over them', () => {
  const inkWith = (operation: string) => {
    const strokes = `<mc:Choice><p:contentPart r:id="ink"/></mc:Choice>`
    const drawn = `<mc:Fallback><p:pic><p:blipFill><a:blip r:embed="picture"/></p:blipFill><p:spPr>${place(0, 0, 40, 20)}</p:spPr></p:pic></mc:Fallback>`
    const { objects } = convertDeck({
      slides: [`<mc:AlternateContent>${strokes}${drawn}</mc:AlternateContent>`],
      links: { picture: ['image', '../media/a.png'], ink: ['customXml', '../ink/ink1.xml'] },
      parts: {
        'ppt/media/a.png': '',
        'ppt/ink/ink1.xml': `<ink xmlns="http://www.w3.org/2003/InkML"><definitions><brush><brushProperty name="rasterOp" value="${operation}"/></brush></definitions></ink>`,
      },
    })
    // The picture shown is the fallback, but how it mixes with what is below is said only by the
    // brush in the ink part. An ordinary pen leaves the attribute out, rather than setting it to
    // false.
    return objects()[0]!.attrs!.darkens
  }
  expect([inkWith('maskPen'), inkWith('copyPen')]).toEqual([true, undefined])
})

it('hands on what its author says that a picture shows, but not what the pictures of a group show together', () => {
  const names = (descr: string) => `<p:cNvPr id="2" name="" descr="${descr}"/>`
  const described = (descr: string) =>
    `<p:pic><p:nvPicPr>${names(descr)}</p:nvPicPr><p:blipFill><a:blip r:embed="picture"/></p:blipFill><p:spPr>${place(0, 0, 40, 20)}</p:spPr></p:pic>`
  const { objects } = convertDeck({
    slides: [
      `${described(' a cat ')}<p:grpSp><p:nvGrpSpPr>${names('pets')}</p:nvGrpSpPr><p:grpSpPr/>${described('')}${described('a dog')}</p:grpSp>`,
    ],
    links: { picture: ['image', '../media/a.png'] },
    parts: { 'ppt/media/a.png': new Uint8Array(1) },
  })
  const pictures = objects().flatMap(object => nodesOfType(object, 'image'))
  // Spaces around a description are cut off, and an empty one counts as none. The picture without
  // one doesn't take pets from its group either.
  expect(pictures.map(({ attrs }) => attrs?.alt)).toEqual(['a cat', undefined, 'a dog'])
})
