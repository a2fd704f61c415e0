/*
 * Lets a person choose weekdays from a multiple select, with extra entries on top that set a whole
 * group of days at once. The value stays with the parent: both ways of choosing, and the closing
 * of the list, end in emitDays, and the new days come back through modelValue. The text shown is
 * worked out from that value, so a group chosen day by day is named like one chosen by its entry.
 */
import { defineComponent, type PropType } from 'vue'
import { partId } from '#kit/core/directives/orli-id.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { formComponentMixin } from '#kit/core/field/form-component-mixin.ts'
import { registerIcon } from '#kit/core/icon/icon-manager.ts'
import { vIconCalendar } from '#kit/core/icon/icon-registry.ts'
import { stringKey } from '#kit/core/text/string-key.ts'
import { MultipleSelect } from '../../select/multiple/multiple-select.tsx'
import { SelectBaseOption } from '../../select/options/base-option.tsx'
import { SelectDividerOption } from '../../select/options/quiet-options.tsx'
import { weekdayKeys } from '../weekday-keys.ts'

registerIcon('schedule', vIconCalendar)

/**
 * Also the default of emptyValue and the "daily" group, so it is copied before it is emitted: a
 * parent that changed its array would otherwise change all of these. Groups have to be in
 * ascending order, because displayText compares them as joined text.
 */
const everyDay = [0, 1, 2, 3, 4, 5, 6]

/** Weekdays that one click chooses together */
const actions = { daily: everyDay, weekend: [0, 6], weekdays: [1, 2, 3, 4, 5] }
type Action = keyof typeof actions

/** The weekdays on which something happens; 0 is Sunday. */
export const ScheduleField = defineComponent({
  name: 'ScheduleField',
  mixins: [stringKey, formComponentMixin],
  props: {
    modelValue: { type: Array as PropType<readonly number[] | null>, default: () => [] },
    /** What no choice becomes when the list closes: these days, or every day (true); false keeps it. */
    emptyValue: {
      type: [Boolean, Array] as PropType<boolean | readonly number[]>,
      default: () => everyDay,
    },
    disabled: Boolean,
  },
  emits: eventNames('update:model-value'),
  data: () => ({ activated: undefined as Action | undefined }),
  computed: {
    days(): readonly { label: string; value: number; abbre_label: string }[] {
      // The place in weekdayKeys is the day's number, which lets displayText look a day up by
      // index.
      return weekdayKeys.map((key, value) => ({
        value,
        label: this._i18n('uicommon', `schedule_${key}`),
        abbre_label: this._i18n('uicommon', `schedule_abbre_${key}`),
      }))
    },
    chosenDays(): readonly number[] {
      return this.modelValue ?? []
    },
    displayText(): string {
      // Doubles and order don't matter for finding a group: [6, 0, 6] becomes "0,6" and is the
      // weekend. A choice such as [3, 1] becomes "1,3", matches none, and its short names are
      // joined in the order of the value.
      const chosen = [...new Set(this.chosenDays)].sort((a, b) => a - b).join()
      const names = Object.keys(actions) as Action[]
      const action = names.find(name => actions[name].join() === chosen)
      if (action) return this._i18n('uicommon', `schedule_${action}`)
      const texts = this.chosenDays.map(day => this.days[day]?.abbre_label ?? '')
      return texts.join(this._i18n('common', 'comma'))
    },
  },
  methods: {
    emitDays(days: readonly number[]): void {
      $emit(this, 'update:model-value', days)
    },
    handleClose(): void {
      // Any chosen day, or an emptyValue of false, leaves the value alone. An empty array as
      // emptyValue still emits, with no days.
      if (this.emptyValue === false || this.chosenDays.length > 0) return
      this.emitDays(this.emptyValue === true ? [...everyDay] : [...this.emptyValue])
    },
    renderActions() {
      const names = Object.keys(actions) as Action[]
      return [
        ...names.map(name => (
          <SelectBaseOption
            key={name}
            customClass="schedule-base-option"
            option={{ icon: { name: 'schedule', sprite: true } }}
            display={this._i18n('uicommon', `schedule_${name}`)}
            value={name}
            activated={this.activated === name}
            onClick={() => this.emitDays([...actions[name]])}
            onHover={() => {
              // Tracked here because these entries are no options of the select; the one under the
              // pointer is drawn as activated.
              this.activated = name
            }}
            onHoverOut={() => {
              this.activated = undefined
            }}
          />
        )),
        <SelectDividerOption />,
      ]
    },
  },
  render() {
    const select = {
      class: 'schedule-field',
      orliId: partId(this),
      activeFormItem: false,
      displayMode: 'text' as const,
      displayText: this.displayText,
      options: this.days,
      maxHeight: 'none',
      disabled: this.disabled,
      modelValue: this.chosenDays,
      'onUpdate:modelValue': (days: readonly number[]) =>
        this.emitDays([...days].sort((a, b) => a - b)),
      onCloseDropdown: this.handleClose,
    }
    return <MultipleSelect {...select}>{{ 'top-actions': this.renderActions }}</MultipleSelect>
  },
})
