/*
 * Pins down what the parts of a deck become when it is converted. Nearly every test hands small
 * pieces of XML for slides, layout, master or other parts to `convertDeck`, then compares places,
 * marks and fills of the resulting nodes. The expected numbers are in pixels and degrees, while
 * the XML counts 9525 units to a pixel, 60000 to a degree, 100 to a point of font size and 1000 to
 * a percent. So `dist="95250"` is expected as 10 and `rot="5400000"` as 90. Called without a
 * number, `objects` gives those of the first slide.
 */
import { expect, it } from 'vitest'
import { runToEnd } from '#common/waiting/run-in-slices.ts'
import { FileImages } from '../images/file-images.ts'
import { relationshipsXml } from '../testing/make-package.ts'
import { convertBySlide } from './convert-pptx.ts'
import { convertDeck, makeDeck, nodesOfType, place, shape, textOf } from './testing/convert-deck.ts'

const title = '<p:ph type="title"/>'
/**
 * The index is what ties a placeholder of a slide to a frame of its layout; the tests below pass
 * the same number on both sides to make them meet.
 */
const body = (index: number) => `<p:ph type="body" idx="${index}"/>`

it('gives a placeholder the place of the frame with its index, and its master’s look', () => {
  // The slide holds index 2 before index 1 and the layout the other way round, so matching by
  // order would give the first shape the top 20 instead of 70. The colour takes two steps: `tx1`
  // is mapped to `accent1` by the master, and only that name has the expected blue.
  const { objects } = convertDeck({
    slides: [shape('', 'second', body(2)) + shape(place(1, 2, 3, 4), 'own', body(1))],
    layout: shape(place(10, 20, 300, 40), '', body(1)) + shape(place(10, 70, 300, 40), '', body(2)),
    master: `<p:sldMaster><p:cSld><p:spTree>${shape(place(0, 0, 9, 9), '', body(1))}</p:spTree></p:cSld>
      <p:clrMap tx1="accent1"/><p:txStyles><p:bodyStyle><a:lvl1pPr algn="ctr">
      <a:defRPr sz="2400" b="1"><a:solidFill><a:schemeClr val="tx1"/></a:solidFill></a:defRPr>
      </a:lvl1pPr></p:bodyStyle></p:txStyles></p:sldMaster>`,
  })
  const [second, own] = objects()
  expect(second).toMatchObject({
    type: 'body_slide_holder',
    attrs: { type_id: '2', transform: { left: 10, top: 70, width: 300, height: 40 } },
  })
  // A place that the shape names itself wins over the one of the layout, although the index
  // matches.
  expect(own?.attrs?.transform).toEqual({ left: 1, top: 2, width: 3, height: 4 })
  const [text] = nodesOfType(second!, 'text')
  expect(text?.marks).toMatchObject([
    { _: 'font_size', value: 24 },
    { _: 'font_family' },
    { _: 'strong' },
    { _: 'color', value: '#4f81bd' },
  ])
  expect(nodesOfType(second!, 'paragraph')[0]?.attrs).toMatchObject({ textAlign: 'center' })
})

it('knows the frame that a placeholder fills by its number, of titles too, and follows the master without one', () => {
  // The top of each frame is also its font size. One number thus tells which frame a placeholder
  // took its place from, and the other where its look came from.
  const frame = (top: number, name: string) => shape(place(0, top, 500, 200), '', name)
  // The list style has to stand right behind the body properties, which `shape` writes as an empty
  // tag. If that tag were written otherwise, `replace` would change nothing and the sizes would be
  // missing.
  const sized = (size: number, name: string) =>
    frame(size, name).replace(
      '<a:bodyPr/>',
      `<a:bodyPr/><a:lstStyle><a:lvl1pPr><a:defRPr sz="${size}00"/></a:lvl1pPr></a:lstStyle>`,
    )
  const secondTitle = '<p:ph type="title" idx="5"/>'
  // 4294967295 is the largest number of 32 bits and stands for no index at all. The layout has a
  // frame with the same number, yet the two must not be matched by it: the expected size is the
  // master’s 41, not 32.
  const ofNone = '<p:ph type="body" idx="4294967295"/>'
  const own = place(0, 1, 500, 200)
  const { objects } = convertDeck({
    slides: [
      shape('', 'first title', title) +
        shape('', 'second title', secondTitle) +
        shape('', 'second title by number', '<p:ph idx="5"/>') +
        shape(own, 'without number', ofNone) +
        shape(own, 'of another layout', body(15)),
    ],
    layout: sized(30, title) + sized(31, secondTitle) + sized(32, ofNone) + sized(33, body(13)),
    master: sized(40, title) + sized(41, body(1)),
  })
  const seen = objects().map(object => {
    // The size is read from the first mark, so this relies on `font_size` coming before the other
    // marks.
    const [size] = nodesOfType(object, 'text')[0]!.marks!
    return [textOf(object), (object.attrs!.transform as { top: number }).top, size?.value]
  })
  // The third has only a number and no type, and still finds the title frame with index 5. The
  // last asks for index 15 where the layout has 13, so it keeps its own top of 1 and takes the
  // size from the body of the master.
  expect(seen).toEqual([
    ['first title', 30, 30],
    ['second title', 31, 31],
    ['second title by number', 31, 31],
    ['without number', 1, 41],
    ['of another layout', 1, 41],
  ])
})

it('leaves out frames that nobody has filled', () => {
  // A single empty paragraph counts as nothing filled in, so the frame gives no object.
  const { objects } = convertDeck({ slides: [shape('', '<a:p/>', title)] })
  expect(objects()).toEqual([])
})

it('shows the filling of a frame that holds empty lines', () => {
  // Two empty paragraphs are content, unlike a single one. The frame therefore stays, and with it
  // the filling that only the layout names.
  const { objects } = convertDeck({
    slides: [shape('', '<a:p/><a:p/>', body(1))],
    layout: shape(
      `${place(0, 0, 9, 9)}<a:solidFill><a:srgbClr val="4E5B99"/></a:solidFill>`,
      '',
      body(1),
    ),
  })
  const [frame] = nodesOfType(objects()[0]!, 'shape')
  expect(frame?.attrs?.fill_config).toMatchObject({ fill: '#4e5b99' })
})

// The centre is at 120, 110 and stays there. The corner at 100, 100 lies 20 to the left of it and
// 10 above; a quarter turn takes it to 10 right and 20 above, which is 130, 90. A mirrored side
// shows as a negative size counted from the opposite edge, hence left 140 with width -40. In the
// last case the mirroring comes before the half turn.
it.each([
  ['', { left: 100, top: 100, width: 40, height: 20 }],
  ['rot="5400000"', { left: 130, top: 90, width: 40, height: 20, deg: 90 }],
  ['flipH="1"', { left: 140, top: 100, width: -40, height: 20 }],
  ['rot="10800000" flipV="1"', { left: 140, top: 100, width: 40, height: -20, deg: 180 }],
])('turns and mirrors a shape about its centre: %s', (attributes, transform) => {
  const { objects } = convertDeck({ slides: [shape(place(100, 100, 40, 20, attributes), 'a')] })
  expect(objects()[0]?.attrs?.transform).toEqual(transform)
})

it('scales the members of a group and places them from its corner', () => {
  // The inside of the group measures 10 by 10 pixels while its frame is 100 by 200, so members
  // grow tenfold across and twentyfold down. A member of 5 by 5 at 5, 5 becomes 50 by 100 at 50,
  // 100. The group’s own 50, 60 is not added, as members count from its corner.
  const space = '<a:chOff x="0" y="0"/><a:chExt cx="95250" cy="95250"/></a:xfrm>'
  const frame = place(50, 60, 100, 200).replace('</a:xfrm>', space)
  const members = shape(place(0, 0, 5, 5), 'a') + shape(place(5, 5, 5, 5), 'b')
  const { objects } = convertDeck({
    slides: [`<p:grpSp><p:grpSpPr>${frame}</p:grpSpPr>${members}</p:grpSp>`],
  })
  expect(objects()).toMatchObject([
    {
      type: 'object_group',
      attrs: { transform: { left: 50, top: 60, width: 100, height: 200 } },
      content: [
        { attrs: { transform: { left: 0, top: 0, width: 50, height: 100 } } },
        { attrs: { transform: { left: 50, top: 100, width: 50, height: 100 } } },
      ],
    },
  ])
})

it.each([
  [1, 1000, 1000],
  [200, 100, 400],
])(
  'has %i slides show between %i and %i of 1000 objects behind their own',
  (slides, least, most) => {
    // Objects of the master are shown again behind every slide, so what they cost grows with the
    // number of slides: 200 slides with 1000 dots would be 200,000 objects. A single slide may
    // keep them all.
    const { masters } = convertDeck({
      slides: Array(slides).fill(''),
      master: shape(place(0, 0, 99, 9), 'dot').repeat(1000),
    })
    // Each dot holds one text, so the texts count the objects that were kept. The bounds leave
    // room for the exact limit to change.
    const { length } = nodesOfType(masters[0]!, 'text')
    expect(length).toBeGreaterThanOrEqual(least)
    expect(length).toBeLessThanOrEqual(most)
  },
)

it('knows a placeholder of the master whose names have an open tag around them', () => {
  const hint = shape(place(0, 0, 9, 9), 'Click to edit', title)
  // The replacement takes away the bracket that closes the tag, which makes the XML malformed at
  // this point. The placeholder must be recognised all the same, or its hint would show up behind
  // each slide as if it were a drawing.
  const { masters } = convertDeck({
    slides: [''],
    master: hint.replace('<p:nvSpPr>', '<p:nvSpPr ') + shape(place(0, 0, 9, 9), 'logo'),
  })
  expect(textOf(masters[0]!)).toBe('logo')
})

it('shows no objects of the master on slides that hide them', () => {
  const slide = (attributes: string) => `<p:sld ${attributes}><p:cSld><p:spTree/></p:cSld></p:sld>`
  const { masters, slides } = convertDeck({
    slides: [slide(''), slide('showMasterSp="0"'), slide('')],
    master: shape(place(0, 0, 9, 9), 'logo'),
  })
  // Each slide names its master by id, so the lookup goes through that id and not through the
  // order of the masters.
  const shown = slides.map(({ attrs }) => {
    const master = masters.find(one => one.attrs?.id === attrs?.master_id)!
    return textOf(master)
  })
  expect(shown).toEqual(['logo', '', 'logo'])
  // One master with the logo and one without: the first and the third slide share theirs instead
  // of getting a copy each.
  expect(masters).toHaveLength(2)
})

it('marks slides that are left out of the show', () => {
  const slide = (show: string) => `<p:sld show="${show}"><p:cSld><p:spTree/></p:cSld></p:sld>`
  const { slides } = convertDeck({ slides: ['0', 'false', '1'].map(slide) })
  // A slide that is shown has no `is_visible` at all, rather than one that is true.
  expect(slides.map(({ attrs }) => attrs!.is_visible)).toEqual([false, false, undefined])
})

it('numbers slides where their master does', () => {
  const number = '<a:p><a:fld type="slidenum"><a:t>‹#›</a:t></a:fld></a:p>'
  const deck = {
    slides: ['', ''],
    master: shape(place(0, 0, 9, 9), 'logo') + shape(place(0, 0, 9, 9), number),
  }
  // The number differs from slide to slide while a master is shared, so it has to move to the
  // objects of each slide. The logo stays behind, and the number must not remain there as well, or
  // it would be seen twice.
  const counted = convertDeck(deck)
  expect(nodesOfType(counted.objects(1)[0]!, 'page_number')).toHaveLength(1)
  expect(textOf(counted.masters[0]!)).toBe('logo')
  // Counting starts at 10, so the second slide, which is `objects(1)`, shows 11.
  const later = convertDeck({ ...deck, attributes: 'firstSlideNum="10"' })
  expect(textOf(later.objects(1)[0]!)).toBe('11')
})

it('covers the number that a master has where a layout lies over it', () => {
  const number = '<a:p><a:fld type="slidenum"><a:t>‹#›</a:t></a:fld></a:p>'
  // The number reaches from 0 to 9 and `cover` starts at 5, so they overlap; `beside` only touches
  // the corner at 9, 9.
  const { masters, objects } = convertDeck({
    attributes: 'firstSlideNum="7"',
    slides: [shape(place(0, 0, 9, 9), 'own')],
    layout: shape(place(5, 5, 90, 90), 'cover') + shape(place(9, 9, 9, 9), 'beside'),
    master: shape(place(0, 0, 9, 9), 'below') + shape(place(0, 0, 9, 9), number),
  })
  // Once the number is among the objects of the slide, it would lie above anything left in the
  // master. The shapes of the layout come along behind it to keep the order of the page: number,
  // layout, then the slide’s own. What lay below the number can stay in the master.
  expect(objects().map(textOf)).toEqual(['7', 'cover', 'beside', 'own'])
  expect(textOf(masters[0]!)).toBe('below')
})

it('links to slides and to pages, but not to scripts', () => {
  const linked = (id: string, action = '') =>
    `<a:p><a:r><a:rPr><a:hlinkClick r:id="${id}" action="${action}"/></a:rPr><a:t>a</a:t></a:r></a:p>`
  // Each link has a paragraph to itself, so the texts come out one by one in the order of these
  // ids. The empty id at the end names neither a target nor an action.
  const targets = ['to2', 'page', 'script', 'file', ''].map(id => linked(id)).join('')
  const next = linked('', 'ppaction://hlinkshowjump?jump=nextslide')
  const { objects, slides } = convertDeck({
    slides: [shape(place(0, 0, 9, 9), targets + next), ''],
    links: {
      to2: ['slide', 'slide2.xml'],
      page: ['hyperlink', 'https://example.org/'],
      script: ['hyperlink', 'javascript:alert(1)'],
      file: ['hyperlink', 'file:///c:/secret.doc'],
    },
  })
  const texts = nodesOfType(objects()[0]!, 'text')
  const hrefs = texts.map(({ marks }) => marks?.find(({ _ }) => _ === 'link')?.href)
  // A link to a slide uses the id that the slide got in the conversion, not the name of its part.
  const second = `#${slides[1]?.attrs?.id}`
  expect(hrefs).toEqual([
    second,
    'https://example.org/',
    undefined,
    undefined,
    undefined,
    '#jump=nextslide',
  ])
  // Their author saw links in all of them but the one without a target.
  const underlined = texts.map(({ marks }) => marks?.some(({ _ }) => _ === 'underline'))
  expect(underlined).toEqual([true, true, true, true, false, true])
})

it('keeps the number of slides when one is damaged, and reads each part once', () => {
  // The list names the first slide twice, and the XML of the second breaks off before its tags are
  // closed. Two is the right number when the repeated one counts once and the damaged one keeps
  // its place.
  const repeated =
    '<p:sldIdLst><p:sldId r:id="s1"/><p:sldId r:id="s1"/><p:sldId r:id="s2"/></p:sldIdLst>'
  const { slides } = convertDeck({
    slides: ['', ''],
    parts: {
      'ppt/presentation.xml': `<p:presentation>${repeated}</p:presentation>`,
      'ppt/slides/slide2.xml': '<p:sld><p:cSld>',
    },
  })
  expect(slides).toHaveLength(2)
})

it('keeps all slides where one is made of another format’s, and that fails', () => {
  const file = makeDeck({ slides: Array(5).fill(shape('', 'text')) })
  // Asking for a size now throws in the midst of the work. That may cost a shortcut, but none of
  // the five slides.
  file.sizeOf = () => {
    throw new Error('broken')
  }
  // `convertBySlide` hands out its work in steps; `runToEnd` goes through them without a pause and
  // gives the result.
  const steps = convertBySlide(file, new FileImages(file), { findInView: () => undefined })
  // The slides are the third child of the document.
  const [, , slides] = runToEnd(steps).content.data.content!
  expect(slides!.content).toHaveLength(5)
})

it('ends with a layout that is its own master', () => {
  // The relationships of the layout name the layout itself as its master. Going from part to
  // master would turn in a circle for ever if nothing noticed the repetition.
  const { slides } = convertDeck({
    slides: [shape('', 'text', title)],
    parts: {
      'ppt/slideLayouts/_rels/slideLayout1.xml.rels':
        '<Relationships><Relationship Id="a" Type="x/slideMaster" Target="slideLayout1.xml"/></Relationships>',
    },
  })
  expect(textOf(slides[0]!)).toBe('text')
})

it('refuses a deck that has no slides, or has lost them all', () => {
  expect(() => convertDeck({ slides: [] })).toThrow('slides')
  // One damaged slide among others is kept, as tested above, but when no slide can be read there
  // is nothing left to show, and the conversion throws as it does for an empty deck.
  const parts = { 'ppt/slides/slide1.xml': 'damaged' }
  expect(() => convertDeck({ slides: [''], parts })).toThrow('slides')
})

it('shows slides whose list is damaged, as wide as their master', () => {
  const words = place(0, 0, 100, 100)
  // The empty presentation part gives neither a list of slides nor a size, so the slides are found
  // through the relationships. The width comes from the shape in the master: it begins at 88 and
  // ends at 1192, and the same margin on the right makes 1280. The height of 720 agrees with a
  // page of 16 to 9.
  const { slides, document } = convertDeck({
    slides: [shape(words, 'one'), shape(words, 'two')],
    master: shape(place(88, 0, 1104, 40)),
    parts: {
      'ppt/presentation.xml': '',
      'ppt/_rels/presentation.xml.rels': relationshipsXml({
        a: ['slideMaster', 'slideMasters/slideMaster1.xml'],
        b: ['slide', 'slides/slide1.xml'],
        c: ['slide', 'slides/slide2.xml'],
      }),
    },
  })
  expect(slides.map(textOf)).toEqual(['one', 'two'])
  expect(document.attrs).toMatchObject({ cx: 1280, cy: 720 })
})

// The head's tip, its back, and where the line ends inside it.
it.each([
  ['line', [100, 0], [92, -10], [92, 10], [93, 0]],
  ['bentConnector3', [100, 40], [92, 30], [92, 50], [93, 40]],
  ['curvedConnector3', [100, 40], [92.42, 29.68], [91.59, 49.66], [93, 39.75]],
  ['bentConnector2', [100, 40], [110, 32], [90, 32], [100, 33]],
])('draws the head of a %s as large as the file says', (preset, tip, left, right, lineEnd) => {
  const red = '<a:solidFill><a:srgbClr val="FF0000"/></a:solidFill>'
  // The line is 4 pixels wide. A large head is five times as wide as its line and a short one
  // twice as long, which gives 20 by 8: from the tip at 100 the back lies at 92, reaching 10 to
  // either side.
  const line = `<a:ln w="38100">${red}<a:tailEnd type="triangle" w="lg" len="sm"/></a:ln>`
  // The connector ends in the lower right corner of its box, so the height of the tip also serves
  // as the height of the shape.
  const outline = `${place(0, 0, 100, tip[1]!)}<a:prstGeom prst="${preset}"/>`
  const { objects } = convertDeck({ slides: [shape(outline + line, '<a:p/>')] })
  const { attrs } = objects()[0]!.content![0]!
  expect(attrs).toMatchObject({ fill_config: { fill: '#ff0000' } })
  interface Command {
    readonly point?: { readonly x: number; readonly y: number }
    readonly points?: readonly { readonly x: number; readonly y: number }[]
  }
  const { pathList } = attrs!.custGeomDefinition as { pathList: { paths: Command[] }[] }
  // A command has one point, several or none; all are laid out in a single list, where a closing
  // command adds nothing. The first path is the line and the second its head, so the last point of
  // the first is where the line stops. It stops short of the tip, which its blunt end would
  // otherwise stick out of.
  const [body, head] = pathList.map(({ paths }) =>
    paths.flatMap(({ point, points = [] }) => point ?? points).map(({ x, y }) => [x, y]),
  )
  expect([...head!, body!.at(-1)]).toEqual([tip, left, right, lineEnd])
})

// At 4 pixels a round corner is seen, at 1 pixel it is not and nothing is written. A mitred corner
// is what SVG draws by default, so it is left out too. For the dots, round ends add 2 pixels on
// each side of a dash: one of 4 with a gap of 4 has to become 0 with a gap of 8 to look the same.
it.each([
  ['', 'w="38100"', { 'stroke-linejoin': 'round' }],
  ['', 'w="9525"', {}],
  ['<a:miter lim="800000"/>', 'w="38100" cap="sq"', { 'stroke-linecap': 'square' }],
  // Each dot is nothing but its two round ends.
  [
    '<a:prstDash val="sysDot"/><a:bevel/>',
    'w="38100" cap="rnd"',
    { 'stroke-dasharray': '0 8', 'stroke-linejoin': 'bevel', 'stroke-linecap': 'round' },
  ],
])('keeps the corners and ends of lines where they show: %s %s', (details, attributes, look) => {
  const black = '<a:solidFill><a:srgbClr val="000000"/></a:solidFill>'
  const line = `<a:ln ${attributes}>${black}${details}</a:ln>`
  const { objects } = convertDeck({ slides: [shape(place(0, 0, 99, 99) + line)] })
  // Width and opacity are taken out by name, so the comparison of the rest fails on any other
  // attribute that should not be there.
  const {
    stroke,
    'stroke-width': _,
    'stroke-opacity': __,
    ...rest
  } = objects()[0]!.content![0]!.attrs!.stroke_config as Record<string, unknown>
  expect([stroke, rest]).toEqual(['#000000', look])
})

// Along the sides of the shape, which may be turned.
it.each([
  ['', '', [10, 0]],
  ['rot="5400000"', 'rotWithShape="0"', [0, -10]],
  ['rot="5400000"', '', [10, 0]],
  ['flipH="1"', 'rotWithShape="0"', [-10, 0]],
])('lets the shadow of a shape (%s) fall where the file says: %s', (turn, attributes, [x, y]) => {
  // Without a direction the shadow falls to the right. The result is measured along the shape’s
  // own sides: after a quarter turn clockwise the right of the page is the top of the shape, hence
  // 0, -10. That holds only with `rotWithShape="0"`; otherwise the shadow turns along and stays at
  // 10, 0. The 40 percent of alpha are 102 of 255, or `66`.
  const shadow = `<a:effectLst><a:outerShdw dist="95250" blurRad="38100" ${attributes}><a:srgbClr val="000000"><a:alpha val="40000"/></a:srgbClr></a:outerShdw></a:effectLst>`
  const { objects } = convertDeck({ slides: [shape(place(0, 0, 40, 20, turn) + shadow, 'a')] })
  expect(objects()[0]?.attrs?.shadow).toEqual({ x, y, blur: 4, color: '#00000066' })
})

it.each([
  ['shdw13', { x: 10, y: 0, blur: 0, color: '#000000' }],
  // It lies on the ground.
  ['shdw3', undefined],
])('shows the shadows that older files have by number: %s', (preset, expected) => {
  const shadow = `<a:effectLst><a:prstShdw prst="${preset}" dist="95250"><a:srgbClr val="000000"/></a:prstShdw></a:effectLst>`
  const { objects } = convertDeck({ slides: [shape(place(0, 0, 40, 20) + shadow, 'a')] })
  expect(objects()[0]?.attrs?.shadow).toEqual(expected)
})

// The corner is given as its two radii. For the rounded rectangle they are a quarter of the
// shorter side, 25000 of 100000 times 20, which is 5. An ellipse is all corner, with half of each
// side: 20 and 10. A star has no such form.
it.each([
  ['rect', 'alpha val="100000"', { x: 0, y: 0 }],
  ['roundRect', 'alpha val="100000"', { x: 5, y: 5 }],
  ['ellipse', 'alpha val="100000"', { x: 20, y: 10 }],
  ['star5', 'alpha val="100000"', undefined],
  // The shadow shows through it.
  ['rect', 'alpha val="50000"', undefined],
])('knows the corners of a shadow that is cheap to draw: %s, %s', (preset, alpha, corner) => {
  const black = `<a:solidFill><a:srgbClr val="000000"><a:${alpha}/></a:srgbClr></a:solidFill>`
  const adjust = preset === 'roundRect' ? '<a:gd name="adj" fmla="val 25000"/>' : ''
  const outline = `<a:prstGeom prst="${preset}"><a:avLst>${adjust}</a:avLst></a:prstGeom>`
  const shadow = '<a:effectLst><a:outerShdw><a:srgbClr val="000000"/></a:outerShdw></a:effectLst>'
  const { objects } = convertDeck({
    slides: [shape(place(0, 0, 40, 20) + outline + black + shadow)],
  })
  // The shadow itself is there in every case; a shape that does not qualify only lacks `corner`.
  const expected = { x: 0, y: 0, blur: 0, color: '#000000', ...(corner && { corner }) }
  expect(objects()[0]?.attrs?.shadow).toEqual(expected)
})

it('has the line around a shape throw its shadow, too', () => {
  const black = '<a:solidFill><a:srgbClr val="000000"/></a:solidFill>'
  const shadow = '<a:effectLst><a:outerShdw><a:srgbClr val="000000"/></a:outerShdw></a:effectLst>'
  // Half of the line, 2 of its 4 pixels, lies outside the outline, and the shadow has to be larger
  // by that much.
  const look = `${black}<a:ln w="38100">${black}</a:ln>${shadow}`
  const { objects } = convertDeck({ slides: [shape(place(0, 0, 40, 20) + look)] })
  expect(objects()[0]?.attrs?.shadow).toMatchObject({ spread: 2 })
})

it.each([
  ['to all sides', 'ctr', 1],
  ['from a corner, where its distance tells', 'tl', undefined],
])('has a shadow that is larger than its shape grow %s', (_, side, spread) => {
  const black = '<a:solidFill><a:srgbClr val="000000"/></a:solidFill>'
  // A tenth more makes 40 by 20 into 44 by 22, which is 2 more at the left and right but 1 at the
  // top and bottom. A spread is one number for all sides, and the smaller is expected.
  const cast = `<a:outerShdw sx="110000" sy="110000" algn="${side}"><a:srgbClr val="000000"/></a:outerShdw>`
  const look = `${black}<a:effectLst>${cast}</a:effectLst>`
  const { objects } = convertDeck({ slides: [shape(place(0, 0, 40, 20) + look)] })
  const found = objects()[0]!.attrs!.shadow as { readonly spread?: number }
  expect(found.spread).toBe(spread)
})

it.each([
  ['below the line around a shape', '', '', { distance: 14, opacity: 0.5, reach: 0.9 }],
  ['not below one that is turned', 'rot="5400000"', '', undefined],
  ['not where it would lie on the ground', '', 'kx="1200000"', undefined],
])('shows a reflection %s', (_, turn, more, expected) => {
  // The distance is counted from the outer edge of the line: 10 from the file and half of the 8
  // pixels that the line is wide make 14. Opacity and reach are the 50 and 90 percent given here.
  const attributes = 'stA="50000" endPos="90000" dist="95250" dir="5400000" sy="-100000"'
  const effects = `<a:effectLst><a:reflection ${attributes} ${more}/></a:effectLst>`
  const line = '<a:ln w="76200"><a:solidFill><a:srgbClr val="000000"/></a:solidFill></a:ln>'
  const { objects } = convertDeck({ slides: [shape(place(0, 0, 40, 20, turn) + line + effects)] })
  expect(objects()[0]?.attrs?.reflection).toEqual(expected)
})

it.each([
  ['many', place(0, 0, 40, 20), 0, 1000],
  // With what its edge fades over, each covers the slide.
  ['wide', place(0, 0, 400, 200), 2_000_000_000, 10],
])('leaves out the shadows that would keep a browser busy: %s', (_, where, blur, count) => {
  const shadow = `<a:effectLst><a:outerShdw blurRad="${blur}"><a:srgbClr val="000000"/></a:outerShdw></a:effectLst>`
  const { objects } = convertDeck({ slides: [shape(where + shadow, 'a').repeat(count)] })
  const shadows = objects().map(({ attrs }) => attrs?.shadow)
  // All shapes stay and the first keeps its shadow; only later ones go without. A blur is held to
  // 200 pixels at most, so the huge value of the second case comes out as 200, while 0 stays 0.
  const shown = { x: 0, y: 0, blur: Math.min(blur, 200), color: '#000000' }
  expect([shadows.length, shadows[0], shadows.at(-1)]).toEqual([count, shown, undefined])
})

/**
 * The frame and the inside of the group differ only in the sign of the width, so members keep
 * their size but are mirrored. Their areas must still count as positive, or they would never use
 * up what is allowed.
 */
const mirrored = `<a:xfrm><a:off x="0" y="0"/><a:ext cx="9144000" cy="5143500"/>
  <a:chOff x="0" y="0"/><a:chExt cx="-9144000" cy="5143500"/></a:xfrm>`

it.each([
  ['on a slide', ''],
  ['in a group of negative size', `<p:grpSpPr>${mirrored}</p:grpSpPr>`],
])('paints in plain colours where more gradients would keep a browser busy: %s', (_, group) => {
  const stops =
    '<a:gs pos="0"><a:srgbClr val="000000"/></a:gs><a:gs pos="100000"><a:srgbClr val="FFFFFF"/></a:gs>'
  const gradient = `<a:gradFill><a:gsLst>${stops}</a:gsLst></a:gradFill>`
  // Each of the 500 shapes is 960 by 540, so together they paint that area 500 times over.
  const shapes = shape(place(0, 0, 960, 540) + gradient, 'a').repeat(500)
  const { slides } = convertDeck({
    slides: [group ? `<p:grpSp>${group}${shapes}</p:grpSp>` : shapes],
  })
  const fills = nodesOfType(slides[0]!, 'shape').map(
    ({ attrs }) => (attrs!.fill_config as { fill: string }).fill,
  )
  // The first is still a gradient, so its fill is no plain colour. The last gets the mean of black
  // and white, 128 of 255 in each channel.
  expect(fills[0]).not.toMatch(/^#/)
  expect(fills.at(-1)).toBe('#808080')
})

it('leaves out an outline that would keep a browser busy, but not its text or the next shape', () => {
  // The path is 1 by 1 and is stretched to 40 by 1000, so each of these strokes runs the whole
  // height of the shape. With 2000 turns that is 4000 strokes of over 1000 pixels each.
  const zigzag = '<a:lnTo><a:pt x="0" y="1"/></a:lnTo><a:lnTo><a:pt x="1" y="0"/></a:lnTo>'
  const outlined = (turns: number, text: string) => {
    const path = `<a:path w="1" h="1">${zigzag.repeat(turns)}</a:path>`
    const outline = `<a:custGeom><a:pathLst>${path}</a:pathLst></a:custGeom>`
    const fill = '<a:solidFill><a:srgbClr val="000000"/></a:solidFill>'
    return shape(place(0, 0, 40, 1000) + outline + fill, text)
  }
  const { objects } = convertDeck({ slides: [outlined(2000, 'endless') + outlined(1, 'short')] })
  const shown = objects().map(object => {
    const { pathList } = nodesOfType(object, 'shape')[0]!.attrs!.custGeomDefinition as {
      pathList: { paths: unknown[] }[]
    }
    return [textOf(object), pathList.map(({ paths }) => paths.length)]
  })
  // The shape keeps its node and text with an empty list of paths. The two commands of the short
  // one show that the limit hit by its neighbour does not carry over.
  expect(shown).toEqual([
    ['endless', []],
    ['short', [2]],
  ])
})

it('lets plain texts follow the deck, and frames their master', () => {
  const style = (name: string, attributes: string) =>
    `<${name}><a:lvl1pPr><a:defRPr ${attributes}/></a:lvl1pPr></${name}>`
  // Three styles compete here. The plain text has to take 20 points and italics from the deck and
  // not the 8 points that the master has under `p:otherStyle`; the title takes 44 from the master,
  // and the italics of the deck must not reach it.
  const { objects } = convertDeck({
    slides: [shape(place(0, 0, 9, 9), 'plain') + shape(place(0, 0, 9, 9), 'frame', title)],
    settings: style('p:defaultTextStyle', 'sz="2000" i="1"'),
    master: `<p:sldMaster><p:cSld><p:spTree/></p:cSld><p:txStyles>${style('p:titleStyle', 'sz="4400"')}
      ${style('p:otherStyle', 'sz="800"')}</p:txStyles></p:sldMaster>`,
  })
  const looks = objects().map(object =>
    nodesOfType(object, 'text')[0]?.marks?.map(({ _, value }) => `${_} ${value ?? 'on'}`),
  )
  expect(looks).toEqual([
    ['font_size 20', 'font_family Arial', 'em on'],
    ['font_size 44', 'font_family Arial'],
  ])
})

it('fills a frame with the style that it names itself, not with its master’s colour', () => {
  const fill = (color: string) => `<a:solidFill><a:srgbClr val="${color}"/></a:solidFill>`
  const styled = (color: string, properties = '') =>
    shape(`${place(0, 0, 9, 9)}${properties}`, 'a', title).replace(
      '<p:txBody>',
      `<p:style><a:fillRef idx="1"><a:srgbClr val="${color}"/></a:fillRef></p:style><p:txBody>`,
    )
  // `phClr` is a gap that the colour of the reference fills, so the same entry paints one shape
  // green and another blue. The entry for backgrounds has a colour of its own and ignores the one
  // handed in.
  const theme = `<a:theme><a:themeElements><a:fmtScheme><a:fillStyleLst><a:solidFill>
    <a:schemeClr val="phClr"/></a:solidFill></a:fillStyleLst><a:bgFillStyleLst>${fill('123456')}
    </a:bgFillStyleLst></a:fmtScheme></a:themeElements></a:theme>`
  // The gradient of the second shape has no stops and so names no paint; the style decides as if
  // it were absent. Numbers from 1001 on count through the list for backgrounds, which makes 1001
  // its first entry. The red of the master would show up wherever the style was passed over.
  const { objects } = convertDeck({
    slides: [
      styled('00FF00') +
        styled('0000FF', '<a:gradFill rotWithShape="1"/>') +
        styled('00FF00').replace('idx="1"', 'idx="1001"'),
    ],
    master: shape(`${place(0, 0, 9, 9)}${fill('FF0000')}`, '', title),
    parts: {
      'ppt/slideMasters/_rels/slideMaster1.xml.rels':
        '<Relationships><Relationship Id="t" Type="x/theme" Target="/ppt/theme.xml"/></Relationships>',
      'ppt/theme.xml': theme,
    },
  })
  const fills = objects().map(object => object.content?.[0]?.attrs?.fill_config)
  expect(fills).toMatchObject([
    { fill: '#00ff00' },
    { fill: '#0000ff' },
    // one of those for backgrounds
    { fill: '#123456' },
  ])
})

it('turns the text of a diagram’s shape on from the shape', () => {
  const turned = shape(
    `${place(100, 0, 20, 80, 'rot="5400000"')}<a:prstGeom prst="hexagon"/>`,
    'a',
  ).replace('</p:sp>', `${place(75, 32, 70, 16, 'rot="-5400000"')}</p:sp>`)
  // `place` writes its frame as `a:xfrm`, but the place of a diagram’s text has a name of its own.
  // Only the frame with the opposite turn is renamed; the shape’s own stays as it is.
  const placed = turned.replace(/<a:xfrm rot="-5400000">(.*)<\/a:xfrm><\/p:sp>/, (_, inner) => {
    return `<dsp:txXfrm rot="-5400000">${inner}</dsp:txXfrm></p:sp>`
  })
  const { objects } = convertDeck({
    slides: [placed.replace('<a:bodyPr/>', '<a:bodyPr lIns="0"/>')],
  })
  const text = objects().at(-1)!
  // The turns of 90 and -90 degrees cancel out, so the text is upright. Its box is that of the
  // shape as seen on the page: the centre stays at 110, 40 and the sides of 20 and 80 change
  // places, which gives 70, 30.
  expect(text.attrs?.transform).toEqual({ left: 70, top: 30, width: 80, height: 20 })
  // The file puts the text at 75 to 145 within a box from 70 to 150, which leaves 5 on both sides.
  // The left inset is set to 0, while the right one keeps its default of 9.6 pixels and so comes
  // to 14.6.
  expect(nodesOfType(text, 'text_block')[0]?.attrs?.padding).toMatchObject({ left: 5, right: 14.6 })
})

it.each([
  ['turned', 'rot="10800000"', 'rot="10800000"'],
  ['mirrored', 'flipH="1"', ''],
])(
  'keeps the text of a %s shape of a diagram within its outline where the file names no other place',
  (_, turn, textTurn) => {
    const box = place(0, 0, 100, 40, turn)
    const arrow = shape(`${box}<a:prstGeom prst="homePlate"/>`, 'a')
    // The text is given the very box of its shape, which says nothing about where it may go within
    // the outline. In the turned case its second half turn also brings it upright again.
    const own = place(0, 0, 100, 40, textTurn).replaceAll('a:xfrm', 'dsp:txXfrm')
    // With both insets at 0, the padding holds nothing but the room that the outline takes.
    const { objects } = convertDeck({
      slides: [
        arrow
          .replace('</p:sp>', `${own}</p:sp>`)
          .replace('<a:bodyPr/>', '<a:bodyPr lIns="0" rIns="0"/>'),
      ],
    })
    const [text] = nodesOfType(objects().at(-1)!, 'text_block')
    // The tip at the left is half as wide as the arrow is high; text may fill the half of it.
    expect(text?.attrs?.padding).toMatchObject({ left: 10, right: 0 })
  },
)

it('reads comments on slides and on shapes, with their answers', () => {
  // Older comments name the one they answer by author and number, in an extension behind the text.
  const old = (number: number, text: string, more = '') =>
    `<p:cm authorId="0" idx="${number}" dt="2020-01-02T03:04:05Z"><p:text>${text}</p:text>${more}</p:cm>`
  const answerTo = (number: number) =>
    `<p:extLst><p:ext><p15:threadingInfo><p15:parentCm authorId="0" idx="${number}"/></p15:threadingInfo></p:ext></p:extLst>`
  const words = (text: string) =>
    `<p188:txBody><a:p><a:r><a:t>${text}</a:t></a:r></a:p></p188:txBody>`
  const { comments, slides, objects } = convertDeck({
    slides: [shape(place(0, 0, 9, 9), 'a')],
    links: { old: ['comments', '../comments/1.xml'], new: ['comments', '../comments/2.xml'] },
    parts: {
      'ppt/comments/1.xml': `<p:cmLst>${old(1, 'One')}${old(2, 'Two', answerTo(1))}${old(5, 'Five', answerTo(2))}</p:cmLst>`,
      'ppt/comments/2.xml': `<p188:cmLst><p188:cm id="{3}" authorId="{A}" status="resolved">
        <ac:deMkLst><pc:docMk/><pc:sldMk/><ac:spMk id="2"/></ac:deMkLst>
        <p188:replyLst><p188:reply id="{4}">${words('Four')}</p188:reply></p188:replyLst>
        ${words('Three')}</p188:cm></p188:cmLst>`,
    },
  })
  // Five answers Two, which is itself an answer. Replies have one level only, so both end up below
  // One, in their order.
  expect(comments).toMatchObject([
    {
      text: 'One',
      status: 0,
      timestamp: Date.UTC(2020, 0, 2, 3, 4, 5),
      replies: [{ text: 'Two' }, { text: 'Five' }],
    },
    { id: '{3}', text: 'Three', status: 1, replies: [{ text: 'Four' }] },
  ])
  // The older comment belongs to the slide as a whole. The newer one names a shape by its id, and
  // so it is the object that refers to it.
  expect(slides[0]?.attrs?.trackingSelf).toEqual([comments[0]!.id])
  expect(objects()[0]?.attrs?.trackingSelf).toEqual(['{3}'])
})

const black = '<a:srgbClr val="000000"><a:alpha val="40000"/></a:srgbClr>'
const cast = `<a:effectLst><a:outerShdw dist="95250" dir="0">${black}</a:outerShdw></a:effectLst>`
const greenFill = '<a:solidFill><a:srgbClr val="00FF00"/></a:solidFill>'

it.each([
  ['where nothing else is seen of their box', '', cast, { x: 10, color: '#00000066' }],
  ['not from a box that is filled', greenFill, cast, undefined],
  ['not if they have none', '', '<a:effectLst/>', undefined],
])('lets letters throw a shadow: %s', (_, fill, effects, shadow) => {
  // The style of the list has a shadow at 1 pixel and the run its own at 10, so the expected 10
  // proves that the run wins. An empty list of effects is a statement too: it takes the inherited
  // shadow away.
  const text = `<a:lstStyle><a:lvl1pPr><a:defRPr>${cast.replace('95250', '9525')}</a:defRPr></a:lvl1pPr></a:lstStyle><a:p><a:r><a:rPr>${effects}</a:rPr><a:t>a</a:t></a:r></a:p>`
  const { objects } = convertDeck({ slides: [shape(place(0, 0, 40, 20) + fill, text)] })
  const found = objects()[0]?.attrs?.shadow
  if (shadow) expect(found).toMatchObject(shadow)
  else expect(found).toBeUndefined()
  // This is the mark on the letters, while `found` above belongs to the whole object. A shadow is
  // expected in one of the two at most: on the object if the box has no fill, on the letters if it
  // has one, since the box would otherwise seem to throw it.
  const onShape = nodesOfType(objects()[0]!, 'text')[0]?.marks?.find(({ _ }) => _ === 'text_shadow')
  if (fill) expect(onShape).toMatchObject({ x: 10, y: 0, value: '#00000066' })
  else expect(onShape).toBeUndefined()
})

it('shows raised letters by the shade below them', () => {
  const shade = (color: string, dir: number) =>
    `<a:cont><a:effect ref="fillLine"/><a:outerShdw dist="9525" dir="${dir}"><a:srgbClr val="${color}"/></a:outerShdw></a:cont>`
  // The white shade falls to the left and the grey one to the right, each by 1 pixel. Only the
  // grey is expected as a shadow.
  const effects = `<a:effectDag>${shade('FFFFFF', 10_800_000)}${shade('666666', 0)}<a:effect ref="fillLine"/></a:effectDag>`
  const blend =
    '<a:gradFill><a:gsLst><a:gs pos="0"><a:srgbClr val="FF0000"/></a:gs><a:gs pos="100000"><a:srgbClr val="0000FF"/></a:gs></a:gsLst></a:gradFill>'
  // The plain run comes first to show that nothing is raised without the effects. The last has
  // them together with a gradient as its fill, and gets no shadow.
  const looks = ['', effects, blend + effects]
  const text = `<a:p>${looks.map(look => `<a:r><a:rPr>${look}</a:rPr><a:t>a</a:t></a:r>`).join('')}</a:p>`
  const { objects } = convertDeck({ slides: [shape(place(0, 0, 40, 20), text)] })
  const found = nodesOfType(objects()[0]!, 'text').map(({ marks = [] }) =>
    marks.find(({ _ }) => _ === 'text_shadow'),
  )
  expect(found).toMatchObject([undefined, { x: 1, y: 0, value: '#666666' }, undefined])
})

// A blurred edge has only half its strength at the outline, so the glow’s 40 percent are doubled
// to 80, which is `cc`. In the second case the colour tells which effect was chosen, as the shadow
// would be blue. A negative height marks the shadow that lies on the ground.
it.each([
  [
    'a glow as strong at the outline as its colour',
    `<a:glow rad="95250">${black}</a:glow>`,
    '#000000cc',
  ],
  [
    'a wide glow rather than the small shadow that falls from the same shape',
    `<a:glow rad="95250">${black}</a:glow><a:outerShdw blurRad="9525" dist="9525"><a:srgbClr val="0000FF"/></a:outerShdw>`,
    '#000000cc',
  ],
  [
    'no shadow that lies on the ground',
    `<a:outerShdw sy="-19000">${black}</a:outerShdw>`,
    undefined,
  ],
])('draws %s', (_, effect, color) => {
  const properties = `${place(0, 0, 40, 20)}${greenFill}<a:effectLst>${effect}</a:effectLst>`
  const { objects } = convertDeck({ slides: [shape(properties)] })
  const shadow = objects()[0]?.attrs?.shadow as { color: string } | undefined
  expect(shadow?.color).toBe(color)
})
