/*
 * Mounts applications on a small imitation of the host desktop and checks how their windows open,
 * resize, hide and close. `install` puts the host's globals in place and provides `holder`,
 * through which a test reaches the mounted instance. A test then calls `open` on that instance, as
 * mounting alone doesn't open the window, and waits for the window's state, because size and place
 * are applied only after `open` has returned.
 */
import { afterEach, expect, it, vi } from 'vitest'
import type { App } from 'vue'
import { AlignManagerPlugin } from '#kit/core/align/align-manager.ts'
import { mount } from '#kit/core/testing/mount.ts'
import { i18nPlugin } from '#kit/services/text/text-plugin.ts'
import { WindowManagerPlugin } from '../manager/window-manager.ts'
import { ModalWindow } from '../modal/modal-window.tsx'
import { AppInstance } from './app-instance.ts'
import { AppWindow } from './app-window.tsx'
import { PageListAppWindow, PageListModule } from './page-list-app-window.tsx'
import type { RestoreRecord } from './restore-record.ts'

type Instance = InstanceType<typeof AppInstance>
type Opened = InstanceType<typeof AppWindow>

// The host's globals sit on the real `window`, so a desktop left behind would reach into the next
// test.
afterEach(() => {
  Reflect.deleteProperty(window, 'ORLI')
  Reflect.deleteProperty(window, 'ORLIToolkit')
})

/**
 * Shared by the tests: `AppInstance` writes itself into `app` when it is created, so each mount
 * replaces the instance of the test before.
 */
const holder: { app?: Instance } = {}

/** A desktop that remembers `record` of its application's window */
function install(record?: RestoreRecord) {
  // Without a record the key holds `undefined`, which is how the desktop says that nothing is
  // remembered.
  const settings = new Map<string, unknown>([['restoreSizePos', record]])
  const host = {
    Config: { FnMap: { Files: { config: { jsID: 'files' } } } },
    UserSettings: {
      // The id is ignored, as there is one application to a desktop here.
      getProperty: (_id: string, key: string) => settings.get(key),
      setProperty: (_id: string, key: string, value: unknown) => settings.set(key, value),
    },
  }
  Object.assign(window, { ORLI: { KDX: host } })
  return (app: App) => {
    app.use(AlignManagerPlugin).use(i18nPlugin).use(WindowManagerPlugin)
    app.provide('app_instance_inject', holder)
  }
}

const placeOf = ({ left, top, currentWidth, currentHeight }: Opened) => [
  left,
  top,
  currentWidth,
  currentHeight,
]

const stored = { left: 70, top: 80, width: 500, height: 300 }

// `place` is left, top, width and height after opening. The width of 90 becomes 400 because the
// window is mounted with `minWidth: 400`. The maximized record fills the desktop of 1000 by 700,
// and `restored` is then checked after `onRestore`. In the last case the record's `maximized:
// false` wins over `defaultMaximized`.
it.each([
  { what: 'where it was', record: stored, place: [70, 80, 500, 300] },
  { what: 'not too narrow', record: { ...stored, width: 90 }, place: [70, 80, 400, 300] },
  {
    what: 'maximized, and goes back to its place',
    record: { ...stored, maximized: true },
    place: [0, 0, 1000, 700],
    restored: [70, 80, 500, 300],
  },
  {
    what: 'as the person left it, not as the application begins',
    record: { ...stored, maximized: false },
    more: { defaultMaximized: true },
    place: [70, 80, 500, 300],
  },
])('opens $what', async ({ record, place, restored, more }) => {
  const properties = { minWidth: 400, resizable: true, mobileBreakpoint: false, ...more }
  const desktop = mount(
    () => (
      <AppInstance className="Files">
        {{ default: () => <AppWindow {...properties} /> }}
      </AppInstance>
    ),
    install(record),
  )
  // Gives the desktop a known size, which the maximized case expects as its place.
  desktop.style.cssText = 'position: relative; width: 1000px; height: 700px'
  await holder.app!.open()
  const opened = holder.app!.window as unknown as Opened
  // `start` doesn't wait for `applySizeAndPos`, so the place may still be on its way when `open`
  // is done.
  await vi.waitFor(() => expect(placeOf(opened)).toEqual(place))
  if (!restored) return
  await opened.onRestore()
  expect(placeOf(opened)).toEqual(restored)
})

it('stays large enough for a hand to make it larger again', async () => {
  const window = () => <AppWindow resizable mobileBreakpoint={false} />
  mount(() => <AppInstance className="Files">{{ default: window }}</AppInstance>, install(stored))
  await holder.app!.open()
  const opened = holder.app!.window as unknown as Opened
  // The drag must start from the restored size, or the sum below would begin elsewhere.
  await vi.waitFor(() => expect(opened.currentWidth).toBe(500))
  const mouse = (target: Element, type: string, at: number) =>
    target.dispatchEvent(new MouseEvent(type, { bubbles: true, clientX: at, clientY: at }))
  mouse(document.querySelector('.v-window-resizable-se')!, 'mousedown', 900)
  // The pointer goes from 900 to 0 on both axes. Taken literally, that would leave 500 - 900 =
  // -400 by 300 - 900 = -600, so both sides end at the smallest size, 160 by 80.
  mouse(document.documentElement, 'mousemove', 0)
  mouse(document.documentElement, 'mouseup', 0)
  await vi.waitFor(() => expect(placeOf(opened).slice(2)).toEqual([160, 80]))
})

it('comes back with the dialog that it had open, once all windows were hidden', async () => {
  const window = () => <AppWindow mobileBreakpoint={false} />
  mount(() => <AppInstance className="Files">{{ default: window }}</AppInstance>, install())
  await holder.app!.open()
  const opened = holder.app!.window as unknown as Opened
  const dialog = opened.openModalWindow(ModalWindow).window as InstanceType<typeof ModalWindow>
  const states = () => [opened.hidden, dialog.hidden, opened.active, dialog.active]
  // Both are visible, but only the dialog is active, and this same state has to return after the
  // second toggle.
  await vi.waitFor(() => expect(states()).toEqual([false, false, false, true]))
  opened.manager!.toggleAllWin()
  await vi.waitFor(() => expect(states()).toEqual([true, true, false, false]))
  opened.manager!.toggleAllWin()
  await vi.waitFor(() => expect(states()).toEqual([false, false, false, true]))
  // The order counts as well: a dialog that came back beneath its window couldn't be reached.
  expect(dialog.getZIndex()).toBeGreaterThan(opened.getZIndex())
})

it('asks once whether a page may be left, however often the window is closed', async () => {
  // The answer takes 50 ms, so that the second `close` arrives while the first still waits for it.
  const canLeave = vi.fn(() => new Promise(resolve => setTimeout(resolve, 50)))
  const page = () => <PageListModule modelValue="a" canLeave={canLeave} />
  const pages = () => <PageListAppWindow module="a">{{ default: page }}</PageListAppWindow>
  mount(() => <AppInstance className="Files">{{ default: pages }}</AppInstance>, install())
  await holder.app!.open()
  const ended = vi.fn()
  holder.app!.setDestroyCallback(ended)
  const opened = holder.app!.window as unknown as Opened
  // The first call closes the window and gives true; the second finds a closing under way and
  // gives false. The window is the application's only item, so its end also ends the application,
  // once.
  expect(await Promise.all([opened.close(), opened.close()])).toEqual([true, false])
  expect([canLeave.mock.calls.length, ended.mock.calls.length]).toEqual([1, 1])
})

it("ends with the last of the host's items", async () => {
  class TrayItem {}
  // There is no window in the slot, which leaves the tray item as the only item.
  mount(() => <AppInstance className="Files" />, install())
  Object.assign(window, { ORLIToolkit: { getClassByName: () => TrayItem } })
  const { app } = holder
  const ended = vi.fn()
  app!.setDestroyCallback(ended)
  // Must be set before `open`, since `init` reads the name to make the item.
  app!.appTrayItemName = 'TrayItem'
  await app!.open()
  const item = app!.trayItem!
  expect(item).toBeInstanceOf(TrayItem)
  // Empties the list of items, whereupon `checkAlive` calls the destroy callback.
  app!.removeItem(item)
  expect(ended).toHaveBeenCalledOnce()
})
