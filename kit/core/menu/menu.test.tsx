/*
 * Mounts menus in a browser page, drives them by real or hand-made key, mouse and touch events,
 * and checks which entry has the focus, how many menus are open and which events came in which
 * order. Handlers write to one shared log, `heard`, which is emptied before each test. Menus open,
 * close and move the focus asynchronously, so many steps wait for the state they need before the
 * next key is pressed. A key sent too early would go to whatever has the focus at that moment.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { type App, nextTick, reactive, ref } from 'vue'
import { nextFrames } from '#common/testing/next-frames.ts'
import { AlignManagerPlugin } from '../align/align-manager.ts'
import { Button } from '../button/button.tsx'
import { IconManagerPlugin } from '../icon/icon-manager.ts'
import { PopupManagerPlugin } from '../popup/popup-manager.ts'
import { mount } from '../testing/mount.ts'
import { resizePage } from '../testing/resize-page.ts'
import { Menu } from './menu.tsx'
import { MenuDivider } from './menu-divider.tsx'
import { MenuGroup } from './menu-group.tsx'
import { MenuItem } from './menu-item.tsx'
import { MenuSubmenu } from './menu-submenu.tsx'

const kit = (app: App) =>
  app.use(AlignManagerPlugin).use(PopupManagerPlugin).use(IconManagerPlugin, { iconType: 'svg' })

/**
 * Handlers append to this log, so one comparison checks both which events fired and their order.
 */
const heard: string[] = []
/**
 * Makes a handler that drops its arguments and logs a fixed name.
 */
const hear = (name: string) => () => heard.push(name)
const press = (keys: string) => userEvent.keyboard(keys)
/**
 * Gives the whole text inside the focused element. When nothing has the focus that is usually the
 * body with all its text, so comparing with one title fails as it should.
 */
const focused = () => document.activeElement?.textContent ?? ''
const menus = () => document.querySelectorAll('.v-menu').length
const entry = (text: string) => page.getByText(text, { exact: true })

beforeEach(() => {
  // Emptied in place, because the handlers hold on to this very array.
  heard.length = 0
})

describe('a menu in a button', () => {
  beforeEach(async () => {
    mount(
      () => (
        <Button type="dropdown">
          {{
            default: () => 'Options',
            // The close handler logs the text that has the focus at that moment, which shows
            // whether the focus was back on the button before "close-menu" was emitted.
            dropdown: () => (
              <Menu
                onItemSelect={hear('item-select')}
                onItemChange={hear('item-change')}
                onCloseMenu={() => heard.push(`closed to ${focused()}`)}
              >
                {{
                  default: () => (
                    <>
                      <MenuItem title="Print" disabled />
                      <MenuItem title="Save" onSelected={hear('saved')} />
                      <MenuDivider />
                      <MenuSubmenu title="Export">
                        {{
                          default: () => (
                            <>
                              <MenuItem title="PDF" onClick={hear('pdf')} />
                              <MenuItem title="Image" />
                            </>
                          ),
                        }}
                      </MenuSubmenu>
                      <MenuItem title="Grid" type="checkbox" />
                    </>
                  ),
                }}
              </Menu>
            ),
          }}
        </Button>
      ),
      kit,
    )
    // Keys go to the focused element, so the button needs the focus before ArrowDown can open its
    // menu. "Print" is disabled, which makes "Save" the first entry to get the focus.
    document.querySelector('button')?.focus()
    await press('{ArrowDown}')
    await vi.waitUntil(() => focused() === 'Save')
  })

  it('works by keyboard alone: into the child menu, back, and out to the button', async () => {
    // Above "Save" there is just the disabled "Print", so neither ArrowUp nor a click on "Print"
    // may move the focus.
    await press('{ArrowUp}')
    await userEvent.click(entry('Print'))
    expect(focused()).toBe('Save')
    // ArrowDown passes over the divider to "Export"; ArrowRight then opens its child menu and
    // focuses the first entry there.
    await press('{ArrowDown}{ArrowRight}')
    await vi.waitUntil(() => focused() === 'PDF')
    // The second press finds no entry after "Image": the choice stops at the end and does not wrap
    // round to "PDF".
    await press('{ArrowDown}{ArrowDown}')
    expect(focused()).toBe('Image')
    await press('{ArrowLeft}')
    await vi.waitUntil(() => menus() === 1)
    expect(focused()).toBe('Export')
    // Enter opens a child menu just as ArrowRight does, so the same entry is reached again.
    await press('{Enter}')
    await vi.waitUntil(() => focused() === 'PDF')
    // The first Escape closes the child menu alone. The root menu stays open and goes on from
    // "Export", so the next ArrowDown reaches "Grid"; a second Escape then closes the root.
    await press('{Escape}')
    await vi.waitUntil(() => menus() === 1)
    await press('{ArrowDown}')
    expect(focused()).toBe('Grid')
    await press('{Escape}')
    await vi.waitUntil(() => menus() === 0)
    await vi.waitUntil(() => focused() === 'Options')
  })

  it('closes with all its menus on a choice in a child menu', async () => {
    await press('{ArrowDown}{ArrowRight}')
    await vi.waitUntil(() => focused() === 'PDF')
    await press('{Enter}')
    await vi.waitUntil(() => menus() === 0)
    await vi.waitUntil(() => focused() === 'Options')
    // The entry's own click comes first. The choice then travels up to the root menu, which
    // reports it, closes and gives the focus back before it says that it is closed.
    expect(heard).toEqual(['pdf', 'item-select', 'closed to Options'])
  })

  it('leaves a checkbox in an open menu, and says what changed before what was chosen', async () => {
    await entry('Grid').click()
    // Without a `closeOnSelect` anywhere, a menu closes for entries of type "item" alone, so this
    // checkbox leaves it open and no "closed to" line is logged.
    expect(heard).toEqual(['item-change', 'item-select'])
    expect(menus()).toBe(1)
    await expect.element(page.getByRole('checkbox')).toHaveAttribute('aria-checked', 'true')
  })

  it('keeps the child menu while the pointer goes into it, and closes it elsewhere', async () => {
    await entry('Export').hover()
    await vi.waitUntil(() => menus() === 2)
    await entry('Image').hover()
    // Gives a delayed close the time to happen. Checked at once, the count would be 2 even if the
    // menu were about to close.
    await new Promise(resolve => setTimeout(resolve, 30))
    expect(menus()).toBe(2)
    await entry('Save').hover()
    await vi.waitUntil(() => menus() === 1)
    expect(focused()).toBe('Save')
  })

  it('keeps the child menu of a tap, after which a mouse that rests elsewhere seems to leave', async () => {
    // The text lies inside the entry, while the listeners for leaving sit on the entry itself.
    const tapped = entry('Export').element().closest('[role=menuitem]')!
    // Dispatched by hand, so that the real pointer does not move onto the entry and open the menu
    // by hovering.
    tapped.dispatchEvent(new MouseEvent('click', { bubbles: true }))
    await vi.waitUntil(() => menus() === 2)
    // After the touch has left, a "mouseleave" follows that no mouse movement has caused. It must
    // not close what the tap has opened.
    tapped.dispatchEvent(new PointerEvent('pointerleave', { pointerType: 'touch' }))
    tapped.dispatchEvent(new MouseEvent('mouseleave'))
    await new Promise(resolve => setTimeout(resolve, 30))
    expect(menus()).toBe(2)
  })

  it('opens a child menu below its entry where neither side has room for it', async () => {
    await resizePage(360, 600)
    await entry('Export').hover()
    await vi.waitUntil(() => menus() === 2)
    // The child menu comes second in the document, after the root. Its left and right edges must
    // both lie within the page's 360 px.
    const child = document.querySelectorAll('.v-menu')[1]?.getBoundingClientRect()
    expect(child?.left).toBeGreaterThanOrEqual(0)
    expect(child?.right).toBeLessThanOrEqual(360)
  })

  it('takes a press in a child menu for one inside, and one on the page for one outside', async () => {
    await entry('Export').hover()
    await vi.waitUntil(() => menus() === 2)
    // The event bubbles like a real press, so listeners further up the document hear it too.
    const down = (target?: Element | null) =>
      target?.dispatchEvent(new MouseEvent('mousedown', { bubbles: true }))
    down(entry('Image').element())
    await nextTick()
    expect(menus()).toBe(2)
    // A press outside takes away both menus at once, so the count falls from 2 to 0.
    down(document.body)
    await nextTick()
    expect(menus()).toBe(0)
  })
})

// Each row gives the button's place and the expected top and bottom of the menu in a page 300 px
// high. Either way the menu is 272 px high, which leaves 28 px at the button's edge: 300 - 28
// below it, or 272 - 0 above it.
it.each([
  ['top: 0', 28, 300],
  ['bottom: 0', 0, 272],
])(
  'scrolls on the roomier side of its button where no side has room for it: %s',
  async (place, top, bottom) => {
    await resizePage(800, 300)
    // A function, so that each render gets fresh vnodes.
    const pages = () => Array.from({ length: 20 }, (_, i) => <MenuItem title={`Page ${i + 1}`} />)
    mount(
      () => (
        <Button type="dropdown" alignment="tl->bl" style={`position: fixed; ${place}`}>
          {{ default: () => 'Pages', dropdown: () => <Menu>{{ default: pages }}</Menu> }}
        </Button>
      ),
      app => {
        document.body.style.cssText = 'height: 100vh; margin: 0'
        kit(app)
      },
    )
    document.querySelector('button')?.click()
    // The height is limited after the menu has been placed, so the first rectangles may differ
    // from the final one.
    await vi.waitFor(() =>
      expect(document.querySelector('.v-menu')?.getBoundingClientRect()).toMatchObject({
        top,
        bottom,
      }),
    )
    // The style sits on the body, outside the mounted app, and would otherwise carry over into
    // later tests.
    document.body.removeAttribute('style')
  },
)

it('lets the keyboard go past a pointer that rests on a long menu', async () => {
  const pages = () => Array.from({ length: 12 }, (_, i) => <MenuItem title={`Page ${i + 1}`} />)
  mount(
    () => (
      <Menu height={120} useScrollbar>
        {{ default: pages }}
      </Menu>
    ),
    kit,
  )
  // Hovering makes "Page 3" the active entry, so the first ArrowDown leads to "Page 4". From then
  // on the pointer rests while the list scrolls beneath it.
  await userEvent.hover(entry('Page 3'))
  for (let i = 4; i <= 9; i++) {
    await press('{ArrowDown}')
    // The browser notices in a later frame that another entry has come under the pointer.
    await nextFrames()
    expect(focused()).toBe(`Page ${i}`)
  }
})

it('moves the choice by Home, End and whole pages', async () => {
  const pages = () => Array.from({ length: 30 }, (_, i) => <MenuItem title={`Page ${i + 1}`} />)
  mount(
    () => (
      <Menu height={120} useScrollbar>
        {{ default: pages }}
      </Menu>
    ),
    kit,
  )
  // Opening focuses the first entry; pressing a key before that would start from nowhere.
  await vi.waitUntil(() => focused() === 'Page 1')
  const visited: string[] = []
  // A page is three entries here: PageUp goes from 30 to 27 and PageDown back to 30. Another
  // PageDown stays at 30, and PageUp on the first entry stays at 1, so neither end wraps.
  for (const key of ['End', 'PageUp', 'PageDown', 'PageDown', 'Home', 'PageUp']) {
    await press(`{${key}}`)
    visited.push(focused())
  }
  expect(visited).toEqual(['Page 30', 'Page 27', 'Page 30', 'Page 30', 'Page 1', 'Page 1'])
})

it('goes by the order in which entries came, from the second one on where none was active', async () => {
  const state = reactive({ early: false })
  mount(
    () => (
      <Menu autoFocus={false}>
        {{
          default: () => (
            <>
              {state.early && <MenuItem key="early" title="added later" />}
              <MenuItem key="a" title="a" />
              <MenuItem key="b" title="b" />
            </>
          ),
        }}
      </Menu>
    ),
    kit,
  )
  // The new entry is drawn first but joined last, so the order for the keyboard is a, b, "added
  // later". ArrowDown from "b" therefore reaches an entry that stands above it on the page.
  state.early = true
  await nextTick()
  document.querySelector<HTMLElement>('.v-menu-item:last-child')?.focus()
  await press('{ArrowDown}')
  expect(focused()).toBe('added later')
})

describe('what a choice changes', () => {
  // One boolean per entry in document order; an entry without the attribute counts as not
  // selected.
  const states = () =>
    [...document.querySelectorAll('.v-menu-item')].map(item => item.ariaSelected === 'true')

  it('is one of a group that acts as a single choice, also where the menu only reports', async () => {
    mount(
      () => (
        <Menu emitEventOnly>
          {{
            default: () => (
              <>
                <MenuGroup singleSelect>
                  {{
                    default: () => (
                      <>
                        <MenuItem title="left" type="select" selected />
                        <MenuItem title="right" type="select" />
                      </>
                    ),
                  }}
                </MenuGroup>
                <MenuItem title="bold" type="select" />
              </>
            ),
          }}
        </Menu>
      ),
      kit,
    )
    // The second click on "right" must not deselect it, as the group keeps a single choice. "bold"
    // has no group, and a menu with `emitEventOnly` leaves it as it was.
    for (const title of ['right', 'right', 'bold']) await entry(title).click()
    expect(states()).toEqual([false, true, false])
  })

  it('is nothing for a mixed checkbox; a plain entry is selected once', async () => {
    mount(
      () => (
        <Menu onItemSelect={hear('chosen')}>
          {{
            default: () => (
              <>
                <MenuItem title="mixed" type="checkbox" indeterminate selected />
                <MenuItem title="plain" onSelected={hear('selected')} />
              </>
            ),
          }}
        </Menu>
      ),
      kit,
    )
    // The mixed entry logs "chosen" alone. The first click on "plain" logs "selected" and
    // "chosen", the second just "chosen". No trigger has opened this menu, so it stays mounted and
    // can be clicked again.
    for (const title of ['mixed', 'plain', 'plain']) await entry(title).click()
    expect(heard).toEqual(['chosen', 'selected', 'chosen', 'chosen'])
  })

  it('comes back to a checkbox that is no longer mixed', async () => {
    const some = ref(true)
    mount(
      () => (
        <Menu>
          {{
            default: () => (
              <MenuItem title="all" type="checkbox" indeterminate={some.value} selected />
            ),
          }}
        </Menu>
      ),
      kit,
    )
    // While the checkbox is mixed, `selected` does not show; it takes effect once `some` turns
    // false.
    await expect.element(page.getByRole('checkbox')).toHaveAttribute('aria-checked', 'false')
    some.value = false
    await expect.element(page.getByRole('checkbox')).toHaveAttribute('aria-checked', 'true')
  })

  it('is refused by entries that they or their group disable', async () => {
    // The cast lets `own` become undefined later, which means that the entry has no say of its
    // own.
    const group = reactive({ disabled: true, own: true as boolean | undefined })
    mount(
      () => (
        <Menu onItemSelect={hear('chosen')}>
          {{
            default: () => (
              <>
                <MenuGroup disabled={group.disabled}>
                  {{
                    default: () => (
                      <>
                        <MenuItem title="follows" />
                        <MenuItem title="stays" disabled={false} />
                        <MenuItem title="comes back" disabled={group.own} />
                      </>
                    ),
                  }}
                </MenuGroup>
              </>
            ),
          }}
        </Menu>
      ),
      kit,
    )
    // Calls the element's own click method, so the test does not depend on a pointer being able to
    // reach a disabled entry.
    const click = (title: string) => (entry(title).element() as HTMLElement).click()
    // Without its own value the entry follows its group, which is still disabled, so both of the
    // next clicks are refused.
    group.own = undefined
    await nextTick()
    click('comes back')
    click('follows')
    expect(heard).toEqual([])
    // An explicit `false` on the entry outranks the disabled group, which gives the first
    // "chosen". The second comes from "follows" once the group is enabled.
    click('stays')
    group.disabled = false
    await nextTick()
    click('follows')
    expect(heard).toEqual(['chosen', 'chosen'])
  })
})

it('hands the focus on when the entry that has it goes or is disabled', async () => {
  const state = reactive({ names: ['One', 'Two', 'Three', 'Four'], disabled: '' })
  mount(
    () => (
      <Menu>
        {{
          default: () =>
            state.names.map(name => (
              <MenuItem key={name} title={name} disabled={name === state.disabled} />
            )),
        }}
      </Menu>
    ),
    kit,
  )
  await vi.waitUntil(() => focused() === 'One')
  await press('{ArrowDown}')
  // "Two" has the focus when it goes, and "Three" moves up into its place. Disabling "Three"
  // passes the focus on to "Four". When that goes as well, nothing follows it, so the focus falls
  // back to "One".
  state.names = ['One', 'Three', 'Four']
  await vi.waitUntil(() => focused() === 'Three')
  state.disabled = 'Three'
  await vi.waitUntil(() => focused() === 'Four')
  state.names = ['One']
  await vi.waitUntil(() => focused() === 'One')
})
