import { expect, it } from 'vitest'
import { dataUrl } from '#common/pictures/data-address.ts'
import { paintShapes } from './paint-shapes.ts'
import { colorsAt } from './testing/color-at.ts'

const paint = (content: string) =>
  paintShapes(
    new TextEncoder().encode(
      `<svg xmlns="http://www.w3.org/2000/svg" width="40" height="20" viewBox="100 0 400 200" preserveAspectRatio="none">${content}</svg>`,
    ),
  )

it('paints the shapes of a drawing as a picture, within their clips', async () => {
  const picture = await paint(
    `<defs><clipPath id="c"><path d="M100 0H200V200H100Z"/></clipPath></defs>
    <g clip-path="url(#c)"><path d="M100 0H500V200H100Z" fill="#ff0000"/></g>
    <path d="M300 0H500V200H300Z M350 50H450V150H350Z" fill="#0000ff" fill-rule="evenodd"/>`,
  )
  const colors = await colorsAt(dataUrl(picture!.bytes, picture!.type), [
    [0.1, 0.5],
    [0.75, 0.5],
    [0.75, 0.1],
  ])
  expect(colors).toEqual(['255 0 0', 'none', '0 0 255'])
})

it('paints shapes that are seen through, and have clips of their own', async () => {
  const picture = await paint(
    `<defs><clipPath id="c"><path d="M100 0H200V200H100Z"/></clipPath></defs>
    <path d="M100 0H500V200H100Z" fill="#ff0000" clip-path="url(#c)"/>
    <path d="M100 0H500V200H100Z" fill="#0000ff" fill-opacity="0"/>`,
  )
  const colors = await colorsAt(dataUrl(picture!.bytes, picture!.type), [
    [0.1, 0.5],
    [0.75, 0.5],
  ])
  expect(colors).toEqual(['255 0 0', 'none'])
})

it('paints nothing of a drawing that holds more than plain shapes', async () => {
  expect(await paint('<path d="M100 0H500V200Z"/><text x="100" y="50">a</text>')).toBeUndefined()
})
