import { defineComponent, type PropType, withDirectives } from 'vue'
import { useConfigConsumer } from '../config/config-consumer.ts'
import { hasPopupContainer } from '../popup/popup-container.ts'
import { tooltip } from './tooltip.ts'
import type { TooltipHost } from './tooltip-host.ts'
import type { TooltipType, TooltipValue } from './tooltip-options.ts'

/** Wraps a control and shows a message above it, such as what a form item finds wrong. */
export const Popup = defineComponent({
  name: 'Popup',
  // Apps may ask it for a popup container; its own bubble goes where all tooltips go.
  mixins: [hasPopupContainer, useConfigConsumer('popup', 'Tip')],
  props: {
    disable: Boolean,
    type: { type: String as PropType<TooltipType>, default: 'error' },
    content: { type: String, default: '' },
    /** Further options of the tooltip, which win over those above. */
    tipOptions: {
      type: Object as PropType<Exclude<TooltipValue, string | false>>,
      default: () => ({}),
    },
  },
  computed: {
    innerTipOptions(): TooltipValue {
      return {
        content: this.content,
        attachToElement: true,
        offset: [0, 0],
        align: 'bl->tl',
        type: this.type,
        arrow: true,
        disabled: this.disable,
        ...this.getTipConfigValue('tipOptions'),
      }
    },
  },
  methods: {
    showPopup(): void {
      this.host()._ovc_tooltip_e_show_cb?.()
    },
    hidePopup(): void {
      this.host()._ovc_tooltip_e_hide_cb?.()
    },
    host(): TooltipHost {
      return this.$refs.tip as TooltipHost
    },
  },
  render() {
    const wrapper = <div ref="tip">{this.$slots.default?.()}</div>
    return withDirectives(wrapper, [[tooltip, this.innerTipOptions]])
  },
})
