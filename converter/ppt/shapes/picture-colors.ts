import { hexDigits } from '#common/hex-digits.ts'
import { readRecords } from '../../art/records.ts'
import type { Shape } from '../../art/shape.ts'
import type { BinaryView } from '../../container/binary-view.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { deckRecord } from '../record-types.ts'

/** bytes of the record before its entries, and of each of them */
const headSize = 12
const entrySize = 44
const headOffset = { flags: 0, count: 2 } as const
const isRecoloured = 1
/** in an entry: whether it counts, the colour on the slide, its number in the scheme, and the colour in the drawing */
const offset = { counts: 0, shown: 2, ofScheme: 8, drawn: 12 } as const
const colorsOfScheme = 8

/**
 * Drawings may have other colours on the slide: a black formula can be white there. Only drawings in black and white are
 * recoloured, as modern files can do no more than choose two colours for a whole picture.
 */
export function readPictureColors(
  { role }: Shape,
  scheme: readonly string[],
): XmlElement | undefined {
  const view = role && readRecords(role).find(({ type }) => type === deckRecord.newColors)?.content
  if (!view || view.length < headSize || !(view.u16(headOffset.flags) & isRecoloured))
    return undefined
  const shown = new Map([
    ['000000', '000000'],
    ['ffffff', 'ffffff'],
  ])
  const count = Math.min(
    view.u16(headOffset.count),
    Math.floor((view.length - headSize) / entrySize),
  )
  for (let at = headSize; at < headSize + count * entrySize; at += entrySize) {
    const from = wideColor(view, at + offset.drawn)
    if (!shown.has(from)) return undefined
    const index = view.u16(at + offset.ofScheme)
    const to = index < colorsOfScheme ? scheme[index] : wideColor(view, at + offset.shown)
    if (view.u16(at + offset.counts) && to) shown.set(from, to)
  }
  if ([...shown].every(([from, to]) => from === to)) return undefined
  const colors = [...shown.values()].map(val => makeElement('a:srgbClr', { val }))
  return makeElement('a:duotone', {}, colors)
}

/** "rrggbb" of a colour that has 16 bits for each part */
const wideColor = (view: BinaryView, at: number): string =>
  hexDigits([0, 1, 2].map(index => view.u16(at + 2 * index) >> 8))
