/*
 * Connects the view's bus to the viewer: each event becomes a call on the viewer itself or on the
 * handler of the file that is shown. The handler is looked up when an event arrives, so one
 * subscription serves all files shown later. Call it once for a bus, since a second call would
 * register the listeners again and run each action twice.
 */
import type { ViewHandler } from '../items/view-handler.ts'
import { useInfoStore } from '../stores/info.ts'
import type { EventBus } from './event-bus.ts'
import type { Viewer } from './viewer.ts'

/** Has the viewer do what the user asks for in the view. */
export function answerViewEvents(bus: EventBus, viewer: Viewer): void {
  const handler = (): ViewHandler | null => viewer.getActiveHandler()
  /** For actions of the host that the view waits for: until one is done, nothing in the view can be clicked. */
  const masked = (action: (handler: ViewHandler) => Promise<boolean>): void => {
    // The handler is fixed before the mask goes up, so the action belongs to the file it was asked
    // for, whatever is shown by the time it runs.
    const active = handler()
    if (active) void viewer.maskView(() => action(active))
  }

  bus.on('resize', ({ size, oldSize }) => handler()?.onResize(size, oldSize))
  // Without a handler the map is undefined, and just the global keys are tried.
  bus.on('hotkey', event => viewer.getView().dispatchHotkey(event, handler()?.getHotkeyMap()))
  bus.on('keyup', event => viewer.getView().dispatchKeyUp(event, handler()?.getKeyUpMap()))
  bus.on('focus', () => viewer.focus())
  bus.on('copy', event => {
    // Without an item this compares undefined with false, so the copy goes through.
    if (viewer.getActiveItem()?.isCopyable() === false) event.preventDefault()
  })

  bus.on('close', () => viewer.hide())
  bus.on('prev', () => viewer.showPrevSelector())
  bus.on('next', () => viewer.showNextSelector())
  bus.on('pushSelectorStack', argument => viewer.enterSelector(argument))
  bus.on('popSelectorStack', preventClose => viewer.leaveCurrentSelector(preventClose))

  bus.on('share', () => masked(active => active.share()))
  bus.on('edit', () => masked(active => active.edit()))
  bus.on('customAction', name => masked(active => active.execCustomAction(name)))
  bus.on('openExternal', opener => handler()?.openExternal(opener))
  bus.on('openTab', () => handler()?.openTab())
  bus.on('print', () => handler()?.print())
  bus.on('search', () => handler()?.search())
  bus.on('searchPrev', () => handler()?.searchPrev())
  bus.on('searchNext', () => handler()?.searchNext())
  bus.on('detailedInfo', () => toggleInfo(handler()))
  bus.on('download', () => download(viewer))
  bus.on('typefound', item => viewer.handOver(item))
  bus.on('itemdownload', record => viewer.emitItemDownload(record))
}

function toggleInfo(handler: ViewHandler | null): void {
  const info = useInfoStore()
  if (info.visible) {
    info.collapseInfo()
  } else if (handler) {
    info.expandInfo()
    void handler.updateInfo()
  }
}

async function download(viewer: Viewer): Promise<void> {
  // The item is read before the wait, because the user may have moved on by the time the file is
  // saved, and the record must name the file that was downloaded. Without a handler `isSaved` is
  // undefined and nothing is reported.
  const item = viewer.getActiveItem()
  const isSaved = await viewer.getActiveHandler()?.download()
  if (item && isSaved) {
    viewer.emitItemDownload({ id: item.getId(), filename: item.getFileName() })
  }
}
