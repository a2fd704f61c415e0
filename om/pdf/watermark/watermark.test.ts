/*
 * Checks the watermark's measures, its fallback font, its look on the screen and the files that
 * are downloaded with it. The whole-viewer tests open a generated PDF in one shared viewer and
 * call its active handler's download, which ends in a click on a link. That click is replaced by
 * one that collects the name and content in a shared list, emptied after each test. Stamped files
 * are then opened again with the PDF library to see where the picture landed.
 */
import { afterAll, afterEach, describe, expect, it, vi } from 'vitest'
import { getDocument } from '#common/pdf-library/library.ts'
import { makePdf } from '../testing/make-pdf.ts'
import { appears, find, openPdf, viewer } from '../testing/open-pdf.ts'
import { stampPdfWatermark } from './stamp-pdf-watermark.ts'
import { loadWatermarkFont } from './watermark-font.ts'
import { diagonalFontSize, makeWatermarkTile, watermarkTileSide } from './watermark-tile.ts'

const watermark = { text: 'Confidential' }
const saved: { name: string; file: Promise<Blob> }[] = []

// A plain function instead of an arrow, because `this` has to be the link that is clicked.
vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (
  this: HTMLAnchorElement,
) {
  // Fetching starts within the click, so the content is still found if the object address is
  // revoked right afterwards.
  saved.push({ name: this.download, file: fetch(this.href).then(response => response.blob()) })
})
afterEach(() => {
  // Emptied in place, since the mock pushes to this very array and the tests read its first entry.
  saved.length = 0
})
afterAll(() => {
  viewer.clear()
  vi.restoreAllMocks()
})

/** For each page the picture's upper left, lower left and upper right corners in page units. */
async function picturesOf(file: Blob, password?: string): Promise<number[][]> {
  const document = await getDocument({ data: await file.arrayBuffer(), password }).promise
  const pages = []
  for (let number = 1; number <= document.numPages; number++) {
    const page = await document.getPage(number)
    // `document` is the PDF in here, so the page's own is reached through `window`. One pixel is
    // enough, as only positions are read.
    const canvas = Object.assign(window.document.createElement('canvas'), { width: 1, height: 1 })
    const task = page.render({
      canvas,
      viewport: page.getViewport({ scale: 1 }),
      recordImages: true,
    })
    // The coordinates are complete only when drawing has ended.
    await task.promise
    pages.push([...page.imageCoordinates!].map(Math.round))
  }
  return pages
}

describe('the watermark', () => {
  it('has tiles a third as wide as the shorter side', () => {
    expect(watermarkTileSide(600, 800)).toBe(200)
    expect(watermarkTileSide(2, 1)).toBe(1)
  })

  it('fills the diagonal of its tile', () => {
    // 300 · √2 / (1 + 3) = 424.26 / 4 = 106.07.
    expect(diagonalFontSize(300, 3)).toBeCloseTo(106.07, 2)
  })

  it('needs a text', async () => {
    expect(await makeWatermarkTile({ text: '' }, 600, 800)).toBeNull()
  })

  it('is written in Arial when its font does not load', async () => {
    // The quote and bracket at the end would close an unescaped `url("…")`. Without an address,
    // the second call falls back before it loads anything.
    expect(await loadWatermarkFont('Missing', '/missing.woff2")')).toBe('Arial')
    expect(await loadWatermarkFont('Missing')).toBe('Arial')
  })

  it('lies over the pages on the screen', async () => {
    await openPdf(await makePdf({ pages: [{}] }), { watermark })
    await appears('.orli-om-pdf-page-text-layer')
    const canvas = find<HTMLCanvasElement>('canvas')
    const hasGrey = () => {
      const { data } = canvas.getContext('2d')!.getImageData(0, 0, canvas.width, canvas.height)
      // The first of four bytes is red. Black at the tile's opacity of 0.3 over white gives about
      // 179, so below 200 there is text.
      return data.some((value, index) => index % 4 === 0 && value < 200)
    }
    await vi.waitFor(() => expect(hasGrey()).toBe(true))
  })
})

describe('a downloaded file', () => {
  const file = () => makePdf({ pages: [{}, { size: [792, 612] }] })

  it('carries the watermark, centred on every page', async () => {
    const original = await file()
    await openPdf(original, { watermark })
    expect(await viewer.getActiveHandler()!.download()).toBe(true)
    expect(saved[0]!.name).toBe('test.pdf')
    // The stamp has the first page's size, 612 by 792. On the second, 792 by 612, it starts at 396
    // − 306 = 90 across and sticks out by 90 above and below.
    expect(await picturesOf(await saved[0]!.file)).toEqual([
      [0, 0, 0, 792, 612, 0],
      [90, -90, 90, 702, 702, -90],
    ])
  })

  it('carries it behind the same password', async () => {
    const locked = await makePdf({ pages: [{}], password: 'secret' })
    const stamped = await stampPdfWatermark(locked, watermark, 'secret')
    expect(await picturesOf(stamped, 'secret')).toEqual([[0, 0, 0, 792, 612, 0]])
    await expect(picturesOf(stamped)).rejects.toThrow(/password/i)
  })

  it('is the file itself without a watermark', async () => {
    const original = await file()
    await openPdf(original)
    await viewer.getActiveHandler()!.download()
    // The saved blob was fetched anew and is another object, so sizes are compared.
    expect((await saved[0]!.file).size).toBe(original.size)
  })

  it('is not saved when the address answers with an error', async () => {
    await openPdf(await file(), { watermark, requestDownload: '/gone.pdf' })
    // Set after opening, so that the single faked answer is left for the download's request.
    vi.spyOn(window, 'fetch').mockResolvedValueOnce(new Response('Gone', { status: 410 }))
    expect(await viewer.getActiveHandler()!.download()).toBe(false)
    expect(saved).toEqual([])
  })

  it('stays as it is when the watermark cannot be written into it', async () => {
    vi.spyOn(console, 'warn').mockImplementation(() => {})
    const damaged = new Blob(['no PDF at all'])
    expect(await stampPdfWatermark(damaged, watermark)).toBe(damaged)
  })
})
