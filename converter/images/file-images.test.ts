/*
 * Puts pictures into small packages and asks `FileImages` for them by name, as a document would.
 * The tests look at the addresses or bytes that come back: how large they are, which colours they
 * show, in which order they are ready and how often the work was done. Pictures are made on the
 * spot, so that their sizes and colours are known exactly.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { fillingPicture } from '../drawing/picture/draw-picture.ts'
import { makePackage } from '../testing/make-package.ts'
import { FileImages } from './file-images.ts'
import { colorsAt } from './testing/color-at.ts'
import { longWords, makeWmf } from './testing/make-metafile.ts'

it('does without a drawing that shows large pictures too often', async () => {
  const images = new FileImages(
    makePackage({ 'word/document.xml': '<w:document/>', 'a.png': new Uint8Array(2_000_000) }),
  )
  const image = `<image href="${images.nameOf('a.png')}"/>`
  // 300 times 2,000,000 bytes would be 600 MB in a single drawing.
  const drawing = images.nameOfDrawing(`<svg>${image.repeat(300)}</svg>`)
  expect(await images.urlOf(drawing)).toBeUndefined()
})

it('has drawings ready at once, and metafiles before anybody asks', async () => {
  // The clock stands still, so that no time measured with it passes, however slow the computer is.
  vi.spyOn(performance, 'now').mockReturnValue(0)
  onTestFinished(() => void vi.restoreAllMocks())
  const file = makePackage({
    'word/document.xml': '<w:document/>',
    'a.png': new Uint8Array(9),
    'b.wmf': makeWmf([[0x041b, 50, 50, 0, 0]]),
  })
  const images = new FileImages(file)
  const drawing = images.nameOfDrawing(`<svg><image href="${images.nameOf('a.png')}"/></svg>`)
  const metafile = images.nameOf('b.wmf')
  // The metafile is missing here, as it has yet to be converted; `readAhead` does that.
  expect([...(await images.readReady()).keys()]).toEqual([drawing])
  await images.readAhead()
  // Watched only from here on: reading the file before was needed, but now the result has to be
  // there already.
  const readBytes = vi.spyOn(file, 'readBytes')
  expect((await images.read(metafile))?.type).toBe('image/svg+xml')
  expect(readBytes).not.toHaveBeenCalled()
})

/** Two colours side by side, with a bit for each point. */
function makeBitmap(width: number, height: number): Uint8Array {
  // A row of bits is filled up to a multiple of four bytes: 6400 points take 800.
  const rowLength = Math.ceil(width / 32) * 4
  // The pixels begin at 62: 14 bytes of the file's header, 40 of the bitmap's and 8 for two
  // colours.
  const bytes = new Uint8Array(62 + rowLength * height)
  const head = new DataView(bytes.buffer)
  bytes.set([0x42, 0x4d])
  head.setUint32(2, bytes.length, true)
  head.setUint32(10, 62, true)
  // All are written as numbers of four bytes, so `0x1_0001` holds two of two bytes: one plane, and
  // one bit for each point. The last two are the colours, red and then green.
  const fields = [
    40,
    width,
    height,
    0x1_0001,
    0,
    rowLength * height,
    0,
    0,
    2,
    2,
    0xff0000,
    0x00ff00,
  ]
  for (const [at, value] of fields.entries()) head.setUint32(14 + 4 * at, value, true)
  for (let row = 0; row < height; row++) {
    const start = 62 + rowLength * row
    // Set bits choose the second colour. This is exactly the right half only if the width is a
    // multiple of 32, as there is no filling then.
    bytes.fill(0xff, start + rowLength / 2, start + rowLength)
  }
  return bytes
}

it('gives the browser of a very large picture what it can hold and its place can show, or the part that is seen', async () => {
  const file = makePackage({
    'word/document.xml': '<w:document/>',
    'a.bmp': makeBitmap(6400, 4000),
  })
  const images = new FileImages(file)
  const name = images.nameOf('a.bmp')
  const sizeOf = async (url: string) => {
    const image = new Image()
    image.src = url
    await image.decode()
    return image.naturalWidth * image.naturalHeight
  }
  const whole = (await images.urlOf(name))!
  // The file has 6400 × 4000 points, which is 25,600,000.
  expect(await sizeOf(whole)).toBeLessThan(8_000_000)
  expect(
    await colorsAt(whole, [
      [0.4, 0.5],
      [0.6, 0.5],
    ]),
  ).toEqual(['255 0 0', '0 255 0'])

  // In 1/100,000 of each side: 20% of the width and 10% of the height stay. The columns from 2560
  // to 3840 have the border of the colours, at 3200, in their middle.
  const crop = { l: 40_000, t: 0, r: 40_000, b: 90_000 }
  const drawing = fillingPicture({ name, crop }, { width: 200, height: 100 }, images)
  const url = (await images.urlOf(drawing))!
  expect(
    await colorsAt(url, [
      [0.1, 0.1],
      [0.4, 0.9],
      [0.6, 0.1],
      [0.9, 0.9],
    ]),
  ).toEqual([...['255 0 0', '255 0 0'], ...['0 255 0', '0 255 0']])
  // The drawing's address is base64 of its markup, in which the picture has an address of its own.
  // That one holds just the part, in full detail: 1280 × 400 points.
  const [, inner] = /href="([^"]+)"/.exec(atob(url.split(',')[1]!))!
  expect(await sizeOf(inner!)).toBe(1280 * 400)
})

it('shows the points of a photo as they lie in it, whatever its camera says of that', async () => {
  const canvas = new OffscreenCanvas(40, 20)
  const pen = canvas.getContext('2d')!
  pen.fillRect(20, 0, 20, 20)
  const blob = await canvas.convertToBlob({ type: 'image/jpeg' })
  const photo = new Uint8Array(await blob.arrayBuffer())
  // A single tag: to be turned by a quarter.
  const tags = [
    0x4d, 0x4d, 0, 42, 0, 0, 0, 8, 0, 1, 1, 0x12, 0, 3, 0, 0, 0, 1, 0, 6, 0, 0, 0, 0, 0, 0,
  ]
  // The length counts itself, "Exif" with two empty bytes, and the tags: 2 + 6 + 26 = 34.
  const turn = [0xff, 0xe1, 0, tags.length + 8, 0x45, 0x78, 0x69, 0x66, 0, 0, ...tags]
  // The part goes right behind the two bytes that begin a JPEG file, where the search for it
  // starts.
  const turned = Uint8Array.from([...photo.subarray(0, 2), ...turn, ...photo.subarray(2)])
  const file = makePackage({ 'word/document.xml': '<w:document/>', 'a.jpg': turned })
  const images = new FileImages(file)
  const image = new Image()
  image.src = (await images.urlOf(images.nameOf('a.jpg')))!
  await image.decode()
  // A browser that followed the tag would say 20 × 40.
  expect([image.naturalWidth, image.naturalHeight]).toEqual([40, 20])
})

it('has the metafile ready first that was asked for first, however long it takes', async () => {
  const side = 800
  const header = [40, side, side, 0x18_0001, 0, 0, 0, 0, 0, 0].flatMap(longWords)
  // Two bytes go into each number, and a point has three. Rows of 2400 bytes need no filling.
  const pixels = new Array<number>((side * side * 3) / 2).fill(0)
  const place = [0, side, side, 0, 0, 100, 100, 0, 0]
  const file = makePackage({
    'word/document.xml': '<w:document/>',
    'a.wmf': makeWmf([[0x0f43, ...longWords(0x00cc_0020), ...place, ...header, ...pixels]]),
    'b.wmf': makeWmf([[0x041b, 50, 50, 0, 0]]),
  })
  const images = new FileImages(file)
  const ready: string[] = []
  await Promise.all(
    ['a.wmf', 'b.wmf'].map(async part => {
      // Both are asked for before either is ready, as `map` doesn't wait. The list then has the
      // order in which they were finished.
      if (await images.urlOf(images.nameOf(part))) ready.push(part)
    }),
  )
  expect(ready).toEqual(['a.wmf', 'b.wmf'])
})

it('brings only what is seen of a large picture into drawings, when very many of them show it, and unpacks it once for all', async () => {
  const canvas = new OffscreenCanvas(1500, 1000)
  const pen = canvas.getContext('2d')!
  const points = pen.createImageData(canvas.width, canvas.height)
  // Noise can hardly be compressed, so the file stays as large as the test needs it.
  // `getRandomValues` takes at most 65,536 bytes at once, hence the steps.
  for (let at = 0; at < points.data.length; at += 60_000) {
    crypto.getRandomValues(points.data.subarray(at, at + 60_000))
  }
  pen.putImageData(points, 0, 0)
  const photo = new Uint8Array(await (await canvas.convertToBlob()).arrayBuffer())
  const images = new FileImages(
    makePackage({ 'word/document.xml': '<w:document/>', 'a.png': photo }),
  )
  const name = images.nameOf('a.png')
  const drawings = Array.from({ length: 16 }, (_, at) => {
    // Each drawing shows another strip: `l` and `r` always add up to 99,000, which leaves 1% of
    // the width, or 15 points, by 100 of the height.
    const crop = { l: 1000 * at, t: 0, r: 99_000 - 1000 * at, b: 90_000 }
    return fillingPicture({ name, crop }, { width: 20, height: 100 }, images)
  })
  const unpack = vi.spyOn(globalThis, 'createImageBitmap')
  onTestFinished(() => void vi.restoreAllMocks())
  const urls = await Promise.all(drawings.map(drawing => images.urlOf(drawing)))
  // All 16 ask at the same time, so they have to share one unpacked picture, even while it is
  // still being made.
  expect(unpack).toHaveBeenCalledOnce()
  const lengths = urls.map(url => url!.length)
  // The first drawing still holds the whole picture, the last one only its strip.
  expect(lengths[0]).toBeGreaterThan(3_000_000)
  expect(lengths.at(-1)).toBeLessThan(100_000)
})
