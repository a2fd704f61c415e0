import { alignInset } from './own-attributes.ts'
import { makeElement } from './xml/make-element.ts'
import type { XmlElement } from './xml/xml-element.ts'

/** A property with its value, such as the size of a font. */
export function property(name: string, value: string | number): XmlElement {
  return makeElement(name, { 'w:val': String(value) })
}

export function textRun(text: string, properties: readonly XmlElement[] = []): XmlElement {
  const content = text
    .split(/([\n\t])/)
    .filter(piece => piece !== '')
    .map(piece => {
      if (piece === '\n') return makeElement('w:br')
      if (piece === '\t') return makeElement('w:tab')
      return makeElement('w:t', { 'xml:space': 'preserve' }, [piece])
    })
  return makeElement('w:r', {}, [makeElement('w:rPr', {}, properties), ...content])
}

/** A plain colour behind letters, a paragraph or a cell, as "ffff00" */
export function plainGround(color: string): XmlElement {
  return makeElement('w:shd', { 'w:val': 'clear', 'w:fill': color })
}

/** 100 % as the width of a table, in 1/50 of these */
export const wholeTableWidth = 5000

/** Of a paragraph that nobody sees: its line is 1 pt high, which is next to no room. */
export const flatSpacing = makeElement('w:spacing', {
  'w:before': 0,
  'w:after': 0,
  'w:line': 20,
  'w:lineRule': 'exact',
})

/**
 * The `w:jc` of a table that stands at this side of the text. Word files don't name left and right, but the side where the
 * table's rows begin or end, and `runsLeft` says that they begin at the right. Undefined for the side where they begin, which
 * is the usual one. `indent` is the distance in twips from the left side of a table whose rows end there.
 */
export function tableAlignment(
  side: string | undefined,
  runsLeft: boolean,
  indent = 0,
): XmlElement | undefined {
  if (side === 'center') return property('w:jc', side)
  if (side !== (runsLeft ? 'left' : 'right')) return undefined
  const inset = runsLeft && indent !== 0 ? { [alignInset]: indent } : undefined
  return makeElement('w:jc', { 'w:val': 'end', ...inset })
}
