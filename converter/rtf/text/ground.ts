import { plainGround } from '../../word-elements.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'

/**
 * What is behind a text or in a cell: one colour, and points of another one on it. Both are numbers in the colour
 * table.
 */
export interface Ground {
  background?: number
  pointColor?: number
  /** hundredths of a percent that the points cover */
  points?: number
}

/** The first colour of the table stands for none, whatever it is: the ground is clear then, and points are black. */
export function makeGround(
  { background = 0, pointColor = 0, points = 0 }: Ground,
  colors: readonly (string | undefined)[],
): XmlElement | undefined {
  const colorOf = (number: number) => (number === 0 ? undefined : colors[number])
  const fill = colorOf(background)
  if (points <= 0) return fill ? plainGround(fill) : undefined
  return makeElement('w:shd', {
    'w:val': `pct${Math.round(points / 100)}`,
    'w:color': colorOf(pointColor),
    'w:fill': fill,
  })
}
