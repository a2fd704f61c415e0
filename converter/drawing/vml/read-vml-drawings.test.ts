/*
 * Checks how old shapes in `w:pict` become nodes, from markup to the finished config: presets,
 * outlines with formulas, groups, rules, pictures, drawn letters and their shadows. Most cases go
 * through `readDrawing` by way of `read` or `configsOf`, while the gradients call `readVmlFill`
 * directly. They all share one `surroundings`, whose map of shape types keeps what earlier reads
 * put there, so the ids of types need to differ between tests.
 */
import { expect, it } from 'vitest'
import type { DrawingJson } from '../../document-json.ts'
import { nodesOf } from '../placed-drawing.ts'
import { readDrawing } from '../read-drawing.ts'
import { surroundingsWith, xml } from '../testing/drawing-fixtures.ts'
import { readVmlFill } from './read-vml-paint.ts'

const surroundings = surroundingsWith({ 'word/media/a.emf': 'a' })
const read = (shapes: string) => readDrawing(xml(`<w:pict>${shapes}</w:pict>`), surroundings)
/**
 * Flattens the drawings to pairs of node type and config, in the order of `nodesOf`, so that a
 * case can also tell how many nodes there are.
 */
const configsOf = (shapes: string) =>
  read(shapes).flatMap(drawing => nodesOf(drawing).map(({ type, attrs }) => [type, attrs?.config]))

// The lengths are converted to px at 96 to the inch: 36pt is 48 and 1.5pt is 2. An "f" marks
// 65536ths, so `arcsize` 6554f is 0.100006, stored as 10001 in 100000ths, and `croptop` 16384f is
// a quarter, stored as 25000.
it.each([
  [
    'a rounded box with a dashed line',
    '<v:roundrect style="width:1in;height:36pt" arcsize="6554f" fillcolor="#fc0 [3]" strokeweight="1.5pt"><v:stroke dashstyle="dash"/></v:roundrect>',
    'shape',
    {
      type: 'rect_round',
      customized_points: { adj: 10001 },
      width: 96,
      height: 48,
      fill: '#ffcc00',
      'stroke-width': 2,
      'stroke-dasharray': '8 6',
    },
  ],
  [
    'a line that rises',
    '<v:line from="0,30px" to="40px,0"/>',
    'connector',
    { type: 'line', width: 40, height: 30, flip_v: true },
  ],
  [
    'a rule that says nothing of its look',
    '<v:rect style="width:0;height:1.5pt" o:hrstd="t" o:hr="t"/>',
    'shape',
    { height: 2, fill: '#a0a0a0', 'stroke-width': 0 },
  ],
  [
    'a cropped picture',
    '<v:shape type="#_x0000_t75" style="width:40px;height:30px"><v:imagedata r:id="word/media/a.emf" croptop="16384f"/></v:shape>',
    'picture',
    { file_id: 'word/media/a.emf', crop: { l: 0, t: 25000, r: 0, b: 0 }, 'stroke-width': 0 },
  ],
  [
    'a picture with the lines of older texts',
    '<v:shape style="width:40px;height:30px" o:bordertopcolor="red"><v:imagedata r:id="word/media/a.emf"/><w10:bordertop type="single" width="12"/></v:shape>',
    'picture',
    { stroke: '#ff0000', 'stroke-width': 2 },
  ],
  [
    'a washed-out picture',
    '<v:shape style="width:40px;height:30px"><v:imagedata r:id="word/media/a.emf" gain="19661f" blacklevel="22938f"/></v:shape>',
    'picture',
    { file_id: expect.stringContaining('slope="0.3"') },
  ],
  [
    'an arrow whose points are a share of its length',
    '<v:shape type="#_x0000_t69" style="width:40px;height:40px"/>',
    'shape',
    { type: 'arrow_left_right', customized_points: { adj2: 20_000 } },
  ],
  [
    'a preset by its number',
    '<v:shape type="#_x0000_t13" style="width:40px;height:30px"/>',
    'shape',
    { type: 'arrow' },
  ],
])('reads %s', (_, shape, type, config) => {
  // Further properties of a config are ignored, but the outer array has to match in length: a
  // second node would fail the case.
  expect(configsOf(shape)).toMatchObject([[type, config]])
})

it('has no frame around what was written by hand', () => {
  const frame = (inside: string) =>
    configsOf(`<v:rect style="width:40px;height:30px">${inside}</v:rect>`)
  // Ink without a picture leaves nothing to show. With a picture beside it, only the picture
  // remains and the rectangle around it is still dropped.
  expect(frame('<o:ink i="A"/>')).toEqual([])
  const picture = '<v:imagedata r:id="word/media/a.emf"/>'
  expect(frame(`${picture}<o:ink i="A"/>`)).toMatchObject([['picture', {}]])
})

it('draws an outline from its formulas and adjust values', () => {
  const [[, config] = []] = configsOf(`
    <v:shapetype id="t" coordsize="100,100" adj="10" path="m@0,l,100r@0,qx100,50xe">
      <v:formulas><v:f eqn="sum #0 5 0"/></v:formulas></v:shapetype>
    <v:shape type="#t" adj="20" style="width:10px;height:10px"/>`)
  expect(config).toMatchObject({
    custGeomDefinition: {
      pathList: [
        {
          w: 100,
          h: 100,
          paths: [
            { action: 'moveTo', point: { x: 25, y: 0 } },
            { action: 'lnTo', point: { x: 0, y: 100 } },
            { action: 'lnTo', point: { x: 25, y: 100 } },
            { action: 'cubicBezTo', points: [{ y: 100 }, { x: 100 }, { x: 100, y: 50 }] },
            { action: 'close' },
          ],
        },
      ],
    },
  })
})

it('leaves out commands of an outline that it does not know, with their numbers', () => {
  // Neither "hb" nor its single letters are commands, so 40,50 must vanish instead of becoming
  // another point of the move before it.
  const [[, config] = []] = configsOf(
    '<v:shape style="width:9px;height:9px" path="m0,0hb40,50l100,100xe"/>',
  )
  const paths = [{ action: 'moveTo' }, { action: 'lnTo' }, { action: 'close' }]
  expect(config).toMatchObject({ custGeomDefinition: { pathList: [{ paths }] } })
})

it('has outlines count by the size and the line of their shape', () => {
  // The line is 2 px wide and the shape 50 px, so the first formula gives 2 * 100 / 50 = 4. The
  // second one gives 7 because there is a line. The names are in mixed case, as the lookup ignores
  // case.
  const [[, config] = []] = configsOf(`
    <v:shapetype id="frame" coordsize="100,100" path="m@0@1l100,100xe"><v:formulas>
      <v:f eqn="prod pixelLineWidth 100 pixelWidth"/><v:f eqn="if lineDrawn 7 0"/></v:formulas></v:shapetype>
    <v:shape type="#frame" style="width:50px;height:20px" strokeweight="2px"/>`)
  // The empty objects only hold the places of the line and the closing command, so that the length
  // still counts.
  const paths = [{ action: 'moveTo', point: { x: 4, y: 7 } }, {}, {}]
  expect(config).toMatchObject({ custGeomDefinition: { pathList: [{ paths }] } })
})

it('goes on with further arcs, also in shapes long after the first one of their type', () => {
  // Two halves of a circle
  const halves = 'ar0,0,100,100,100,50,0,50,0,0,100,100,0,50,100,50xe'
  // Read for its side effect alone: the type inside of the group is stored in the shared
  // `surroundings`, where the next read finds it. Swapping the two reads would leave the shape
  // without an outline.
  read(`<v:group><v:shapetype id="late" coordsize="100,100" path="${halves}"/></v:group>`)
  const [[, config] = []] = configsOf('<v:shape type="#late" style="width:10px;height:10px"/>')
  const [path] = (config as { custGeomDefinition: { pathList: { paths: { action: string }[] }[] } })
    .custGeomDefinition.pathList
  // The first eight numbers are an "ar", which moves to its start. The next eight are taken as
  // "at", which draws a line there instead, so a second moveTo would mean that the repeat was
  // lost.
  expect(path!.paths.map(({ action }) => action).join(' ')).toBe('moveTo arcTo lnTo arcTo close')
})

it('turns a shape the other way where it is mirrored once', () => {
  const degOf = (flip: string) =>
    configsOf(`<v:rect style="width:40px;height:30px;rotation:30;flip:${flip}"/>`)[0]![1]
  // One flip turns 30 degrees into 360 - 30 = 330; two flips cancel each other out.
  expect([degOf(''), degOf('x'), degOf('xy')]).toMatchObject([
    { deg: 30 },
    { deg: 330 },
    { deg: 30 },
  ])
})

it('scales the members of a group into its frame', () => {
  // 100 units fill 200 px across and 100 px down, so x doubles and y stays. The rectangle at 60,60
  // lies 50 units from the origin 10,10 and lands at left 100, top 50. The margin of 30pt is 40
  // px.
  const [drawing] = read(`<v:group coordorigin="10,10" coordsize="100,100"
      style="position:absolute;margin-left:30pt;width:200px;height:100px;z-index:-3">
    <v:oval style="left:10;top:10;width:50;height:50"/>
    <v:rect style="left:60;top:60;width:50;height:50"/></v:group>`)
  expect(drawing).toMatchObject({
    width: 200,
    height: 100,
    anchor: { horizontal: { from: 'column', offset: 40 }, behindText: true, overlapsText: true },
  })
  expect(nodesOf(drawing!).map(({ attrs }) => attrs?.config)).toMatchObject([
    { type: 'ellipse', width: 100, height: 50 },
    { type: 'rect', width: 100, height: 50, left: 100, top: 50 },
  ])
})

it('shows drawn letters as a picture that they fill, and the same text unseen before it', () => {
  const [drawing] = read(`<v:shape type="#_x0000_t136" fillcolor="silver"
    style="width:300px;height:48px"><v:textpath string="DRAFT"/></v:shape>`)
  // The picture is expected first and the shape with the real text second.
  const [picture, shape] = nodesOf(drawing!)
  const drawn = String((picture!.attrs!.config as DrawingJson).file_id)
  expect(drawn).toMatch(/fill="#c0c0c0".*>DRAFT<\/text>/)
  expect(shape?.content?.[0]?.content?.[0]?.content).toMatchObject([
    { text: 'DRAFT', marks: [{}, { _: 'text_gradient' }, { _: 'color', value: '#c0c0c0' }] },
  ])
})

it('lets a gradient fade out to a colour that is seen through', () => {
  const fill =
    '<v:fill type="gradient" color2="#00f" opacity=".5" o:opacity2="0" angle="-5898240fd"/>'
  const shape = xml(`<v:rect fillcolor="#f00">${fill}</v:rect>`)
  // -5898240 / 65536 is -90 degrees, which comes out as `deg` 0. The stop of `color2` with its
  // opacity of 0 is expected first here.
  expect(readVmlFill(shape, surroundings, true)).toMatchObject({
    blend: { deg: 0, stops: [{ opacity: 0 }, { opacity: 0.5 }] },
  })
})

it('has the colours of a gradient between its first and its last one, whether the file repeats these or not', () => {
  const stopsOf = (colors: string) => {
    const fill = `<v:fill type="gradient" color2="#00f" colors="${colors}" focus="100%"/>`
    return readVmlFill(xml(`<v:rect fillcolor="#f00">${fill}</v:rect>`), surroundings, true)
  }
  // Three stops at 0, 0.5 and 1. Both spellings must give exactly these, so a repeated first or
  // last colour may not show up twice.
  const stops = ['#ff0000', '#00ff00', '#0000ff'].map((color, at) => ({ color, at: at / 2 }))
  expect(stopsOf('.5 #0f0')).toMatchObject({ blend: { stops } })
  expect(stopsOf('0 #f00;.5 #0f0;1 #00f')).toMatchObject({ blend: { stops } })
})

it('shows no picture of letters in a shape without height', () => {
  const shape =
    '<v:shape type="#_x0000_t136" style="width:300px;height:0"><v:textpath string="a"/></v:shape>'
  expect(configsOf(shape)).toMatchObject([['shape', {}]])
})

it('shows drawn letters as usual ones where a browser would take seconds for so many outlines', () => {
  const [drawing] = read(`<v:shape type="#_x0000_t136" style="width:300px;height:48px">
    <v:textpath string="${'DRAFT '.repeat(2000)}"/></v:shape>`)
  // 12,000 characters are too many for the picture, so only the shape with its text is left.
  expect(nodesOf(drawing!).map(({ type }) => type)).toEqual(['shape'])
})

// Each matrix is in the order of SVG: a b c d e f. On the ground, a point at height y goes to x +
// y - 40 and y / 2 + 20. The lower edge at y = 40 stays where it is, while the top at y = 0 moves
// 40 to the left and down to 20.
it.each([
  ['beside them', 'offset="3pt,-1.5pt"', ['1 0 0 1 4 -2']],
  [
    'on both sides of raised ones',
    'type="emboss" offset="3pt,3pt"',
    ['1 0 0 1 -4 -4', '1 0 0 1 4 4'],
  ],
  // Half as high, it leans to the left from the lower edge on.
  [
    'on the ground',
    'type="perspective" offset="0,0" origin=",.5" matrix=",1,,.5"',
    ['1 0 1 0.5 -40 20'],
  ],
])('has letters throw shadows %s', (_case, shadow, matrices) => {
  const [drawing] = read(`<v:shape type="#_x0000_t136" style="width:300px;height:40px">
    <v:shadow on="t" ${shadow}/><v:textpath string="DRAFT"/></v:shape>`)
  const drawn = String((drawing!.node.attrs!.config as DrawingJson).file_id)
  // Gathers the matrices in the order in which they are drawn. `toEqual` then also fails on a
  // shadow too many.
  const places = Array.from(drawn.matchAll(/<g transform="matrix\(([^)]*)/g), ([, place]) => place)
  expect(places).toEqual(matrices)
})

it('measures shares of a size by the whole page, unless told otherwise', () => {
  // The width of 1px in the style has to give way to the share: 500 tenths of a percent are one
  // half.
  const widthOf = (style: string) =>
    read(`<v:rect style="width:1px;height:1px;mso-width-percent:500;${style}"/>`)[0]?.width
  const { page } = surroundings
  expect(widthOf('')).toBe(page.width / 2)
  expect(widthOf('mso-width-relative:margin')).toBe(page.contentWidth / 2)
})

it('keeps the text of a turned shape upright', () => {
  const [drawing] = read(`<v:shape type="#_x0000_t5" style="width:40px;height:30px;rotation:180">
    <v:textbox><w:txbxContent><w:p>up</w:p></w:txbxContent></v:textbox></v:shape>`)
  expect(nodesOf(drawing!)).toMatchObject([
    { attrs: { config: { type: 'triangle', deg: 180 } } },
    { content: [{ content: [{ content: [{ text: 'up' }] }] }] },
  ])
  // The text is an overlay of its own and not part of the turned triangle, so it must carry no
  // `deg`.
  expect(drawing?.overlays?.[0]?.attrs?.config).not.toHaveProperty('deg')
})
