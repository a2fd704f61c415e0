/*
 * Follows office items from opening to closing, with the shared worker either really at work or
 * spied on and mocked. The tests cover who fetches the file, how a password is asked for, what the
 * preview holds, and what has to be released when an item is destroyed, also in the middle of a
 * fetch, a password question or a parse. Each test destroys its items itself, while the spies are
 * undone after each one.
 */
import { afterEach, expect, it, vi } from 'vitest'
import agileUrl from '#converter/container/encryption/testing/agile.docx?url'
import { DocxItem } from '#om/docx/docx-item.ts'
import { PptxItem } from '#om/pptx/pptx-item.ts'
import { XlsxItem } from '#om/xlsx/xlsx-item.ts'
import { officeWorker } from './worker-client.ts'

/**
 * The `storage` name comes back below, in the calls of `cleanImages` and `getImage`.
 */
const result = { kind: 'docx' as const, storage: 'images', payload: new Blob(['{"content":1}']) }

/** Answers in the worker's place. Reading deletes the file there, which frees the worker for the next one. */
async function answer(_extension: string, path: string) {
  await officeWorker.unlinkFile(path)
  return result
}

const configOf = (blob: Blob, name: string) => ({ id: 1, name, size: blob.size, blob })

/** Its file is fetched by the worker. */
async function remoteItem(requestUrl: string): Promise<DocxItem> {
  DocxItem.prepare('docx')
  // `canFetch` need not be true right after `prepare`, so the item is made only once it is.
  await expect.poll(() => officeWorker.canFetch).toBe(true)
  return new DocxItem({ id: 1, name: 'remote.docx', size: 1, requestUrl })
}

async function lockedItem(): Promise<DocxItem> {
  return new DocxItem(configOf(await (await fetch(agileUrl)).blob(), 'locked.docx'))
}

// The spies sit on the one `officeWorker` that all tests share, and would otherwise answer in the
// next test too.
afterEach(() => vi.restoreAllMocks())

it.each([
  ['the page has', lockedItem],
  ['the worker fetches', () => remoteItem(agileUrl)],
])('asks for the password of a file that %s until one opens it', async (_, makeItem) => {
  const parse = vi.spyOn(officeWorker, 'parse')
  parse.mockImplementation(async (extension, path, password) =>
    password ? answer(extension, path) : null,
  )
  const item = await makeItem()
  // Not awaited here: `parse` gives null for the empty password, and the preview comes only after
  // the loop below has found the right one.
  const preview = item.handlePreview()
  const attempts = []
  for (const password of ['wrong', 'pässword'])
    attempts.push(await (await item.needPassword())!(password))
  expect(attempts).toEqual([false, true])
  expect(await item.needPassword()).toBeNull()
  // The item wraps what the worker gives: the payload `{"content":1}` becomes the `data` of a
  // successful preview.
  expect(JSON.parse(await (await preview)!.text())).toEqual({ data: { content: 1 }, success: true })
  // The wrong password is missing from the calls: it was refused before `parse`, whose mock would
  // have accepted any that isn't empty.
  expect(parse.mock.calls.map(([, , password]) => password)).toEqual(['', 'pässword'])
  item.destroy()
})

it('has the worker fetch a file once, and keeps it for downloads', async () => {
  const write = vi.spyOn(officeWorker, 'writeFile')
  const file = new Blob(['{\\rtf1 Hello}'], { type: 'application/rtf' })
  const url = URL.createObjectURL(file)
  const item = await remoteItem(url)
  expect(await (await item.handlePreview())!.text()).toContain('Hello')
  // From here on the address leads nowhere, so the content can only come from what was kept.
  URL.revokeObjectURL(url)
  const kept = (await item.retrieveCachedContent())!
  expect([kept.type, await kept.text()]).toEqual([file.type, await file.text()])
  expect(write).not.toHaveBeenCalled()
  item.destroy()
})

it('has no preview of a file that the worker fetches in vain, or not to its end', async () => {
  // With its last character replaced, the address names no blob, and the fetch fails. All three
  // questions must then be answered with null instead of rejecting or waiting on.
  const missing = await remoteItem(URL.createObjectURL(new Blob()).replace(/.$/, '?'))
  const answers = [missing.handlePreview(), missing.needPassword(), missing.fetchPreview()]
  expect(await Promise.all(answers)).toEqual([null, null, null])
  missing.destroy()
  const closed = await remoteItem(agileUrl)
  const fetchFile = vi.spyOn(officeWorker, 'fetchFile')
  const preview = closed.handlePreview()
  // Closing has to fall into the fetch, so the test waits until the worker was asked for the file.
  await expect.poll(() => fetchFile.mock.calls.length).toBe(1)
  closed.destroy()
  expect(await preview).toBeNull()
})

it('has no preview of a page that a server sends instead of a table', async () => {
  const page = new Blob(['<!doctype html><h1>Sign in</h1>'], { type: 'text/html' })
  const item = new XlsxItem(configOf(page, 'table.csv'))
  expect(await item.handlePreview()).toBeNull()
  item.destroy()
})

it('leaves nothing behind when it is closed before its password is known', async () => {
  const unlink = vi.spyOn(officeWorker, 'unlinkFile')
  const item = await lockedItem()
  const preview = item.handlePreview()
  // Once the question is there, the preview is still waiting for an answer. Closing must end that
  // wait with null and delete the worker's file, once.
  await item.needPassword()
  item.destroy()
  expect(await preview).toBeNull()
  expect(unlink).toHaveBeenCalledOnce()
})

it('frees the pictures of a file that was closed while it was read', async () => {
  const clean = vi.spyOn(officeWorker, 'cleanImages')
  const parse = vi.spyOn(officeWorker, 'parse')
  const item = new DocxItem(configOf(new Blob(['a']), 'a.docx'))
  parse.mockImplementation(async () => {
    // The item is closed before the result arrives, so the pictures named in it become known only
    // afterwards, and still have to be cleaned.
    item.destroy()
    return result
  })
  expect(await item.handlePreview()).toBeNull()
  expect(clean).toHaveBeenCalledExactlyOnceWith('images')
})

it.each([
  ['text', DocxItem, 'a.docx'],
  ['deck', PptxItem, 'a.pptx'],
  ['workbook', XlsxItem, 'a.xlsx'],
])(
  'gives each picture of a %s one short address, which ends with the item',
  async (_, Item, file) => {
    vi.spyOn(officeWorker, 'parse').mockImplementation(answer)
    // Each read makes a new blob, so a second read would show in a different address.
    const read = vi.spyOn(officeWorker, 'getImage').mockImplementation(async () => new Blob(['a']))
    const item = new Item(configOf(new Blob(['a']), file))
    // Before the preview is read, no storage is known to take a picture from.
    expect(await item.getImageHandler('b')).toBeUndefined()
    await item.handlePreview()
    // Both ask before the first read is done, so they have to share the pending one, not just a
    // finished address.
    const [url, again] = await Promise.all([item.getImageHandler('b'), item.getImageHandler('b')])
    expect(url).toMatch(/^blob:/)
    expect([again, read.mock.calls]).toEqual([url, [['images', 'b']]])
    expect(await (await fetch(url!)).text()).toBe('a')
    item.destroy()
    // Fetching a revoked blob address rejects, which the catch turns into a value that can be
    // polled for.
    await expect.poll(() => fetch(url!).catch(() => 'gone')).toBe('gone')
  },
)

it('hands a CSV file over in UTF-8', async () => {
  const write = vi.spyOn(officeWorker, 'writeFile')
  const texts: string[] = []
  write.mockImplementation(async (_, bytes) => {
    texts.push(new TextDecoder().decode(bytes))
  })
  // Each of these characters has a code below 256, so this gives Latin-1 bytes: é is the single
  // byte 0xE9, which isn't valid UTF-8 before an n.
  const latin = Uint8Array.from('prénom;âge', character => character.charCodeAt(0))
  for (const content of [latin, 'prénom;âge']) {
    const item = new XlsxItem(configOf(new Blob([content]), 'a.csv'))
    await item.getParseInfo()
    item.destroy()
  }
  // The Latin-1 bytes were converted, and the text that was UTF-8 already wasn't converted a
  // second time.
  expect(texts).toEqual(['prénom;âge', 'prénom;âge'])
})
