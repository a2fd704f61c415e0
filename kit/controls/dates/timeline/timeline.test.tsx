/*
 * Checks how points are sorted into groups, and how the arrow keys move the choice through a
 * mounted timeline, also across a folded group and up to the points at the top.
 */
import { expect, it, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { ref } from 'vue'
import { mount } from '#kit/core/testing/mount.ts'
import { groupPoints } from './time-groups.ts'
import { Timeline } from './timeline.tsx'

const at = (value: string, month: number, day: number, group?: string) => ({
  value,
  date: new Date(2024, month - 1, day).getTime(),
  ...(group && { group }),
})

/**
 * Out of order on purpose: `b` and `b2` have the same time, and `a` has a null group, so it falls
 * back to its month, March.
 */
const points = [
  at('b', 3, 5),
  at('top', 1, 1, 'top'),
  { ...at('a', 3, 1), group: null },
  at('c', 2, 9),
  at('b2', 3, 5),
]

it.each([
  { order: 'ASC' as const, groups: ['c', 'a b b2'] },
  { order: 'DESC' as const, groups: ['b b2 a', 'c'] },
])('groups by month, $order, and keeps the order of equal times', ({ order, groups }) => {
  // Equal times compare as 0 in both directions and the sort is stable, so `b` stays before `b2`
  // even in DESC.
  const found = groupPoints(points, order)
  expect(found.map(group => group.points.map(point => point.value).join(' '))).toEqual(groups)
})

it('goes by key from point to point, and opens the groups on its way', async () => {
  // Another timeline of the page has the same points.
  mount(() => <Timeline timePoints={points} modelValue="a" />)
  const value = ref('c')
  const onUpdate = {
    'onUpdate:modelValue': (next: string) => Object.assign(value, { value: next }),
  }
  const host = mount(() => <Timeline timePoints={points} {...onUpdate} modelValue={value.value} />)
  const press = async (key: string, expected: string) => {
    await userEvent.keyboard(`{${key}}`)
    await vi.waitFor(() => expect(value.value).toBe(expected))
  }
  await vi.waitFor(() => expect(host.querySelector('.selected')).not.toBeNull())
  host.querySelector<HTMLElement>('.selected')!.focus()
  await press('ArrowDown', 'a')
  // The first header is that of February, which holds `c`. The next key has to open it again.
  host.querySelector<HTMLElement>('.group-header')!.click()
  await press('ArrowUp', 'c')
  await press('ArrowUp', 'top')
  // Nothing stands above the first point, so the value stays.
  await press('ArrowUp', 'top')
})
