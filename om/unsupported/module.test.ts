/*
 * Activates items that have no preview in their view handlers, and checks which reason reaches the
 * view store and whether a download is offered. A folder goes through the same steps as a file,
 * with another reason and no download.
 */
import { afterEach, describe, expect, it } from 'vitest'
import * as folder from '#om/folder/module.ts'
import { useItemStore } from '#om/shell/stores/item.ts'
import { useViewStore } from '#om/shell/stores/view.ts'
import { createEventBus } from '#om/shell/viewer/event-bus.ts'
import { ViewContext } from '#om/shell/viewer/view-context.ts'
import * as unsupported from './module.ts'

describe('what has no preview', () => {
  const view = useViewStore()
  const context = new ViewContext(createEventBus())
  // The cases share one view store, so a fallback left standing would meet the next case.
  afterEach(() => view.cleanView())

  it.each([
    ['a picture', unsupported, 'a.png', 'typeNotSupport', true],
    ['a folder', folder, 'Letters', 'unknown', false],
  ])('says why: %s', async (_what, { Item, ViewHandler }, name, failureReason, canDownload) => {
    view.updateSize({ width: 800, height: 600 })
    new ViewHandler(context).activate(new Item({ id: 1, name, size: 1, requestUrl: '/a' }))
    await expect.poll(() => view.fallback).toEqual({ failureReason, failureAdvice: null })
    expect(useItemStore().isActionVisible('download')).toBe(canDownload)
  })
})
