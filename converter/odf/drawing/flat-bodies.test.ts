import { expect, it } from 'vitest'
import { parseXml } from '../../xml/parse-xml.ts'
import { flatBodies } from './flat-bodies.ts'

it('shows a turned profile from its left to its right side, with its top above', () => {
  const scene = parseXml(
    '<dr3d:scene svg:width="1cm"><dr3d:light/><dr3d:rotate draw:style-name="a" svg:d="m0 5 2-10h-2"/></dr3d:scene>',
  )
  expect(flatBodies(scene)).toMatchObject([
    {
      name: 'draw:polygon',
      attributes: {
        'svg:width': '1cm',
        'draw:style-name': 'a',
        'draw:points': '0,-5 2,5 0,5 0,5 -2,5 0,-5',
        'svg:viewBox': '-2 -5 4 10',
      },
    },
  ])
})
