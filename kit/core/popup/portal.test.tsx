/*
 * Mounts small apps in a fixed box of 400 by 300 pixels at the page's corner and checks what
 * portals draw there, and where. The expected positions come from measured elements, so the tests
 * need an environment with real layout. Portals and targets meet in one wormhole for the whole
 * page, which outlives each app, so every app is unmounted after its test to take its entries out.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { type App, createApp, defineComponent, nextTick, reactive } from 'vue'
import { AlignManagerPlugin } from '../align/align-manager.ts'
import { PopupManager, PopupManagerPlugin } from './popup-manager.ts'
import { Portal } from './portal.tsx'
import { PortalTarget } from './portal-target.tsx'
import { createWormhole, wormhole } from './wormhole.ts'

let root: HTMLElement
let app: App | undefined

beforeEach(() => {
  root = document.createElement('div')
  root.style.cssText = 'position: fixed; inset: 0 auto auto 0; width: 400px; height: 300px'
  document.body.append(root)
})
// Unmounting comes first: it closes the portals' entries and gives back their z-indexes while the
// box is still in the page.
afterEach(() => {
  app?.unmount()
  root.remove()
})

/**
 * Mounts the app in a `main` inside the box, so that content drawn in place can be told from
 * content drawn directly in the box. Portals send only once they are mounted, after the target's
 * first render; the tick lets the target draw what has arrived.
 */
async function show(render: () => unknown): Promise<void> {
  app = createApp(defineComponent({ render }))
  app.use(AlignManagerPlugin).use(PopupManagerPlugin)
  const host = document.createElement('main')
  root.append(host)
  app.mount(host)
  await nextTick()
}

it('orders sources by number, then as they came; a name closed and opened again comes last', () => {
  const { open, close, getContentForTarget } = createWormhole()
  const names = (multiple: boolean) => getContentForTarget('x', multiple).map(({ from }) => from)
  // No order is given, so all four are infinite and the sort leaves them in the record's own
  // order. "constructor" would clash with an inherited member if the record had a prototype.
  for (const from of ['b', '20', 'constructor', '3']) open({ to: 'x', from, content: () => [] })
  expect(names(true)).toEqual(['3', '20', 'b', 'constructor'])
  expect(names(false)).toEqual(['constructor'])
  close({ to: 'x', from: 'b' })
  // Order 7 is below infinity, so "b" leads where several are drawn. A target for one source
  // ignores the order and takes the newest key, which is "b" again because closing had removed it.
  open({ to: 'x', from: 'b', content: () => [], order: 7 })
  expect(names(false)).toEqual(['b'])
  expect(names(true)).toEqual(['b', '3', '20', 'constructor'])
})

it('sends its content to the target, which shows the last sender and then its own slot', async () => {
  const state = reactive({ first: true, second: true, text: 'two' })
  const changes: unknown[] = []
  await show(() => [
    <PortalTarget name="side" onChange={change => changes.push(change)}>
      {{ default: () => 'nothing here' }}
    </PortalTarget>,
    state.first && (
      <Portal to="side" name="a">
        {{ default: () => 'one' }}
      </Portal>
    ),
    state.second && (
      <Portal to="side" name="b">
        {{ default: () => state.text }}
      </Portal>
    ),
  ])
  expect(root.textContent).toBe('two')
  // The target calls the slot in its own render, so the new text reaches it although the same
  // portal stays the sender.
  state.text = 'second'
  await nextTick()
  expect(root.textContent).toBe('second')
  // Its unmounting closes the entry "b", which leaves "a" as the last source.
  state.second = false
  await nextTick()
  await nextTick()
  expect(root.textContent).toBe('one')
  state.first = false
  await nextTick()
  await nextTick()
  expect(root.textContent).toBe('nothing here')
  expect(changes.at(-1)).toEqual({ hasContent: false, sources: [] })
  // The last source to leave takes the target's whole record with it, so unused names don't pile
  // up.
  expect(wormhole.transports).not.toHaveProperty('side')
})

// Default names are whole numbers that count up from a million, and a record lists such keys by
// size. The fifth portal has the largest number and so comes last.
it('has the content of the newest portal, also of those without a name', async () => {
  await show(() => [
    <PortalTarget name="newest" />,
    ['one', 'two', 'three', 'four', 'five'].map(text => (
      <Portal to="newest" key={text}>
        {{ default: () => text }}
      </Portal>
    )),
  ])
  expect(root.textContent).toBe('five')
})

it('takes its content along when it or its target has another name', async () => {
  const state = reactive({ name: 'a', to: 'left' })
  await show(() => [
    <PortalTarget name="left" multiple />,
    <PortalTarget name="right" multiple />,
    <Portal to={state.to} name={state.name}>
      {{ default: () => 'moved' }}
    </Portal>,
  ])
  // The old entry must be closed under its old name and target. If it stayed, these targets, which
  // draw all sources, would show "movedmoved".
  for (const change of [{ name: 'b' }, { to: 'right' }]) {
    Object.assign(state, change)
    await nextTick()
    await nextTick()
    expect(root.textContent).toBe('moved')
  }
})

it('draws in the element it is given, placed, stacked, and in place when disabled', async () => {
  const anchor = { left: 30, top: 20, width: 50, height: 10 }
  const state = reactive({ disabled: false, alignment: 'tl->bl' })
  const placed: string[] = []
  await show(() => (
    <Portal
      mountTo={root}
      anchor={anchor}
      alignment={state.alignment}
      disabled={state.disabled}
      acquireZIndex
      targetClass="box"
      onAligned={({ anchor }) => placed.push(anchor)}
    >
      {{ default: () => <p style="margin: 0; width: 40px; height: 20px">popup</p> }}
    </Portal>
  ))
  const box = root.querySelector<HTMLElement>(':scope > .portal-target.box')
  // The popup's top left corner meets the anchor's bottom left one: left 30, top 20 + 10 = 30. It
  // is the first to take a number above the base of 20000.
  expect(box?.style).toMatchObject({ left: '30px', top: '30px', zIndex: '20001' })
  state.alignment = 'tl->tr'
  await nextTick()
  await nextTick()
  // Now it meets the top right corner: left 30 + 50 = 80, top 20.
  expect(box?.style).toMatchObject({ left: '80px', top: '20px' })
  expect(placed).toEqual(['tl->bl', 'tl->tr'])
  state.disabled = true
  await nextTick()
  expect(root.querySelector('.portal-target')).toBeNull()
  // Without the teleport the content stands where the portal itself does, in the app's `main`.
  expect(root.querySelector('main')?.textContent).toBe('popup')
})

it('follows its anchor when the page turns, and takes the room that there is then', async () => {
  const anchor = document.createElement('i')
  anchor.style.cssText = 'position: absolute; left: 30px; top: 150px; width: 50px; height: 10px'
  root.append(anchor)
  const alignment = { pos: 'tl->bl', opts: { constrainHeight: true } }
  await show(() => (
    <Portal mountTo={root} anchor={anchor} alignment={alignment}>
      {{ default: () => <p style="margin: 0; width: 40px; height: 200px">popup</p> }}
    </Portal>
  ))
  const box = root.querySelector<HTMLElement>('.portal-target')
  // The anchor ends at 150 + 10 = 160, which leaves 300 - 160 = 140 of the box for content 200
  // high.
  expect(box?.style).toMatchObject({ left: '30px', top: '160px', maxHeight: '140px' })
  root.style.height = '600px'
  anchor.style.left = '90px'
  // The changes above touch only the elements' styles, no reactive state, so this event is what
  // tells the popup to align again.
  window.dispatchEvent(new Event('resize'))
  await vi.waitFor(() => expect(box?.style.left).toBe('90px'))
  // There are now 600 - 160 = 440 pixels below the anchor, enough for 200, so the earlier limit
  // has to go.
  expect(box?.style).toMatchObject({ top: '160px', maxHeight: '' })
})

it('gives back the place in the stack that it took, whatever its property says by then', async () => {
  const state = reactive({ shown: true, acquire: true })
  await show(
    () =>
      state.shown && (
        <Portal mountTo={root} acquireZIndex={state.acquire}>
          {{ default: () => 'popup' }}
        </Portal>
      ),
  )
  // The fallback only satisfies the types: a new manager counts 0, so the next check would fail if
  // the plugin had not set one.
  const manager = app?.config.globalProperties.$popupManager ?? new PopupManager()
  expect(manager.acquireCount).toBe(1)
  // Changed after the number was taken. The release goes by the number held; going by the property
  // would leave the count at 1.
  state.acquire = false
  await nextTick()
  state.shown = false
  await nextTick()
  expect(manager.acquireCount).toBe(0)
})

it('mirrors its placement on a page that reads from right to left', async () => {
  root.dir = 'rtl'
  const anchor = { left: 300, top: 20, width: 50, height: 10 }
  await show(() => (
    <Portal mountTo={root} anchor={anchor} alignment={{ pos: 'tl->bl', offset: [5, 1] }}>
      {{ default: () => <p style="margin: 0; width: 40px; height: 20px">popup</p> }}
    </Portal>
  ))
  const box = root.querySelector<HTMLElement>('.portal-target')
  // The top is the anchor's lower edge, 20 + 10, plus the vertical offset of 1.
  expect(box?.style).toMatchObject({ left: '305px', top: '31px' })
})
