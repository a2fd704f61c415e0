/*
 * Builds a package in memory for each case, whose links always name slides a, b and c, and checks
 * which parts come back from a list that is whole, shortened or damaged, and in what order.
 */
import { expect, it } from 'vitest'
import { makePackage, relationshipsXml } from '../testing/make-package.ts'
import { readListedParts } from './listed-parts.ts'

const slides = ['a', 'b', 'c']

// The id "*" matches no link, so b, the only slide left over, takes that middle place.
it.each([
  ['without some on purpose', '<l><s r:id="c"/><s r:id="a"/></l><size/></deck>', ['c', 'a']],
  ['that ends its text, without some', '<l><s r:id="c"/><s r:id="a"/></l></deck>', ['c', 'a']],
  ['above a comment, without some', '<l><s r:id="c"/><s r:id="a"/></l></deck><!--b-->', ['c', 'a']],
  ['empty on purpose', '<l/><size/></deck>', []],
  ['that is cut off', '<l><s r:id="c"/>', ['c', 'a', 'b']],
  ['that is missing', '</deck>', ['a', 'b', 'c']],
  ['with a damaged id', '<l><s r:id="a"/><s r:id="*"/><s r:id="c"/></l></deck>', ['a', 'b', 'c']],
  ['with a damaged entry', '<l><s r:id="a"/><*/><s r:id="c"/></l></deck>', ['a', 'b', 'c']],
])('takes the parts of a list %s', (_, xml, expected) => {
  // Only the start tag is added here: each case brings its own end tag, or none to be cut off.
  const file = makePackage({
    'ppt/presentation.xml': `<deck>${xml}`,
    'ppt/_rels/presentation.xml.rels': relationshipsXml(
      Object.fromEntries(slides.map(id => [id, ['slide', id]])),
    ),
    ...Object.fromEntries(slides.map(id => [`ppt/${id}`, ''])),
  })
  const found = readListedParts(file, file.readXml(file.mainPart), 'l', new Set(['slide']))
  expect(found.map(({ part }) => part)).toEqual(expected.map(id => `ppt/${id}`))
})
