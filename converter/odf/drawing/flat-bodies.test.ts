/*
 * Checks the flat shapes that stand in for bodies of a 3D scene, and the light on them. Small
 * scenes are parsed from XML and go through flatBodies, whose elements are compared by attributes
 * or, where curves or many points make up an outline, by its bounds. The last test hands a
 * finished shape to shadeBody instead. The tests share no state.
 */
import { expect, it } from 'vitest'
import { parseXml } from '../../xml/parse-xml.ts'
import { descendant, elements } from '../../xml/xml-element.ts'
import { shadeBody } from './body-light.ts'
import { flatBodies } from './flat-bodies.ts'
import { boundsOf } from './geometry/segments.ts'
import { readPoints, readSvgPath } from './geometry/svg-path.ts'

it('shows a turned profile with dents from its left to its right side, with its top above', () => {
  const scene = parseXml(
    '<dr3d:scene svg:width="1cm"><dr3d:light/><dr3d:rotate draw:style-name="a" svg:d="m0 5 2-5-1-1 2-4h-3"/></dr3d:scene>',
  )
  // Heights change sign, so 5 becomes -5, and the points then run back with x negated. The array
  // must match in length too: the light may yield no shape.
  expect(flatBodies(scene)).toMatchObject([
    {
      name: 'draw:polygon',
      attributes: {
        'svg:width': '1cm',
        'draw:style-name': 'a',
        'draw:points': '0,-5 2,0 1,1 3,5 0,5 0,5 -3,5 -1,1 -2,0 0,-5',
        'svg:viewBox': '-3 -5 6 10',
      },
    },
  ])
})

it('shows a turned profile that lies as a disc, and with its hole as a ring', () => {
  const lying = (path: string) =>
    flatBodies(
      parseXml(
        `<dr3d:scene dr3d:transform="matrix (1 0 0 0 0.1 1 0 -1 0.1 0cm 0cm 0cm)"><dr3d:rotate svg:d="${path}"/></dr3d:scene>`,
      ),
    )[0]
  // A ring is two closed outlines in one path, so it is cut between a Z and the next M.
  const partsOf = (path: string) =>
    (lying(path)?.attributes['svg:d'] ?? '')
      .split(/(?<=Z)(?=M)/)
      .map(part => boundsOf(readSvgPath(part)))
  const disc = { left: -3, top: -3, width: 6, height: 6 }
  // This profile touches the axis at x = 0, so there is no hole. The next one stays between x = 2
  // and 3, which leaves a hole of radius 2.
  expect(partsOf('m0 1 3 1-2 1 1 1')).toEqual([disc])
  expect(partsOf('m2 1 1 1-1 1z')).toEqual([disc, { left: -2, top: -2, width: 4, height: 4 }])
})

it('shows a bowl that is turned forwards from its side, and its darker inside from above', () => {
  const scene = parseXml(
    `<dr3d:scene dr3d:projection="parallel" dr3d:transform="matrix (1 0 0 0 0.8 0.6 0 -0.6 0.8 0cm 0cm 0cm)">
      <dr3d:rotate svg:d="m2000 1000-2000-2000"/></dr3d:scene>`,
  )
  const faces = flatBodies(scene).map(({ attributes }) => attributes)
  // The rim, of radius 2000, is seen 2 * 2000 * 0.6 = 2400 high around -800. The bowl's lowest
  // point lies at 800, so the outside reaches from -2000 to 800.
  const across = { left: -2000, top: -2000, width: 4000 }
  expect(faces.map(face => boundsOf(readPoints(face['draw:points'], true)))).toEqual([
    { ...across, height: 2800 },
    { ...across, height: 2400 },
  ])
  expect(faces[1]?.['dr3d:shade']).toBe('40')
})

it('shows a cube that is turned forwards from its front and from above', () => {
  const scene = parseXml(
    `<dr3d:scene svg:width="1cm" dr3d:projection="parallel" dr3d:ambient-color="#666666" dr3d:transform="matrix (1 0 0 0 0.8 0.6 0 -0.6 0.8 0cm 0cm 0cm)">
      <dr3d:light dr3d:diffuse-color="#999999" dr3d:direction="(0 0 1)"/><dr3d:cube/></dr3d:scene>`,
  )
  const box = { 'svg:width': '1cm', 'svg:viewBox': '-2500 -3500 5000 7000' }
  // The side of 5000 is seen 5000 * 0.8 = 4000 high in front and 5000 * 0.6 = 3000 on top. Light
  // adds up likewise: 0.4 + 0.6 * 0.8 = 0.88 and 0.4 + 0.6 * 0.6 = 0.76.
  expect(flatBodies(scene).map(({ attributes }) => attributes)).toMatchObject([
    {
      ...box,
      'draw:points': '-2500,3500 2500,3500 2500,-500 -2500,-500',
      'dr3d:shade': '88',
    },
    {
      ...box,
      'draw:points': '-2500,-3500 -2500,-500 2500,-500 2500,-3500',
      'dr3d:shade': '76',
    },
  ])
})

it('lets light fall on a body, but not on its line', () => {
  const fill = '<a:solidFill><a:srgbClr val="00b8ff"/></a:solidFill>'
  const shape = parseXml(`<p:sp><p:spPr>${fill}<a:ln>${fill}</a:ln></p:spPr></p:sp>`)
  const look = descendant(shadeBody(shape, parseXml('<draw:ellipse/>')), 'p:spPr')!
  expect(elements(look).map(({ name }) => name)).toEqual(['a:gradFill', 'a:ln'])
  expect(descendant(look, 'a:ln', 'a:solidFill', 'a:srgbClr')?.attributes.val).toBe('00b8ff')
  expect(descendant(look, 'a:gradFill', 'a:gsLst', 'a:gs', 'a:srgbClr')?.attributes.val).toBe(
    '00b8ff',
  )
})
