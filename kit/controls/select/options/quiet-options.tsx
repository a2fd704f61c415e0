import { defineComponent, withDirectives } from 'vue'
import { orliId } from '#kit/core/directives/orli-id.ts'
import { tooltip } from '#kit/core/tooltip/tooltip.ts'
import { SelectBaseOption } from './base-option.tsx'

/*
 * The rows that nobody can choose.
 */

export const SelectDividerOption = defineComponent({
  name: 'SelectDividerOption',
  extends: SelectBaseOption,
  render: () => <div class="v-select2-dropdown-divider" role="presentation" />,
})

/** Stands in a list without options. */
export const SelectNoMatchOption = defineComponent({
  name: 'SelectNoMatchOption',
  extends: SelectBaseOption,
  render() {
    return withDirectives(
      <li class="v-select2-dropdown-menu-item not-found" role="presentation">
        {this.renderText()}
      </li>,
      [[tooltip, { content: this.display, overflowOnly: () => this.$refs.text as HTMLElement }]],
    )
  },
})

/** The header of a group. */
export const SelectGroupOption = defineComponent({
  name: 'SelectGroupOption',
  extends: SelectBaseOption,
  render() {
    const rowClass = [
      'v-select2-dropdown-menu-item-group-label',
      this.customClass,
      { unselectable: !this.selectable },
    ]
    return withDirectives(
      <li class={rowClass} role="presentation">
        {this.display}
      </li>,
      [[orliId, `${this.orliId}-option-${this.value}`]],
    )
  },
})
