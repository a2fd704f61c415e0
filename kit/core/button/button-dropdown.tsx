import { type ComponentPublicInstance, defineComponent, nextTick } from 'vue'
import { remind } from '../console.ts'
import { getChildren } from '../events/children.ts'
import { eventNames } from '../events/event-names.ts'
import { $emit, $on } from '../events/registry.ts'
import { inject, type Provided } from '../provide.ts'
import { ensureOnlyChild } from '../render/with-wrap.ts'

/** Deprecated: a button takes what it opens in its slot "dropdown". */
export const ButtonDropdown = defineComponent({
  name: 'ButtonDropdown',
  mixins: [inject<'button', Provided<ComponentPublicInstance>>('button')],
  emits: eventNames('update:is-open'),
  data: () => ({ dropdownItem: undefined as ComponentPublicInstance | undefined }),
  async mounted() {
    remind(
      'button-dropdown is deprecated, please use button with dropdown slot directly instead',
      this,
    )
    const { button } = this
    if (!button) return
    button.register(this)
    await nextTick()
    // `getChildren` gives those of all levels, and only the nearest one is the dropdown.
    const children = getChildren(this).filter(child => child.$parent?.$ === this.$)
    const item = ensureOnlyChild(children)
    if (!item) return
    this.dropdownItem = item
    // Components of apps may want to know the button that opens them.
    const setTriggerButton: unknown = Reflect.get(item, 'setTriggerButton')
    if (typeof setTriggerButton === 'function') setTriggerButton(button.instance.$el)
    $on(item, 'update:is-open', (isOpen: boolean) => $emit(this, 'update:is-open', isOpen))
  },
  beforeUnmount() {
    this.button?.unregister(this)
    this.dropdownItem = undefined
  },
  render() {
    return this.$slots.default?.()
  },
})
