/*
 * Checks how a text's colour follows from its own run, the style of its shape and the ground
 * behind it. The markup is converted as a document's body, and `marksOf` then gives a string for
 * each text, which is empty for one without marks.
 */
import { expect, it } from 'vitest'
import { bodyOf, marksOf } from '../testing/convert-body.ts'

interface Shape {
  readonly fill?: string
  readonly opacity?: number
  /** the colour that its style gives to texts */
  readonly style?: string
}

/**
 * `alpha` counts thousandths of a percent, so 100000 hides what lies behind and 20000 covers a
 * fifth of it.
 */
const solid = (color: string, opacity: number) =>
  `<a:solidFill><a:srgbClr val="${color}"><a:alpha val="${opacity}"/></a:srgbClr></a:solidFill>`

/** A shape in a line, with a text whose run names `color`. */
function shapeWith({ fill, opacity = 100_000, style }: Shape, color: string | undefined): string {
  const font = `<a:fontRef idx="minor"><a:srgbClr val="${style}"/></a:fontRef>`
  const run = `<w:r><w:rPr>${color ? `<w:color w:val="${color}"/>` : ''}</w:rPr><w:t>x</w:t></w:r>`
  return `<w:r><w:drawing><wp:inline><wp:extent cx="952500" cy="952500"/><a:graphic><a:graphicData><wps:wsp><wps:spPr><a:prstGeom prst="rect"/>${fill ? solid(fill, opacity) : ''}</wps:spPr>${style ? `<wps:style>${font}</wps:style>` : ''}<wps:txbx><w:txbxContent><w:p>${run}</w:p></w:txbxContent></wps:txbx></wps:wsp></a:graphicData></a:graphic></wp:inline></w:drawing></w:r>`
}

// Over white paper, a fifth of 203864 comes to about 210, 215, 224, which is pale enough for
// black. Black gets a mark only in the last case, where the style's white would hold otherwise.
it.each<[string, Shape, color: string | undefined, drawn: string]>([
  ['white on a dark shape', { fill: '203864' }, undefined, '#ffffff'],
  ['black on a pale one', { fill: 'FFFFC0' }, undefined, ''],
  ['black where the paper shines through', { fill: '203864', opacity: 20_000 }, undefined, ''],
  ['black where the text says so', { fill: '203864' }, '000000', ''],
  ["the shape's", { fill: '203864', style: 'FFC000' }, undefined, '#ffc000'],
  ["white where the shape's is black, too", { fill: '203864', style: '000000' }, 'auto', '#ffffff'],
  ["black again after the shape's", { fill: 'FFFFC0', style: 'FFFFFF' }, '000000', '#000000'],
])('is %s', (_case, shape, color, drawn) => {
  const marks = marksOf(bodyOf(`<w:p>${shapeWith(shape, color)}</w:p>`))
  expect(marks).toEqual([drawn && `color ${drawn}`])
})

// The shape without a fill leaves the cell's dark one in sight, so its text turns white; the white
// shape hides it.
it('follows the cell behind a shape that shows it', () => {
  const ground = '<w:tcPr><w:shd w:val="clear" w:fill="203864"/></w:tcPr>'
  const shapes = shapeWith({}, undefined) + shapeWith({ fill: 'FFFFFF' }, undefined)
  const table = `<w:tbl><w:tr><w:tc>${ground}<w:p>${shapes}</w:p></w:tc></w:tr></w:tbl>`
  expect(marksOf(bodyOf(table))).toEqual(['color #ffffff', ''])
})
