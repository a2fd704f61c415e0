/*
 * Converts paragraphs with a decimal tab stop and checks where the right stop that replaces it
 * ends up. It stays at 200 px when nothing follows a decimal sign or tabs can't be matched to
 * stops, and moves right otherwise. The tests vary the tabs, the decimal sign and where the stops
 * are defined.
 */
import { expect, it } from 'vitest'
import { bodyOf, type OtherParts } from '../testing/convert-body.ts'

/** px of the stop for points at 200 px. An arrow in the text is a tab, and a bar ends a line. */
function stopFor(text: string, others = '', parts: OtherParts = {}): number {
  const inside = text.replaceAll('|', '</w:t><w:br/><w:t>').replaceAll('→', '</w:t><w:tab/><w:t>')
  // Positions in files are twentieths of a point: 3000 are 150 pt, which is 200 px.
  const tabs = `<w:tabs>${others}<w:tab w:val="decimal" w:pos="3000"/></w:tabs>`
  const [block] = bodyOf(`<w:p><w:pPr>${tabs}</w:pPr><w:r><w:t>${inside}</w:t></w:r></w:p>`, parts)
  const stops = block!.attrs!.tabStops as readonly { pos: number; type: string }[]
  return stops.find(({ type }) => type === 'right')!.pos
}

it('lets numbers end behind their points where a tab leads to a stop for these', () => {
  expect(stopFor('Tea→3')).toBe(200)
  // The second line has no tab at all, which doesn't keep the stop from moving.
  expect(stopFor('Tea→3.50|Total')).toBeGreaterThan(210)
  expect(stopFor('Tea→3.50→each', '<w:tab w:val="left" w:pos="4500"/>')).toBeGreaterThan(210)
  // Nobody can tell which stop a tab finds when there are fewer tabs than stops.
  expect(stopFor('Tea→3.50', '<w:tab w:val="left" w:pos="1500"/>')).toBe(200)
})

it('knows which sign stands between numbers and their parts', () => {
  const german = {
    styles:
      '<w:docDefaults><w:rPrDefault><w:rPr><w:lang w:val="de-DE"/></w:rPr></w:rPrDefault></w:docDefaults>',
  }
  const commas = { settings: '<w:decimalSymbol w:val=","/>' }
  // The setting outranks the language: with a point set, the comma in "4,125" moves nothing, even
  // in German.
  const points = { ...german, settings: '<w:decimalSymbol w:val="."/>' }
  for (const [text, parts, isMoved] of [
    ['Milch→4,125', german, true],
    ['Milch→4,125', commas, true],
    ['Milch→4.125', commas, false],
    ['Milk→4,125', points, false],
    ['Milk→4,125', {}, false],
  ] as const) {
    expect(stopFor(text, '', parts) > 200).toBe(isMoved)
  }
})

it('knows the stops for points of a style where a paragraph adds others', () => {
  const tabs = (type: string, pos: number) =>
    `<w:tabs><w:tab w:val="${type}" w:pos="${pos}"/></w:tabs>`
  const styles = `<w:style w:type="paragraph" w:styleId="Sum"><w:pPr>${tabs('decimal', 3000)}</w:pPr></w:style>`
  const text = '<w:r><w:t>Tea</w:t><w:tab/><w:t>a</w:t><w:tab/><w:t>3.50</w:t></w:r>'
  // The paragraph's stop at 1500 and the style's at 3000 add up to two, as many as the tabs, so
  // "3.50" stands at the later one.
  const [block] = bodyOf(
    `<w:p><w:pPr><w:pStyle w:val="Sum"/>${tabs('left', 1500)}</w:pPr>${text}</w:p>`,
    { styles },
  )
  const stops = block!.attrs!.tabStops as readonly { pos: number; type: string }[]
  expect(stops.find(({ type }) => type === 'right')!.pos).toBeGreaterThan(210)
})
