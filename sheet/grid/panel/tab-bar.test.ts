/*
 * Mounts the tab bar in a box of fixed width and checks what it asks of its parent, what it
 * selects and which tabs it draws. `openTabs` plays a parent that notes each event and does
 * nothing about it: the active tab changes only when a test calls `activate`. The box and its
 * reading direction are shared by the tests, the app is not.
 */
import { afterEach, describe, expect, it, vi } from 'vitest'
import { type App, createApp, h, nextTick, shallowRef } from 'vue'
import { SimpleTabBar } from './simple-tab-bar.tsx'

let app: App | undefined
const place = document.createElement('div')
place.style.cssText = 'position: fixed; left: 0; top: 0; width: 400px'
document.body.append(place)
afterEach(() => app?.unmount())

/**
 * 25 gives "Z" and 26 gives "26".
 */
const nameTab = (at: number) => (at < 26 ? String.fromCharCode(65 + at) : String(at))

/** Tabs "A", "B" and so on, after "Z" numbers, of which the first is active. */
function openTabs(count: number, readonly = false, name = nameTab) {
  // Names a tab only with the default names. With others no tab is active at first.
  const activeId = shallowRef('A')
  const told: unknown[][] = []
  const tell =
    (name: string) =>
    (...args: unknown[]) =>
      told.push([name, ...args])
  const visibleTabs = Array.from({ length: count }, (_, at) => {
    const sheetId = name(at)
    return { sheetId, title: sheetId, color: '' }
  })
  app = createApp(() =>
    h(SimpleTabBar, {
      visibleTabs,
      activeId: activeId.value,
      readonly,
      'onUpdate-active': tell('open'),
      'onDrag-drop': tell('drop'),
      'onTab-dblclick': tell('double'),
    }),
  )
  app.mount(place)
  // Taken once after mounting, so tabs drawn later are missing here. The test with thousands of
  // tabs looks through the strip's children instead.
  const tabs = [...place.querySelectorAll<HTMLElement>('[role="tab"]')]
  const strip = place.querySelector<HTMLElement>('[role="tablist"]')!
  const dispatch = (target: EventTarget, type: string, init: MouseEventInit) =>
    target.dispatchEvent(new MouseEvent(type, { bubbles: true, cancelable: true, ...init }))
  return {
    told,
    strip,
    tabs,
    press: (title: string, init: MouseEventInit = {}) =>
      dispatch(tabs.find(tab => tab.textContent === title)!, 'mousedown', init),
    // The first tick renders the new id, and the second lets the bar finish its own wait before it
    // scrolls to the tab.
    async activate(sheetId: string) {
      activeId.value = sheetId
      await nextTick()
      await nextTick()
    },
    selected: () =>
      tabs
        .filter(tab => tab.classList.contains('selected'))
        .map(tab => tab.textContent)
        .join(''),
    /** From the middle of one tab, by so many px. */
    drag(title: string, distance: number) {
      // The press goes to the tab, but the moves and the release go to the document, as the
      // pointer may have left the tab by then.
      const tab = tabs.find(one => one.textContent === title)!
      const { left, width } = tab.getBoundingClientRect()
      const clientX = left + width / 2
      dispatch(tab, 'mousedown', { clientX })
      dispatch(document, 'mousemove', { clientX: clientX + distance })
      dispatch(document, 'mouseup', { clientX: clientX + distance })
    },
  }
}

describe('tabs', () => {
  it('ask to be opened, the active one only while another is on its way', () => {
    const { press, told } = openTabs(3)
    // The first press on A finds it active and asks nothing. After B was asked for, A has to be
    // asked for again, and the last press finds that request already made.
    for (const title of ['A', 'B', 'A', 'A']) press(title)
    expect(told).toEqual([
      ['open', 'B'],
      ['open', 'A'],
    ])
  })

  it('stay selected together until one outside becomes active', async () => {
    const { press, activate, selected } = openTabs(5)
    // Shift selects from the active A up to C. B lies within that, so the selection stays, while E
    // lies outside and replaces it.
    press('C', { shiftKey: true })
    await nextTick()
    expect(selected()).toBe('ABC')
    await activate('B')
    expect(selected()).toBe('ABC')
    await activate('E')
    expect(selected()).toBe('E')
  })

  it.each([
    ['a tab that goes far enough', 'ltr', 40, false, [['drop', 'A', 'B']]],
    ['a tab to the left where they are read that way', 'rtl', -40, false, [['drop', 'A', 'B']]],
    ['no tab that hardly moves', 'ltr', 9, false, []],
    ['nothing where nothing can be changed', 'ltr', 40, true, []],
  ])('move %s', (_, dir, distance, readonly, expected) => {
    place.dir = dir
    const { drag, told } = openTabs(3, readonly)
    drag('A', distance)
    expect(told).toEqual(expected)
  })

  it.each([
    ['ltr', 40],
    ['rtl', -40],
  ])(
    'that do not fit scroll by the wheel, and come into view when they open, read %s',
    async (dir, scrolled) => {
      place.dir = dir
      const { strip, activate, tabs } = openTabs(26)
      // The strip listens from its first update on.
      await nextTick()
      for (const deltaY of [3, 120]) {
        strip.dispatchEvent(new WheelEvent('wheel', { deltaY, cancelable: true }))
      }
      // In a right-to-left strip `scrollLeft` is 0 at the start and falls below it, hence the
      // negative distance.
      expect(strip.scrollLeft).toBe(scrolled)
      await activate('Z')
      const [last, frame] = [tabs.at(-1)!.getBoundingClientRect(), strip.getBoundingClientRect()]
      // The 1 px allows for tabs whose edges fall on fractions of a px.
      expect(last.right).toBeLessThanOrEqual(frame.right + 1)
      expect(last.left).toBeGreaterThanOrEqual(frame.left - 1)
    },
  )

  it.each(['ltr', 'rtl'])('by the thousand are drawn near the view alone, read %s', async dir => {
    place.dir = dir
    const { strip, activate } = openTabs(3000)
    const nextFrame = () => new Promise(requestAnimationFrame)
    const find = (at: number) => [...strip.children].find(tab => tab.textContent === nameTab(at))
    const isInView = (tab: Element | undefined) => {
      const [box, frame] = [tab!.getBoundingClientRect(), strip.getBoundingClientRect()]
      return box.left >= frame.left - 1 && box.right <= frame.right + 1
    }
    await nextFrame()
    await nextFrame()
    // The strip must stay as long as this whichever tabs are drawn, or the place of a tab would
    // shift while one scrolls.
    const length = strip.scrollWidth
    expect([strip.children.length < 200, isInView(find(0)), find(1500)]).toEqual([
      true,
      true,
      undefined,
    ])

    await activate(nameTab(1500))
    expect(isInView(find(1500))).toBe(true)
    await nextFrame()
    await nextFrame()
    // The next tab lies to the left where tabs are read from right to left.
    const key = dir === 'ltr' ? 'ArrowRight' : 'ArrowLeft'
    // Each press goes to the tab that the one before should have focused. So each neighbour has to
    // be drawn in time, or `find` gives nothing and the test fails.
    for (let at = 1500; at < 1520; at++) {
      find(at)!.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }))
      await nextTick()
      await nextTick()
    }
    expect([document.activeElement, isInView(find(1520))]).toEqual([find(1520), true])
    expect(strip.scrollWidth).toBe(length)
    // The box outlives this test, so its direction has to be put back.
    place.dir = ''
  })
})

it('measures few letters instead of thousands of names', async () => {
  const measure = vi.spyOn(OffscreenCanvasRenderingContext2D.prototype, 'measureText')
  // Activating a tab also waits until the bar has updated, so that the measuring has happened
  // before the calls are counted.
  await openTabs(5000, false, at => `Sheet ${at}`).activate('Sheet 1')
  expect(measure).toHaveBeenCalled()
  // Names such as "Sheet 4999" share their few letters, so the number of calls need not grow with
  // the 5000 tabs.
  expect(measure.mock.calls.length).toBeLessThan(500)
  measure.mockRestore()
})
