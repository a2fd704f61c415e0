/*
 * Runs modal windows and message boxes in a real browser, with the real plugins and mostly with
 * real key presses and clicks. Before each test a new app is mounted with one focused button, so
 * that a test can see where the focus goes and whether it comes back; afterwards the windows, the
 * app and the page's content are removed. The first group covers focus, dragging, configuration
 * and closing, the second the questions and answers of the box. Windows open and close
 * asynchronously, so many checks wait for a state before the next step.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { type App, type Component, createApp, defineComponent, nextTick, shallowRef } from 'vue'
import { AlignManagerPlugin } from '#kit/core/align/align-manager.ts'
import { Button } from '#kit/core/button/button.tsx'
import { ConfigManagerPlugin } from '#kit/core/config/config-manager.ts'
import { Menu } from '#kit/core/menu/menu.tsx'
import { MenuItem } from '#kit/core/menu/menu-item.tsx'
import { MenuSubmenu } from '#kit/core/menu/menu-submenu.tsx'
import { PopupManagerPlugin } from '#kit/core/popup/popup-manager.ts'
import { mount } from '#kit/core/testing/mount.ts'
import { BreakpointManagerPlugin } from '#kit/services/breakpoint/breakpoint-manager.ts'
import { i18nPlugin } from '#kit/services/text/text-plugin.ts'
import { type WindowManager, WindowManagerPlugin } from '../manager/window-manager.ts'
import { MessageBoxWindow } from '../message-box/message-box-window.tsx'
import { vMessageBoxWindowPlugin } from '../plugins.ts'
import { ModalWindow } from './modal-window.tsx'

type Opened = InstanceType<typeof ModalWindow>
type Box = InstanceType<typeof MessageBoxWindow>

/**
 * Both are replaced before each test, so nothing may keep them from one test to the next.
 */
let app: App
let manager: WindowManager

beforeEach(async () => {
  const host = document.body.appendChild(document.createElement('div'))
  app = createApp({ render: () => <button type="button">Opener</button> })
  app.use(AlignManagerPlugin).use(PopupManagerPlugin).use(BreakpointManagerPlugin).use(i18nPlugin)
  app.use(WindowManagerPlugin).use(vMessageBoxWindowPlugin)
  // The tests find buttons by their English texts, such as OK, so the language has to be there
  // before the first window opens.
  await app.config.globalProperties.$changeLang?.('enu')
  app.mount(host)
  manager = app.config.globalProperties.$windowManager!
  // Stands for whatever the person was using before: closing the last window should bring the
  // focus back here.
  page.getByText('Opener').element().focus()
})
afterEach(() => {
  // Destroyed and not closed, because closing would first ask a window's `beforeClose`, which may
  // wait for an answer.
  for (const window of manager.getBy(() => true)) (window as Opened).destroy()
  app.unmount()
  document.body.replaceChildren()
})

/** A window whose button opens `child` above it */
const withButton = (text: string, child?: Component) =>
  defineComponent({
    render() {
      // The ref is read at the click, when the window exists. A window made without `child` has
      // nothing to open, so its button is there just to take the focus.
      const open = () => (this.$refs.window as Opened).openModalWindow(child!)
      const button = () => (
        <button type="button" onClick={open}>
          {text}
        </button>
      )
      return (
        <ModalWindow ref="window" title={text}>
          {{ default: button }}
        </ModalWindow>
      )
    },
  })

/** How far the window has gone with a press on its title bar that moves by `dx` and `dy` px */
async function dragWindow(opened: Opened, dx: number, dy: number): Promise<readonly number[]> {
  const header = opened.$el.querySelector('.v-window-header-wrapper')
  const { left, top } = header.getBoundingClientRect()
  const fire = (target: EventTarget, type: string, x: number, y: number) =>
    target.dispatchEvent(new MouseEvent(type, { clientX: x, clientY: y, bubbles: true }))
  // The numbers are copied before the press, since the drag changes `left` and `top` of the window
  // itself.
  const before = [opened.left, opened.top] as const
  fire(header, 'mousedown', left + 20, top + 20)
  fire(document.body, 'mousemove', left + 20 + dx, top + 20 + dy)
  // The move gets an animation frame to take effect before the button is released.
  await new Promise(requestAnimationFrame)
  // Released at 0, 0 on purpose: the distance must come from the last move, not from the point of
  // release.
  fire(document.body, 'mouseup', 0, 0)
  await vi.waitFor(() => expect(opened.dragging).toBe(false))
  await nextTick()
  return [opened.left - before[0], opened.top - before[1]]
}

describe('a modal window', () => {
  it('gives the focus back to where it came from, through two of them', async () => {
    manager.openModalWindow(withButton('Outer', withButton('Inner')))
    const outer = page.getByRole('button', { name: 'Outer' })
    await userEvent.click(outer)
    // Wait for the inner window to have the focus before Escape, or the key could still go to the
    // outer one.
    await expect.element(page.getByRole('button', { name: 'Inner' })).toHaveFocus()
    await userEvent.keyboard('{Escape}')
    await expect.element(outer).toHaveFocus()
    await userEvent.keyboard('{Escape}')
    await expect.element(page.getByText('Opener')).toHaveFocus()
    expect(document.querySelector('.v-window, .v-window-container-mask')).toBeNull()
  })

  // The menu item that opened the window is gone by the time the window closes, so the focus can't
  // return to it and has to go to the Tools button behind the menu.
  it('gives the focus back to what had opened the menu in which it was chosen', async () => {
    const open = () => manager.openModalWindow(withButton('Inside'))
    const menu = () => (
      <Menu>
        <MenuSubmenu title="More">
          <MenuItem title="Settings" onClick={open} />
        </MenuSubmenu>
      </Menu>
    )
    const Tools = () => (
      <Button type="dropdown">{{ default: () => 'Tools', dropdown: menu }}</Button>
    )
    manager.openModalWindow(() => <ModalWindow title="Outer">{{ default: Tools }}</ModalWindow>)
    const tools = page.getByRole('combobox', { name: 'Tools' })
    await userEvent.click(tools)
    await userEvent.click(page.getByText('More'))
    await userEvent.click(page.getByText('Settings'))
    await expect.element(page.getByRole('button', { name: 'Inside' })).toHaveFocus()
    await expect.element(page.getByText('Settings')).not.toBeInTheDocument()
    await userEvent.keyboard('{Escape}')
    await expect.element(tools).toHaveFocus()
  })

  // Shift+Tab comes first to try the backward way out. The focus is then checked after each Tab,
  // because a single check at the end would miss a focus that had left and come back.
  it('has the keyboard though nothing in it takes the focus, and keeps it', async () => {
    manager.openModalWindow(ModalWindow, { title: 'Text' })
    const dialog = page.getByRole('dialog', { name: 'Text' })
    await expect.element(dialog).toHaveFocus()
    await userEvent.keyboard('{Shift>}{Tab}{/Shift}')
    for (let presses = 0; presses < 6; presses += 1) {
      await userEvent.keyboard('{Tab}')
      expect(dialog.element().contains(document.activeElement)).toBe(true)
    }
    await userEvent.keyboard('{Escape}')
    await expect.element(page.getByText('Opener')).toHaveFocus()
  })

  it('has the keyboard where nobody manages it', async () => {
    const window = shallowRef<Opened>()
    mount(() => <ModalWindow ref={window} title="Alone" />)
    // No manager opens this window, so the test has to start it with `init` itself.
    window.value!.init()
    await expect.element(page.getByRole('dialog', { name: 'Alone' })).toHaveFocus()
  })

  it('follows its title bar, but never out of reach', async () => {
    const { window } = manager.openModalWindow(ModalWindow, { title: 'T', mobileBreakpoint: false })
    const opened = window as Opened
    // Waits until the window has been placed. With more than 100 px above it, the drag by -40
    // below stays clear of the upper edge and can be compared exactly.
    await vi.waitFor(() => expect(opened.top).toBeGreaterThan(100))
    const drag = (dx: number, dy: number) => dragWindow(opened, dx, dy)
    // A shift of 2 px counts as a click that trembled, not as a drag.
    expect(await drag(2, 2)).toEqual([0, 0])
    expect(await drag(60, -40)).toEqual([60, -40])
    // A move by the whole width of the page is refused altogether; it doesn't stop at the side.
    expect(await drag(innerWidth, 0)).toEqual([0, 0])
    // Aims 10 px above the page: from a top of 160 the move is -170, which would end at -10, and
    // the window stops at 0.
    await drag(0, -opened.top - 10)
    expect(opened.top).toBe(0)
  })

  // The window is mounted without a title bar, so dragging must not depend on the header being
  // there at mount. The frame after `showHeader` changes lets Vue draw it before the drag looks
  // for it.
  it('is moved by a title bar that it gets later', async () => {
    const showHeader = shallowRef(false)
    const late = () => <ModalWindow showHeader={showHeader.value} mobileBreakpoint={false} />
    const { window } = manager.openModalWindow(defineComponent({ render: late }))
    const opened = window as Opened
    await vi.waitFor(() => expect(opened.top).toBeGreaterThan(0))
    showHeader.value = true
    await new Promise(requestAnimationFrame)
    expect(await dragWindow(opened, 30, 20)).toEqual([30, 20])
  })

  it('still follows its content after a mere press on its edge', () => {
    const props = { height: 'auto', resizable: true, mobileBreakpoint: false }
    const opened = manager.openModalWindow(ModalWindow, props).window as Opened
    const edge = opened.$el.querySelector('.v-window-resizable-s')
    // There is no mousemove between press and release. If the press alone fixed the height, the
    // window would stop growing and shrinking with its content.
    edge.dispatchEvent(new MouseEvent('mousedown', { bubbles: true }))
    document.body.dispatchEvent(new MouseEvent('mouseup', { bubbles: true }))
    expect(opened.autoHeight).toBe(true)
  })

  // The double click makes the window fill the page. Pressing plain text would by default move the
  // focus to the body, and Escape would then no longer reach the window.
  it('keeps the keyboard when its title bar is pressed, also while it fills the page', async () => {
    manager.openModalWindow(ModalWindow, { title: 'Large', maximizable: true })
    const title = page.getByText('Large')
    await userEvent.dblClick(title)
    await userEvent.click(title)
    await userEvent.keyboard('{Escape}')
    await expect.element(title).not.toBeInTheDocument()
  })

  it('has the settings that the configuration makes for its name', async () => {
    app.use(ConfigManagerPlugin, {
      props: { window: { report: { value: { width: 456 } } } },
    })
    // The configuration is looked up by `name`, here `report`. The plain window beside it shows
    // that the setting doesn't spread: it keeps 300.
    const Report = defineComponent({ extends: ModalWindow, data: () => ({ name: 'report' }) })
    for (const [component, width] of [
      [Report, 456],
      [ModalWindow, 300],
    ] as const) {
      const { window } = manager.openModalWindow(component)
      expect((window as Opened).currentWidth).toBe(width)
    }
  })

  it('takes the windows of a host along that it has opened', async () => {
    const { window } = manager.openModalWindow(ModalWindow, { title: 'Owner' })
    const opened = window as Opened
    // A window of the host is no component; an id and these two methods are all that the test
    // gives it.
    const hosted = { id: 'hosted', minimize: vi.fn(), close: vi.fn() }
    opened.pushModalWindow(hosted)
    await opened.minimize()
    expect(hosted.minimize).toHaveBeenCalledOnce()
    await opened.close()
    await vi.waitFor(() => expect(hosted.close).toHaveBeenCalledOnce())
  })

  it('leaves nothing behind when it is destroyed', async () => {
    const owner = manager.openModalWindow(ModalWindow, { title: 'Owner' }).window as Opened
    const box = owner.getMsgBox()
    // Taken before the destruction, so that there is a promise to be settled. It must resolve
    // though nobody has answered, or whoever waits for the box would wait forever.
    const closed = (box as unknown as Opened).whenClosed()
    ;(box as unknown as Opened).destroy()
    expect(await closed).toEqual({})
    expect([owner.isMasking, owner.modalWins]).toEqual([false, []])
    // The owner has to make a new box, which needs its reference to the old one cleared; see
    // `hideFromOwner` of the box.
    expect(owner.getMsgBox() === box).toBe(false)
  })

  it('stays when its person takes the question about lost changes back', async () => {
    const beforeClose = () => manager.getMsgBox()!.confirmLostChange()
    const { window } = manager.openModalWindow(ModalWindow, { beforeClose })
    // Not awaited yet: closing hangs on the question, which is answered further down.
    const closed = (window as Opened).close()
    await expect.element(page.getByRole('button', { name: 'Save', exact: true })).toBeVisible()
    // Escape answers the question with "cancel", and that result of `beforeClose` keeps the window
    // open.
    await userEvent.keyboard('{Escape}')
    await closed
    expect((window as Opened).$.isUnmounted).toBe(false)
  })

  it('closes once, however often that is asked while its owner thinks it over', async () => {
    const closed = vi.fn()
    // The 50 ms keep the first call undecided while the other two arrive. They must join it, not
    // ask again or emit a second close.
    const beforeClose = vi.fn(() => new Promise(resolve => setTimeout(resolve, 50)))
    const { window } = manager.openModalWindow(ModalWindow, { beforeClose, onClose: closed })
    const opened = window as Opened
    await Promise.all([opened.close(), opened.close(), opened.close()])
    expect([beforeClose.mock.calls.length, closed.mock.calls.length]).toEqual([1, 1])
  })
})

describe('a message box', () => {
  const ask = (question: (box: Box) => Promise<unknown>) =>
    question(manager.getMsgBox() as unknown as Box)
  // An exact name is needed because "Save" would otherwise match "Don't Save" as well.
  const press = (name: string) => userEvent.click(page.getByRole('button', { name, exact: true }))

  it.each([
    ['OK', 'confirm'],
    ['Cancel', 'cancel'],
  ])('answers %s with "%s" and goes', async (button, answer) => {
    const answered = ask(box => box.confirm('Move?', '<b>now</b>'))
    // Without `useHtml` the message is text, so its tags are visible on the page.
    await expect.element(page.getByText('<b>now</b>')).toBeVisible()
    await press(button)
    expect(await answered).toBe(answer)
    await expect.element(page.getByText('Move?')).not.toBeInTheDocument()
  })

  // Going from `confirm` to `wait` removes the focused OK button, which drops the focus to the
  // body; `regainFocus` brings it back into the box. The first two promises stay open, since each
  // new question replaces `answer`, and Escape settles the last one.
  it('keeps the keyboard from question to question, also through one without buttons', async () => {
    const box = manager.getMsgBox() as unknown as Box
    void box.confirm('Move?')
    await expect.element(page.getByRole('button', { name: 'OK' })).toHaveFocus()
    void box.wait('Moving')
    await expect.poll(() => box.$el.contains(document.activeElement)).toBe(true)
    const answered = box.confirm('Once more?')
    await expect.element(page.getByText('Once more?')).toBeVisible()
    await userEvent.keyboard('{Escape}')
    expect(await answered).toBe('cancel')
  })

  // The button answers "leftCustom", which leaves the box open; `confirmLostChange` then closes it
  // and turns the answer into "dont_save".
  it('asks about changes that are not saved', async () => {
    const answered = ask(box => box.confirmLostChange())
    await press("Don't Save")
    expect(await answered).toBe('dont_save')
  })

  // The box's own text "Go" replaces that of the kind in `mergeButtons`. The hook takes 50 ms, so
  // the second click of the double click falls into the first press and `press` ignores it.
  it('has its own buttons for every kind of question, and asks their hook once', async () => {
    const doConfirm = vi.fn(() => new Promise(resolve => setTimeout(resolve, 50)))
    const buttons = { confirm: { text: 'Go' } }
    const { window } = manager.openModalWindow(MessageBoxWindow, { buttons, doConfirm })
    const answered = (window as unknown as Box).confirmDelete('Delete?')
    await userEvent.dblClick(page.getByRole('button', { name: 'Go' }))
    expect(await answered).toBe('confirm')
    expect(doConfirm).toHaveBeenCalledOnce()
  })

  it('answers no later question with the password of the one before', async () => {
    const box = manager.getMsgBox() as unknown as Box
    // Asks the next question while the password is being checked. By then `answer` belongs to that
    // question, so `onConfirmButton` has to stop before it closes the box or answers.
    const RequestPromise = async () => void box.confirmDelete('Delete?')
    vi.stubGlobal('ORLI', { API: { RequestPromise } })
    void box.password()
    // The handler is called directly, because awaiting it tells when the check is over; a click
    // wouldn't.
    await box.onConfirmButton()
    expect(box.$.isUnmounted).toBe(false)
    vi.unstubAllGlobals()
  })

  it('takes its width and its least height from the configuration', async () => {
    app.use(ConfigManagerPlugin, {
      props: { messageBoxWindow: { all: { value: { width: 555, minHeight: 222 } } } },
    })
    void ask(box => box.alert('Done'))
    await expect.element(page.getByText('Done')).toBeVisible()
    // Read from the inline style, where the configured numbers 555 and 222 end up with their unit.
    const { width, minHeight } = document.querySelector<HTMLElement>('.v-window')!.style
    expect([width, minHeight]).toEqual(['555px', '222px'])
  })

  it('shows only the buttons that are wanted', async () => {
    void ask(box => box.alert('Done', '', { confirm: { text: 'Fine' } }))
    await expect.element(page.getByRole('button', { name: 'Fine' })).toHaveFocus()
    // `usualButtons` brings a text for Cancel, but an alert sets it to null. `mergeButtons` skips
    // just undefined, so the null wins and a single button is left.
    expect(document.querySelectorAll('.v-window .v-btn')).toHaveLength(1)
  })
})
