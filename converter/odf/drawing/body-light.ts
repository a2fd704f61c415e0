import { shareUnit } from '../../drawing/units.ts'
import { makeElement } from '../../xml/make-element.ts'
import { elements, isElement, type XmlElement } from '../../xml/xml-element.ts'
import { shadeAttribute } from './cube-faces.ts'

interface Light {
  /** In percent: how far along the way, how much of the colour is left there, and how much white is added */
  readonly stops: readonly (readonly [at: number, share: number, white: number])[]
  readonly way: XmlElement
}

const lit = (left: number, top: number) =>
  makeElement('a:fillToRect', { l: left, t: top, r: shareUnit - left, b: shareUnit - top })

/** How the light falls on bodies, by the outlines that they are drawn with: close to what office programs show. */
const lights: ReadonlyMap<string, Light> = new Map([
  [
    'draw:ellipse',
    {
      stops: [
        [0, 20, 80],
        [29, 100, 0],
        [37, 80, 0],
        [58, 42, 0],
        [100, 40, 0],
      ],
      way: makeElement('a:path', { path: 'circle' }, [lit(67_500, 32_500)]),
    },
  ],
  [
    'draw:polygon',
    {
      stops: [
        [0, 45, 0],
        [60, 60, 40],
        [100, 55, 0],
      ],
      way: makeElement('a:lin', { ang: 0 }),
    },
  ],
])
const usualLight: Light = {
  stops: [
    [0, 70, 30],
    [100, 60, 0],
  ],
  way: makeElement('a:lin', { ang: 5_400_000 }),
}

/** A face that gets more than 100 % of light turns white: by so many percent for each one above. */
const glare = 3

/** As `shadeAttribute` has it: it falls on all of a flat face, and on round ones from left to right. */
function givenLight(shares: string): Light {
  const list = shares.split(' ').map(Number)
  const stops = list.map((share, at) => {
    const white = glare * Math.max(0, share - 100)
    return [(100 * at) / Math.max(1, list.length - 1), Math.min(share, 100) - white, white] as const
  })
  return { stops, way: makeElement('a:lin', { ang: 0 }) }
}

const percent = shareUnit / 100

/** A shape (`p:sp`) of one colour, with the light that makes a body of it. `outline` is what it was written from. */
export function shadeBody(shape: XmlElement, outline: XmlElement): XmlElement {
  const shares = outline.attributes[shadeAttribute]
  const { stops, way } = shares ? givenLight(shares) : (lights.get(outline.name) ?? usualLight)
  const shade = (fill: XmlElement): XmlElement => {
    const color = elements(fill)[0]
    const list = stops.map(([at, share, white]) => {
      const change = [
        makeElement('a:lumMod', { val: share * percent }),
        makeElement('a:lumOff', { val: white * percent }),
      ]
      const own = color ? { ...color, children: [...color.children, ...change] } : undefined
      return makeElement('a:gs', { pos: at * percent }, [own])
    })
    return makeElement('a:gradFill', {}, [makeElement('a:gsLst', {}, list), way])
  }
  return replaceIn(shape, 'p:spPr', look => replaceIn(look, 'a:solidFill', shade))
}

function replaceIn(
  parent: XmlElement,
  name: string,
  change: (child: XmlElement) => XmlElement,
): XmlElement {
  const children = parent.children.map(child =>
    isElement(child) && child.name === name ? change(child) : child,
  )
  return { ...parent, children }
}
