/*
 * Opens decks with a `requestImageUrl` of its own for most tests, to see which files are asked for
 * and when, and what slides show once an address comes, never comes or can't be had. Pictures,
 * filled shapes, backgrounds and picture bullets are covered, along with the names given to screen
 * readers.
 */
import { expect, it, vi } from 'vitest'
import { drawingUrl } from '#common/pictures/data-address.ts'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { presentationOf, shapeBox } from '../testing/presentation-of.ts'
import { openSlides } from './testing/open-slides.ts'

const pixel = 'data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg" />'
const transform = { left: 0, top: 0, width: 40, height: 40 }

const picture = (attrs: AttrValues): NodeJson => ({
  type: 'image_box',
  attrs: { transform },
  content: [{ type: 'image', attrs }],
})

/** A text after a bullet that is a picture. */
const listed = (fileId: string): NodeJson => {
  const paragraph = {
    type: 'paragraph',
    attrs: { listId: 'l', listLevel: 0 },
    content: [{ type: 'text', text: 'a' }],
  }
  const marks = [{ _: 'font_family', value: 'Arial' }]
  // The bullet's format carries the file id after `picture_`: `picture_bullet` leads to a request
  // for `bullet`.
  const listMap = { l: { type: 'ul', configs: [{ format: `picture_${fileId}`, marks }] } }
  const block = { type: 'text_block', attrs: { listMap }, content: [paragraph] }
  const content = [{ type: 'text_shape', content: [block] }]
  return { type: 'text_box', attrs: { transform }, content }
}

it('asks for the pictures of a slide when it comes near the view', async () => {
  const requested: string[] = []
  const requestImageUrl = (id: string) => {
    requested.push(id)
    return pixel
  }
  // These slides follow the first one, so `far19` is on the last slide and `far10` about halfway.
  const far = Array.from({ length: 20 }, (_, i) => ({
    objects: [picture({ file_id: `far${i}` })],
  }))
  const fill = { fill_config: { fill: 'fill' } }
  // `file_id:shown` is asked for without its prefix, as `shown`. The picture with a `ref` isn't
  // asked for at all.
  const first = {
    background: { file_id: 'back' },
    objects: [
      picture({ file_id: 'file_id:shown' }),
      picture({ file_id: 'hidden', ref: 'upload' }),
      shapeBox(transform, fill),
      listed('bullet'),
      shapeBox(transform, { fill_config: { fill: '#ff0000' } }),
    ],
  }
  const { slides } = await openSlides({
    doc: presentationOf({ slide: first }, ...far),
    pluginConfigs: { image: { requestImageUrl } },
  })
  const images = () =>
    [...slides[0]!.querySelectorAll('image')].map(el => el.getAttribute('xlink:href'))
  await expect.poll(() => new Set(requested)).toContain('back')
  await expect.poll(() => new Set(requested)).toContain('bullet')
  expect(requested).toEqual(expect.arrayContaining(['shown', 'fill', 'back']))
  // These checks come after the polls: before any request was made they would pass without proving
  // anything.
  expect(requested).not.toContain('hidden')
  expect(requested).not.toContain('far19')
  // The two are the picture `shown` and the shape's fill. The background and the bullet aren't
  // drawn with `image` elements.
  await expect.poll(() => images().filter(url => url === pixel)).toHaveLength(2)

  slides.at(-1)!.scrollIntoView()
  await vi.waitFor(() => expect(requested).toContain('far19'))
  // Jumping to the end passes the slides in the middle without asking for their pictures.
  expect(requested).not.toContain('far10')
})

it('has screen readers say what a picture shows', async () => {
  const objects = [picture({ alt: 'a cat' }), picture({})]
  const { slides } = await openSlides({ doc: presentationOf({ slide: { objects } }) })
  const named = [...slides[0]!.querySelectorAll('[role=img]')]
  // The picture without `alt` doesn't get the role, so no unnamed image is announced.
  expect(named.map(element => element.getAttribute('aria-label'))).toEqual(['a cat'])
})

it('fills shapes and slides with drawings that come with them, though no picture comes', async () => {
  // The quotes, parentheses and `#` in this drawing must survive both in an attribute and within a
  // `style`.
  const drawing = drawingUrl('<svg xmlns="http://www.w3.org/2000/svg"><path fill="url(#p)"/></svg>')
  const filled = shapeBox(transform, { fill: true, fill_config: { fill: drawing } })
  const photos = Array.from({ length: 10 }, (_, i) => picture({ file_id: `photo${i}` }))
  const slide = { background: { file_id: drawing }, objects: [...photos, filled] }
  // This promise never settles, so ten photos stay pending. The drawings carry their own data and
  // must show regardless.
  const { slides } = await openSlides({
    doc: presentationOf({ slide }),
    pluginConfigs: { image: { requestImageUrl: () => new Promise<string>(() => {}) } },
  })
  const fill = () => slides[0]!.querySelector('pattern image')?.getAttribute('xlink:href')
  await expect.poll(fill).toBe(drawing)
  expect(slides[0]!.querySelector('[style*="data:image/svg"]')).not.toBeNull()
})

it('lets what lies below a picture be seen that cannot be had', async () => {
  const { slides } = await openSlides({
    doc: presentationOf({ slide: { objects: [picture({ file_id: 'lost' })] } }),
    pluginConfigs: { image: { requestImageUrl: () => undefined } },
  })
  const image = new Image()
  image.src = slides[0]!.querySelector('image')!.getAttribute('xlink:href')!
  // Rejects if the address isn't a picture that can be loaded, so a broken address fails here.
  await image.decode()
  const pen = new OffscreenCanvas(1, 1).getContext('2d')!
  pen.drawImage(image, 0, 0)
  // The fourth byte of a pixel is its alpha, from 0 to 255. The canvas starts out transparent, so
  // a value below 20 means that the picture put there hides almost nothing.
  expect(pen.getImageData(0, 0, 1, 1).data[3]).toBeLessThan(20)
})
