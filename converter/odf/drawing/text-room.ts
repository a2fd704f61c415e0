import { emuFromPt } from '../../drawing/units.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { readEmu } from '../lengths.ts'
import type { Properties } from '../properties.ts'
import { sideOf } from '../side-of.ts'
import { wrapsAll } from './usual-drawing-look.ts'

const anchors: ReadonlyMap<string, string> = new Map([
  ['middle', 'ctr'],
  ['bottom', 'b'],
])

/** Frames are as wide as they say or as their text is, whatever holds for the texts of other shapes. */
export function wrapsText(name: string, properties: Properties): boolean {
  if (name === 'draw:frame') return properties.get('draw:auto-grow-width') !== 'true'
  return properties.has(wrapsAll) || properties.get('fo:wrap-option') !== 'no-wrap'
}

/** EMU by which a frame may be narrower than the text that it was made for */
const rounding = emuFromPt(1)

interface LineBreaks {
  readonly isWrapped: boolean
  /** `style:columns` */
  readonly columns?: XmlElement | undefined
}

/** `a:bodyPr` */
export function makeRoom(properties: Properties, { isWrapped, columns }: LineBreaks): XmlElement {
  const inset = (side: string) => readEmu(sideOf(properties, 'frame:padding', side)) ?? 0
  const isVertical = /^tb/.test(properties.get('style:writing-mode') ?? '')
  return makeElement('a:bodyPr', {
    lIns: inset('left'),
    tIns: inset('top'),
    rIns: Math.max(0, inset('right') - (isWrapped ? rounding : 0)),
    bIns: inset('bottom'),
    anchor: anchors.get(properties.get('draw:textarea-vertical-align') ?? '') ?? 't',
    wrap: isWrapped ? 'square' : 'none',
    numCol: columns?.attributes['fo:column-count'],
    spcCol: columns && readEmu(columns.attributes['fo:column-gap']),
    vert: isVertical ? 'eaVert' : undefined,
  })
}
