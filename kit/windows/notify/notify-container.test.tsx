/*
 * Checks notices in a real browser, because stacking, edges, focus and keys depend on actual
 * layout and input. Each test calls `install`, which mounts a fresh app and keeps it in `app`,
 * where `afterEach` finds it to unmount it and empty the page for the next test.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { type App, createApp } from 'vue'
import { AlignManagerPlugin } from '#kit/core/align/align-manager.ts'
import { PopupManagerPlugin } from '#kit/core/popup/popup-manager.ts'
import { resizePage } from '#kit/core/testing/resize-page.ts'
import { i18nPlugin } from '#kit/services/text/text-plugin.ts'
import { NotifyManagerPlugin } from './notify-manager.ts'

let app: App

afterEach(() => {
  app.unmount()
  document.body.replaceChildren()
})

/** On busy machines, a notice could be gone again before the test looks at it. */
const failed = (content: string) => ({ title: 'Upload failed', content, duration: false })

function install(options: object = {}) {
  app = createApp({ render: () => undefined })
  // The container and the cards look up the align and popup managers with `?.`, so without these
  // plugins they would go on silently, unplaced and without a level.
  app.use(AlignManagerPlugin).use(PopupManagerPlugin).use(i18nPlugin)
  app.use(NotifyManagerPlugin, options)
  app.mount(document.body.appendChild(document.createElement('div')))
  return app.config.globalProperties.$notifyManager!
}

it('has the newest of four notices on top of the pile that are raised at once', async () => {
  const manager = install()
  // Raised without waiting in between. Four is one more than the container's default `stackSize`
  // of 3, so the cards form a stack.
  for (const name of ['Plan', 'Budget', 'Report', 'Summer']) manager.error(failed(name))
  const cards = () => [...document.querySelectorAll('.v-notification-v2')]
  await vi.waitFor(() => expect(cards()).toHaveLength(4))
  await vi.waitFor(() => {
    const { left, top } = cards()[0]!.getBoundingClientRect()
    // Asks the browser what is painted at a point inside the first card, which tests the real
    // stacking and not just the styles.
    const topmost = document.elementFromPoint(left + 60, top + 20)
    expect(topmost?.closest('.v-notification-v2')?.textContent).toContain('Summer')
  })
})

it('fits notices onto a narrow phone', async () => {
  await resizePage(320, 600)
  install().error(failed('Plan'))
  // Undefined until a card exists, which keeps the poll going.
  const edges = () => {
    const card = document.querySelector('.v-notification-v2')?.getBoundingClientRect()
    return card && [card.left >= 0, card.right <= 320]
  }
  await expect.poll(edges).toEqual([true, true])
})

it('stays until someone closes it, with no icon, where neither is given', async () => {
  const manager = install()
  const onClose = vi.fn()
  manager.notice({ title: 'Saved', content: 'Plan', duration: true, onClose })
  manager.notice(false, 'Sent', 'Budget')
  manager.notice(undefined, 'Deleted', 'Report')
  const texts = () => [...document.querySelectorAll('.v-notification-v2')].map(c => c.textContent)
  // Newest first, with title and content run together by `textContent`.
  await expect.poll(texts).toEqual(['DeletedReport', 'SentBudget', 'SavedPlan'])
  expect(document.querySelector('.v-notification-v2__icon')).toBeNull()
  // Long enough to catch `true` being taken for a time, as `setTimeout` would read it as 1 ms.
  await new Promise(resolve => setTimeout(resolve, 100))
  expect(onClose).not.toHaveBeenCalled()
})

// Once as a plain element that needs its own key handler, once as a link where the browser turns
// Enter into a click; handling both would count two.
it.each([{}, { href: '#help' }])('is skipped once by one key, with %o', async link => {
  const onCancel = vi.fn()
  const cancel = { text: 'Later', ...link }
  install().notice({ ...failed('Plan'), fbar: true, cancel, onCancel })
  const skip = await vi.waitUntil(() =>
    document.querySelector<HTMLElement>('.v-notification-v2__footer-skip'),
  )
  skip.focus()
  await userEvent.keyboard('{Enter}')
  expect(onCancel).toHaveBeenCalledTimes(1)
})

it('has the distances of the manager at every corner', () => {
  const manager = install({ gap: 20, stackGap: 3 })
  // `gap` comes from the manager's options, while the container's own 5 wins over the manager's 3.
  const { gap, stackGap } = manager.getInstance('left', { alignment: 'tl', stackGap: 5 })
  expect([gap, stackGap]).toEqual([20, 5])
})
