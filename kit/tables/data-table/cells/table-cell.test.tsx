/*
 * Mounts single cells without a table and checks which content wins and which events the controls
 * and the arrow emit.
 */
import { expect, it, vi } from 'vitest'
import { mount } from '#kit/core/testing/mount.ts'
import { TableCell } from './table-cell.tsx'

it.each([
  { name: 'its value', props: { value: 7 }, text: '7' },
  { name: 'what its function makes of the row', props: { contentFn: nameOf }, text: 'Plan' },
  { name: 'its slot', props: { fieldSlot: 'size' }, text: '2 MB' },
  {
    name: 'the slot that it unfolds to',
    props: { expandable: true, expand: true, hasExpandSlot: true, expandSlot: 'more' },
    text: 'All of Plan',
  },
  { name: 'nothing while it is hidden', props: { value: 7, hidden: true }, text: '' },
])('shows $name', ({ props, text }) => {
  // Each case gets both slots, so the props alone decide whether one is drawn.
  const slots = { size: () => '2 MB', more: ({ row }: { row: object }) => `All of ${nameOf(row)}` }
  const host = mount(() => (
    <TableCell item={{ name: 'Plan' }} class="mine" {...props}>
      {slots}
    </TableCell>
  ))
  expect(host.querySelector('td.mine')!.textContent).toBe(text)
})

it('tells of its control and of its arrow', () => {
  const [changed, toggled] = [vi.fn(), vi.fn()]
  const host = mount(() =>
    (['checkbox', 'radio'] as const).map(action => (
      <TableCell {...{ action }} showExpandIcon onActionChange={changed} onToggleExpand={toggled} />
    )),
  )
  // Each query finds the first match, so the arrow pressed is the one in the checkbox's cell.
  host.querySelector<HTMLElement>('.v-checkbox-wrapper')!.click()
  host.querySelector<HTMLElement>('.v-radio-wrapper')!.click()
  host.querySelector<HTMLElement>('.expand-icon')!.click()
  const click = expect.any(Event)
  // The argument order differs: a checkbox gives its new state and then the event, a radio button
  // the event and then its data.
  expect(changed.mock.calls).toEqual([
    [true, click],
    [click, expect.objectContaining({ value: true })],
  ])
  // Once, for the arrow: pressing the checkbox or the radio button must not unfold anything.
  expect(toggled).toHaveBeenCalledOnce()
})

function nameOf(row: object): string {
  return String(Reflect.get(row, 'name'))
}
