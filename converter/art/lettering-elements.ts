import { ptFromEmu } from '../drawing/units.ts'
import { fixedUnit } from '../drawing/vml/read-vml-values.ts'
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import { letterFlag, option, shadowedFlag } from './option-numbers.ts'
import type { PaintSource } from './paint-source.ts'
import type { Shape } from './shape.ts'
import type { ShapeOptions } from './shape-options.ts'
import { readStoredColor } from './stored-color.ts'

/** Kinds of shadows, by number */
const kinds = ['single', 'double', 'perspective', 'perspective', 'perspective', 'emboss']

/** Letters that a shape draws instead of itself, and their shadow, as older drawings have them. */
export function letteringElements(
  words: string,
  { options }: Shape,
  { colors }: PaintSource,
): XmlElement[] {
  const has = (flag: number) => options.flag(option.letterFlags, flag) === true
  const style = [
    letterFont(options),
    has(letterFlag.bold) && 'font-weight:bold',
    has(letterFlag.italic) && 'font-style:italic',
  ]
  const path = makeElement('v:textpath', { string: words, style: style.filter(Boolean).join(';') })
  const isOn = options.flag(option.shadowFlags, shadowedFlag) === true
  return isOn ? [path, letterShadow(options, colors)] : [path]
}

/** What a style says of the font of letters. Signs that would end it there are left out. */
export function letterFont(options: ShapeOptions): string | undefined {
  const font = options.text(option.letterFont)?.replace(/[";]/g, '')
  return font && `font-family:"${font}"`
}

/** A length as older drawings write it */
export const inPoints = (emu: number): string => `${ptFromEmu(emu)}pt`

function letterShadow(options: ShapeOptions, colors: readonly string[]): XmlElement {
  const colorOf = (id: number) => {
    const value = options.number(id)
    const color = value === undefined ? undefined : readStoredColor(value, options, colors)
    return color && `#${color}`
  }
  /** Numbers as a list, with gaps for those that the shape doesn't have. */
  const list = (ids: readonly number[], write: (value: number) => string) => {
    const values = ids.map(id => options.number(id))
    if (values.every(value => value === undefined)) return undefined
    return values.map(value => (value === undefined ? '' : write(value))).join()
  }
  /** As it is stored: "f" stands for parts of `fixedUnit`. */
  const share = (value: number) => `${value}f`
  return makeElement('v:shadow', {
    on: 't',
    type: kinds[options.number(option.shadowKind) ?? 0],
    color: colorOf(option.shadowColor),
    color2: colorOf(option.shadowOtherColor),
    opacity: share(options.number(option.shadowOpacity) ?? fixedUnit),
    offset: list([option.shadowRight, option.shadowDown], inPoints),
    offset2: list([option.shadowOtherRight, option.shadowOtherDown], inPoints),
    matrix: list(
      [option.shadowXToX, option.shadowYToX, option.shadowXToY, option.shadowYToY],
      share,
    ),
    origin: list([option.shadowOriginX, option.shadowOriginY], share),
  })
}
