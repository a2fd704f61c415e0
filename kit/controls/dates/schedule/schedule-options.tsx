/*
 * Supplies the state and drawing of the option buttons to a component that mixes it in, as the
 * schedule table does. Choosing a button sets the selected index, which the table reads when it
 * paints, and emits it together with its option. The table in turn writes its measured width into
 * btnWrapperWidth, which keeps the buttons in line with it. An option is known throughout by its
 * index in the full list, hidden ones included.
 */
import { defineComponent, type PropType, withDirectives } from 'vue'
import { orliId, partId } from '#kit/core/directives/orli-id.ts'
import { clickByKey } from '#kit/core/dom/click-by-key.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { registerIcon } from '#kit/core/icon/icon-manager.ts'
import { vIconPen } from '#kit/core/icon/icon-registry.ts'
import { iconify } from '#kit/core/icon/iconify.ts'
import { tooltip } from '#kit/core/tooltip/tooltip.ts'
import { iconAsButton } from '../../icon-as-button.ts'
import { colorOf } from './schedule-day.tsx'
import type { ScheduleOption } from './schedule-option.ts'

registerIcon('schedule-table-pen', vIconPen)

/** The value has one digit for each slot of the week, which is the index of its option. */
const mostOptions = 10

/** The buttons over a schedule, by which the person chooses what to paint with. */
export const scheduleOptions = defineComponent({
  mixins: [iconify],
  props: {
    options: { type: Array as PropType<readonly ScheduleOption[]>, required: true },
    /** What the classes of the table and its buttons begin with. The style sheet only knows the usual prefix. */
    prefix: { type: String, default: 'v-schedule' },
    optionsCountPerRow: { type: Number, default: 3 },
    /** Of each button with its label: px, or a length of style sheets */
    optionsMaxWidth: { type: [String, Number], default: '1fr' },
  },
  emits: eventNames('selected', 'edit-option'),
  data: () => ({
    /** The option that is painted with */
    selected: 0,
    hoverOption: undefined as number | undefined,
    /** As wide as the table below: the buttons reach no further. */
    btnWrapperWidth: '100%',
  }),
  methods: {
    choose(index: number): void {
      // Indexes 0 to 9 fit in one digit. An eleventh option has a button, but choosing it changes
      // nothing and emits nothing, since "10" would take up two slots of the value.
      if (index >= mostOptions) return
      this.selected = index
      $emit(this, 'selected', { index, option: this.options[index] })
    },

    renderEditIcon(option: ScheduleOption, index: number) {
      const { editable } = option
      if (!editable) return undefined
      // True stands for an empty object, so both it and an object without a trigger fall back to
      // showing the pen on hover, with no tooltip.
      const { trigger = 'hover', tooltip: tip = false } = editable === true ? {} : editable
      const isShown = trigger === 'always' || (trigger === 'hover' && this.hoverOption === index)
      if (!isShown) return undefined
      const icon = {
        name: 'schedule-table-pen',
        svgIconSet: 'set13',
        type: this.iconType,
        ...iconAsButton(option.label ?? '', () => $emit(this, 'edit-option', option)),
      }
      return withDirectives(<Icon {...icon} />, [[tooltip, tip]])
    },
    renderOptionButton(option: ScheduleOption, index: number) {
      const name = `${this.prefix}-btn-icon`
      const look = colorOf(option, name)
      const isSelected = index === this.selected
      const button = {
        class: [
          name,
          look.class,
          {
            [`${name}-clear`]: option.clear,
            [`${name}-pressed`]: isSelected,
            [`${name}-disabled`]: option.disabled,
          },
        ],
        role: 'radio',
        tabindex: 0,
        'aria-checked': isSelected,
        'aria-label': option.label,
        // The click goes no further than the button, so handlers on surrounding elements don't get
        // it.
        onClick: (event: MouseEvent) => {
          event.stopPropagation()
          this.choose(index)
        },
        onKeydown: clickByKey,
      }
      return withDirectives(
        <div {...button}>
          {option.clear ? undefined : <div class="btn-icon-inner" style={look.style} />}
        </div>,
        [[orliId, partId(this, `schedule-btn-${index}`)]],
      )
    },
    renderOption(option: ScheduleOption, index: number) {
      // Skipped here and not filtered out beforehand, so later options keep their index: with the
      // second of three hidden, the third still paints 2.
      if (option.hidden) return undefined
      const prefix = `${this.prefix}-btn`
      const label = () =>
        withDirectives(<span class={`${prefix}-text`}>{option.label}</span>, [
          [tooltip, { content: option.label ?? '', overflowOnly: true }],
        ])
      const wrapper = {
        class: prefix,
        // Set on the whole entry, label and pen included, so the pen stays while the pointer moves
        // from the button to it.
        onMouseenter: () => {
          this.hoverOption = index
        },
      }
      return (
        <div key={index} {...wrapper}>
          {this.renderOptionButton(option, index)}
          {(option.labelSlot && this.$slots[option.labelSlot]?.()) || label()}
          {this.renderEditIcon(option, index)}
        </div>
      )
    },
    renderOptions() {
      const { optionsMaxWidth: widest } = this
      // A number becomes pixels and text passes unchanged: 120 with three a row gives "repeat(3,
      // minmax(0, 120px))". The minimum of 0 lets columns get narrower than their labels.
      const most = typeof widest === 'number' ? `${widest}px` : widest
      const wrapper = {
        class: `${this.prefix}-btn-wrapper`,
        role: 'radiogroup',
        style: {
          gridTemplateColumns: `repeat(${this.optionsCountPerRow}, minmax(0, ${most}))`,
          width: this.btnWrapperWidth,
        },
        // Entering another entry already moves the hover, so it needs clearing only when the
        // pointer leaves the whole group.
        onMouseleave: () => {
          this.hoverOption = undefined
        },
      }
      return <div {...wrapper}>{this.options.map(this.renderOption)}</div>
    },
  },
})
