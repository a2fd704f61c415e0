import { expect, it } from 'vitest'
import { parseXml } from '../xml/parse-xml.ts'
import { readListedParts } from './listed-parts.ts'

const links = new Map(
  ['a', 'b', 'c'].map(id => [id, { type: 'slide', target: id, external: false }] as const),
)

it.each([
  ['without some on purpose', '<l><s r:id="c"/><s r:id="a"/></l><size/>', ['c', 'a']],
  ['empty on purpose', '<l/><size/>', []],
  ['that is cut off', '<l><s r:id="c"/></l>', ['c', 'a', 'b']],
  ['that is missing', '', ['a', 'b', 'c']],
  ['with a damaged id', '<l><s r:id="a"/><s r:id="*"/><s r:id="c"/></l><size/>', ['a', 'b', 'c']],
  ['with a damaged entry', '<l><s r:id="a"/><*/><s r:id="c"/></l><size/>', ['a', 'b', 'c']],
])('takes the parts of a list %s', (_, xml, expected) => {
  const document = parseXml(`<deck>${xml}</deck>`)
  const found = readListedParts(document, 'l', links, new Set(['slide']))
  expect(found.map(({ part }) => part)).toEqual(expected)
})
