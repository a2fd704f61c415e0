/*
 * Shows an hour and a minute select, and in 12-hour mode a third one for AM and PM, for a time
 * that the owner holds as an hour from 0 to 23 and minutes. It keeps no time of its own: a choice
 * is turned back into that pair and emitted as `choose`, and the owner's new props then change
 * what the selects show. With `timeOptional`, a checkbox emits `check`, and the selects are
 * disabled until `timeChecked` is set.
 */
import { defineComponent } from 'vue'
import { partId } from '#kit/core/directives/orli-id.ts'
import { hasPopupContainer } from '#kit/core/popup/popup-container.ts'
import { stringKey } from '#kit/core/text/string-key.ts'
import { Checkbox } from '../choice/checkbox.tsx'
import { SingleSelect } from '../select/single-select.tsx'

const numbered = (count: number, text: (value: number) => string) =>
  Array.from({ length: count }, (_, value) => ({ value, label: text(value) }))

/**
 * The labels have no leading zero. The 12-hour list takes entries 1 to 12 from here, so its last
 * one reads "12" but has the value 0.
 */
const hours24 = numbered(24, String)
/** From 1 to 12, which stands for 0 */
const hours12 = hours24.slice(1, 13).map(({ value, label }) => ({ value: value % 12, label }))
const minutes = numbered(60, minute => String(minute).padStart(2, '0'))
const dayPeriods = [
  { value: 'am', label: 'AM' },
  { value: 'pm', label: 'PM' },
]

/** The browser's terms for what each select chooses */
const fieldsOfSelects = { hour: 'hour', minute: 'minute', ampm: 'dayPeriod' } as const

/** In the browser's language: the kit has no texts for them. */
function nameOf(select: keyof typeof fieldsOfSelects): string | undefined {
  // The empty list of locales makes Intl use the default locale of the browser.
  return new Intl.DisplayNames([], { type: 'dateTimeField' }).of(fieldsOfSelects[select])
}

/** The time of day under a calendar */
export const TimeSelects = defineComponent({
  name: 'DatePickerTimeSelects',
  mixins: [stringKey, hasPopupContainer],
  props: {
    /** from 0 to 23 */
    hours: { type: Number, required: true },
    minutes: { type: Number, required: true },
    enableHour24: Boolean,
    timeOptional: Boolean,
    timeChecked: Boolean,
    addTimeText: String,
    orliId: String,
  },
  emits: {
    // These validators accept everything; their parameters only give the events their types.
    choose: (_hours: number, _minutes: number) => true,
    check: (_checked: boolean) => true,
  },
  methods: {
    getExtraElements(): readonly unknown[] {
      // The refs are set by `renderSelect` under the select's name. In 24-hour mode there is no
      // `ampm` select, so that entry is empty.
      const { hour, minute, ampm } = this.$refs
      return [hour, minute, ampm]
    },
    chooseHour(hour: number): void {
      // In 12-hour mode the select gives 0 to 11, and the half of the day is kept from the current
      // hour: at 15, choosing 4 gives 16, and choosing "12", which is 0, gives 12.
      const isAfternoon = !this.enableHour24 && this.hours >= 12
      this.$emit('choose', isAfternoon ? hour + 12 : hour, this.minutes)
    },
    renderSelect<Value extends number | string>(
      name: keyof typeof fieldsOfSelects,
      value: Value,
      choose: (value: Value) => void,
    ) {
      const options = {
        hour: this.enableHour24 ? hours24 : hours12,
        minute: minutes,
        ampm: dayPeriods,
      }[name]
      const isTyped = name !== 'ampm'
      const select = {
        name,
        'aria-label': nameOf(name),
        class: { 'enable-24hr': isTyped && this.enableHour24 },
        width: 64,
        options,
        editable: isTyped,
        forceSelection: isTyped,
        activeFormItem: false,
        customDropdownCls: 'v-dt-inner-select-menu',
        useAdaptiveContainer: this.useAdaptiveContainer,
        disabled: this.timeOptional && !this.timeChecked,
        orliId: partId(this, `${name === 'minute' ? 'min' : name}-select`),
        modelValue: value,
        'onUpdate:modelValue': (next: Value | null | undefined) => {
          // Passes on real changes only: a cleared select or the value already shown emits
          // nothing, so the owner's time stays complete.
          if (next !== value && next !== null && next !== undefined) choose(next)
        },
      }
      return <SingleSelect ref={name} {...select} />
    },
  },
  render() {
    // The hour is split for 12-hour mode and put together again on a choice of AM or PM: 15 shows
    // as 3 PM, and AM turns it into 3. Midnight, 0, shows as 12 AM, and PM turns it into 12.
    const { hours, enableHour24, timeOptional, timeChecked } = this
    const label = this.addTimeText ?? this._i18n('uicommon', 'add_time')
    const check = { 'onUpdate:modelValue': (checked: boolean) => this.$emit('check', checked) }
    return (
      <div class="v-dt-time-wrapper">
        {timeOptional && (
          <Checkbox
            activeFormItem={false}
            modelValue={timeChecked}
            orliId={partId(this, 'time-checkbox')}
            {...check}
          >
            {{ default: () => label }}
          </Checkbox>
        )}
        <div class="v-dt-select-wrapper">
          {this.renderSelect('hour', enableHour24 ? hours : hours % 12, this.chooseHour)}
          <span class="separator">:</span>
          {this.renderSelect('minute', this.minutes, (minute: number) =>
            this.$emit('choose', hours, minute),
          )}
          {!enableHour24 && [
            <span class="separator empty" />,
            this.renderSelect('ampm', hours < 12 ? 'am' : 'pm', (period: string) =>
              this.$emit('choose', (hours % 12) + (period === 'pm' ? 12 : 0), this.minutes),
            ),
          ]}
        </div>
      </div>
    )
  },
})
