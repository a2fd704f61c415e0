import { defineComponent, type PropType } from 'vue'
import { Icon } from '#kit/core/icon/icon.tsx'
import { RichText } from '#kit/core/text/rich-text.ts'
import '#kit/core/theme.css'
import './drag.css'

/** What a dragged thing shows beside the pointer: its title, and how many there are. */
export const Ghost = defineComponent({
  name: 'Ghost',
  props: {
    /** A number shows from 2 on. A boolean says whether there is a badge, and true is then its text. */
    nums: { type: [Number, String, Boolean], default: false },
    icon: { type: [Boolean, Object] as PropType<boolean | object>, default: false },
    title: { type: String, default: '' },
  },
  computed: {
    hasBadge(): boolean {
      return typeof this.nums === 'boolean' ? this.nums : Number(this.nums) >= 2
    },
  },
  methods: {
    renderContent() {
      const { icon, title, nums, $slots } = this
      return [
        <div class="ghost-title-wrapper">
          {icon && <Icon {...(icon === true ? {} : icon)} />}
          <span class="ghost-title">{$slots.title?.() ?? <RichText text={title} />}</span>
        </div>,
        this.hasBadge && (
          <span class="ghost-dot-nums">{Number(nums) > 99 ? '99+' : String(nums)}</span>
        ),
      ]
    },
  },
  render() {
    return <div class="v-ghost">{this.$slots.default?.() ?? this.renderContent()}</div>
  },
})
