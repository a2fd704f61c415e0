/*
 * Renders a single element that dispatches no `item-created`, so moving through `items` by
 * keyboard passes it by.
 */
import { defineComponent, withDirectives } from 'vue'
import { orliId } from '../directives/orli-id.ts'
import '../theme.css'
import './menu.css'

export const MenuDivider = defineComponent({
  name: 'MenuDivider',
  render: () => withDirectives(<div class="v-menu-item-divider" />, [[orliId]]),
})
