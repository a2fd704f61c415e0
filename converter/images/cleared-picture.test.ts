/*
 * Draws small pictures, takes a colour out of them and looks at the colours that a browser then
 * shows. Pictures of points and drawings go different ways in `withoutColor`, so each has a test;
 * the last one checks that a name can be read back.
 */
import { expect, it } from 'vitest'
import { dataUrl } from '#common/pictures/data-address.ts'
import { clearedName, readClearedName, withoutColor } from './cleared-picture.ts'
import { colorsAt } from './testing/color-at.ts'

it('takes a colour out of a picture before it is drawn larger, and mixes with others', async () => {
  const canvas = new OffscreenCanvas(2, 1)
  const context = canvas.getContext('2d')!
  context.fillStyle = '#00f'
  context.fillRect(0, 0, 1, 1)
  context.fillStyle = '#000'
  context.fillRect(1, 0, 1, 1)
  const bytes = new Uint8Array(await (await canvas.convertToBlob()).arrayBuffer())
  const cleared = await withoutColor({ bytes, type: 'image/png' }, '#000000')
  // The two points are drawn larger here, so the place in the middle is a mixture of both.
  const [blue, edge, black] = await colorsAt(dataUrl(cleared.bytes, cleared.type), [
    [0.1, 0.5],
    [0.5, 0.5],
    [0.95, 0.5],
  ])
  expect([blue, black]).toEqual(['0 0 255', 'none'])
  // Black that was taken out only after enlarging would have darkened the blue here.
  expect(edge).toMatch(/^0 0 25\d$/)
})

it('takes it out of drawings, too', async () => {
  const svg =
    '<svg xmlns="http://www.w3.org/2000/svg"><path d="M0 0H999V999H0Z" fill="#ff0000"/></svg>'
  const image = { bytes: new TextEncoder().encode(svg), type: 'image/svg+xml' }
  const colorWithout = async (color: string) => {
    const { bytes, type } = await withoutColor(image, color)
    return colorsAt(dataUrl(bytes, type), [[0.5, 0.5]])
  }
  expect(await colorWithout('#ff0000')).toEqual(['none'])
  // Red differs from blue in two parts, so the filter's sum isn't 0 and the drawing stays.
  expect(await colorWithout('#0000ff')).toEqual(['255 0 0'])
})

it('names such a picture after its own', () => {
  expect(readClearedName(clearedName('image3', '#ff8000'))).toEqual(['image3', '#ff8000'])
  expect(readClearedName('image3')).toEqual(['image3'])
})
