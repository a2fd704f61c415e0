import { defineComponent, type PropType } from 'vue'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import type { ClassValue } from '#kit/core/popup/target-content.tsx'
import { hasSlot } from '#kit/core/slots.ts'
import { advancedPanel } from '../advanced-panel.ts'
import { offeredOptions } from './offered-options.ts'
import '../search-icons.ts'

interface AdvancedSettings {
  readonly type?: 'panel' | 'menu'
  /** where its icon sits */
  readonly icon?: 'left' | 'right'
}

type PrefixIcon = 'search' | 'filter' | 'custom' | 'none'

/**
 * Which icons a select's field has: before the text one that tells how its options are found, behind it
 * the trigger of the list. Either side may have the one that opens the advanced panel.
 */
export const selectIcons = defineComponent({
  mixins: [offeredOptions, advancedPanel],
  props: {
    /** Opens a panel or a menu of the slots instead of the list. */
    advanced: { type: [Boolean, Object] as PropType<boolean | AdvancedSettings>, default: false },
    searchIconActive: Boolean,
    /** In place of the icon that `search` or `filter` brings; "custom" for what the slot "icon" draws */
    customIcon: String as PropType<PrefixIcon>,
    /** Leaves out the arrow that opens the list; by default with `search` or `filter`. */
    hideTrigger: { type: Boolean, default: undefined },
  },
  emits: eventNames('click-icon', 'click-advanced-icon'),
  computed: {
    isTriggerHidden(): boolean {
      return this.hideTrigger ?? Boolean(this.search || this.filter)
    },
    advancedType(): 'panel' | 'menu' {
      return (typeof this.advanced === 'object' && this.advanced.type) || 'panel'
    },
    advancedIcon(): 'left' | 'right' | 'none' {
      if (!this.advanced) return 'none'
      return (typeof this.advanced === 'object' && this.advanced.icon) || 'left'
    },
    prefixIcon(): PrefixIcon {
      return this.customIcon ?? (this.search ? 'search' : this.filter ? 'filter' : 'none')
    },
    hasPrefix(): boolean {
      return this.prefixIcon !== 'none' || hasSlot(this, 'icon')
    },
    searchIconCls(): readonly ClassValue[] {
      return [
        {
          normal: this.prefixIcon === 'search',
          advanced: this.advancedIcon === 'left',
          'show-advanced-panel': this.showAdvanced,
          active: this.searchIconActive,
        },
      ]
    },
    /** Properties of the icon; none where the slot draws it. */
    searchIconBinding(): Readonly<Record<string, unknown>> | undefined {
      const { prefixIcon } = this
      if (prefixIcon === 'none' || prefixIcon === 'custom') return undefined
      const kind = this.advancedIcon === 'left' ? 'advanced-' : ''
      return { name: `select-${kind}${prefixIcon}`, svgIconSet: 'set01' }
    },
    clearIconCls(): readonly ClassValue[] {
      return [
        'v-select2-clear-icon',
        {
          'hide-trigger': this.isTriggerHidden,
          'has-right-advanced-icon': this.advancedIcon === 'right',
        },
      ]
    },
  },
  methods: {
    onClickIcon(): void {
      $emit(this, 'click-icon')
      // Also where another icon, on the right, does the same.
      if (this.advanced) this.toggleAdvancedPanel()
    },
    onClickAdvancedIcon(): void {
      $emit(this, 'click-advanced-icon')
      this.toggleAdvancedPanel()
    },
  },
})
