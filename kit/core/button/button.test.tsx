/*
 * Mounts buttons in a real browser page and checks what a user gets: the events, the dropdown box
 * and its place, the keyboard, the touch area and the narrow-screen menu. Handlers made by hear
 * write to one shared log, which is emptied before each test, so an expected list also proves that
 * nothing else was heard. The helpers look elements up anew on every call, because the box comes
 * and goes with the state of the button.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { type App, nextTick, reactive } from 'vue'
import { AlignManagerPlugin } from '../align/align-manager.ts'
import { ConfigProvider } from '../config/config-provider.ts'
import { IconManagerPlugin } from '../icon/icon-manager.ts'
import { PopupManagerPlugin } from '../popup/popup-manager.ts'
import { mount } from '../testing/mount.ts'
import { BreakpointButtonsGroup } from './breakpoint-buttons-group.tsx'
import { Button } from './button.tsx'
import { ButtonGroup } from './button-group.tsx'

const kit = (app: App) =>
  app.use(AlignManagerPlugin).use(PopupManagerPlugin).use(IconManagerPlugin, { iconType: 'svg' })

const heard: string[] = []
const hear = (name: string) => () => heard.push(name)
/**
 * Null while the dropdown is closed, as the button renders the box only while dropdownShown is
 * true.
 */
const box = () => document.querySelector<HTMLElement>('div.v-btn-dropdown')
/**
 * The first button in the document, which matters where a test mounts several.
 */
const button = () => document.querySelector<HTMLButtonElement>('.v-btn')!
const slots = { default: () => 'Text', dropdown: () => <p style="height: 40px">inside</p> }

beforeEach(() => {
  heard.length = 0
})

it('opens and closes its box, which stands below it, and says so from the start', async () => {
  mount(
    () => (
      <Button
        onClick={hear('click')}
        onDropdownShow={shown => heard.push(`show ${shown}`)}
        onDropdownOpen={hear('open')}
        onDropdownClose={hear('close')}
      >
        {slots}
      </Button>
    ),
    kit,
  )
  // Calling splice(0) empties the log while reading it, so the next expectation sees only what
  // came after.
  expect(heard.splice(0)).toEqual(['show false', 'close'])
  button().click()
  await nextTick()
  await nextTick()
  expect(heard.splice(0)).toEqual(['click', 'show true', 'open'])
  const { left, bottom } = button().getBoundingClientRect()
  // The left edges meet, and a gap of one pixel stays between the button and the box.
  expect(box()?.getBoundingClientRect()).toMatchObject({ left, top: bottom + 1 })
  expect(button().ariaExpanded).toBe('true')
  // A mouse press outside the button closes the box.
  document.body.dispatchEvent(new MouseEvent('mousedown', { bubbles: true }))
  await nextTick()
  expect(box()).toBeNull()
  // Key events go to the focused element, so the button needs the focus before ArrowDown can reach
  // its handler.
  button().focus()
  await userEvent.keyboard('{ArrowDown}')
  expect(box()).not.toBeNull()
})

it('opens by its arrow alone when it is split; the main part closes the box', async () => {
  mount(
    () => (
      <Button type="split" onClick={hear('click')} onClickDropdown={hear('arrow')}>
        {slots}
      </Button>
    ),
    kit,
  )
  const arrow = () => button().querySelector<HTMLElement>('.split-btn')
  const isOpenAfter = async (element: HTMLElement | null) => {
    element?.click()
    await nextTick()
    return box() !== null
  }
  // The main part of a split button sets the state to closed each time, while the arrow toggles
  // it: closed, then open, then closed again.
  expect(await isOpenAfter(button())).toBe(false)
  expect(await isOpenAfter(arrow())).toBe(true)
  expect(await isOpenAfter(button())).toBe(false)
  // The arrow stops its event before it reaches the button around it, so pressing it logs no
  // additional "click".
  expect(heard).toEqual(['click', 'arrow', 'click'])
})

it('has room for a finger around it, which takes nothing from its text and its arrow', () => {
  mount(() => <Button type="split">{slots}</Button>, kit)
  const leaveTouchScreen = styleAsOnTouchScreen()
  // Gives the topmost element at the centre of a part, or dy pixels below that centre.
  const touched = (part: string, dy = 0) => {
    const { left, top, width, height } = button().querySelector(part)!.getBoundingClientRect()
    return document.elementFromPoint(left + width / 2, top + height / 2 + dy)
  }
  expect(touched('.v-btn-text')?.closest('.v-btn-text')).not.toBeNull()
  expect(touched('.split-btn')?.closest('.split-btn')).not.toBeNull()
  // At 18 pixels below the centre the arrow still takes the touch itself, whereas below the text
  // it is the button that does.
  expect(touched('.split-btn', 18)?.closest('.split-btn')).not.toBeNull()
  expect(touched('.v-btn-text', 18)).toBe(button())
  // The style sheets belong to the page and outlast this test, so the media rules are put back for
  // the next ones.
  leaveTouchScreen()
})

/** A test page can't leave touch emulation without losing its mouse as well. */
function styleAsOnTouchScreen(): () => void {
  // The rules are collected before their media text changes; a later search for "(pointer:
  // coarse)" would no longer find them.
  const rules = [...document.styleSheets]
    .flatMap(sheet => [...sheet.cssRules])
    .filter(rule => rule instanceof CSSMediaRule)
    .filter(({ media }) => media.mediaText === '(pointer: coarse)')
  for (const { media } of rules) media.mediaText = 'all'
  return () => {
    for (const { media } of rules) media.mediaText = '(pointer: coarse)'
  }
}

describe('does nothing', () => {
  const press = async () => {
    button().focus()
    await userEvent.keyboard('{ArrowDown}')
  }

  it('while it is disabled, and leaves its click to what is around it', async () => {
    const host = mount(
      () => (
        <Button type="dropdown" disabled onClick={hear('click')}>
          {slots}
        </Button>
      ),
      kit,
    )
    // The disabled button returns before it stops the event, so the native click travels up to the
    // host while the component emits nothing.
    host.addEventListener('click', hear('around'))
    button().click()
    await press()
    expect(heard).toEqual(['around'])
    expect(box()).toBeNull()
  })

  it('on ArrowDown where it has nothing to open', async () => {
    // The type gives it an arrow, but without the slot "dropdown" there is no box to show.
    mount(() => <Button type="dropdown">{{ default: () => 'Text' }}</Button>, kit)
    await press()
    expect(box()).toBeNull()
  })
})

it('tells the group that it was clicked', () => {
  const clicked: string[] = []
  // The listener is spread in because a JSX attribute name can't contain a dot. Its argument is
  // the button itself, from which the name is taken.
  mount(
    () => (
      <ButtonGroup {...{ 'onButton.click': ({ name }: { name: string }) => clicked.push(name) }}>
        {{ default: () => [<Button key="l" name="left" />, <Button key="r" name="right" />] }}
      </ButtonGroup>
    ),
    kit,
  )
  for (const element of document.querySelectorAll('button')) element.click()
  expect(clicked).toEqual(['left', 'right'])
})

it('gives way to a menu of all buttons on a narrow screen', async () => {
  // Reactive, so that setting mobile later makes the mounted group render again.
  const screen = reactive({ mobile: false, lessAndEqThan: () => false })
  mount(
    () => (
      <BreakpointButtonsGroup>
        {{
          default: () => [
            <Button key="save" name="Save" onClick={hear('saved')} />,
            <Button key="print" name="Print" disabled />,
            <Button key="help" name="Help" useBreakpoint={false} />,
          ],
        }}
      </BreakpointButtonsGroup>
    ),
    app => {
      kit(app)
      // The group reads the manager from the app's global properties, so a plain object there is
      // enough.
      Object.assign(app.config.globalProperties, { $breakpointManager: screen })
    },
  )
  // Kept from before the switch: afterwards the menu button stands ahead of the row, and button()
  // would return that one.
  const row = button()
  expect(row.checkVisibility()).toBe(true)
  screen.mobile = true
  await nextTick()
  expect(row.checkVisibility()).toBe(false)
  await page.getByRole('button', { name: 'more' }).click()
  await vi.waitUntil(box)
  // Help is left out because useBreakpoint={false} keeps it from registering with the group.
  const entries = [...document.querySelectorAll<HTMLElement>('.v-menu-item')]
  expect(entries.map(({ textContent, ariaDisabled }) => [textContent, ariaDisabled])).toEqual([
    ['Save', 'false'],
    ['Print', 'true'],
  ])
  await page.getByText('Save').click()
  // The entry reaches the listener of the Save button although that button is hidden.
  expect(heard).toEqual(['saved'])
})

it.each(['popup', 'hasPopupContainer'])(
  'places its box as the group %s is configured',
  async group => {
    // This alignment puts the box's bottom left corner on the button's top left one, and the
    // margin of 300 pixels leaves room for it above.
    const place = { all: { value: { alignment: 'bl->tl' } } }
    mount(
      () => (
        <ConfigProvider {...{ [group]: place }}>
          {{ default: () => <Button style="margin-top: 300px">{slots}</Button> }}
        </ConfigProvider>
      ),
      kit,
    )
    button().click()
    await expect.poll(box).not.toBeNull()
    const { top } = button().getBoundingClientRect()
    await expect.poll(() => box()?.getBoundingClientRect().bottom).toBeCloseTo(top)
  },
)

it('submits no form while it is disabled', () => {
  // Cancelling the event keeps the page from being left if a submit does get through.
  const submit = vi.fn((event: Event) => event.preventDefault())
  mount(
    () => (
      <form onSubmit={submit}>
        <Button htmlType="submit" disabled />
      </form>
    ),
    kit,
  )
  // The click does reach the button, which is disabled by ARIA alone; its handler cancels the
  // submit.
  button().click()
  expect(submit).not.toHaveBeenCalled()
})
