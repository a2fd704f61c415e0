/*
 * Checks the image plugin through drawn paragraphs: what stands in for a picture that can't be
 * had, which callers may wait for an address, when the preparing icon appears, and how progressive
 * drawing deals with pictures that come late or never. Each test supplies its own address function
 * or icon through the plugin's options.
 */
import { afterEach, expect, it, vi } from 'vitest'
import type { ImagePluginOptions } from './image.ts'
import { drawParagraph, findAll, openParagraphs, picture } from './testing/document-view.ts'

const pixel = 'data:image/gif;base64,R0lGODlhAQABAAAAACH5BAEKAAEALAAAAAABAAEAAAICTAEAOw=='

// Puts the real console.warn back, so that a silenced warning in one test doesn't hide those of
// the next.
afterEach(() => vi.restoreAllMocks())

/**
 * The paragraph is empty, so drawing it asks for no address and the calls in the test are the only
 * ones.
 */
function openImages(image: ImagePluginOptions) {
  return drawParagraph([], { image }).getPlugin('image')!
}

// A function may fail before it returns a promise or through the promise. Both must end in the
// same fallback and a single warning.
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
  // The function is async, so even an address that is ready arrives as a promise, which the
  // synchronous way can't use.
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
  // The icon is 16 pixels wide: it doesn't fit the 10 pixel picture but fits the 40 pixel one, so
  // a single span is expected.
  const image = { preparingIconUrl: 'wait.png', preparingIconSize: { width: 16, height: 16 } }
  const icons = findAll(drawParagraph([file('10px'), file('40px')], { image }), 'img + span')
  expect(icons.map(({ style }) => [style.left, style.width, style.backgroundImage])).toEqual([
    ['2px', '40px', 'url("wait.png")'],
  ])
})

it.each<[string, ImagePluginOptions['requestImageUrl'], string[]]>([
  ['shows pictures below the first blocks together with their places', async () => pixel, [pixel]],
  ['draws on where a picture never comes', () => new Promise(() => {}), ['']],
])('%s', async (_, requestImageUrl, addresses) => {
  const text = { type: 'text', text: 'Text' }
  const view = openParagraphs([[text], [picture({ file_id: 'a' })], [text]], {
    image: { requestImageUrl, loadingImageFill: '', fallbackImageFill: '' },
    draw: { progressiveStopThreshold: () => true },
  })
  // Collects every distinct address seen in any frame. An image that has none yet is recorded too,
  // so the first case fails if a place shows before its picture.
  const shown = new Set<string>()
  let isDrawn = false
  // Requested before the flush, this tells the loop below when to stop. If drawing waited for the
  // picture that never comes, the second case would not end.
  const tick = view.nextTick().then(() => {
    isDrawn = true
  })
  view.ensureOperation().progressiveFlush = true
  // The first block takes a slow phone as long as the first view may.
  const start = performance.now()
  view.addEventListener(
    'drawProgressive',
    () => {
      // Blocks the thread on purpose until 100 ms after the start, and just once, so that later
      // blocks are drawn at normal speed.
      while (performance.now() < start + 100);
    },
    { once: true },
  )
  view.flushView(() => false)
  while (!isDrawn) {
    // Looks once per animation frame, to catch states between the first block and the finished
    // drawing.
    await new Promise(requestAnimationFrame)
    for (const image of findAll(view, 'image')) shown.add(image.getAttribute('xlink:href') ?? '')
  }
  await tick
  expect([...shown]).toEqual(addresses)
})
