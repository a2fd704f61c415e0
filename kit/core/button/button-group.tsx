import { defineComponent, withDirectives } from 'vue'
import { orliId } from '../directives/orli-id.ts'
import { eventNames } from '../events/event-names.ts'
import '../theme.css'
import './button.css'

/** Joins buttons to one strip. Its user hears of every click on one of them. */
export const ButtonGroup = defineComponent({
  name: 'ButtonGroup',
  emits: eventNames('button.click'),
  render() {
    return withDirectives(<div class="v-btn-group">{this.$slots.default?.()}</div>, [[orliId]])
  },
})
