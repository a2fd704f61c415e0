import { makeElement } from '../../xml/make-element.ts'
import { isElement, type XmlElement } from '../../xml/xml-element.ts'
import type { EmbeddedFormula } from '../drawing/drawing-parts.ts'

/** What draws signs of its own, such as strokes and brackets. */
const drawing = /^m:(?:f|rad|d|nary|acc|groupChr|limLow|limUpp|m)$/

/**
 * Sets a formula's letters to their own size, without bold or colour. Programs draw formulas as objects, which a heading
 * around them doesn't change.
 */
export function inOwnLetters({ equation, size }: EmbeddedFormula): XmlElement {
  const look = makeElement('w:rPr', {}, [
    makeElement('w:b', { 'w:val': 0 }),
    makeElement('w:color', { 'w:val': 'auto' }),
    makeElement('w:sz', { 'w:val': size * 2 /* half points */ }),
  ])
  const signs = makeElement('m:ctrlPr', {}, [look])
  const change = (element: XmlElement): XmlElement => {
    const { name, children } = element
    if (name === 'm:r') return { ...element, children: [look, ...children] }
    if (name.endsWith('Pr')) return { ...element, children: [...children, signs] }
    const changed = children.map(child => (isElement(child) ? change(child) : child))
    const isBare = !children.some(child => isElement(child) && child.name === `${name}Pr`)
    const own = isBare && drawing.test(name) ? [makeElement(`${name}Pr`, {}, [signs])] : []
    return { ...element, children: [...own, ...changed] }
  }
  return change(equation)
}
