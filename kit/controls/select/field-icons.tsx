/*
 * Builds the nodes that stand before and after a select's field. There is no render function here:
 * `renderPrefix` and `renderSuffix` return the nodes, and `renderSuffix` joins the clear icon, the
 * advanced icon, the trigger and the slot in that order. Pressing the clear or the advanced icon
 * changes no value; it is reported as `clear` or `click-advanced-icon`. The clear icon also
 * depends on the `focused` state.
 */
import { defineComponent, type PropType, type VNodeChild } from 'vue'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { registerIcon } from '#kit/core/icon/icon-manager.ts'
import { vIconClear, vIconTriangleDown } from '#kit/core/icon/icon-registry.ts'
import { iconify } from '#kit/core/icon/iconify.ts'
import type { ClassValue } from '#kit/core/popup/target-content.tsx'
import { stringKey } from '#kit/core/text/string-key.ts'
import { iconAsButton } from '../icon-as-button.ts'
import '../search-icons.ts'

registerIcon('select-dropdown', vIconTriangleDown)
registerIcon('select-clear', vIconClear)

/** The icons on both sides of a select's field: they clear it, and open its list or its advanced panel. */
export const fieldIcons = defineComponent({
  mixins: [iconify, stringKey],
  props: {
    allowClear: Boolean,
    clearIconCls: { type: Array as PropType<readonly ClassValue[]>, default: () => [] },
    hasRightAdvIcon: Boolean,
    searchIconCls: { type: Array as PropType<readonly ClassValue[]>, default: () => [] },
    disabled: Boolean,
    hideTrigger: Boolean,
    hasPrefix: Boolean,
    hasSuffix: Boolean,
  },
  emits: eventNames('clear', 'click-advanced-icon'),
  // As long as this is false, the clear icon isn't drawn, even with `allowClear`.
  data: () => ({ focused: false }),
  computed: {
    showsClearIcon(): boolean {
      return this.allowClear && this.focused
    },
    showsTrigger(): boolean {
      return !this.hideTrigger
    },
  },
  methods: {
    /** Does nothing here: the field has a method of its own in its place. */
    focus(): void {},
    // Preventing the default of the mousedown keeps the browser from moving the focus after
    // `focus()` has put it in the field. Without that the field could lose it again, and the clear
    // icon hangs on `focused`.
    clear(event: Event): void {
      $emit(this, 'clear')
      this.focus()
      event.preventDefault()
    },
    renderClearIcon(): VNodeChild {
      if (!this.showsClearIcon) return undefined
      const press = (event: MouseEvent) => {
        event.stopPropagation()
        this.clear(event)
      }
      const icon = {
        name: 'select-clear',
        svgIconSet: 'set25',
        class: this.clearIconCls,
        type: this.iconType,
        role: 'button',
        ariaLabel: this._i18n('common', 'clean'),
        onMousedown: press,
        // The press has already cleared on mousedown. The click that follows it is only kept from
        // the elements around, which would otherwise take it for a click on themselves.
        onClick: (event: MouseEvent) => event.stopPropagation(),
      }
      return <Icon {...icon} />
    },
    renderAdvancedIcon(): VNodeChild {
      const press = (event: MouseEvent) => {
        // The field around would open its list.
        event.stopPropagation()
        $emit(this, 'click-advanced-icon')
      }
      const { disabled } = this
      // The button's attributes are spread last, so they win over those above where both set the
      // same one.
      const icon = {
        name: 'select-adjust',
        svgIconSet: 'set13',
        class: this.searchIconCls,
        type: this.iconType,
        disabled,
        ...iconAsButton(this._i18n('uicommon', 'advanced_search'), press, { disabled }),
      }
      return <Icon {...icon} />
    },
    renderTrigger(): VNodeChild {
      if (!this.showsTrigger) return undefined
      return (
        <Icon
          name="select-dropdown"
          svgIconSet="set12"
          class="v-select2-dropdown-icon"
          type={this.iconType}
        />
      )
    },
    renderSuffixSlot(): VNodeChild {
      return this.$slots.suffix?.()
    },
    renderPrefix(): VNodeChild {
      if (!this.hasPrefix) return undefined
      return <span class="prefix-wrapper prefix-wrapper--has-icon">{this.$slots.prefix?.()}</span>
    },
    renderSuffix(): VNodeChild {
      const { showsClearIcon, showsTrigger, hasRightAdvIcon, hasSuffix } = this
      // The class marks a suffix that has something in it but no trigger. With `hasSuffix` and
      // `hideTrigger` it is set; with `hasSuffix` and a trigger the wrapper is drawn without it;
      // with neither content nor trigger there is no wrapper at all.
      const hasMore = showsClearIcon || hasRightAdvIcon || hasSuffix
      if (!hasMore && !showsTrigger) return undefined
      return (
        <span class={['suffix-wrapper', { 'suffix-wrapper--has-icon': !showsTrigger && hasMore }]}>
          {this.renderClearIcon()}
          {hasRightAdvIcon && this.renderAdvancedIcon()}
          {this.renderTrigger()}
          {this.renderSuffixSlot()}
        </span>
      )
    },
  },
})
