/*
 * Reads small shapes from XML and checks which of them withNumberUpright sets back to a turn of 0.
 */
import { expect, it } from 'vitest'
import { parseXml } from '../../xml/parse-xml.ts'
import { withNumberUpright } from './number-upright.ts'
import { readPlace } from './place.ts'

const turnOf = (name: string, text: string, turn: number) => {
  const shape = parseXml(
    `<draw:${name} svg:width="1in" svg:height="1in" draw:transform="rotate (${turn})"><text:p>${text}</text:p></draw:${name}>`,
  )
  // Only the size of the turn is compared, so which way it counts doesn't matter here.
  return Math.abs(withNumberUpright(shape, readPlace(shape)).turn)
}

it('stands the number of a page upright in a circle on its head, and nothing else', () => {
  const number = '<text:span><text:page-number/></text:span>'
  expect(turnOf('circle', number, -Math.PI)).toBe(0)
  expect(turnOf('circle', 'Top', -Math.PI)).toBeCloseTo(Math.PI)
  expect(turnOf('custom-shape', number, -Math.PI)).toBeCloseTo(Math.PI)
  // One radian is well short of half a turn, so even a circle with a number keeps it.
  expect(turnOf('circle', number, 1)).toBeCloseTo(1)
})
