/*
 * Checks how drawings written as XML become nodes with a frame, a config and, on a page, an
 * anchor. Small helpers build the XML around what a test is about: `inline` and `anchored` make
 * the frame, `picture` and `shape` its content, and `read` hands it to `readDrawing` with shared
 * surroundings. Tests that need further parts, such as diagrams and charts, make surroundings of
 * their own, and a few call `readFigures` to look at the bare boxes. To follow the numbers: 9525
 * EMU are a px, and angles are 60000ths of a degree.
 */
import { expect, it, vi } from 'vitest'
import type { GeometryDefinition } from '#office/drawing/geometry/stored-outline.ts'
import type { NodeJson } from '../document-json.ts'
import { relationshipsXml } from '../testing/make-package.ts'
import { nodesInLine } from './nodes-in-line.ts'
import { nodesOf } from './placed-drawing.ts'
import { readDrawing } from './read-drawing.ts'
import { readFigures } from './read-figures.ts'
import { surroundingsWith, xml } from './testing/drawing-fixtures.ts'

/**
 * The path of a part serves as its relationship id here and comes back as `file_id`, so a test can
 * tell which of the two images was taken.
 */
const surroundings = surroundingsWith({
  'word/media/a.png': 'a',
  'word/media/a.svg': 'a',
})

const read = (text: string) => readDrawing(xml(text), surroundings)

/**
 * A frame in the line of text, 952500 / 9525 = 100 px wide and 50 high.
 */
const inline = (content: string) => `<w:drawing><wp:inline><wp:extent cx="952500" cy="476250"/>
  <a:graphic><a:graphicData>${content}</a:graphicData></a:graphic></wp:inline></w:drawing>`

/**
 * A frame on the page. Its horizontal place is written twice: the first alternate is a share in
 * percent, the fallback is 190500 EMU, or 20 px from the edge of the page, which is what the tests
 * expect.
 */
const anchored = (content: string) => `<w:drawing>
  <wp:anchor relativeHeight="7" behindDoc="1" distL="95250">
    <mc:AlternateContent>
      <mc:Choice><wp:positionH relativeFrom="margin"><wp14:pctPosHOffset>5000</wp14:pctPosHOffset></wp:positionH></mc:Choice>
      <mc:Fallback><wp:positionH relativeFrom="page"><wp:posOffset>190500</wp:posOffset></wp:positionH></mc:Fallback>
    </mc:AlternateContent>
    <wp:positionV relativeFrom="bottomMargin"><wp:align>center</wp:align></wp:positionV>
    <wp:extent cx="952500" cy="476250"/><wp:wrapSquare/>
    <a:graphic><a:graphicData>${content}</a:graphicData></a:graphic>
  </wp:anchor></w:drawing>`

const size = '<a:off x="0" y="0"/><a:ext cx="952500" cy="476250"/>'

/**
 * Turned by 90° and flipped, so that picture and frame differ: 100 by 50 px before the turn need
 * 50 by 100 after it.
 */
const picture = (blip: string, more = '') => `<pic:pic>
  <pic:blipFill>${blip}${more}</pic:blipFill>
  <pic:spPr><a:xfrm rot="5400000" flipH="1">${size}</a:xfrm><a:prstGeom prst="ellipse"/></pic:spPr></pic:pic>`

const shape = (properties: string, content = '') => `<wps:wsp>
  <wps:spPr>${properties}</wps:spPr>
  <wps:txbx><w:txbxContent>${content}</w:txbxContent></wps:txbx><wps:bodyPr anchor="ctr"/></wps:wsp>`

const configOf = (node: NodeJson | undefined) => node?.attrs?.config

it('reads a turned picture with its crop, and rather the drawing that its dots were made from', () => {
  const blip = `<a:blip r:embed="word/media/a.png"><a:extLst><a:ext>
    <asvg:svgBlip r:embed="word/media/a.svg"/></a:ext></a:extLst></a:blip>`
  const [drawing] = read(inline(picture(blip, '<a:srcRect l="10000" b="25%"/>')))
  // The frame counts the turn, while the config below keeps 100 by 50 with `deg` 90. Crops come
  // out in 1000ths of a percent, so "25%" becomes 25000 and 10000 stays as it is.
  expect(drawing).toMatchObject({ width: 50, height: 100 })
  expect(configOf(drawing?.node)).toMatchObject({
    file_id: 'word/media/a.svg',
    type: 'ellipse',
    width: 100,
    height: 50,
    deg: 90,
    flip_h: true,
    crop: { l: 10000, t: 0, r: 0, b: 25000 },
    'stroke-width': 0,
  })
})

it('keeps what its author says that a picture shows', () => {
  // `inline` writes no `wp:docPr`, so it is put in here. The description has to win over the name,
  // and loses the space at its end.
  const described = inline(picture('<a:blip r:embed="word/media/a.png"/>')).replace(
    '<a:graphic>',
    '<wp:docPr id="1" name="Picture 1" descr="A hill "/><a:graphic>',
  )
  expect(read(described)[0]?.node.attrs?.alt).toBe('A hill')
})

it('keeps the place of a picture that lies outside the file free, and none for one that is missing in it', () => {
  // `r:link` names a picture elsewhere. Its frame stays, without fill or line, so that the text
  // around it keeps its place.
  const [linked] = read(inline(picture('<a:blip r:link="outside"/>')))
  expect(linked).toMatchObject({ width: 50, height: 100 })
  expect(configOf(linked?.node)).toMatchObject({ fill: 'none', stroke: 'none' })
  expect(read(inline(picture('<a:blip r:embed="missing"/>')))).toEqual([])
})

it('takes the first of the alternates that it can draw', () => {
  const drawn = inline(picture('<a:blip r:embed="word/media/a.png"/>'))
  // The chart refers to a part that the surroundings don't have, so the choice gives nothing to
  // draw and the fallback has to be read.
  const [drawing] = read(`<mc:AlternateContent>
    <mc:Choice Requires="cx1">${inline('<cx:chart r:id="x"/>')}</mc:Choice>
    <mc:Fallback>${drawn}</mc:Fallback></mc:AlternateContent>`)
  expect(configOf(drawing?.node)).toMatchObject({ file_id: 'word/media/a.png' })
})

it('takes the picture that stands for one in a format of few programs', () => {
  const fillOf = (part: string) =>
    `<pic:blipFill><a:blip r:embed="word/media/${part}"/></pic:blipFill>`
  // Here the alternates stand inside the picture, around its fill. Both images exist, so `file_id`
  // shows that the fallback was taken and not the choice for `ma`.
  const [drawing] = read(
    inline(`<pic:pic><mc:AlternateContent><mc:Choice Requires="ma">${fillOf('a.svg')}</mc:Choice>
      <mc:Fallback>${fillOf('a.png')}</mc:Fallback></mc:AlternateContent></pic:pic>`),
  )
  expect(configOf(drawing?.node)).toMatchObject({ file_id: 'word/media/a.png' })
})

it('places the members of a turned group over each other in its frame', () => {
  // Measured in units of the group, whose 40 by 20 cover 100 by 50 px. A member of 10 by 10 is
  // thus 25 px wide and high. `a:grpFill` takes over the red of the group.
  const member = (x: number, rot = 0) =>
    shape(`<a:xfrm rot="${rot}"><a:off x="${x}" y="0"/><a:ext cx="10" cy="10"/></a:xfrm>
      <a:prstGeom prst="roundRect"><a:avLst><a:gd name="adj" fmla="val 5"/></a:avLst></a:prstGeom>
      <a:grpFill/>`)
  const [drawing, ...others] = read(
    anchored(`<wpg:wgp><wpg:grpSpPr>
      <a:xfrm rot="10800000">${size}<a:chOff x="0" y="0"/><a:chExt cx="40" cy="20"/></a:xfrm>
      <a:solidFill><a:srgbClr val="FF0000"/></a:solidFill></wpg:grpSpPr>
      ${member(0)}${member(30, 5400000)}</wpg:wgp>`),
  )
  expect(others).toEqual([])
  // Despite `behindDoc`, `behindText` is false, as `wp:wrapSquare` has the text keep out of the
  // way. `distL` of 95250 gives the 10 px at the left.
  expect(drawing).toMatchObject({
    width: 100,
    height: 50,
    anchor: {
      horizontal: { from: 'page', offset: 20 },
      vertical: { from: 'bottomMargin', align: 'center' },
      overlapsText: false,
      behindText: false,
      order: 7,
      distance: { left: 10 },
    },
  })
  const red = { type: 'rect_round', customized_points: { adj: 5 }, fill: '#ff0000', stroke: 'none' }
  const box = { width: 25, height: 25, top: 25 }
  // The half turn of the group moves its members too: the first goes from 0 to 100 - 25 = 75 px,
  // and from the top down to 25. The second adds the 180° to its own 90 and gets 270.
  expect(nodesOf(drawing!).map(configOf)).toMatchObject([
    { ...red, ...box, left: 75, deg: 180 },
    { ...red, ...box, deg: 270 },
  ])
  // In a line the first one takes the frame's room, the second next to none.
  const roomOf = (nodes: readonly NodeJson[]) =>
    nodes.map(node => {
      const config = configOf(node) as Record<string, number>
      return config.paddingLeft! + config.width! + config.paddingRight!
    })
  // With one overlay the first node takes 100 - 2 · 0.125 = 99.75 px. The overlay is still drawn
  // 25 px wide; negative padding brings its room down to 0.125.
  expect(roomOf(nodesOf(drawing!))).toEqual([99.75, 0.125])
  // One that is wider than the line would be parted there.
  expect(roomOf(nodesInLine(drawing!, 60))).toEqual([58.75, 0.125])
  // Where the second one is at the left of the first, both still stand in the same place of the frame.
  const placesOf = (nodes: readonly NodeJson[], isMirrored: boolean) => {
    const [first, second] = nodes.map(node =>
      Number((configOf(node) as { paddingLeft?: number }).paddingLeft),
    )
    // How far the second one lies from the first. It starts where the room of the first ends or,
    // in a line that runs to the left, its own room before the first. The paddings then shift both
    // within their rooms.
    const [firstRoom, secondRoom] = roomOf(nodes)
    return second! - first! + (isMirrored ? -secondRoom! : firstRoom!)
  }
  const inPlace = placesOf(nodesInLine(drawing!, 200), false)
  expect(placesOf(nodesInLine(drawing!, 200, true), true)).toBeCloseTo(inPlace)
  expect(placesOf(nodesInLine(drawing!, 60, true), true)).toBeCloseTo(inPlace)
})

it('places a picture that lies on its side by its box before it was turned', () => {
  const blip = picture('<a:blip r:embed="word/media/a.png"/>')
  const [lying] = read(anchored(blip))
  const [upright] = read(anchored(blip.replace('rot="5400000"', '')))
  // The offset of 20 px belongs to the box before the turn, which is 100 wide and has its middle
  // at 70. Turned, it is 50 wide around the same middle and starts at 45. Vertically both are
  // aligned by `center`, so nothing differs.
  expect([lying, upright].map(drawing => drawing?.anchor?.horizontal.offset)).toEqual([45, 20])
  expect(lying?.anchor?.vertical).toEqual(upright?.anchor?.vertical)
})

it('keeps text off the line and the shadow of a picture, which lies behind it', () => {
  const framed = `<wps:wsp><wps:spPr><a:xfrm>${size}</a:xfrm><a:prstGeom prst="rect"/>
    <a:solidFill><a:srgbClr val="FF0000"/></a:solidFill><a:effectLst><a:outerShdw blurRad="95250" dist="0">
    <a:srgbClr val="000000"/></a:outerShdw></a:effectLst></wps:spPr></wps:wsp>`
  // Adds a reach of 10 px at the left of the frame and 20 at the right. `$&` puts back the tag
  // that was matched.
  const withReach = (drawing: string) =>
    drawing.replace('<a:graphic>', '<wp:effectExtent l="95250" t="0" r="190500" b="0"/>$&')
  const [beside] = read(withReach(anchored(framed)))
  // At the left, 10 px of `distL` and 10 of reach add up. The right has no distance of its own, so
  // its 20 are reach alone.
  expect(beside?.anchor?.distance).toMatchObject({ left: 20, right: 20, top: 0 })
  // A blur of 95250 EMU reaches 10 px beyond the shape on all sides, so 100 by 50 becomes 120 by
  // 70. The shadow comes first, as it lies behind.
  const shadow = { left: -10, top: -10, width: 120, height: 70 }
  expect(nodesOf(beside!).map(configOf)).toMatchObject([shadow, { width: 100, fill: '#ff0000' }])
  const [inLine] = read(withReach(inline(framed)))
  // Without an anchor there is no distance to hold the reach, so the frame itself grows: 10 + 100
  // + 20 px.
  expect(inLine).toMatchObject({ width: 130, height: 50 })
  const lowShadow = inline(
    picture('<a:blip r:embed="word/media/a.png"/>').replace(' rot="5400000"', ''),
  )
  const [alone] = read(
    lowShadow.replace('<a:graphic>', '<wp:effectExtent l="0" t="0" r="0" b="190500"/>$&'),
  )
  expect(configOf(alone?.node)).toMatchObject({ paddingBottom: 20 })
})

it('turns a photo as the camera of its frame is turned, but not one that is seen from the side', () => {
  const turnOf = (rotation: string) => {
    const scene = `<a:scene3d><a:camera prst="orthographicFront"><a:rot ${rotation}/></a:camera></a:scene3d>`
    const [drawing] = read(
      inline(shape(`<a:xfrm>${size}</a:xfrm><a:prstGeom prst="rect"/>${scene}`)),
    )
    return (configOf(drawing?.node) as { deg?: number }).deg
  }
  // `rev` of 360000 is 6°, and the picture turns the other way: 360 - 6 = 354. The second camera
  // has a `lat` of 316°, which tilts the frame, so no turn is taken from it.
  expect(turnOf('lat="0" lon="0" rev="360000"')).toBe(354)
  expect(turnOf('lat="18960000" lon="0" rev="360000"')).toBeUndefined()
})

it('shows the text of a shape inside a text box, where shapes are not drawn', () => {
  // The star is a drawing within the text of the outer box. Its paragraph has to come out between
  // the words around it, while its outline is dropped.
  const inner = inline(shape('<a:prstGeom prst="star5"/>', '<w:p>inside</w:p>'))
  const [drawing] = read(
    inline(shape('<a:prstGeom prst="rect"/>', `<w:p>before${inner}</w:p><w:p>after</w:p>`)),
  )
  // `wps:bodyPr` names no insets, so the usual ones count: 91440 and 45720 EMU are 9.6 and 4.8 px.
  expect(drawing?.node.content).toMatchObject([
    {
      type: 'text_box',
      attrs: { anchor: 'ctr', lIns: 9.6, tIns: 4.8 },
      content: [
        { type: 'paragraph', content: [{ text: 'before' }] },
        { type: 'paragraph', content: [{ text: 'inside' }] },
        { type: 'paragraph', content: [{ text: 'after' }] },
      ],
    },
  ])
})

it('writes an outline that drawings lack as numbers', () => {
  // `half` is w · 1 / 2 = 476250, while `r` and `b` are the right and the lower edge. The result
  // has to hold plain numbers in place of these names.
  const path = `<a:custGeom><a:gdLst><a:gd name="half" fmla="*/ w 1 2"/></a:gdLst><a:pathLst><a:path>
    <a:moveTo><a:pt x="half" y="0"/></a:moveTo><a:lnTo><a:pt x="r" y="b"/></a:lnTo></a:path></a:pathLst></a:custGeom>`
  // 'constructor' is no preset, but plain JavaScript objects inherit a property of that name. It
  // has to end as a `rect`, not as an outline found by accident.
  const outlines = [path, '<a:prstGeom prst="funnel"/>', '<a:prstGeom prst="constructor"/>']
  const [own, funnel, unknown] = outlines.map(outline =>
    configOf(read(inline(shape(outline)))[0]?.node),
  )
  expect(own).toMatchObject({
    type: 'customGeometry',
    custGeomDefinition: {
      pathList: [
        {
          w: 952500,
          h: 476250,
          paths: [{ point: { x: 476250, y: 0 } }, { point: { x: 952500, y: 476250 } }],
        },
      ],
    },
  })
  expect(funnel).toMatchObject({ type: 'customGeometry' })
  expect(unknown).toMatchObject({ type: 'rect' })
})

it('lets the rim of a gear run from tooth to tooth, not the long way round', () => {
  const config = configOf(read(inline(shape('<a:prstGeom prst="gear6"/>')))[0]?.node)
  const { custGeomDefinition } = config as { custGeomDefinition: GeometryDefinition }
  const arcs = custGeomDefinition.pathList![0]!.paths.flatMap(({ arcAttrs }) => arcAttrs ?? [])
  expect(arcs).toHaveLength(6)
  // An arc that takes the long way round would sweep more than 180°.
  for (const { swAng } of arcs) expect(Math.abs(Number(swAng)) / 60_000).toBeLessThan(90)
})

it('reads a diagram from the shapes that it was last drawn with', () => {
  const withDiagram = surroundingsWith({
    'word/data1.xml': `<dgm:dataModel><dgm:extLst><a:ext>
      <dsp:dataModelExt relId="word/drawing1.xml"/></a:ext></dgm:extLst></dgm:dataModel>`,
    'word/drawing1.xml': `<dsp:drawing><dsp:spTree><dsp:sp>
      <dsp:spPr><a:xfrm>${size}</a:xfrm><a:prstGeom prst="rect"/></dsp:spPr>
      <dsp:txBody><a:bodyPr/><a:lstStyle><a:lvl1pPr algn="ctr"><a:defRPr sz="1000" b="1"/></a:lvl1pPr></a:lstStyle>
      <a:p><a:r><a:rPr sz="1200"/><a:t>Step</a:t></a:r></a:p>
      <a:p><a:pPr><a:spcBef><a:spcPts val="900"/></a:spcBef></a:pPr><a:r><a:t>Next</a:t></a:r></a:p></dsp:txBody>
      </dsp:sp></dsp:spTree></dsp:drawing>`,
  })
  const [drawing] = readDrawing(xml(inline('<dgm:relIds r:dm="word/data1.xml"/>')), withDiagram)
  const [step, next] = drawing!.node.content![0]!.content!
  // Whatever is usual in the document around it.
  const spacing = { lineBox: expect.any(Object), paddingTop: 0, paddingBottom: 0 }
  // `sz` counts 100ths of a pt: the 12 pt of the run win over the 10 of the list style, while bold
  // and the centring are inherited from there.
  expect(step).toEqual({
    type: 'paragraph',
    attrs: { textAlign: 'center', ...spacing },
    content: [
      { type: 'text', text: 'Step', marks: [{ _: 'font_size', value: 12 }, { _: 'strong' }] },
    ],
  })
  // `spcPts` of 900 are 9 pt, which are 12 px.
  expect(next?.attrs).toEqual({ textAlign: 'center', ...spacing, paddingTop: 12 })
})

it('lays the ground of a diagram behind its shapes', () => {
  const paint = (color: string) => `<a:solidFill><a:srgbClr val="${color}"/></a:solidFill>`
  const withDiagram = surroundingsWith({
    'word/data1.xml': `<dgm:dataModel><dgm:bg>${paint('339933')}</dgm:bg>
      <dgm:whole><a:ln>${paint('112233')}</a:ln></dgm:whole>
      <dgm:extLst><a:ext><dsp:dataModelExt relId="word/drawing1.xml"/></a:ext></dgm:extLst></dgm:dataModel>`,
    'word/drawing1.xml': `<dsp:drawing><dsp:spTree><dsp:sp><dsp:spPr><a:xfrm>${size}</a:xfrm>
      <a:prstGeom prst="rect"/>${paint('445566')}</dsp:spPr></dsp:sp></dsp:spTree></dsp:drawing>`,
  })
  const found = readDrawing(xml(inline('<dgm:relIds r:dm="word/data1.xml"/>')), withDiagram)
  // JSON keeps the order of the nodes, so both colours of the ground before that of the shape show
  // that the ground lies behind.
  expect(JSON.stringify(found).match(/339933|112233|445566/g)).toEqual([
    '112233',
    '339933',
    '445566',
  ])
})

// The words are white by the `a:fontRef` of their shape. Its `modelId` leads to a point labelled
// `node1`, for which the colours part has 112233. That colour steps in where the fill is as good
// as white.
it.each([
  ['white', '<a:solidFill><a:srgbClr val="FFFFFF"/></a:solidFill>', '#112233'],
  [
    'nearly white',
    `<a:gradFill><a:gsLst><a:gs pos="0"><a:srgbClr val="FDFDFD"/></a:gs>
      <a:gs pos="100000"><a:srgbClr val="F4F4F4"/></a:gs></a:gsLst></a:gradFill>`,
    '#112233',
  ],
  [
    'yellow, where they are seen',
    '<a:solidFill><a:srgbClr val="FFE699"/></a:solidFill>',
    '#ffffff',
  ],
])(
  'gives white words of a diagram its own colour where they are hidden: on %s',
  (_, fill, color) => {
    const withDiagram = surroundingsWith({
      'word/data1.xml': `<dgm:dataModel><dgm:ptLst><dgm:pt modelId="1" type="pres">
      <dgm:prSet presStyleLbl="node1"/></dgm:pt></dgm:ptLst><dgm:extLst><a:ext>
      <dsp:dataModelExt relId="word/drawing1.xml"/></a:ext></dgm:extLst></dgm:dataModel>`,
      'word/colors1.xml': `<dgm:colorsDef><dgm:styleLbl name="node1"><dgm:txFillClrLst>
      <a:srgbClr val="112233"/></dgm:txFillClrLst></dgm:styleLbl></dgm:colorsDef>`,
      'word/drawing1.xml': `<dsp:drawing><dsp:spTree><dsp:sp modelId="1">
      <dsp:spPr><a:xfrm>${size}</a:xfrm>${fill}</dsp:spPr>
      <dsp:style><a:fontRef idx="minor"><a:srgbClr val="FFFFFF"/></a:fontRef></dsp:style>
      <dsp:txBody><a:bodyPr/><a:p><a:r><a:t>Step</a:t></a:r></a:p></dsp:txBody>
      </dsp:sp></dsp:spTree></dsp:drawing>`,
    })
    const frame = inline('<dgm:relIds r:dm="word/data1.xml" r:cs="word/colors1.xml"/>')
    expect(JSON.stringify(readDrawing(xml(frame), withDiagram))).toContain(color)
  },
)

it('keeps the text of shapes that were copied from slides', () => {
  // Such a canvas keeps the words in `a:txSp`, not in a text box of the document.
  const copied = `<lc:lockedCanvas><a:grpSpPr/><a:sp><a:spPr><a:xfrm>${size}</a:xfrm></a:spPr>
    <a:txSp><a:txBody><a:bodyPr/><a:p><a:r><a:t>Words</a:t></a:r></a:p></a:txBody><a:useSpRect/></a:txSp></a:sp></lc:lockedCanvas>`
  expect(JSON.stringify(read(inline(copied)))).toContain('"Words"')
})

it.each([
  ['none', 'connector'],
  ['triangle', 'shape'],
  ['diamond', 'shape'],
])('draws a line with its head as a shape: %s', (head, node) => {
  // `wps:cNvCnPr` marks a connector. With an end of type `none` there is no head to draw, and it
  // can stay one.
  const line = `<wps:cNvCnPr/><wps:spPr><a:xfrm>${size}</a:xfrm><a:prstGeom prst="line"/><a:ln><a:solidFill><a:srgbClr val="FF0000"/></a:solidFill><a:tailEnd type="${head}"/></a:ln></wps:spPr>`
  const [drawing] = read(inline(`<wps:wsp>${line}</wps:wsp>`))
  expect(drawing?.node.type).toBe(node)
})

it('keeps the text of a diagram upright where its body turns it back', () => {
  const withDiagram = surroundingsWith({
    'word/data1.xml': `<dgm:dataModel><dgm:extLst><a:ext>
      <dsp:dataModelExt relId="word/drawing1.xml"/></a:ext></dgm:extLst></dgm:dataModel>`,
    'word/drawing1.xml': `<dsp:drawing><dsp:spTree><dsp:sp>
      <dsp:spPr><a:xfrm rot="5400000">${size}</a:xfrm><a:prstGeom prst="pieWedge"/></dsp:spPr>
      <dsp:txBody><a:bodyPr rot="-5400000"/><a:p><a:r><a:t>Step</a:t></a:r></a:p></dsp:txBody>
      <dsp:txXfrm rot="5400000">${size}</dsp:txXfrm></dsp:sp></dsp:spTree></dsp:drawing>`,
  })
  const [drawing] = readDrawing(xml(inline('<dgm:relIds r:dm="word/data1.xml"/>')), withDiagram)
  const nodes = [drawing!.node, ...(drawing!.overlays ?? [])]
  // Lists turns and words in the order of the nodes. The text has no `deg` of its own, since the
  // 90° of its frame and the -90° of its body cancel out.
  const turns = JSON.stringify(nodes).match(/"deg":[\d.]+|"text":"Step"/g)
  // Of the shape alone.
  expect(turns).toEqual(['"deg":90', '"text":"Step"'])
})

it('leaves a diagram as it was drawn in a group that is stretched', () => {
  const withDiagram = surroundingsWith({
    'word/data1.xml': `<dgm:dataModel><dgm:extLst><a:ext>
      <dsp:dataModelExt relId="word/drawing1.xml"/></a:ext></dgm:extLst></dgm:dataModel>`,
    'word/drawing1.xml': `<dsp:drawing><dsp:spTree><dsp:sp><dsp:spPr>
      <a:xfrm rot="5400000"><a:off x="95250" y="190500"/><a:ext cx="285750" cy="95250"/></a:xfrm>
      <a:prstGeom prst="rect"/></dsp:spPr></dsp:sp></dsp:spTree></dsp:drawing>`,
  })
  const frame = `<wpg:graphicFrame><wpg:xfrm><a:off x="0" y="952500"/><a:ext cx="952500" cy="952500"/></wpg:xfrm>
    <a:graphic><a:graphicData><dgm:relIds r:dm="word/data1.xml"/></a:graphicData></a:graphic></wpg:graphicFrame>`
  // Twice as high as its members say, and as wide.
  const group = `<wpg:wgp><wpg:grpSpPr><a:xfrm><a:off x="0" y="0"/><a:ext cx="952500" cy="3810000"/>
    <a:chOff x="0" y="0"/><a:chExt cx="952500" cy="1905000"/></a:xfrm></wpg:grpSpPr>${frame}</wpg:wgp>`
  const figures = readFigures(xml(group), withDiagram, { depth: 0 })
  // The group moves the frame from 100 down to 200 px, and the shape stands 20 below that. Were
  // the inside stretched as well, it would be at 240 and 20 px high.
  expect(figures[0]?.box).toMatchObject({ left: 10, top: 220, width: 30, height: 10, deg: 90 })
})

it('takes a size in percent from the part of the page that it names', () => {
  const relative =
    '<wp14:sizeRelH relativeFrom="page"><wp14:pctWidth>50000</wp14:pctWidth></wp14:sizeRelH><wp14:sizeRelV relativeFrom="margin"><wp14:pctHeight>0</wp14:pctHeight></wp14:sizeRelV></wp:inline>'
  const [drawing] = read(inline(shape('')).replace('</wp:inline>', relative))
  const [older] = read(
    '<w:pict><v:rect style="width:1px;height:50px;mso-width-percent:500;mso-width-relative:margin"/></w:pict>',
  )
  // Half of the page's width makes 400 px, and half of the room between the margins 300: the newer
  // format counts 1000ths of a percent, the older one tenths. A height of 0 percent doesn't count,
  // so the 50 px of the extent stay.
  expect([drawing, older].map(each => [each?.width, each?.height])).toEqual([
    [400, 50],
    [300, 50],
  ])
})

it('draws a gradient behind the text of its shape', () => {
  const stops = ['ff0000', '0000ff'].map(
    (color, index) => `<a:gs pos="${index * 100_000}"><a:srgbClr val="${color}"/></a:gs>`,
  )
  const fill = `<a:gradFill><a:gsLst>${stops.join('')}</a:gsLst><a:lin ang="0"/></a:gradFill>`
  const [drawing] = read(inline(shape(fill, '<w:p>words</w:p>')))
  const [ground, text] = nodesOf(drawing!)
  // The gradient becomes a picture of its own, with SVG as its `file_id`. The text lies over it,
  // so a fill there would hide it.
  const { file_id: svg } = configOf(ground) as { file_id: string }
  expect(svg.match(/stop-color="[^"]*"/g)).toEqual(['stop-color="#ff0000"', 'stop-color="#0000ff"'])
  expect(configOf(text)).toMatchObject({ fill: 'none' })
})

it.each([
  [
    '',
    '952500',
    '0',
    [
      [0, -2],
      [0, 2],
    ],
  ],
  [
    '',
    '0',
    '476250',
    [
      [2, 0],
      [-2, 0],
    ],
  ],
  [
    'rot="5400000"',
    '952500',
    '0',
    [
      [2, 0],
      [-2, 0],
    ],
  ],
])('draws a double line as two thin ones: %s %s %s', (turn, cx, cy, places) => {
  const line = `<wps:wsp><wps:spPr><a:xfrm ${turn}><a:off x="0" y="0"/><a:ext cx="${cx}" cy="${cy}"/></a:xfrm><a:prstGeom prst="line"/>
    <a:ln w="57150" cmpd="dbl"><a:solidFill><a:srgbClr val="000000"/></a:solidFill></a:ln></wps:spPr></wps:wsp>`
  const figures = readFigures(xml(line), surroundings, { depth: 0 })
  // 6 px are split into line, gap and line of 2 px each, so the middles lie 2 px to either side.
  // Adding 0 turns a -0 from rounding into 0, as `toEqual` tells them apart.
  expect(figures.map(({ box }) => [box.left, box.top].map(px => Math.round(px) + 0))).toEqual(
    places,
  )
  expect(figures[0]).toMatchObject({ line: { width: 2 } })
})

it('draws the several lines of a frame around each other', () => {
  const frame = `<wps:wsp><wps:spPr><a:xfrm><a:off x="0" y="0"/><a:ext cx="952500" cy="476250"/></a:xfrm><a:prstGeom prst="rect"/>
    <a:ln w="95250" cmpd="thickThin"><a:solidFill><a:srgbClr val="000000"/></a:solidFill></a:ln></wps:spPr></wps:wsp>`
  const [ground, ...lines] = readFigures(xml(frame), surroundings, { depth: 0 })
  expect(ground).toMatchObject({ line: undefined, box: { width: 100 } })
  // A line of 10 px reaches from 5 px outside the edge to 5 inside: the thick one from -5 to 1
  // with its middle at -2, a gap of 2, then the thin one from 3 to 5 with its middle at 4. The
  // boxes run along these middles, hence 100 + 2 · 2 and 100 - 2 · 4 px.
  expect(lines).toMatchObject([
    { box: { left: -2, top: -2, width: 104, height: 54 }, line: { width: 6 } },
    { box: { left: 4, top: 4, width: 92, height: 42 }, line: { width: 2 } },
  ])
})

it('lets a shape fade behind its text', () => {
  const effect = '<a:effectLst><a:softEdge rad="95250"/></a:effectLst>'
  const red = '<a:solidFill><a:srgbClr val="ff0000"/></a:solidFill>'
  const [drawing] = read(inline(shape(red + effect, '<w:p>words</w:p>')))
  const [ground, text] = nodesOf(drawing!)
  // The blur would soften the letters too if they stood in the same node.
  expect(configOf(ground)).toMatchObject({ file_id: expect.stringContaining('feGaussianBlur') })
  expect(configOf(text)).toMatchObject({ fill: 'none' })
})

it.each([
  ['<w:p><w:t>words</w:t></w:p>', { deg: 90, width: 50, height: 100 }],
  ['<w:p><w:t>星期三</w:t></w:p>', { file_id: expect.stringContaining('vertical-rl'), width: 100 }],
])('runs down a box as its letters do: %s', (content, config) => {
  const box = inline(shape('', content)).replace('anchor="ctr"', 'vert="eaVert"')
  const older = `<w:pict><v:rect style="width:100px;height:50px"><v:textbox
    style="layout-flow:vertical-ideographic"><w:txbxContent>${content}</w:txbxContent></v:textbox></v:rect></w:pict>`
  // Latin words run down in a box that is turned by 90°, with width and height swapped. Letters
  // such as 三 stay upright, which takes an SVG with vertical writing. Both formats have to agree,
  // and the last node is the one with the text.
  for (const drawn of [box, older]) {
    expect(configOf(nodesOf(read(drawn)[0]!).at(-1))).toMatchObject(config)
  }
})

it('leaves out columns that would keep a browser busy', () => {
  const letters = (count: number) => `<w:p>${'三'.repeat(count)}<w:t>三</w:t></w:p>`
  const box = inline(shape('', letters(1) + letters(200_000))).replace(
    'anchor="ctr"',
    'vert="eaVert"',
  )
  const { file_id: svg } = configOf(nodesOf(read(box)[0]!).at(-1)) as { file_id: string }
  // A run of letters is one match, so the paragraph of 200 000 would show up here as a long entry.
  // What is left is a single letter.
  expect(svg.match(/三+/g)).toEqual(['三'])
})

it('ends with a diagram that holds itself over and over', () => {
  const ids = '<dgm:relIds r:dm="word/data1.xml"/>'
  const frame = `<dsp:graphicFrame><a:graphic><a:graphicData>${ids}</a:graphicData></a:graphic></dsp:graphicFrame>`
  // The drawing has relationships of its own, so that its 20 frames do find the diagram again.
  // Without the stop at `isDiagram` in `readDiagram`, their number would multiply with the depth.
  const withDiagram = surroundingsWith({
    'word/data1.xml': `<dgm:dataModel><dgm:extLst><a:ext>
      <dsp:dataModelExt relId="word/drawing1.xml"/></a:ext></dgm:extLst></dgm:dataModel>`,
    'word/drawing1.xml': `<dsp:drawing><dsp:spTree>${frame.repeat(20)}</dsp:spTree></dsp:drawing>`,
    'word/_rels/drawing1.xml.rels': relationshipsXml({
      'word/data1.xml': ['diagramData', 'data1.xml'],
      'word/drawing1.xml': ['diagramDrawing', 'drawing1.xml'],
    }),
  })
  expect(readDrawing(xml(inline(ids)), withDiagram)).toEqual([])
})

it('ends with groups nested beyond all measure', () => {
  const depth = 60
  const nested = '<wpg:grpSp>'.repeat(depth) + shape('') + '</wpg:grpSp>'.repeat(depth)
  // The one shape lies deeper than groups are followed, so nothing is left to draw.
  expect(read(inline(`<wpg:wgp>${nested}</wpg:wgp>`))).toEqual([])
})

it('reads boxes once that stand in the text of lettering', () => {
  const surroundings = surroundingsWith()
  const readText = vi.spyOn(surroundings, 'readDrawnText')
  let text = 'Fair'
  for (let depth = 0; depth < 5; depth++) {
    text = inline(
      `<wps:wsp><wps:spPr><a:xfrm><a:off x="0" y="0"/><a:ext cx="952500" cy="952500"/></a:xfrm></wps:spPr><wps:txbx><w:txbxContent><w:p>${text}</w:p></w:txbxContent></wps:txbx><wps:bodyPr><a:prstTxWarp prst="textWave1"/></wps:bodyPr></wps:wsp>`,
    )
  }
  readDrawing(xml(text), surroundings)
  // Were the inner boxes read both with the text around them and by themselves, the calls would
  // multiply with the depth.
  expect(readText).toHaveBeenCalledTimes(1)
})

it('reads a chart once that a document shows over and over', () => {
  const values =
    '<c:val><c:numRef><c:numCache><c:pt idx="0"><c:v>7</c:v></c:pt></c:numCache></c:numRef></c:val>'
  const withChart = surroundingsWith({
    'word/charts/a.xml': `<c:chartSpace><c:chart><c:plotArea>
      <c:lineChart><c:ser>${values}</c:ser></c:lineChart></c:plotArea></c:chart></c:chartSpace>`,
  })
  const readXml = vi.spyOn(withChart.package, 'readXml')
  const chart = xml(inline('<c:chart r:id="word/charts/a.xml"/>'))
  const [first, second] = [1, 2].map(() => readDrawing(chart, withChart)[0]?.node.attrs?.data)
  expect(first).toMatchObject([expect.anything(), expect.arrayContaining([7])])
  expect(second).toEqual(first)
  // Other parts may be read as well, so the calls for the chart alone are counted. The second
  // drawing has to get its data without another reading.
  expect(readXml.mock.calls.filter(([part]) => part.endsWith('a.xml'))).toHaveLength(1)
})

it('has a chart on white, and what was drawn over it in its frame', () => {
  // Corners are shares of the chart's frame: 0.5 to 0.75 of 100 by 50 px gives a left of 50, a top
  // of 25 and a width of 25.
  const corner = (name: string, at: number) =>
    `<cdr:${name}><cdr:x>${at}</cdr:x><cdr:y>${at}</cdr:y></cdr:${name}>`
  const plot = '<c:plotArea><c:barChart><c:ser/></c:barChart></c:plotArea>'
  const readWith = (ground: string) => {
    const around = surroundingsWith({
      'word/charts/a.xml': `<c:chartSpace><c:chart>${plot}</c:chart>${ground}<c:userShapes r:id="u"/></c:chartSpace>`,
      'word/charts/_rels/a.xml.rels': relationshipsXml({ u: ['chartUserShapes', 'over.xml'] }),
      'word/charts/over.xml': `<c:userShapes><cdr:relSizeAnchor>${corner('from', 0.5)}${corner('to', 0.75)}
        <cdr:sp><cdr:spPr><a:prstGeom prst="rect"/></cdr:spPr></cdr:sp></cdr:relSizeAnchor></c:userShapes>`,
    })
    return readDrawing(xml(inline('<c:chart r:id="word/charts/a.xml"/>')), around)
  }
  const [drawing, ...others] = readWith('')
  expect(others).toEqual([])
  expect(drawing).toMatchObject({ width: 100, height: 50, node: { type: 'chart' } })
  expect(configOf(drawing?.node)).toMatchObject({ backgroundColor: '#ffffff' })
  // It takes an eighth of a pixel behind the chart, and is moved back over it.
  expect(drawing?.node.attrs?.width).toBe('99.875px')
  const [over] = drawing!.overlays!
  expect(configOf(over)).toMatchObject({ paddingLeft: 50 - 99.875, paddingTop: 25, width: 25 })
  const [seenThrough] = readWith('<c:spPr><a:noFill/></c:spPr>')
  // The last two digits are the opacity: white is still named, but nothing of it is seen.
  expect(configOf(seenThrough?.node)).toMatchObject({ backgroundColor: '#ffffff00' })
})
