import { defineComponent, type VNodeChild } from 'vue'
import { Icon } from '#kit/core/icon/icon.tsx'
import { iconify } from '#kit/core/icon/iconify.ts'
import type { ClassValue } from '#kit/core/popup/target-content.tsx'
import { markedRow, SelectBaseOption } from './base-option.tsx'
import { tickIcon } from './tick-icon.ts'

/** A row with a tick while its option is chosen. */
export const SelectTickOption = defineComponent({
  name: 'SelectTickOption',
  extends: SelectBaseOption,
  mixins: [iconify],
  computed: {
    kindClass: (): ClassValue => 'tick',
  },
  methods: {
    renderContent(): VNodeChild {
      const icon = { ...tickIcon(this.isSelected), type: this.iconType, ...this.option.tickIcon }
      return [<Icon {...icon} />, this.renderOptionIcon(), this.renderText(), this.renderSuffix()]
    },
  },
  render() {
    return this.renderRow(markedRow)
  },
})
