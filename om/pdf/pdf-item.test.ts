/*
 * Drives PdfItem without a viewer: how it opens encrypted, plain, damaged and remote files, which
 * bytes it hands out, and what is left of workers and requests once it is closed. Items come from
 * itemOf or withUrl, which collect them so that afterEach can destroy them. Where timing or the
 * network matters, a test replaces methods of Worker, the loading task's getData or window.fetch,
 * and some judge by the messages or requests recorded there.
 */
import { afterEach, beforeAll, describe, expect, it, vi } from 'vitest'
import { FailureReason } from '#om/shell/types/failure.ts'
import type { ItemConfig } from '#om/shell/types/item-config.ts'
import { PdfItem } from './pdf-item.ts'
import { makePdf } from './testing/make-pdf.ts'

const items: PdfItem[] = []
const itemOf = (file: File, config: Partial<ItemConfig> = {}) => {
  const item = new PdfItem({ id: 1, name: file.name, size: file.size, blob: file, ...config })
  items.push(item)
  return item
}
/**
 * The empty file lends only its name. With blob null the item has to load from the address, and
 * config comes last so that a test can override anything.
 */
const withUrl = (url: string, config: Partial<ItemConfig> = {}) =>
  itemOf(new File([], 'test.pdf'), { blob: null, requestUrl: url, ...config })

afterEach(() => {
  // splice(0) empties the list while handing out its items, so none reaches the next test. Some
  // were destroyed by their test already, so destroy has to bear a second call.
  for (const item of items.splice(0)) item.destroy()
  vi.restoreAllMocks()
})

describe('an encrypted file', () => {
  it('refuses wrong passwords, opens with the right one, and then asks for nothing', async () => {
    const item = itemOf(await makePdf({ pages: [{}], password: 'secret' }))
    const answers = []
    for (const password of ['wrong', '', 'secret']) {
      // Asked anew each round, since a refused password must leave another attempt open. Once the
      // file is open, the answer is null instead.
      const attempt = await item.needPassword()
      answers.push(await attempt!(password))
    }
    expect(answers).toEqual([false, false, true])
    expect(await item.needPassword()).toBeNull()
    expect(await item.isEncrypted()).toBe(true)
    expect(await item.handlePreview()).toMatchObject({ numPages: 1 })
  })

  it('leaves nobody waiting when it is closed before its password is known', async () => {
    const item = itemOf(await makePdf({ pages: [{}], password: 'secret' }))
    // Not awaited yet: it can't settle while the password is unknown. Destroying the item has to
    // settle it with null, or its callers would hang.
    const document = item.handlePreview()
    await item.needPassword()
    item.destroy()
    expect(await document).toBeNull()
  })
})

it('opens an open file without a question', async () => {
  const file = await makePdf({ pages: [{}, {}] })
  const item = itemOf(file)
  expect(await item.needPassword()).toBeNull()
  expect(await item.isEncrypted()).toBe(false)
  expect(await item.handlePreview()).toMatchObject({ numPages: 2 })
  // The very same File, not a copy of its bytes.
  expect(await item.fetchPreview()).toBe(file)
})

it('opens a file although the one before was closed before its worker had answered', async () => {
  const file = await makePdf({ pages: [{}] })
  // Kept from before the spy, so that the replacement can still reach the real worker.
  const { postMessage } = Worker.prototype
  vi.spyOn(Worker.prototype, 'postMessage').mockImplementation(function (
    this: Worker,
    ...message: unknown[]
  ) {
    // Holds each message back for 50 ms. The item is destroyed as soon as its loading task exists,
    // which polling every 5 ms notices well before the worker hears of it.
    setTimeout(() => Reflect.apply(postMessage, this, message), 50)
  })
  const passing = itemOf(file)
  await vi.waitFor(() => expect(passing.getLoadingTask()).not.toBeNull(), {
    interval: 5,
  })
  passing.destroy()
  expect(await itemOf(file).handlePreview()).toMatchObject({ numPages: 1 })
})

it('leaves one worker and no document behind however fast somebody leafs through', async () => {
  const file = await makePdf({ pages: [{}] })
  /** Per worker that runs, the documents that it holds, as the library's messages tell. */
  const workers = new Map<Worker, Set<string>>()
  const { postMessage, terminate } = Worker.prototype
  vi.spyOn(Worker.prototype, 'postMessage').mockImplementation(function (
    this: Worker,
    ...message: unknown[]
  ) {
    // GetDocRequest carries the document's id in its data, while Terminate names it as the sender.
    // Pairing the two tells which documents a worker still holds.
    const { action, data, sourceName } = message[0] as Record<string, unknown>
    const documents = workers.get(this) ?? new Set()
    workers.set(this, documents)
    if (action === 'GetDocRequest') documents.add((data as { docId: string }).docId)
    if (action === 'Terminate') documents.delete(sourceName as string)
    Reflect.apply(postMessage, this, message)
  })
  vi.spyOn(Worker.prototype, 'terminate').mockImplementation(function (this: Worker) {
    // A terminated worker takes its documents with it, so its whole entry goes.
    workers.delete(this)
    Reflect.apply(terminate, this, [])
  })

  for (let opening = 0; opening < 50; opening++) {
    const item = itemOf(file)
    void item.handlePreview()
    // Waits 0, 4, 8, 12 and 16 ms in turn, so that the closings hit different stages of opening.
    await new Promise(resolve => setTimeout(resolve, (opening % 5) * 4))
    item.destroy()
  }
  const last = itemOf(file)
  expect(await last.handlePreview()).toMatchObject({ numPages: 1 })
  last.destroy()
  // Polled, because the messages that close documents are sent some time after destroy has
  // returned.
  await vi.waitFor(() => {
    const documents = [...workers.values()].flatMap(ofWorker => [...ofWorker])
    expect(documents).toEqual([])
    expect(workers.size).toBeLessThanOrEqual(1)
  })
})

it('keeps the bytes of a damaged file, which has no preview', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const file = new File(['no PDF at all'], 'damaged.pdf')
  const item = itemOf(file)
  expect(await item.handlePreview()).toBeNull()
  // A file that can't be shown can still be saved, so its bytes must outlive the failed preview.
  expect(await item.fetchPreview()).toBe(file)
})

it('loads from an address, and hands out the bytes that the library has loaded', async () => {
  const file = await makePdf({ pages: [{}] })
  const url = URL.createObjectURL(file)
  const item = withUrl(url, { disableRangeRequest: true })
  expect(await item.handlePreview()).toMatchObject({ numPages: 1 })
  const bytes = await item.fetchPreview()
  // Compared by size and type, since these bytes come as a new Blob from the library and not as
  // the original file.
  expect(bytes).toMatchObject({ size: file.size, type: 'application/pdf' })
})

it('saves the loaded bytes, however long their copy takes, and does not load them again', async () => {
  const item = withUrl(URL.createObjectURL(await makePdf({ pages: [{}] })))
  await item.handlePreview()
  // Until the file is loaded, retrieveCachedContent gives null by design, so asking earlier would
  // test nothing.
  await vi.waitFor(() => expect(item.getPreviewPromises().isFileLoaded).toBe(true))
  const task = item.getLoadingTask()!
  const copy = await task.getData()
  vi.spyOn(task, 'getData').mockImplementation(async () => {
    await new Promise(resolve => setTimeout(resolve, 50))
    return copy
  })
  expect(await item.retrieveCachedContent()).toMatchObject({ size: copy.length })
})

describe('a large file', () => {
  let file: ArrayBuffer
  beforeAll(async () => {
    // Makes 160,000 letters in all, so that the document is far from complete when a body breaks
    // off early. It is built once, and each answer gets a copy through slice.
    const pages = Array.from({ length: 400 }, () => ({ lines: ['x'.repeat(400)] }))
    file = await (await makePdf({ pages })).arrayBuffer()
  })

  /**
   * Serves a file whose body breaks off after `arriving` bytes, or halts there, and its parts unless those are refused.
   * Gives the parts asked for, null for the whole.
   */
  const serve = (arriving: number, refusesParts = false, halts = false) => {
    const requests: (string | null)[] = []
    vi.spyOn(window, 'fetch').mockImplementation(async (_url, options) => {
      const range = new Headers(options?.headers).get('Range')
      requests.push(range)
      // A header of bytes=100-199 gives 100 and 199. Without one both stay undefined, and the
      // request counts as one for the whole file.
      const [from, to] = range?.match(/\d+/g)?.map(Number) ?? []
      if (from !== undefined) {
        if (refusesParts) return new Response(null, { status: 404 })
        // The end of a range is inclusive but that of slice is not: 100 to 199 needs slice(100,
        // 200) for its 100 bytes.
        return new Response(file.slice(from, to! + 1), { status: 206 })
      }
      const isWhole = arriving >= file.byteLength
      const body = new ReadableStream({
        start: controller => controller.enqueue(new Uint8Array(file.slice(0, arriving))),
        // Called once the first bytes are queued. Doing nothing here leaves the stream open
        // without further data, which is how a halted connection looks.
        pull: controller => {
          if (isWhole) controller.close()
          else if (!halts) controller.error(new Error('Broken.'))
        },
      })
      // The library asks for parts only if the server announces that it accepts ranges and tells
      // the length.
      const headers = { 'Accept-Ranges': 'bytes', 'Content-Length': String(file.byteLength) }
      return new Response(body, { headers })
    })
    return requests
  }

  it('is asked for once, and then for the parts that did not come', async () => {
    const requests = serve(70_000)
    const item = withUrl('https://example.com/large.pdf')
    expect(await item.handlePreview()).toMatchObject({ numPages: 400 })
    // A broken body must not lead to a second request for the whole file. The further requests are
    // for parts.
    expect(requests.filter(range => range === null)).toHaveLength(1)
    expect(requests.length).toBeGreaterThan(1)
    expect(await item.fetchPreview()).toMatchObject({ size: file.byteLength })
  })

  it('opens although its parts are refused, as long as it arrives as a whole', async () => {
    serve(file.byteLength, true)
    const item = withUrl('https://example.com/large.pdf')
    expect(await item.handlePreview()).toMatchObject({ numPages: 400 })
  })

  it('asks again for a part whose connection breaks, while the rest is still on its way', async () => {
    serve(70_000, false, true)
    const fetching = vi.mocked(window.fetch)
    const answer = fetching.getMockImplementation()!
    // The first request gets the usual answer, the second fails like a lost connection, and later
    // ones fall back to the answer from serve.
    fetching.mockImplementationOnce(answer).mockRejectedValueOnce(new TypeError('Failed to fetch'))
    const item = withUrl('https://example.com/large.pdf')
    expect(await item.handlePreview()).toMatchObject({ numPages: 400 })
    item.destroy()
  })

  it('is given up when a part that did not come is refused', async () => {
    vi.spyOn(console, 'warn').mockImplementation(() => {})
    const requests = serve(70_000, true)
    const item = withUrl('https://example.com/large.pdf')
    expect(await item.handlePreview()).toBeNull()
    const { length } = requests
    // Leaves time for a late repetition to show up: a refusal, unlike a broken connection, must
    // not be tried again.
    await new Promise(resolve => setTimeout(resolve, 1200))
    expect(requests).toHaveLength(length)
  })
})

it('has nothing to show when the address leads nowhere', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const item = withUrl('/there-is-no-such.pdf', { name: 'test.pdf' })
  expect(await item.handlePreview()).toBeNull()
  expect(await item.fetchPreview()).toBeNull()
})

// The limit is 524,288,000 bytes and is itself too large already. The size comes from config, so
// no such file has to be made.
it.each([
  [500 * 1024 * 1024 - 1, null],
  [500 * 1024 * 1024, FailureReason.LARGE_FILE],
])('takes files below 500 MiB: %i bytes', (size, reason) => {
  expect(itemOf(new File([], 'test.pdf'), { size }).getFailureReason()).toBe(reason)
})
