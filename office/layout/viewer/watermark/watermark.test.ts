/*
 * Checks the drawings that the two watermark creators make, without a view or the plugin: their
 * size, their filters and the text's font. The image loader is a mock, and so is the text
 * measuring, which makes the expected sizes plain arithmetic.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import type { Watermark, WatermarkConfig } from '#office/schema/containers/document-settings.ts'
import { ImageWatermarkCreator } from './image-watermark-creator.ts'
import { TextWatermarkCreator } from './text-watermark-creator.ts'
import '#office/styles/document.css'

function watermark(type: string, config: Partial<WatermarkConfig>): Watermark {
  const empty: WatermarkConfig = {
    skipsFirst: false,
    angle: 0,
    fileId: '',
    imageWidth: 0,
    imageHeight: 0,
    faded: false,
    scale: 0,
    content: '',
    opacity: 1,
    fontFamily: 'Arial',
    fontSize: 0,
    color: '#000000',
  }
  return { type, config: { ...empty, ...config } }
}

const imageLoader = vi.fn()
const pictures = new ImageWatermarkCreator({ imageLoader })

// The square of 100 turned by 45° spans 100 × (0.7071 + 0.7071) = 141.42 both ways. The height of
// 300 is the tighter limit, so it grows by 300 / 141.42 to 212.13. A given scale is taken without
// fitting: 640 × 0.5 = 320.
it.each<[string, Partial<WatermarkConfig>, readonly [number, number]]>([
  ['fits a turned picture', { imageWidth: 100, imageHeight: 100, angle: 45 }, [212.13, 212.13]],
  ['takes the scale given', { imageWidth: 640, imageHeight: 480, scale: 0.5 }, [320, 240]],
])('%s', (_case, config, [width, height]) => {
  const drawing = pictures.create(watermark('image', { fileId: 'a', ...config }), {
    width: 400,
    height: 300,
  })!
  const image = drawing.querySelector('image')!
  expect(Number(image.getAttribute('width'))).toBeCloseTo(width)
  expect(Number(image.getAttribute('height'))).toBeCloseTo(height)
  expect(drawing.querySelector('filter, [filter]')).toBe(null)
  expect(imageLoader).toHaveBeenLastCalledWith(image, 'a')
})

// The picture of 150 px is centred on a box from 100 to 150, so it covers 50 to 200. The point at
// 60 lies outside the box and hits the picture only if nothing clips it there.
it('shows a picture whole that reaches into the margins', () => {
  const place = document.body.appendChild(document.createElement('div'))
  onTestFinished(() => place.remove())
  place.className = 'orli-o-pm-plugin-watermark-page-wrapper'
  place.style.cssText =
    'left: 100px; top: 100px; width: 50px; height: 50px; z-index: 1; pointer-events: auto'
  const config = { fileId: 'a', imageWidth: 150, imageHeight: 150, scale: 1 }
  const drawing = pictures.create(watermark('image', config), { width: 50, height: 50 })!
  place.append(drawing)
  expect(document.elementFromPoint(60, 60)).toBe(drawing.querySelector('image'))
})

// The ids count on across creators, and the expected numbers start at 0, so a faded picture drawn
// earlier in this file would shift them.
it('gives each faded picture a filter of its own, copies too', () => {
  const faded = watermark('image', { fileId: 'a', imageWidth: 9, imageHeight: 9, faded: true })
  const first = pictures.create(faded, { width: 90, height: 90 })!
  const copy = first.cloneNode(true) as Element
  pictures.onClone(copy)
  const ofOtherDocument = new ImageWatermarkCreator({ imageLoader }).create(faded, {
    width: 90,
    height: 90,
  })!
  const filters = [first, copy, ofOtherDocument].map(drawing => [
    drawing.querySelector('filter')!.id,
    drawing.querySelector('g')!.getAttribute('filter'),
  ])
  expect(filters).toEqual([
    ['filter_0', 'url(#filter_0)'],
    ['filter_1', 'url(#filter_1)'],
    ['filter_2', 'url(#filter_2)'],
  ])
})

// The measured 500 by 100 may grow by 600 / 500 = 1.2 in width and by 8 in height; the smaller
// factor wins. The last call to the mock is the one with the final font, after the trial.
it('sets a text as large as the page allows', () => {
  const textSizeComputer = vi.fn(() => ({ width: 500, height: 100 }))
  const texts = new TextWatermarkCreator({ textSizeComputer })
  const page = { width: 600, height: 800 }
  const drawing = texts.create(watermark('text', { content: 'Draft', fontFamily: '"A" b' }), page)!
  // 108 pt grow to 129.6 pt, which are 172.8 px.
  expect(textSizeComputer.mock.lastCall).toEqual(['Draft', '400 172px "A b"'])
  expect(drawing.textContent).toBe('Draft')
  expect(texts.create(watermark('text', {}), page)).toBeUndefined()
  const endless = texts.create(watermark('text', { content: 'a'.repeat(9999) }), page)!
  expect(endless.textContent).toHaveLength(1000)
})
