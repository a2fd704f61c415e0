/*
 * Turns the properties of a table cell into the elements that a Word file has for them: borders
 * with diagonals, ground, vertical place, text direction and padding. The result is kept for each
 * properties object, so cells that share such an object also share the very same elements, and
 * nobody may change these afterwards.
 */
import { plainGround } from '../../word-elements.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { makeBorders } from '../borders.ts'
import { readColor, readTwips } from '../lengths.ts'
import type { Properties } from '../properties.ts'
import { sideOf } from '../side-of.ts'

/** What modern files call the directions of lines that run up or down */
const directions: ReadonlyMap<string, string> = new Map([
  ['bt-lr', 'btLr'],
  ['tb-rl', 'tbRl'],
  ['tb-rl90', 'tbRl'],
])

/** A long table has thousands of cells that look alike. */
const written = new WeakMap<Properties, readonly XmlElement[]>()

/** What a cell says of its lines, its ground and where its text stands. */
export function cellLook(look: Properties): readonly XmlElement[] {
  const known = written.get(look)
  // Found by identity: an equal map that is another object is worked out anew.
  if (known) return known
  const made = makeLook(look)
  written.set(look, made)
  return made
}

function makeLook(look: Properties): XmlElement[] {
  const ground = groundOf(look)
  const place = look.get('style:vertical-align')
  // The `loext` property wins where both are there. A mode that `directions` doesn't list gives no
  // element.
  const mode = look.get('loext:writing-mode') ?? look.get('style:writing-mode')
  const direction = directions.get(mode ?? '')
  return [
    makeElement('w:tcBorders', {}, [...makeBorders(look), ...makeDiagonals(look)]),
    ...(ground ? [plainGround(ground)] : []),
    ...(place === 'middle' || place === 'bottom'
      ? [makeElement('w:vAlign', { 'w:val': place === 'middle' ? 'center' : place })]
      : []),
    ...(direction ? [makeElement('w:textDirection', { 'w:val': direction })] : []),
    makePadding(look),
  ]
}

function makeDiagonals(look: Properties): XmlElement[] {
  // A missing diagonal counts as "none". Of one that is there, neither width nor colour is read:
  // it becomes a single line of 4/8 = 0.5 pt.
  const has = (name: string) => (look.get(`style:diagonal-${name}`) ?? 'none') !== 'none'
  const line = { 'w:val': 'single', 'w:sz': 4 /* 1/8 pt */ }
  return [
    ...(has('tl-br') ? [makeElement('w:tl2br', line)] : []),
    ...(has('bl-tr') ? [makeElement('w:tr2bl', line)] : []),
  ]
}

export function groundOf(look: Properties): string | undefined {
  return readColor(look.get('fo:background-color'))
}

function makePadding(look: Properties): XmlElement {
  const sides = ['top', 'left', 'bottom', 'right'].map(side => {
    // A side without padding is written as 0, since the table's own cell margins would apply to
    // one that is left out.
    const space = readTwips(sideOf(look, 'fo:padding', side))
    return makeElement(`w:${side}`, { 'w:w': space ?? 0, 'w:type': 'dxa' })
  })
  return makeElement('w:tcMar', {}, sides)
}
