/*
 * Checks which stops `tabStopsFor` gives for a line, mostly by calling it with an empty paragraph,
 * so that only the properties, the step and the frame decide. The last case converts a whole table
 * to see which tabs and blanks remain.
 */
import { expect, it } from 'vitest'
import { bodyOf } from '../testing/convert-body.ts'
import { ParagraphContent } from '../text/paragraph-content.ts'
import { tabStopsFor } from './tab-stops.ts'

const placesOf = (step: number, width: number) =>
  tabStopsFor({}, new ParagraphContent(), step, { width, depth: 0, isBody: true }).map(
    ({ pos }) => pos,
  )

it('writes out the default stops up to the first beyond the line, and of very close ones a few that lie among them', () => {
  expect(placesOf(48, 200)).toEqual([48, 96, 144, 192, 240])
  // Steps of 4 px would need some 500 stops for this width.
  const places = placesOf(4, 2000)
  expect(places.length).toBeLessThan(70)
  expect(places.every(place => place % 4 === 0)).toBe(true)
})

it('counts from the left where lines begin at the right, and stays within the line', () => {
  const tabs = new Map([
    [100, { pos: 100, type: 'right', leader: 'none' }],
    [250, { pos: 250, type: 'left', leader: 'dot' }],
  ] as const)
  const frame = { width: 240, depth: 0, isBody: true }
  const stopsOf = (rightToLeft: boolean, firstLine = 0) =>
    tabStopsFor({ tabs, start: 30, firstLine, rightToLeft }, new ParagraphContent(), 500, frame)
  // The stop at 250 lies beyond the line of 240 and is drawn in to 238; 500 is the default one.
  expect(stopsOf(false).map(({ pos }) => pos)).toEqual([100, 238, 500])
  // Each place is 30 less, as it counts from the start indent. With a first line of -30 that
  // origin is 0, so the places stay and the edge at 30 joins them.
  expect(stopsOf(true).map(({ pos }) => pos)).toEqual([70, 208, 470])
  // That of the other lines' edge comes first.
  expect(stopsOf(true, -30).map(({ pos }) => pos)).toEqual([30, 100, 238, 500])
})

it('lets text stand beyond the line, but not beyond the paper', () => {
  const stops = [230, 300, 500].map(pos => [pos, { pos, type: 'right', leader: 'dot' }] as const)
  const frame = { width: 240, depth: 0, isBody: true }
  const found = tabStopsFor({ tabs: new Map(stops) }, new ParagraphContent(), 999, frame, 400)
  // 230 is within the line, 300 is beyond it but within the 400 given last, and 500 is beyond
  // both. The fourth is the default stop at 999.
  expect(found.map(({ reachesOut }) => reachesOut)).toEqual([undefined, true, undefined, undefined])
})

it('leaves out the tabs and blanks that fill up a cell behind its amount, but not where they draw a line', () => {
  const signsIn = (cell: string, properties = '') => {
    const text = `<w:r><w:rPr>${properties}</w:rPr><w:t>$</w:t><w:tab/>${cell}</w:r>`
    const rows = `<w:tblGrid><w:gridCol w:w="3000"/></w:tblGrid><w:tr><w:tc><w:p>${text}</w:p></w:tc></w:tr>`
    const table = bodyOf(`<w:tbl>${rows}</w:tbl>`).find(({ type }) => type === 'table')
    const [paragraph] = table!.content![0]!.content![0]!.content!
    return paragraph!.content!.map(({ text, type }) => text ?? type)
  }
  const amount = '<w:t>3</w:t><w:tab/><w:t>\u00a0\u00a0</w:t>'
  expect(signsIn(amount)).toEqual(['$', 'tab', '3'])
  expect(signsIn(amount, '<w:u w:val="single"/>')).toHaveLength(5)
})
