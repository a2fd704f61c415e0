/*
 * Turns a cell's borders into flat attributes of its table node, and reads which diagonals cross
 * it. Swapping left and right takes and gives whole borders, so it has to come before `edgeAttrs`
 * flattens them.
 */
import type { AttrsJson } from '../../document-json.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { propertyValue } from '../property-values.ts'
import { type Border, type CellBorders, isNoLine, noBorder } from '../styles/borders.ts'

type Side = 'Left' | 'Top' | 'Right' | 'Bottom'

/**
 * A side without a border still gets its width from `noBorder`, so the attribute is always
 * written.
 */
export function borderAttrs(side: Side, border: Border = noBorder): AttrsJson<'table_cell'> {
  const attrs: AttrsJson<'table_cell'> = {}
  attrs[`border${side}Width`] = border.width
  // Without a width, style and color would have nothing to describe.
  if (border.width === 0) return attrs
  // Solid is left unsaid: a width without a style means a solid line.
  if (border.style !== 'solid') attrs[`border${side}Style`] = border.style
  attrs[`border${side}Color`] = border.color
  return attrs
}

export function edgeAttrs({ left, top, right, bottom }: CellBorders): AttrsJson<'table_cell'> {
  return {
    ...borderAttrs('Left', left),
    ...borderAttrs('Top', top),
    ...borderAttrs('Right', right),
    ...borderAttrs('Bottom', bottom),
  }
}

export const mirroredEdges = ({ left, right, ...others }: CellBorders): CellBorders => ({
  ...others,
  left: right,
  right: left,
})

/** Which lines run through the cell. Where the table begins at the right, so do they. */
export function diagonalsOf(
  properties: XmlElement | undefined,
  runsLeft: boolean,
): 'down' | 'up' | 'both' | undefined {
  const borders = childElement(properties, 'w:tcBorders')
  const has = (name: string) => {
    const kind = propertyValue(borders, name)
    return kind !== undefined && !isNoLine(kind)
  }
  const [down, up] = [has('w:tl2br'), has('w:tr2bl')]
  if (down && up) return 'both'
  // Mirroring turns a single diagonal into the other one: `w:tl2br` alone gives "up" where
  // `runsLeft` is true. Both together look the same either way.
  if (down) return runsLeft ? 'up' : 'down'
  return up ? (runsLeft ? 'down' : 'up') : undefined
}
