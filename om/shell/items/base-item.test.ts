/*
 * Drives items through their public methods with made-up host settings, and checks what is
 * fetched, saved, allowed or reported. The network is replaced by a spy on fetch and saving by a
 * list in the item, so nothing leaves the page. Several tests depend on timing: operations that
 * are still running are shared, and the order of calls decides what the item holds.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { FailureReason } from '../types/failure.ts'
import type { InfoTab, ItemConfig } from '../types/item-config.ts'
import { ItemState } from '../types/item-state.ts'
import { BaseItem } from './base-item.ts'

/** Keeps what it is told to save. */
class TestItem extends BaseItem {
  readonly saved: (Blob | string)[] = []

  override async downloadAs(content: Blob | string): Promise<boolean> {
    this.saved.push(content)
    return true
  }
}

function itemOf(config: Partial<ItemConfig>): TestItem {
  return new TestItem({ id: '1', name: 'a.txt', size: 5, ...config })
}

/**
 * The answer is a function because a Response body can be read only once, so each fetch needs a
 * new one.
 */
function serve(answer: () => Response | Promise<Response>) {
  return vi.spyOn(window, 'fetch').mockImplementation(async () => answer())
}

// Puts back the real fetch and console, even after a test that failed halfway.
afterEach(() => vi.restoreAllMocks())

it('fetches a file once, for the preview and the download', async () => {
  const fetched = serve(() => new Response('hello'))
  const item = itemOf({ requestUrl: '/a.txt' })
  const [preview] = await Promise.all([item.fetchPreview(), item.fetchPreview()])

  expect(await preview!.text()).toBe('hello')
  expect(await item.download()).toBe(true)
  // The preview's Blob is already there, so it wins the race against the 1 ms timer in
  // retrieveCachedContent and is saved without a second fetch.
  expect(item.saved).toEqual([preview])
  expect(fetched).toHaveBeenCalledTimes(1)
  expect(fetched.mock.calls[0]).toMatchObject(['/a.txt', { cache: 'no-cache' }])
})

it('leaves the download to the browser while the preview is still on its way', async () => {
  // A fetch that never settles lets the timer win with null. The download then goes through
  // downloadRequester, which hands on the address alone and drops the fetch options.
  serve(() => new Promise(() => {}))
  const item = itemOf({ requestItem: ['/a.txt', { cache: 'reload' }] })
  expect(await item.download()).toBe(true)
  expect(item.saved).toEqual(['/a.txt'])
})

it.each([
  ['a missing file', () => new Response('no', { status: 404 })],
  ['a broken connection', () => Promise.reject(new TypeError())],
])('has no preview of %s', async (_case, answer) => {
  serve(answer)
  expect(await itemOf({ requestUrl: '/a.txt' }).fetchPreview()).toBe(null)
})

// The expected values are, in order, the failure reason and whether the item can be printed,
// downloaded and opened in a tab.
it.each<[string, Partial<ItemConfig>, [FailureReason | null, boolean, boolean, boolean]]>([
  ['a URL allows everything', { requestUrl: '/a' }, [null, true, true, true]],
  [
    'a false item forbids everything, whatever else is given',
    { requestItem: false, requestUrl: '/a' },
    [FailureReason.NO_PRIVILEGE, false, false, false],
  ],
  [
    'a false preview forbids printing too',
    { requestPreview: false, requestUrl: '/a' },
    [FailureReason.NO_PRIVILEGE, false, true, true],
  ],
  [
    'a false download forbids only that',
    { requestDownload: false, requestUrl: '/a' },
    [null, true, false, true],
  ],
])('%s', (_rule, config, [reason, printable, downloadable, openable]) => {
  const item = itemOf(config)
  expect(item.getFailureReason()).toBe(reason)
  expect(item.isPrintable()).toBe(printable)
  expect(item.isDownloadable()).toBe(downloadable)
  expect(item.isTabOpenable()).toBe(openable)
})

it('counts a download that the host did itself', async () => {
  // An answer of true means the host is done, so deliverAnswer reports success without calling
  // downloadAs.
  const item = itemOf({ requestDownload: async () => true })
  expect(await item.download()).toBe(true)
  expect(item.saved).toEqual([])
})

it('runs one download at a time, and anew after a failure, which it tells', async () => {
  const failure = new Error('offline')
  const requestDownload = vi.fn().mockRejectedValueOnce(failure).mockResolvedValue('/a.txt')
  const item = itemOf({ requestDownload })
  const tell = vi.spyOn(console, 'error').mockImplementation(() => {})

  // The second call joins the first while it is running, so one rejection gives both false. The
  // call further down comes after that action has ended and asks the host again.
  expect(await Promise.all([item.download(), item.download()])).toEqual([false, false])
  expect(tell).toHaveBeenCalledExactlyOnceWith('Asking the host failed.', failure)
  tell.mockRestore()
  expect(requestDownload).toHaveBeenCalledTimes(1)
  expect(await item.download()).toBe(true)
  expect(item.saved).toEqual(['/a.txt'])
})

it('stops fetching a file that has been closed', async () => {
  const fetched = serve(() => new Promise(() => {}))
  const item = itemOf({ requestUrl: '/a.txt' })
  void item.fetchPreview()
  // The fetch starts only after some awaited steps, so the test has to wait for it before it
  // destroys the item.
  await vi.waitFor(() => expect(fetched).toHaveBeenCalled())
  item.destroy()
  expect(fetched.mock.calls[0]![1]!.signal!.aborted).toBe(true)
  // Destroying cleared the shared operation and put a new abort controller in place, so this
  // starts a second fetch with a signal that isn't aborted.
  void item.fetchPreview()
  await vi.waitFor(() => expect(fetched).toHaveBeenCalledTimes(2))
  expect(fetched.mock.calls[1]![1]!.signal!.aborted).toBe(false)
})

// handleUrl turns an empty address into null, with or without options beside it.
it.each<[string, Partial<ItemConfig>]>([
  ['alone', { requestUrl: '' }],
  ['beside fetch options', { requestItem: ['', {}] }],
])('has neither a preview nor a download of an empty address %s', async (_, config) => {
  const item = itemOf(config)
  expect(await item.fetchPreview()).toBe(null)
  expect(await item.download()).toBe(false)
})

it("offers the host's own actions, except forbidden ones and names of the viewer's", async () => {
  // Of these, "download" is a name of the viewer's own and "burn" is forbidden by false, which
  // leaves "stamp" and "fold".
  const requestCustomAction = { stamp: () => 'yes', download: () => true, burn: false, fold: true }
  const item = itemOf({ requestCustomAction })
  expect(item.getEnabledCustomActions()).toEqual(['stamp', 'fold'])
  expect(await item.execCustomAction('stamp')).toBe(true)
  // Every plain object inherits "constructor", so a bare property lookup would take it for an
  // action of the host.
  expect(await item.execCustomAction('constructor')).toBe(false)
})

it('hands the chosen opener to the host', async () => {
  const requester = vi.fn(() => 1)
  const item = itemOf({ requestExternal: { getOpener: id => [`for ${id}`], requester } })
  expect(item.getExternalOpener()).toEqual(['for 1'])
  expect(await item.openExternal({ id: 'Office' })).toBe(true)
  // The host gets the file's id, the opener's id and then the whole opener.
  expect(requester).toHaveBeenCalledWith('1', 'Office', { id: 'Office' })
})

// Null and a missing setting differ here: null gives no advice, while a missing newer form lets
// the older one answer.
it.each<[string, Partial<ItemConfig>, string | null]>([
  ['the newer form', { requestFailureAdvice: (id, reason) => `${id} ${reason}` }, '1 unknown'],
  ['the older form', { requestFallbackAdvice: id => `old ${id}` }, 'old 1'],
  [
    'null, which silences the older form',
    { requestFailureAdvice: null, requestFallbackAdvice: () => 'old' },
    null,
  ],
  [
    'the older form, not asked about a forbidden preview',
    { requestFallbackAdvice: () => 'old', requestPreview: false },
    null,
  ],
  [
    'a host that fails',
    {
      requestFailureAdvice: () => {
        throw new Error('host')
      },
    },
    null,
  ],
])('takes failure advice from %s', (_from, config, advice) => {
  expect(itemOf(config).getFailureAdvice(FailureReason.UNKNOWN)).toBe(advice)
})

it('shows basic info first and the fuller records from then on', async () => {
  const tabs = (title: string): InfoTab[] => [{ title, items: [] }]
  const [basic, detail] = [tabs('basic'), tabs('detail')]
  const item = itemOf({ requestBasicInfo: basic, requestDetailInfo: () => detail })

  const first = item.handleInfo()
  expect(await first.basic).toBe(basic)
  expect(await first.detail).toBe(detail)
  // The item swaps its info in a callback that was attached to the detail promise before the test
  // awaited it, so the swap is done by now. The detail records have become the basic ones, and no
  // further detail is left.
  const second = item.handleInfo()
  expect(await second.basic).toBe(detail)
  expect(await second.detail).toBe(null)
})

it('has empty info when the host gives none or fails', async () => {
  const item = itemOf({ requestBasicInfo: () => Promise.reject(new Error('host')) })
  expect(await item.handleInfo().basic).toEqual([])
  expect(await item.handleInfo().detail).toBe(null)
})

it('has content only while it is shown, once it is to be destroyed', async () => {
  const requestItem = vi.fn(() => new Blob(['hello']))
  const item = itemOf({ requestItem })
  item.setState(ItemState.LOADING)
  await item.fetchPreview()
  // The item is loading, so this only marks it as dropped. The next call still gets the shared
  // preview, and the host isn't asked again.
  item.safeDestroy()
  await item.fetchPreview()
  expect(requestItem).toHaveBeenCalledTimes(1)

  // Becoming idle releases the dropped item, and from then on a request gives null without asking
  // the host. Loading it again lifts that, and the content is requested anew.
  item.setState(ItemState.IDLE)
  expect(await item.fetchPreview()).toBe(null)
  expect(requestItem).toHaveBeenCalledTimes(1)
  item.setState(ItemState.LOADING)
  expect(await item.fetchPreview()).not.toBe(null)
})
