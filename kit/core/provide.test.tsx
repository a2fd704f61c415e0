/*
 * Mounts one component that provides itself and two that inject it, one inside and one outside,
 * and compares what each receives.
 */
import { expect, it } from 'vitest'
import { defineComponent } from 'vue'
import { inject, type Provided, provide } from './provide.ts'
import { mount } from './testing/mount.ts'

interface Trigger extends Provided {
  closeDropdown(): string
  focusTrigger(): string
}

it('offers a component to its descendants, with the members that it exposes', () => {
  const registered: unknown[] = []
  const offers: (Trigger | undefined)[] = []

  const DropButton = defineComponent({
    mixins: [
      provide('trigger-action', ['closeDropdown', { expose: 'focusTrigger', internal: 'focus' }]),
    ],
    methods: {
      // Takes the place of the mixin's `register`, which does nothing; `unregister` stays the
      // mixin's.
      register: (item: unknown) => registered.push(item),
      closeDropdown: () => 'closed',
      focus: () => 'focused',
    },
    render() {
      return this.$slots.default?.()
    },
  })
  const DropMenu = defineComponent({
    mixins: [inject<'trigger-action', Trigger>('trigger-action')],
    created() {
      // Injected members are already there in `created`.
      offers.push(this['trigger-action'])
      this['trigger-action']?.register('menu')
      this['trigger-action']?.unregister('menu')
    },
    render: () => null,
  })

  // The second menu stands beside the button, not in it, so it has no provider.
  mount(() => [<DropButton>{{ default: () => <DropMenu /> }}</DropButton>, <DropMenu />])
  const [offer, none] = offers
  // The three fixed members come first, then the exposed ones as listed, with `focus` under its
  // outer name.
  expect(Object.keys(offer!)).toEqual([
    'register',
    'unregister',
    'instance',
    'closeDropdown',
    'focusTrigger',
  ])
  expect([offer!.closeDropdown(), offer!.focusTrigger()]).toEqual(['closed', 'focused'])
  expect(registered).toEqual(['menu'])
  expect(none).toBeUndefined()
})
