import { defineComponent } from 'vue'
import {
  vDatePicker as DatePicker,
  vDatePickerMenu as DatePickerMenu,
  vDateSelect as DateSelect,
  vScheduleField as ScheduleField,
  vScheduleTable as ScheduleTable,
  vTimeline as Timeline,
} from '../../index.ts'
import { specimen } from './specimen.tsx'

const day = (month: number, date: number, hour = 0) => new Date(2024, month - 1, date, hour)

const speeds = [
  { label: 'Full speed', color: 'green' },
  { label: 'Limited', color: 'orange' },
  { label: 'Off', clear: true },
]

const points = [day(3, 1, 9), day(3, 1, 17), day(2, 12, 8), day(1, 30, 12)].map(date => ({
  value: date.getTime(),
  date: date.getTime(),
}))

const periods = (range: readonly (Date | undefined)[]) => [
  { label: 'Any time', value: 'any' },
  { label: 'This year', value: 'year' },
  {
    label: 'Between',
    value: 'range',
    placeholder: 'Pick two days',
    datePicker: { modelValue: range },
  },
]

const initial = {
  date: day(3, 7),
  time: day(3, 7, 15),
  range: [day(3, 5), day(3, 14)],
  days: [1, 3],
  week: '0'.repeat(33) + '1'.repeat(8) + '0'.repeat(127),
  point: points[0]!.value,
  period: 'any',
  periods: periods([undefined, undefined]),
}

export const DatesSection = defineComponent({
  name: 'DatesSection',
  data: () => ({ ...initial }),
  methods: {
    bind<Key extends keyof typeof initial>(key: Key) {
      return {
        modelValue: this[key] as (typeof initial)[Key],
        'onUpdate:modelValue': (value: unknown) => Object.assign(this, { [key]: value }),
      }
    },
  },
  render() {
    return [
      specimen('Fields', [
        <DatePicker {...this.bind('date')} editable allowBlank />,
        <DatePicker {...this.bind('time')} showTime timeOptional={false} dateFormat="d.m.Y" />,
        <DatePicker modelValue={initial.date} disabled />,
        <DateSelect
          {...this.bind('period')}
          options={this.periods}
          onDatePickerValueChange={(_period: string, range: readonly Date[]) => {
            this.periods = periods(range)
          }}
        />,
        <ScheduleField {...this.bind('days')} />,
      ]),
      specimen('Calendars', [
        <DatePickerMenu {...this.bind('date')} startWeekDay={1} dateDots={[day(3, 20)]} />,
        <DatePickerMenu {...this.bind('range')} showWeekNumber allowBlank />,
        <div class="scroll-box">
          <Timeline {...this.bind('point')} timePoints={points} order="DESC" />
        </div>,
      ]),
      specimen('A week to paint', <ScheduleTable {...this.bind('week')} options={speeds} />),
    ]
  },
})
