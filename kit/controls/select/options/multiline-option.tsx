import { defineComponent, type VNodeChild, withDirectives } from 'vue'
import { deepMerge } from '#kit/core/deep-merge.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import type { ClassValue } from '#kit/core/popup/target-content.tsx'
import { tooltip } from '#kit/core/tooltip/tooltip.ts'
import type { TooltipValue } from '#kit/core/tooltip/tooltip-options.ts'
import { SelectBaseOption } from './base-option.tsx'
import { tickIcon } from './tick-icon.ts'

/** A title over a description, with a tick where the option asks for one by `useTick`. */
export const SelectMultilineOption = defineComponent({
  name: 'SelectMultilineOption',
  extends: SelectBaseOption,
  computed: {
    useTick(): boolean {
      return Boolean(this.option.useTick)
    },
    kindClass(): ClassValue {
      return [
        'v-select2-dropdown-menu-multiline-item',
        { 'has-icon': Boolean(this.option.icon), tick: this.useTick },
      ]
    },
    innerTickIcon(): object | undefined {
      return this.useTick ? deepMerge(tickIcon(this.isSelected), this.option.tickIcon) : undefined
    },
    /** None for the row: each of its two texts has a tooltip of its own. */
    rowTooltip: (): TooltipValue => false,
    titleTooltip(): TooltipValue {
      return typeof this.tooltip === 'object' && { ...this.tooltip }
    },
    descTooltip(): TooltipValue {
      return { content: this.option.desc, overflowOnly: true }
    },
  },
  methods: {
    /** It would hold the content of the row's tooltip. */
    renderTooltipPortal: (): VNodeChild => undefined,
    renderTitle(): VNodeChild {
      return withDirectives(<div class="option-text multiline-option-title">{this.display}</div>, [
        [tooltip, this.titleTooltip],
      ])
    },
    renderDesc(): VNodeChild {
      const { desc } = this.option
      if (!desc) return undefined
      return withDirectives(<div class="multiline-option-desc">{desc}</div>, [
        [tooltip, this.descTooltip],
      ])
    },
    renderInner(): VNodeChild {
      const { $slots, option, innerTickIcon } = this
      const content = () => [
        innerTickIcon && <Icon {...innerTickIcon} />,
        this.renderOptionIcon(),
        <div class="multiline-option-content">
          {$slots.title?.({ option }) ?? this.renderTitle()}
          {$slots.desc?.({ option }) ?? this.renderDesc()}
        </div>,
      ]
      return (
        <div class="multiline-option-content-wrapper">
          {$slots['inner-option']?.({ option }) ?? content()}
        </div>
      )
    },
  },
})
