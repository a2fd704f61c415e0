import { ptFromEmu } from '../drawing/units.ts'
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import type { PaintSource } from './paint-elements.ts'
import type { Shape } from './shape.ts'
import { fixedPoint, letterFlag, option, type ShapeOptions } from './shape-options.ts'
import { readStoredColor } from './stored-color.ts'

/** Options of shadows, by number. */
const shadow = {
  kind: 512,
  color: 513,
  otherColor: 514,
  opacity: 516,
  right: 517,
  down: 518,
  otherRight: 519,
  otherDown: 520,
  /** how it leans, as a matrix */
  xToX: 521,
  yToX: 522,
  xToY: 523,
  yToY: 524,
  originX: 528,
  originY: 529,
  flags: 575,
} as const
const isOnBit = 0x02
const kinds = ['single', 'double', 'perspective', 'perspective', 'perspective', 'emboss']

/** Letters that a shape draws instead of itself, and what they throw, as older drawings have them. */
export function letteringElements(
  words: string,
  { options }: Shape,
  { colors }: PaintSource,
): XmlElement[] {
  const font = options.text(option.letterFont)?.replace(/[";]/g, '')
  const has = (flag: number) => options.flag(option.letterFlags, flag) === true
  const style = [
    font && `font-family:"${font}"`,
    has(letterFlag.bold) && 'font-weight:bold',
    has(letterFlag.italic) && 'font-style:italic',
  ]
  const path = makeElement('v:textpath', { string: words, style: style.filter(Boolean).join(';') })
  const isOn = options.flag(shadow.flags, isOnBit) === true
  return isOn ? [path, shadowElement(options, colors)] : [path]
}

function shadowElement(options: ShapeOptions, colors: readonly string[]): XmlElement {
  const colorOf = (id: number) => {
    const value = options.number(id)
    const color = value === undefined ? undefined : readStoredColor(value, options, colors)
    return color && `#${color}`
  }
  /** Lengths are in EMU, all others in parts of 1. */
  const pair = (names: readonly (keyof typeof shadow)[], write: (value: number) => string) => {
    const values = names.map(name => options.number(shadow[name]))
    if (values.every(value => value === undefined)) return undefined
    return values.map(value => (value === undefined ? '' : write(value | 0))).join()
  }
  const points = (value: number) => `${ptFromEmu(value)}pt`
  const share = (value: number) => `${value}f`
  return makeElement('v:shadow', {
    on: 't',
    type: kinds[options.number(shadow.kind) ?? 0],
    color: colorOf(shadow.color),
    color2: colorOf(shadow.otherColor),
    opacity: share(options.number(shadow.opacity) ?? fixedPoint),
    offset: pair(['right', 'down'], points),
    offset2: pair(['otherRight', 'otherDown'], points),
    matrix: pair(['xToX', 'yToX', 'xToY', 'yToY'], share),
    origin: pair(['originX', 'originY'], share),
  })
}
