/*
 * Clicks and types on segment controls as a user would, and compares the emitted values. The first
 * test passes each choice back to the control; the others keep modelValue fixed, so that the focus
 * and the active segment can differ.
 */
import { expect, it } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { ref } from 'vue'
import { mount } from '#kit/core/testing/mount.ts'
import { SegmentControl } from './segment-control.tsx'
import { SegmentItem } from './segment-item.tsx'

it('activates by click and by arrow keys, round the ends and past what is disabled', async () => {
  const value = ref('')
  const emitted: string[] = []
  const change = {
    'onUpdate:modelValue': (next: string) => {
      emitted.push(next)
      value.value = next
    },
  }
  const items = () =>
    ['a', 'b', 'c'].map(name => (
      <SegmentItem value={name} disabled={name === 'b'}>
        {{ default: () => name }}
      </SegmentItem>
    ))
  mount(() => (
    <SegmentControl {...change} modelValue={value.value}>
      {{ default: items }}
    </SegmentControl>
  ))
  // The segment is disabled, and force makes the click happen regardless. It must emit nothing, so
  // the list below begins with "a".
  await userEvent.click(page.getByText('b'), { force: true })
  await userEvent.click(page.getByText('a'))
  // The enabled segments are a and c. From a the first key skips b to c, the second wraps round to
  // a, and the upward one wraps back to c.
  await userEvent.keyboard('{ArrowRight}{ArrowRight}{ArrowUp}')
  expect(emitted).toEqual(['a', 'c', 'a', 'c'])
  await expect.element(page.getByRole('radio', { name: 'c' })).toBeChecked()
})

it('is one stop for the Tab key, which leaves the choice alone', async () => {
  const emitted: string[] = []
  const items = () => ['a', 'b', 'c'].map(name => <SegmentItem value={name} />)
  mount(() => [
    <SegmentControl modelValue="b" onChange={(value: string) => emitted.push(value)}>
      {{ default: items }}
    </SegmentControl>,
    <button type="button">After</button>,
  ])
  // Tab lands on the second segment, the active one, and not on the first. Its focus emits "b",
  // the value already chosen, which is the only entry expected at the end.
  await userEvent.keyboard('{Tab}')
  await expect.element(page.getByRole('radio').nth(1)).toHaveFocus()
  // The segment c has tabindex -1, so the next stop is the button.
  await userEvent.keyboard('{Tab}')
  await expect.element(page.getByRole('button')).toHaveFocus()
  expect(emitted).toEqual(['b'])
})

it('keeps the choice when a press misses the segments', async () => {
  const emitted: string[] = []
  const items = () => ['a', 'b'].map(name => <SegmentItem value={name} />)
  mount(() => (
    <SegmentControl modelValue="b" onChange={(value: string) => emitted.push(value)}>
      {{ default: items }}
    </SegmentControl>
  ))
  // A press in the corner of the control, beside the segments. If it moved the focus to the
  // control, the first segment would be chosen and "a" emitted.
  await userEvent.click(page.getByRole('radiogroup'), { position: { x: 1, y: 1 } })
  expect(emitted).toEqual([])
})

it('goes on by arrow keys from a segment that its owner has refused', async () => {
  const emitted: string[] = []
  const items = () => ['a', 'b', 'c'].map(name => <SegmentItem value={name} />)
  mount(() => (
    <SegmentControl modelValue="a" onChange={(value: string) => emitted.push(value)}>
      {{ default: items }}
    </SegmentControl>
  ))
  // The owner never takes over a new value, so a stays active throughout. The second arrow has to
  // count from the focused b to reach c; counted from a, it would lead to b again.
  await userEvent.keyboard('{Tab}{ArrowRight}{ArrowRight}')
  expect(emitted).toEqual(['a', 'b', 'c'])
})
