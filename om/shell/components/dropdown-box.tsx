import { defineComponent } from 'vue'
import './dropdown-box.css'

/** What opens below a button when it is no menu. */
export const OMDropdownBox = defineComponent({
  name: 'OMDropdownBox',
  setup:
    (_props, { slots }) =>
    () => <div class="dropdown">{slots.default?.()}</div>,
})
