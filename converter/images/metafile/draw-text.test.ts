import { expect, it } from 'vitest'
import { itInTestFonts } from '#common/testing/in-test-fonts.ts'
import { imageUrl } from '../testing/image-url.ts'
import { makeWmf } from '../testing/make-metafile.ts'

interface Written {
  readonly height: number
  readonly advances: readonly number[]
  readonly font?: string
  readonly charset?: number
  /** tenths of a degree */
  readonly turn?: number
  readonly options?: number
}

/** The element of a text whose bytes are told, as a WMF writes it with the room of each byte. */
async function write(
  text: readonly number[],
  { height, advances, font = 'Arial', charset = 0, turn = 0, options = 0 }: Written,
): Promise<Element> {
  const name = Array.from(`${font}\0`, letter => letter.charCodeAt(0))
  const drawing = makeWmf([
    [0x02fb, -height, 0, turn, turn, 400, 0, charset << 8, 0, 0, ...pairs(name)],
    [0x012d, 0],
    [0x012e, 24],
    [0x0a32, 50, 10, text.length, options, ...pairs(text), ...advances],
  ])
  const url = await imageUrl(drawing, 'a.wmf')
  const drawn = await (await fetch(url!)).text()
  const svg = new DOMParser().parseFromString(drawn, 'image/svg+xml')
  return svg.querySelector('text')!
}

const pairs = (bytes: readonly number[]) =>
  Array.from({ length: Math.ceil(bytes.length / 2) }, (_, at) => {
    return bytes[at * 2]! | ((bytes[at * 2 + 1] ?? 0) << 8)
  })
const lettersOf = (text: string) => Array.from(text, letter => letter.charCodeAt(0))

itInTestFonts(
  'gives letters the room that a file tells, unless that behind the last one is false',
  async () => {
    const widthOf = async (text: string, written: Written) =>
      (await write(lettersOf(text), written)).getAttribute('textLength')
    expect(await widthOf('IV', { height: 10, advances: [3, 8] })).toBe('11')
    // Equation editors write twice the height.
    expect(await widthOf('1', { height: 384, advances: [768] })).toBeNull()
    // Copies of newer drawings have 0.
    const copied = await widthOf('aaaaaaaa', { height: 30, advances: [...Array(7).fill(16), 0] })
    expect(Number(copied)).toBeCloseTo(8 * 16, 1)
    // Others write a usual one behind a thin letter.
    const thin = await widthOf('dt', { height: 100, advances: [56, 56] })
    expect(Number(thin)).toBeCloseTo(56 + 28, 0)
    // Formulas of open office programs have half of it, and say nothing of the kind of their font.
    const look = { height: 422, font: 'Liberation Serif' }
    expect(Number(await widthOf('sin', { ...look, advances: [164, 109, 136] }))).toBeGreaterThan(
      460,
    )
    expect(Number(await widthOf('lim', { ...look, advances: [112, 113, 112] }))).toBeLessThan(580)
  },
)

it('has words run from right to left where a file says so of Hebrew ones', async () => {
  const look = { height: 10, advances: [5, 5, 3], charset: 177, options: 0x80 }
  const hebrew = await write([0xe0, 0xe1, 0x20], look)
  // It still begins at the left of its place, now with the blank.
  expect(['direction', 'text-anchor'].map(name => hebrew.getAttribute(name))).toEqual([
    'rtl',
    'end',
  ])
  expect((await write(lettersOf('ab.'), look)).hasAttribute('direction')).toBe(false)
})

it('reads the signs of a font that is said to have letters', async () => {
  const text = await write([0x84], { height: 10, advances: [8], font: 'Euclid Math Two' })
  expect(text.textContent).toBe('⩽')
})

it('places the letters of formulas one by one, however usual their places are', async () => {
  const text = await write(lettersOf('ab'), { height: 100, advances: [56, 200] })
  expect(text.getAttribute('x')).toBe('0 56')
  expect(text.hasAttribute('textLength')).toBe(false)
})

itInTestFonts(
  'has a thin letter stand in the middle of the room that fonts of fixed width give it',
  async () => {
    const text = await write(lettersOf('i'), { height: 100, advances: [60] })
    expect(text.hasAttribute('textLength')).toBe(false)
    expect(Number(text.getAttribute('x'))).toBeCloseTo(19, 0)
  },
)

it('shows the signs and accents of formulas by open office programs', async () => {
  const written = { height: 100, font: 'OpenSymbol', advances: [80] }
  expect((await write(lettersOf('='), written)).getAttribute('font-family')).toBe('serif')
  expect((await write(lettersOf('^'), written)).textContent).toBe('ˆ')
})

it('adds up the room of both bytes that East Asian letters have', async () => {
  // "池a池" in Chinese
  const bytes = [0xb3, 0xd8, 0x61, 0xb3, 0xd8]
  const text = await write(bytes, { height: 20, charset: 134, advances: [10, 10, 40, 10, 10] })
  expect(text.getAttribute('x')).toBe('0 20 60')
})

it('has East Asian letters stand upright in lines that run down, and others lie', async () => {
  // "池a（"
  const text = await write([0xb3, 0xd8, 0x61, 0xa3, 0xa8], {
    height: 100,
    font: '@SimSun',
    charset: 134,
    turn: 2700,
    advances: [50, 50, 50, 50, 50],
  })
  expect(text.getAttribute('rotate')).toBe('-90 0 0')
  expect(text.getAttribute('x')).toBe('88 100 150')
  expect(text.getAttribute('font-family')).not.toContain('@')
})
