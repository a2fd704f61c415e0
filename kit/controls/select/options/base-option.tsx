import { noop } from 'es-toolkit'
import { defineComponent, type PropType, type VNodeChild, withDirectives } from 'vue'
import { orliId, orliIdMixin } from '#kit/core/directives/orli-id.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { hasPointerMoved } from '#kit/core/menu/pointer-moves.ts'
import { Portal } from '#kit/core/popup/portal.tsx'
import type { ClassValue } from '#kit/core/popup/target-content.tsx'
import { tooltip } from '#kit/core/tooltip/tooltip.ts'
import type { TooltipValue } from '#kit/core/tooltip/tooltip-options.ts'
import type { OptionValue, SelectOption } from '../select-option.ts'
import '#kit/core/theme.css'
import './options.css'

/** For rows with a tick or a box. No browser acts on this attribute; apps can tell such rows by it. */
export const markedRow = { unselectable: 'unselectable' }

const callback = { type: Function as PropType<() => void>, default: noop }

/** A row of a select's list. The list is told of the pointer by the callbacks that it has passed. */
export const SelectBaseOption = defineComponent({
  name: 'SelectBaseOption',
  mixins: [orliIdMixin],
  props: {
    id: String,
    option: { type: Object as PropType<SelectOption>, default: () => ({}) },
    display: String,
    value: { type: [Number, String, Boolean] as PropType<OptionValue>, default: undefined },
    selectable: { type: Boolean, default: true },
    disabled: Boolean,
    /** The pointer or the keyboard is on the row. */
    activated: Boolean,
    customClass: [Array, Object, String] as PropType<ClassValue>,
    /** The option is chosen. */
    isSelected: { type: Boolean, default: undefined },
    tooltip: { type: [Boolean, Object] as PropType<TooltipValue | true>, default: false },
    /** Called by a click on the row */
    active: callback,
    hover: callback,
    hoverOut: callback,
    /** Called instead of `active` by rows with a box */
    toggle: callback,
  },
  emits: eventNames('click', 'active', 'hover', 'mouseenter', 'hover-out', 'mouseleave'),
  computed: {
    /** What tells this kind of row from the others. */
    kindClass(): ClassValue {
      return { 'has-icon': Boolean(this.option.icon) }
    },
    isHighlighted(): boolean {
      return this.activated
    },
    rowClass(): ClassValue {
      return [
        'v-select2-dropdown-menu-item',
        this.kindClass,
        this.customClass,
        {
          unselectable: !this.selectable,
          disabled: this.disabled,
          activated: this.isHighlighted,
          'is-selected': this.isSelected,
        },
      ]
    },
    rowTooltip(): TooltipValue {
      if (typeof this.tooltip !== 'object') return false
      const { overflowOnly } = this.tooltip
      const text = () => this.$refs.text as HTMLElement
      return { ...this.tooltip, overflowOnly: overflowOnly === true ? text : overflowOnly }
    },
    portalName(): string | undefined {
      const tip = this.tooltip
      return typeof tip === 'object' && tip.usePortal ? tip.portalName : undefined
    },
  },
  methods: {
    onClick(event: MouseEvent): void {
      this.active()
      $emit(this, 'active', event)
      $emit(this, 'click', event)
    },
    onHover(event: MouseEvent): void {
      if (hasPointerMoved(event)) this.hover()
      $emit(this, 'hover', event)
      $emit(this, 'mouseenter', event)
    },
    /** A row that has scrolled under the resting pointer becomes active when the pointer moves. */
    onMove(): void {
      if (!this.activated) this.hover()
    },
    onHoverOut(event: MouseEvent): void {
      this.hoverOut()
      $emit(this, 'hover-out', event)
      $emit(this, 'mouseleave', event)
    },

    renderOptionIcon(): VNodeChild {
      const { icon } = this.option
      if (!icon) return undefined
      return <Icon class="item-icon" {...(typeof icon === 'string' ? { name: icon } : icon)} />
    },
    renderText(): VNodeChild {
      return (
        <span ref="text" class="option-text">
          {this.display}
        </span>
      )
    },
    renderSuffix(): VNodeChild {
      const suffix = this.$slots.suffix?.({ option: this.option })
      return suffix && <div class="item-suffix">{suffix}</div>
    },
    renderContent(): VNodeChild {
      const { desc } = this.option
      return [
        this.renderOptionIcon(),
        this.renderText(),
        desc && <span class="item-desc">{desc}</span>,
        this.renderSuffix(),
      ]
    },
    renderTooltipPortal(): VNodeChild {
      if (!this.portalName) return undefined
      const content = () => this.$slots['tooltip-portal']?.({ option: this.option })
      return <Portal to={this.portalName}>{{ default: content }}</Portal>
    },
    /** The slot, or what this kind of row shows. */
    renderInner(): VNodeChild {
      return this.$slots['inner-option']?.({ option: this.option }) ?? this.renderContent()
    },
    renderRow(attributes: Readonly<Record<string, unknown>> = {}) {
      const root = {
        id: this.id,
        class: this.rowClass,
        role: 'option',
        // For screen readers, the row that the keys have reached is "selected", the chosen one "checked".
        'aria-selected': this.activated,
        'aria-checked': this.isSelected || undefined,
        'aria-disabled': this.disabled || undefined,
        onClick: this.onClick,
        onMouseenter: this.onHover,
        onMousemove: this.onMove,
        onMouseleave: this.onHoverOut,
        ...attributes,
      }
      return withDirectives(
        <li {...root}>
          {this.renderTooltipPortal()}
          {this.renderInner()}
        </li>,
        [
          [orliId, `${this.orliId}-option-${this.value}`],
          [tooltip, this.rowTooltip],
        ],
      )
    },
  },
  render() {
    return this.renderRow()
  },
})
