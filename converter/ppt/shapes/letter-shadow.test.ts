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
  const opacity = color && descendant(color, 'a:alpha')?.attributes.val
  return shadow && `${color?.attributes.val} ${opacity ?? 'whole'} ${shadow.attributes.dist}`
}

it('has a text throw the shadow of most that is seen of it, further away the larger it is', () => {
  const title = { shadow: true, size: 88, color: yellow }
  expect(shadowOf(title)).toBe('000000 whole 53882')
  expect(shadowOf(title, { size: 28 }, { size: 28 })).toBe('000000 50000 31678')
  expect(shadowOf({ ...title, size: 12 }, { size: 28 })).toBeUndefined()
  expect(shadowOf({ shadow: true, size: 20, color: black })).toBe('c0c0c0 whole 22627')
  expect(shadowOf({ shadow: true, size: 20, color: teal })).toBe('000000 50000 22627')
})
