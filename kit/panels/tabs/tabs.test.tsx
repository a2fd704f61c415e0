/*
 * Browser tests of `Tabs`: moving by arrow keys, the owner's say in a change, and the marks that
 * show where content or heads run on. Most cases mount through `show`, act on the page as a user
 * would, and then read the ref it returns, which plays the owner's model. The case about scrolled
 * ends mounts its own panes, because it needs one with a scrolling body.
 */
import { expect, it, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { ref } from 'vue'
import { mount } from '#kit/core/testing/mount.ts'
import { TabPane } from './tab-pane.tsx'
import { Tabs } from './tabs.tsx'

const tab = (name: string) => page.getByRole('tab', { name })

type State = 'disabled' | 'hidden'

/**
 * Closes the loop of the model: a change that `Tabs` emits is written to the ref, and the ref is
 * passed back in. `props` come after `fbar`, so that a case can override it.
 */
function show(
  names: readonly string[],
  unusable: readonly string[],
  props: object = {},
  state: State = 'disabled',
) {
  // Starts undefined, so a case that needs an active tab has to click one first.
  const active = ref<string>()
  const change = {
    'onUpdate:modelValue': (key: string) => {
      active.value = key
    },
  }
  const pane = (name: string) => (
    <TabPane key={name} tabKey={name} tab={name} {...{ [state]: unusable.includes(name) }}>
      {{ default: () => `Content of ${name}` }}
    </TabPane>
  )
  mount(() => (
    <Tabs modelValue={active.value} fbar={false} {...props} {...change}>
      {{ default: () => names.map(pane) }}
    </Tabs>
  ))
  return active
}

it.each<State>(['disabled', 'hidden'])(
  'goes round by the arrow keys, past what is %s, and never hangs',
  async state => {
    const active = show(['A', 'B', 'C'], ['B'], {}, state)
    await userEvent.click(tab('A'))
    await expect.element(page.getByText('Content of A')).toBeVisible()
    await userEvent.keyboard('{ArrowRight}')
    // B cannot be used, so one step right from A lands on C, and the next one wraps from the end
    // to A.
    expect(active.value).toBe('C')
    await userEvent.keyboard('{ArrowRight}')
    expect(active.value).toBe('A')
  },
)

it('goes to the last tab by an arrow key back where none is active', async () => {
  const active = show(['A', 'B', 'C'], [])
  const bar = page.getByRole('tablist').element()
  // Sent to the bar itself, because no tab has been clicked that could hold the focus.
  bar.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowLeft', keyCode: 37 }))
  await expect.poll(() => active.value).toBe('C')
})

it('survives an arrow key where every tab is disabled', async () => {
  const active = show(['A', 'B'], ['A', 'B'])
  const bar = page.getByRole('tablist').element()
  bar.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowRight', keyCode: 39 }))
  // That nothing happens cannot be polled for, so a late change gets 20 ms to show itself.
  await new Promise(resolve => setTimeout(resolve, 20))
  expect(active.value).toBeUndefined()
})

it('stays where it is when the owner refuses, and says so to whoever has clicked', async () => {
  const clicked = vi.fn()
  const beforeTabChange = vi.fn((_from: object, { key }: { key: string }) => key !== 'B')
  const active = show(['A', 'B'], [], { beforeTabChange, onTabClick: clicked })
  await userEvent.click(tab('A'))
  await userEvent.click(tab('B'))
  expect(active.value).toBe('A')
  // The second click was on B, yet it reports A: the listener hears which tab is active after the
  // owner's answer.
  expect(clicked.mock.calls).toEqual([['A'], ['A']])
  await expect.element(page.getByText('Content of B')).not.toBeVisible()
})

it('keeps the ends that it was told of when a pane without a scrolling body comes up', async () => {
  const active = ref('long')
  const panes = () => [
    <TabPane tabKey="long" tab="Long" style="height: 100px">
      {{ 'scroll-body': () => <div style="height: 900px" /> }}
    </TabPane>,
    <TabPane tabKey="plain" tab="Plain">
      {{ default: () => 'Plain content' }}
    </TabPane>,
  ]
  const host = mount(() => <Tabs modelValue={active.value}>{{ default: panes }}</Tabs>)
  const footer = host.querySelector('.v-tabs-footer')!
  // `reachYEnd` starts as true, so the long pane must first report that its end is out of sight.
  // Without this wait, the last check could not tell a kept value from a new one.
  await vi.waitFor(() => expect(footer).not.toHaveClass('reach-y-end'))
  active.value = 'plain'
  await expect.element(page.getByText('Plain content')).toBeVisible()
  expect(footer).not.toHaveClass('reach-y-end')
})

it('fades the end of its heads where more follow, before anybody scrolls', async () => {
  // Too narrow for five heads. The body is shared with the cases that follow, hence the reset at
  // the end.
  document.body.style.width = '200px'
  show(['January', 'February', 'March', 'April', 'May'], [])
  await vi.waitFor(() =>
    expect(getComputedStyle(document.querySelector('.next-filter')!).display).toBe('block'),
  )
  document.body.style.width = ''
})

it('keeps the tab that was chosen last when the owner answers late for an earlier one', async () => {
  // Holds the resolver of each question by its key, so that the case can answer B before A.
  const answers = new Map<string, (answer: boolean) => void>()
  const beforeTabChange = (_: unknown, { key }: { key: string }) =>
    new Promise(resolve => answers.set(key, resolve))
  const active = show(['A', 'B'], [], { beforeTabChange })
  await userEvent.click(tab('A'))
  await userEvent.click(tab('B'))
  answers.get('B')!(true)
  await expect.poll(() => active.value).toBe('B')
  answers.get('A')!(true)
  // Lets the promise callbacks of the late answer run before the check.
  await new Promise(resolve => setTimeout(resolve))
  expect(active.value).toBe('B')
})
