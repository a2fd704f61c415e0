/*
 * Drives a `BaseViewHandler` with items whose preview and thumbnail are promises that the test
 * resolves by hand, so it decides what arrives first, late or not at all. The item records the
 * states it is put in, and the tests compare that list with the view, item and info stores. These
 * stores are shared by the tests, while handlers and items are made anew.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { BaseItem } from '#om/shell/items/base-item.ts'
import { useInfoStore } from '#om/shell/stores/info.ts'
import { useItemStore } from '#om/shell/stores/item.ts'
import { useViewStore } from '#om/shell/stores/view.ts'
import { ItemState } from '#om/shell/types/item-state.ts'
import { ViewerAction } from '#om/shell/types/viewer-action.ts'
import { createEventBus } from '#om/shell/viewer/event-bus.ts'
import { ViewContext } from '#om/shell/viewer/view-context.ts'
import { BaseViewHandler } from './base-view-handler.ts'

const { IDLE, LOADING, THUMB, PREVIEW, SUCCESS, FAIL } = ItemState

/**
 * The executor runs at once within `new Promise`, so `resolve` is set before it is returned.
 */
function promiseToResolve<Value>() {
  let resolve!: (value: Value) => void
  const promise = new Promise<Value>(fulfil => {
    resolve = fulfil
  })
  return { promise, resolve }
}

/** An item whose preview and thumbnail arrive when the test says so. */
class TestItem extends BaseItem {
  /**
   * Fields are set after the base constructor has returned, so `setState` can't be called from
   * there: `states` would still be undefined.
   */
  readonly states: ItemState[] = []
  readonly preview = promiseToResolve<unknown>()
  readonly thumb = promiseToResolve<unknown>()

  /**
   * The name is the id as well, so two items in one test need different names.
   */
  constructor(name = 'a.txt') {
    super({ id: name, name, size: 10, requestUrl: '/a' })
  }

  override setState(state: ItemState): void {
    this.states.push(state)
    super.setState(state)
  }

  protected override _handlePreview(): Promise<unknown> {
    return this.preview.promise
  }

  protected override _handleThumb(): Promise<unknown> {
    return this.thumb.promise
  }
}

const createHandler = (Handler: new (view: ViewContext) => BaseViewHandler = BaseViewHandler) =>
  new Handler(new ViewContext(createEventBus()))

const hasState = (item: TestItem, state: ItemState) =>
  vi.waitFor(() => expect(item.getState()).toBe(state), { interval: 1 })

/** Longer than all steps that a change of state could set off. */
const settle = () => new Promise(resolve => setTimeout(resolve, 20))

describe('an item in its view handler', () => {
  const view = useViewStore()
  const itemStore = useItemStore()

  // Undoes what an earlier test left in the shared stores. The width has to be above 0, or an item
  // would stay in LOADING.
  beforeEach(() => {
    view.updateSize({ width: 800, height: 600 })
    view.cleanView()
    itemStore.disableAllAction()
    vi.spyOn(console, 'error').mockImplementation(() => {})
  })

  it('is loaded, previewed and then shown, and can do more with every state', async () => {
    const handler = createHandler()
    const item = new TestItem()
    view.showLoadingSpinner()
    handler.activate(item)
    // There is no await before this: `activate` sets LOADING synchronously. Downloading is
    // possible from then on, while printing has to wait and gives false.
    expect(item.states).toEqual([LOADING])
    expect(itemStore.isActionEnabled(ViewerAction.DOWNLOAD)).toBe(true)
    expect(itemStore.isActionVisible(ViewerAction.PRINT)).toBe(false)
    expect(await handler.print()).toBe(false)

    item.preview.resolve('content')
    await hasState(item, SUCCESS)
    expect(item.states).toEqual([LOADING, PREVIEW, SUCCESS])
    expect(itemStore.state).toBe(SUCCESS)
    expect(view.loading).toBe(false)
    // This looks at the keys, so it tells that printing is listed by now, not that it is enabled.
    expect(Object.keys(itemStore.actionEnabled)).toContain(ViewerAction.PRINT)

    handler.deactivate()
    expect(itemStore.actionEnabled).toEqual({})
    expect(itemStore.itemId).toBe(null)
    expect(await handler.download()).toBe(false)
  })

  it('waits in LOADING until the view has a width', async () => {
    view.updateSize({ width: 0, height: 0 })
    const item = new TestItem()
    // The preview is there before the item is activated, which leaves the width as the one thing
    // to wait for. A single px is enough.
    item.preview.resolve('content')
    createHandler().activate(item)
    await settle()
    expect(item.getState()).toBe(LOADING)
    view.updateSize({ width: 1, height: 1 })
    await hasState(item, SUCCESS)
  })

  // A null thumbnail is passed over without a state of its own, whereas a null preview ends in
  // FAIL, even after a thumbnail was shown.
  it.each([
    ['a thumbnail first', [LOADING, THUMB, PREVIEW, SUCCESS], 'thumb', 'content'],
    ['no thumbnail', [LOADING, PREVIEW, SUCCESS], null, 'content'],
    ['a thumbnail but no preview', [LOADING, THUMB, FAIL], 'thumb', null],
    ['neither', [LOADING, FAIL], null, null],
  ])('goes its way with %s', async (_case, states, thumb, preview) => {
    const item = new TestItem()
    createHandler().activate(item)
    item.thumb.resolve(thumb)
    // Lets the thumbnail be dealt with before the preview arrives, as THUMB is expected ahead of
    // PREVIEW.
    await settle()
    item.preview.resolve(preview)
    await hasState(item, states.at(-1)!)
    expect(item.states).toEqual(states)
  })

  it('changes nothing once another item has taken its place', async () => {
    const handler = createHandler()
    const [first, second] = [new TestItem('first.txt'), new TestItem('second.txt')]
    handler.activate(first)
    handler.deactivate()
    handler.activate(second)
    // The first item was put back to IDLE when it was left. Its late preview may add a state
    // neither to it nor to the second item, whose own preview is still pending.
    first.preview.resolve('content')
    await settle()
    expect(first.states).toEqual([LOADING, IDLE])
    expect(second.states).toEqual([LOADING])
    expect(itemStore.filename).toBe('second.txt')
  })

  it('leaves the view clean when its preview comes after it was left', async () => {
    const handler = createHandler()
    const item = new TestItem()
    handler.activate(item)
    handler.deactivate()
    // For an active item a null preview means FAIL. Here the item is left already, so it stays in
    // IDLE and no fallback appears. Without an active item the handler gives 0 as the id and
    // counts as IDLE.
    item.preview.resolve(null)
    await settle()
    expect(item.getState()).toBe(IDLE)
    expect(view.fallback).toBe(null)
    expect(handler.getActiveId()).toBe(0)
    expect(handler.isInState(IDLE)).toBe(true)
  })

  it.each([
    [
      'drawing',
      class extends BaseViewHandler {
        /**
         * Throws at the call itself and doesn't give a rejected promise, so the handler has to
         * catch more than rejections.
         */
        protected override _switchStatePreview(): Promise<boolean> {
          throw new Error('broken')
        }
      },
    ],
    [
      'the last step',
      class extends BaseViewHandler {
        /**
         * By this step the preview has been drawn, and the item still has to end in FAIL.
         */
        protected override _switchStateSuccess(): void {
          throw new Error('broken')
        }
      },
    ],
  ])('fails with a reason when %s throws', async (_step, Handler) => {
    const item = new TestItem()
    item.preview.resolve('content')
    createHandler(Handler).activate(item)
    await hasState(item, FAIL)
    expect(view.fallback).toEqual({ failureReason: 'unknown', failureAdvice: null })
  })

  it('shows its basic information first, and the detailed when the panel is still open', async () => {
    const info = useInfoStore()
    const handler = createHandler()
    const item = new TestItem()
    const detail = promiseToResolve<readonly []>()
    const tabs = [{ title: 'general', items: [] }]
    // The basic tabs are ready at once, and the details stay pending until the test resolves them.
    item.handleInfo = () => ({ basic: Promise.resolve(tabs), detail: detail.promise })
    handler.activate(item)
    info.expandInfo()
    // Not awaited yet: the promise stays open until the details arrive, and the panel has to be
    // closed before that.
    const updated = handler.updateInfo()
    await vi.waitFor(() => expect(info.info).toEqual(tabs))
    info.collapseInfo()
    // The empty details come after the panel was closed, so they must not replace the basic tabs.
    // The update still gives true.
    detail.resolve([])
    expect(await updated).toBe(true)
    expect(info.info).toEqual(tabs)
  })
})
