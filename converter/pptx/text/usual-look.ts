import { type ColorSource, readColor } from '../../drawing/color/read-color.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { RunProperties } from './run-properties.ts'

const inkOfPage: XmlElement = {
  name: 'a:solidFill',
  attributes: {},
  children: [{ name: 'a:schemeClr', attributes: { val: 'tx1' }, children: [] }],
}

/** what the engine gives to letters without a colour */
const usualInk = '#000000'

/** Letters whose colour no style names have that of the page's texts, which is light on dark pages. */
export function usualLook(source: ColorSource): RunProperties {
  const color = readColor(inkOfPage, source)?.color
  return color && color !== usualInk ? { color } : {}
}
