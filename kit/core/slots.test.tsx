/*
 * Mounts a component that records in `created` what the slot helpers answer about it, then
 * compares the record.
 */
import { expect, it } from 'vitest'
import { defineComponent } from 'vue'
import { getPrefixSlots, hasSlot } from './slots.ts'
import { mount } from './testing/mount.ts'

it('finds the slots of one part of a component by their prefix', () => {
  const found: unknown[] = []
  const HeaderBox = defineComponent({
    created() {
      // Vue fills `$slots` before `created` runs, so the helpers can answer though nothing is
      // drawn.
      found.push(getPrefixSlots('header-', this), hasSlot(this, 'default'), hasSlot(this, 'footer'))
    },
    render: () => null,
  })
  const slot = () => 'x'
  mount(() => <HeaderBox>{{ 'header-left': slot, default: slot, 'header-right': slot }}</HeaderBox>)
  expect(found).toEqual([
    [
      { name: 'left', exposeName: 'header-left' },
      { name: 'right', exposeName: 'header-right' },
    ],
    true,
    false,
  ])
})
