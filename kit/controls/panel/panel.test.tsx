/*
 * Mounts panels, notices and affixed content in a browser page and checks what can be measured
 * there: positions, computed styles, events and calls. Tests of scrolling go through showPanel,
 * which puts a panel into a box of 300 px and fills its scroll body with the test's own content
 * and a 2000 px block. The scrollTo it returns resolves after the page has had time to react, so a
 * test awaits it and then reads positions directly.
 */
import { expect, it, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { nextTick, ref } from 'vue'
import { mount } from '#kit/core/testing/mount.ts'
import { BreakpointManagerPlugin } from '#kit/services/breakpoint/breakpoint-manager.ts'
import { LayoutManagerPlugin } from '#kit/services/layout/layout-manager.ts'
import { i18nPlugin } from '#kit/services/text/text-plugin.ts'
import { Affix } from './affix.tsx'
import { AlertBar } from './alert-bar.tsx'
import { Panel } from './panel.tsx'

const usePlugins = (app: Parameters<NonNullable<Parameters<typeof mount>[1]>>[0]) => {
  app.use(i18nPlugin).use(BreakpointManagerPlugin).use(LayoutManagerPlugin)
}

const frame = () => new Promise(requestAnimationFrame)

function showPanel(props: object, body: () => unknown) {
  const host = mount(
    () => (
      <div style="height: 300px">
        <Panel {...props}>
          {{ 'scroll-body': () => [body(), <div style="height: 2000px" />] }}
        </Panel>
      </div>
    ),
    usePlugins,
  )
  const view = host.querySelector<HTMLElement>('.v-scrollbar-view')!
  // Assigning scrollTop moves the content at once, but the scroll event comes with a later frame.
  // The waits leave room for that event, its handlers and the rendering they cause.
  const scrollTo = async (top: number) => {
    view.scrollTop = top
    await frame()
    await frame()
    await nextTick()
  }
  return { host, view, scrollTo }
}

it('hides its toolbar when the content is scrolled by more than 20 px, which then slides up', async () => {
  const tbar = { type: 'basic', transition: { action: 'scroll' } }
  const { host, scrollTo } = showPanel({ tbar }, () => undefined)
  // A leaving toolbar stays in the document until its transition ends, so one with the leave class
  // counts as gone.
  const hasToolbar = () =>
    host.querySelector('.v-toolbar:not(.slide-toolbar-leave-active)') !== null
  const slide = vi.fn()
  host.querySelector('.body-wrapper')!.addEventListener('transitionrun', slide)
  // 20 is the last position that keeps the toolbar, 21 the first that hides it.
  await scrollTo(20)
  expect([hasToolbar(), slide.mock.calls.length]).toEqual([true, 0])
  await scrollTo(21)
  expect(hasToolbar()).toBe(false)
  await vi.waitFor(() => expect(slide).toHaveBeenCalled())
  await scrollTo(0)
  expect(hasToolbar()).toBe(true)
})

it('keeps a notice at the top of what scrolls, and lets it go again', async () => {
  const { host, view, scrollTo } = showPanel({}, () => [
    <div style="height: 50px" />,
    <AlertBar affix text="Notice" />,
  ])
  // Distance of the notice from the top edge of the scrolled view, rounded because rectangles may
  // hold fractions.
  const place = () =>
    Math.round(
      host.querySelector('.v-alert-bar')!.getBoundingClientRect().top -
        view.getBoundingClientRect().top,
    )
  // The block above the notice is 50 px high, so 30 px of scrolling leave 50 - 30 = 20.
  await scrollTo(30)
  expect(place()).toBe(20)
  const height = view.scrollHeight
  // Left to itself the notice would be at 50 - 400 = -350. An unchanged scrollHeight shows that
  // the content doesn't shrink when the notice is held.
  await scrollTo(400)
  expect([place(), view.scrollHeight]).toEqual([0, height])
  await scrollTo(10)
  expect(place()).toBe(40)
})

it('keeps its content at the top of the window where the whole page scrolls', async () => {
  const host = mount(() => (
    <div style="height: 5000px">
      <Affix offsetTop={10}>{{ default: () => 'Notice' }}</Affix>
    </div>
  ))
  window.scrollTo(0, 1000)
  const place = () => host.querySelector('.affix-inner')!.getBoundingClientRect().top
  // Polled because window.scrollTo returns before the scroll event is sent.
  await expect.poll(place).toBe(10)
})

it('is a notice of the id, class and style that its owner gives it', () => {
  const host = mount(() => (
    <AlertBar {...{ id: 'notice' }} class="mine" style="margin: 7px" text="Notice" />
  ))
  const bar = host.querySelector<HTMLElement>('#notice.mine')
  expect([bar?.textContent, bar?.style.margin]).toEqual(['Notice', '7px'])
})

it('asks once for its status to be hidden, the full time after the last change', async () => {
  // Must come before the mount, so that timers started by the panel are fake ones too.
  vi.useFakeTimers()
  const state = ref('success')
  const asked: boolean[] = []
  const listeners = { 'onUpdate:showStatusBar': (show: boolean) => asked.push(show) }
  mount(
    () => (
      <Panel loadingType="statusbar" showStatusBar statusBarState={state.value} {...listeners} />
    ),
    usePlugins,
  )
  state.value = 'error'
  await nextTick()
  vi.advanceTimersByTime(4000)
  state.value = 'success'
  await nextTick()
  // 4999 ms after the second change are 8999 ms after the first: a timer left over from the first
  // would have fired by now.
  vi.advanceTimersByTime(4999)
  // A copy, since asked itself may still grow before the comparison.
  const early = [...asked]
  vi.advanceTimersByTime(5000)
  vi.useRealTimers()
  expect([early, asked]).toEqual([[], [false]])
})

it('has the buttons that its footer says', async () => {
  const confirm = vi.fn()
  mount(() => <Panel fbar={{ cancel: false }} confirm={confirm} confirmText="Save" />)
  // The click needs a locator that matches a single element, so a second button would fail the
  // test.
  await userEvent.click(page.getByRole('button'))
  expect(confirm).toHaveBeenCalledOnce()
})

it('spreads the buttons of its own footer on small screens, not those of what is in it', () => {
  const footer = () => (
    <div class="foreign" style="display: flex">
      <div class="button-region" />
    </div>
  )
  const { host } = showPanel({ mobileBreakpoint: 'xl' }, footer)
  // The child combinator keeps the two regions apart, as both have the class button-region.
  const growthOf = (selector: string) =>
    getComputedStyle(host.querySelector(`${selector} > .button-region`)!).flexGrow
  expect([growthOf('.fbar-wrapper'), growthOf('.foreign')]).toEqual(['1', '0'])
})
