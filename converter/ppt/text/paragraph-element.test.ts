import { expect, it } from 'vitest'
import { childElement } from '../../xml/xml-element.ts'
import { paragraphElement } from './paragraph-element.ts'

it.each([
  ['l', 'Wingdings'],
  ['●', 'StarSymbol'],
  ['-', 'StarSymbol'],
  ['»', 'StarSymbol'],
])('takes the bullet %s of an open office program for one of %s', (bulletSign, font) => {
  const format = { hasBullet: true, hasBulletFont: true, bulletFont: 0, bulletSign }
  const source = { fonts: ['StarSymbol'], colors: [] }
  const paragraph = paragraphElement('a:pPr', { own: format, whole: format }, source)
  expect(childElement(paragraph, 'a:buFont')?.attributes.typeface).toBe(font)
})
