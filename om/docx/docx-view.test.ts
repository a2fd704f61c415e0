/*
 * Runs the docx viewer in a real page, from the activated item to the drawn pages, with the office
 * worker's answers replaced. One app and one handler serve all the tests, and each test starts by
 * closing what the one before left open. Most tests open a document, wait for the item's state,
 * and then compare the pages, the stores and the view. The nested group deals with files whose
 * first pages arrive before the rest.
 */
import { afterAll, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest'
import { createApp, watch } from 'vue'
import { Deferred } from '#common/waiting/deferred.ts'
import { sleep } from '#common/waiting/sleep.ts'
import type { OfficeParseResult } from '#converter/api.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { documentJson } from '#office/schema/testing/document-of.ts'
import { officeWorker } from '#om/office/worker-client.ts'
import { useConfigStore } from '#om/shell/stores/config.ts'
import { useHighlightStore } from '#om/shell/stores/highlight.ts'
import { pinia } from '#om/shell/stores/pinia.ts'
import { useViewStore } from '#om/shell/stores/view.ts'
import { ItemState } from '#om/shell/types/item-state.ts'
import { createEventBus } from '#om/shell/viewer/event-bus.ts'
import { ViewContext } from '#om/shell/viewer/view-context.ts'
import { docxStores, Item, ItemView, ViewHandler } from './module.ts'
// Loaded with the test, so that files open at once.
import '#office/layout/viewer/document-entry.ts'
import '#office/layout/viewer/highlights/document-highlights.ts'

const paragraph: NodeJson = { type: 'paragraph', content: [{ type: 'text', text: 'Text' }] }
/**
 * The nodes have the indexes 0, 1 and 2, so the child path [0] is on the first page and [2] on the
 * second.
 */
const twoPages = documentJson([paragraph, { type: 'page_break' }, paragraph])

describe('a Word file in the viewer', () => {
  const place = document.createElement('div')
  // Fixed to the window's edges, so that the rectangles measured below start at 0.
  place.style.cssText = 'position: fixed; inset: 0'
  const app = createApp(ItemView).use(pinia)
  const handler = new ViewHandler(new ViewContext(createEventBus()))
  // Asked for at each use, since the component is there only after the app is mounted.
  const view = () => docxStores.useComponentStore().component!
  const pages = () => place.querySelectorAll<HTMLElement>('.orli-o-doc-pm-page')

  /** Opens a file of which the worker makes this. */
  const open = (payload: object) => {
    // The spies must be in place before the item is activated, as the handler then starts to ask
    // the worker.
    vi.spyOn(officeWorker, 'checkEncrypt').mockResolvedValue(true)
    vi.spyOn(officeWorker, 'parse').mockResolvedValue({
      kind: 'docx',
      payload: new Blob([JSON.stringify(payload)]),
    })
    const item = new Item({ id: 1, name: 'a.docx', size: 1, blob: new Blob(['a']) })
    handler.activate(item)
    return item
  }
  const show = async (payload: object) => {
    const item = open(payload)
    // Polls because activate doesn't wait for the file. After this the document is open.
    await expect.poll(() => item.getState()).toBe(ItemState.SUCCESS)
  }

  beforeAll(() => {
    vi.spyOn(officeWorker, 'writeFile').mockResolvedValue()
    useConfigStore().init({ rootEl: place, hideHeader: true })
    document.body.append(place)
    app.mount(place)
    // The pages are laid out by this size, which the numbers in the tests rely on.
    useViewStore().updateSize({ width: 1000, height: 800 })
  })
  // The handler outlives each test, so an open file would otherwise reach into the next one.
  beforeEach(() => handler.deactivate())
  afterAll(() => {
    handler.deactivate()
    app.unmount()
    place.remove()
  })

  it('has its pages as wide as the view, 20 px apart', async () => {
    await show({ content: { data: twoPages } })
    const [first, second] = [...pages()].map(page => page.getBoundingClientRect())
    // 950 px in a view of 1000 leaves 50, which is 25 on either side.
    expect([first!.left, first!.width]).toEqual([25, 950])
    expect(second!.top - first!.bottom).toBeCloseTo(20)
    expect(docxStores.usePageStore()).toMatchObject({ currentPage: 1, totalPage: 2 })
  })

  it('keeps the sign of loading until a page is there', async () => {
    const store = useViewStore()
    const pageCounts: number[] = []
    // The callback runs when the value changes. It notes the number of pages each time the view
    // stops being covered, so [1] means that this happened once, with the page already there.
    const stop = watch(
      () => store.loading || store.isBlank,
      isShown => isShown || pageCounts.push(pages().length),
    )
    await show({ content: { data: documentJson([paragraph]) } })
    stop()
    expect(pageCounts).toEqual([1])
  })

  it('has a page in the first frame that shows the file', async () => {
    const item = open({ content: { data: documentJson([paragraph]) } })
    const pageCounts: number[] = []
    while (item.getState() !== ItemState.SUCCESS) {
      // Looks once per frame, so that a frame showing the preview without a page would put a 0 in
      // the list.
      await new Promise(requestAnimationFrame)
      if (item.getState() === ItemState.PREVIEW) pageCounts.push(pages().length)
    }
    expect(pageCounts).not.toContain(0)
  })

  it('says how many pages there are once all are drawn', async () => {
    const totals = new Set<number>()
    const store = docxStores.usePageStore()
    // With 'sync' the callback sees each value that is set. The default would merge quick changes
    // and could hide a total that was too low. A total of 0 is left out, as it stands for not
    // known yet.
    const stop = watch(
      () => store.totalPage,
      total => total && totals.add(total),
      { flush: 'sync' },
    )
    // Each paragraph is followed by a break, and the last break adds no page: 300 pairs make 300
    // pages.
    const pages = Array.from({ length: 300 }, () => [paragraph, { type: 'page_break' }])
    await show({ content: { data: documentJson(pages.flat()) } })
    await view().renderPages()
    stop()
    expect([...totals]).toEqual([300])
  })

  it('never shows a page after the last one', async () => {
    await show({ content: { data: documentJson([paragraph]) } })
    // At a quarter of the size the only page ends far above the lower edge of the view, and the
    // page shown must still be 1.
    view().zoomTo(0.25)
    expect([view().getShowingPage(), view().getPageCount()]).toEqual([1, 1])
  })

  it('marks the places that the host highlights, until it highlights others', async () => {
    await show({ content: { data: twoPages } })
    const highlights = useHighlightStore()
    const marked = () =>
      [...pages()].map(page => page.querySelectorAll('.DocEngine-indicator').length)
    highlights.setHighlights([{ type: 'edit_area', childPath: [2] }])
    // The marks are drawn some time after the store changes, hence the polling. The list has one
    // count per page.
    await expect.poll(marked).toEqual([0, 1])
    // A highlight also brings its page into view.
    await expect.poll(() => view().getShowingPage()).toBe(2)
    highlights.setHighlights([{ type: 'edit_area', childPath: [0] }])
    await expect.poll(marked).toEqual([1, 0])
    highlights.setHighlights(null)
    await expect.poll(marked).toEqual([0, 0])
  })

  it('leaves nothing behind', async () => {
    await show({ content: { data: twoPages } })
    handler.deactivate()
    // The component itself stays for the next file. Only its content goes, along with the editor
    // view, the page count and the zoom.
    expect(view().getComponent()!.childNodes).toHaveLength(0)
    expect([view().pm, view().getPageCount(), view().getZoomRatio()]).toEqual([null, 0, 1])
  })

  it('may be left while it is drawn', async () => {
    // Only listens and still lets errors through to the console.
    const error = vi.spyOn(console, 'error')
    open({ content: { data: documentJson(Array.from({ length: 2000 }, () => paragraph)) } })
    // Waits until some pages are there but the 2000 paragraphs aren't finished. The check of
    // isFlushing makes sure that the file is left in the middle of the drawing.
    await expect.poll(() => pages().length).toBeGreaterThan(1)
    expect(view().pm!.isFlushing()).toBe(true)
    handler.deactivate()
    // Gives a drawing step that was already scheduled the time to run and do harm.
    await sleep(50)
    expect(pages()).toHaveLength(0)
    expect(error).not.toHaveBeenCalled()
  })

  describe('that is long', () => {
    const texts = ['one', 'two', 'three'].flatMap(text => [
      { type: 'paragraph', content: [{ type: 'text', text }] },
      { type: 'page_break' },
    ])
    // The texts alternate with breaks, so the first 3 nodes make two pages and the first 5 make
    // three.
    const toJson = (count: number) =>
      new Blob([JSON.stringify({ content: { data: documentJson(texts.slice(0, count)) } })])

    /** Opens a file of which the worker has the first two pages. */
    const openLong = async () => {
      // The test holds the answer for the whole file back and settles it when it wants to.
      const whole = new Deferred<OfficeParseResult | null>()
      const item = open({})
      // The item is already active here, but the handler gets to parse only later, so this answer
      // still replaces the one from open().
      vi.spyOn(officeWorker, 'parse').mockImplementation(
        async (_type, _path, _password, showTop) => {
          // Hands over the first pages while the promise for the whole file is still open.
          showTop!(toJson(3), 'docx')
          return whole.promise
        },
      )
      await expect.poll(() => pages().length).toBe(2)
      return { whole, stateOf: expect.poll(() => item.getState()) }
    }

    it('goes on under the eyes of who reads its first pages', async () => {
      const { whole, stateOf } = await openLong()
      // The total stays at 0 as long as the end of the file is missing.
      expect(docxStores.usePageStore()).toMatchObject({ currentPage: 1, totalPage: 0 })
      view().zoomTo(1)
      const turn = { ctrlKey: true, deltaY: -100, bubbles: true, cancelable: true }
      // Turning the wheel up with Ctrl held zooms in, so the ratio ends up above the 1 set just
      // before.
      pages()[0]!.dispatchEvent(new WheelEvent('wheel', turn))
      const ratio = view().getZoomRatio()
      view().getScrollable().scrollTo(0, 300)
      const word = document.createTreeWalker(pages()[0]!, NodeFilter.SHOW_TEXT).nextNode()!
      getSelection()!.selectAllChildren(word.parentElement!)
      // Node 4 is the paragraph 'three', which hasn't arrived yet. The highlight has to wait and
      // is looked for on the third page below.
      useHighlightStore().setHighlights([{ type: 'edit_area', childPath: [4] }])
      const selected = String(getSelection())

      whole.resolve({ kind: 'docx', payload: toJson(5) })
      await stateOf.toBe(ItemState.SUCCESS)
      expect(docxStores.usePageStore().totalPage).toBe(3)
      expect(ratio).toBeGreaterThan(1)
      // The rest of the file must neither reset the zoom nor drop the selection that the reader
      // made.
      expect([view().getZoomRatio(), String(getSelection())]).toEqual([ratio, selected])
      await expect.poll(() => pages()[2]!.querySelector('.DocEngine-indicator')).toBeTruthy()
      useHighlightStore().setHighlights(null)
    })

    it('fails when its end turns out to be missing', async () => {
      // The failure is wanted here, so its message is kept out of the output.
      vi.spyOn(console, 'error').mockImplementation(() => {})
      const { whole, stateOf } = await openLong()
      // A null result means there is no whole file, and the item fails although two pages are
      // already on show.
      whole.resolve(null)
      await stateOf.toBe(ItemState.FAIL)
    })

    it('never comes back once it is closed', async () => {
      const { whole } = await openLong()
      handler.deactivate()
      expect(pages()).toHaveLength(0)
      await show({ content: { data: documentJson([paragraph]) } })
      // The answer for the closed file comes while another is open. Were it still used, the pages
      // would read 'one', 'two' and 'three' instead of 'Text'.
      whole.resolve({ kind: 'docx', payload: toJson(5) })
      await sleep(100)
      expect([...pages()].map(page => page.innerText.trim())).toEqual(['Text'])
    })
  })

  it('shows an empty page for a file without content', async () => {
    await show({})
    expect(pages()).toHaveLength(1)
  })

  it('hands a workbook with a wrong name over to the handler of workbooks', async () => {
    // The name says docx but the worker finds a workbook, so the type has to come from the
    // content.
    vi.spyOn(officeWorker, 'parse').mockResolvedValue({ kind: 'xlsx', payload: new Blob(['{}']) })
    // The listener closes this handler in the middle of its work, as happens when another one
    // takes the item.
    const found = vi.fn(() => handler.deactivate())
    handler.getView().eventBus.on('typefound', found)
    const item = new Item({ id: 1, name: 'a.docx', size: 1, blob: new Blob(['a']) })
    handler.activate(item)
    // The event must be raised exactly once, with the item itself.
    await expect.poll(() => found.mock.calls).toEqual([[item]])
    expect(item.getType()).toBe('xlsx')
    // Stands in for the next handler, which has begun to load. The wait then gives the old one the
    // chance to set a state of its own.
    item.setState(ItemState.LOADING)
    await sleep(50)
    // Whoever has taken over is not disturbed.
    expect(item.getState()).toBe(ItemState.LOADING)
  })

  it('fails where the document is no document', async () => {
    vi.spyOn(console, 'error').mockImplementation(() => {})
    // Parsing succeeds here, and it is the document made from the JSON that has to fail.
    const item = open({ content: { data: { type: 'doc', attrs: { schema: 99 } } } })
    await expect.poll(() => item.getState()).toBe(ItemState.FAIL)
  })
})
