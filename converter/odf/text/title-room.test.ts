/*
 * Checks that `withTitleRooms` puts the room before a section's first paragraph and drops that
 * paragraph's page break.
 */
import { expect, it } from 'vitest'
import { makeElement } from '../../xml/make-element.ts'
import { childElement } from '../../xml/xml-element.ts'
import { withTitleRooms } from './title-room.ts'

it('begins each section as much lower as its title page asks, on the page that has begun', () => {
  const paragraph = (name: string, ...properties: string[]) =>
    makeElement('w:p', { name }, [
      makeElement(
        'w:pPr',
        {},
        properties.map(property => makeElement(property)),
      ),
    ])
  // The paragraph with `w:sectPr` ends its section, so `b` opens the second one and takes the 400;
  // `c` stands further on and keeps its break.
  const blocks = [
    paragraph('a'),
    paragraph('end', 'w:sectPr'),
    paragraph('b', 'w:keepNext', 'w:pageBreakBefore'),
    paragraph('c', 'w:pageBreakBefore'),
  ]
  // The added paragraph has no name and shows as `room`.
  const shown = withTitleRooms(blocks, [0, 400]).map(block => {
    const properties = childElement(block, 'w:pPr')!.children
    return [block.attributes.name ?? 'room', ...properties.map(child => Object(child).name)]
  })
  expect(shown).toEqual([
    ['a'],
    ['end', 'w:sectPr'],
    ['room', 'w:spacing'],
    ['b', 'w:keepNext'],
    ['c', 'w:pageBreakBefore'],
  ])
})
