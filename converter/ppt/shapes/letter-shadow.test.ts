import { expect, it } from 'vitest'
import { descendant } from '../../xml/xml-element.ts'
import type { CharacterFormat } from '../text/character-format.ts'
import { TextStyles } from '../text/text-styles.ts'
import { letterShadow } from './letter-shadow.ts'

const yellow = 0xfe00_ffff
const black = 0xfe00_0000
const teal = 0xfe80_8000

function shadowOf(...formats: readonly CharacterFormat[]): string | undefined {
  const text = {
    ...{
      kind: 4,
      text: '',
      paragraphs: [],
      ruler: {},
      numberings: [],
      signs: new Map(),
      links: [],
    },
    characters: formats.map((format, index) => ({ end: index + 1, format })),
  }
  const look = { fonts: [], colors: [] }
  const effect = letterShadow(text, { styles: new TextStyles([], []), look })
  const shadow = effect && descendant(effect, 'a:outerShdw')
  const color = shadow && descendant(shadow, 'a:srgbClr')
  const alpha = color && descendant(color, 'a:alpha')
  return shadow && `${color?.attributes.val} ${alpha?.attributes.val} ${shadow.attributes.dist}`
}

it('has a text throw the shadow of most that is seen of it, further away the larger it is', () => {
  const title = { shadow: true, size: 88, color: yellow }
  expect(shadowOf(title)).toBe('000000 100000 53882')
  expect(shadowOf(title, { size: 28 }, { size: 28 })).toBe('000000 50000 31678')
  expect(shadowOf({ ...title, size: 12 }, { size: 28 })).toBeUndefined()
  expect(shadowOf({ shadow: true, size: 20, color: black })).toBe('c0c0c0 100000 22627')
  expect(shadowOf({ shadow: true, size: 20, color: teal })).toBe('000000 50000 22627')
})
