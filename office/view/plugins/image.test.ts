import { afterEach, expect, it, vi } from 'vitest'
import type { ImagePluginOptions } from './image.ts'
import { drawParagraph, findAll, picture } from './testing/document-view.ts'

afterEach(() => vi.restoreAllMocks())

function openImages(image: ImagePluginOptions) {
  return drawParagraph([], { image }).getPlugin('image')!
}

it.each<[string, ImagePluginOptions['requestImageUrl']]>([
  [
    'throws',
    () => {
      throw new Error('gone')
    },
  ],
  ['rejects', () => Promise.reject(new Error('gone'))],
])('fills the place of a picture whose address %s', async (_, requestImageUrl) => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  const view = drawParagraph([picture({ file_id: 'a' })], { image: { requestImageUrl } })
  const images = view.getPlugin('image')!
  await images.onBeforePrint()
  const [shown] = findAll(view, 'image')
  expect(shown!.getAttribute('xlink:href')).toBe(images.getFallbackImageUrl())
  expect(images.getFallbackImageUrl()).toMatch(/^data:image\/png/)
  expect(warn).toHaveBeenCalledExactlyOnceWith('Failed to request image [a].', new Error('gone'))
})

it('takes an address that comes later only where it can wait', async () => {
  const requestImageUrl = vi.fn(async () => 'later.png')
  const images = openImages({ requestImageUrl })
  expect(images.renderImageUrlSync('a')).toBeUndefined()
  expect(await images.renderImageUrlAsync('a')).toBe('later.png')
  images.renderImageUrl('a', { renderTarget: 'clipboard' })
  const copied = expect.objectContaining({ raw: true, absolute: true, sync: true })
  expect(requestImageUrl).toHaveBeenLastCalledWith('a', copied)
  expect(images.renderImageUrl('')).toBeUndefined()
})

it('marks pictures that are being prepared where the icon fits', () => {
  const file = (size: string) => ({
    type: 'image',
    attrs: { file_type: 'temp', width: size, height: size },
  })
  const image = { preparingIconUrl: 'wait.png', preparingIconSize: { width: 16, height: 16 } }
  const icons = findAll(drawParagraph([file('10px'), file('40px')], { image }), 'img + span')
  expect(icons.map(({ style }) => [style.left, style.width, style.backgroundImage])).toEqual([
    ['2px', '40px', 'url("wait.png")'],
  ])
})
