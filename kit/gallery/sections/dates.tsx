/*
 * Shows date fields, open calendars, a timeline and a week of hours to paint, all set in fixed
 * days of 2024 so that the page looks the same whenever it is opened. The starting values stand in
 * one object that is spread into the component's data. Controls are tied to a data field by its
 * name through twoWay, so two controls given the same name, such as 'date', follow each other.
 */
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
import { twoWay } from './two-way.ts'

/**
 * Takes the month from 1, while Date counts from 0: day(3, 7) is 7 March 2024 at midnight, local
 * time.
 */
const day = (month: number, date: number, hour = 0) => new Date(2024, month - 1, date, hour)

const speeds = [
  { label: 'Full speed', color: 'green' },
  { label: 'Limited', color: 'orange' },
  { label: 'Off', clear: true },
]

/**
 * Both fields hold the same time in milliseconds. The value is what the timeline's choice is
 * compared with, and initial.point takes the first of them.
 */
const points = [day(3, 1, 9), day(3, 1, 17), day(2, 12, 8), day(1, 30, 12)].map(date => ({
  value: date.getTime(),
  date: date.getTime(),
}))

/**
 * Only the last option carries a date picker. The list is built anew for each range, because the
 * picked days live inside that option.
 */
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

/** A digit for each hour of the week, from Sunday on: limited speed on Monday from 9 to 17 */
const hours = Array.from({ length: 7 * 24 }, (_, hour) =>
  hour >= 24 + 9 && hour < 24 + 17 ? 1 : 0,
)

/**
 * The week is a string of 168 digits; those at index 33 to 40 are 1, the eight hours from 9 to 17
 * on Monday. Each digit is the position of an entry in speeds, so 1 means limited.
 */
const initial = {
  date: day(3, 7),
  time: day(3, 7, 15),
  range: [day(3, 5), day(3, 14)],
  days: [1, 3],
  week: hours.join(''),
  point: points[0]!.value,
  period: 'any',
  periods: periods([undefined, undefined]),
}

export const DatesSection = defineComponent({
  name: 'DatesSection',
  // The spread gives the component fields of its own, so replacing one leaves initial as it was;
  // the disabled picker goes on showing initial.date.
  data: () => ({ ...initial }),
  render() {
    return [
      specimen('Fields', [
        <DatePicker {...twoWay(this, 'date')} editable allowBlank />,
        <DatePicker {...twoWay(this, 'time')} showTime timeOptional={false} dateFormat="d.m.Y" />,
        <DatePicker modelValue={initial.date} disabled />,
        <DateSelect
          {...twoWay(this, 'period')}
          options={this.periods}
          onDatePickerValueChange={(_period: string, range: readonly Date[]) => {
            // Without this the option would keep its old range, as the choice of period alone
            // doesn't hold the days.
            this.periods = periods(range)
          }}
        />,
        <ScheduleField {...twoWay(this, 'days')} />,
      ]),
      specimen('Calendars', [
        <DatePickerMenu {...twoWay(this, 'date')} startWeekDay={1} dateDots={[day(3, 20)]} />,
        <DatePickerMenu {...twoWay(this, 'range')} showWeekNumber allowBlank />,
        <div class="scroll-box">
          <Timeline {...twoWay(this, 'point')} timePoints={points} order="DESC" />
        </div>,
      ]),
      specimen('A week to paint', <ScheduleTable {...twoWay(this, 'week')} options={speeds} />),
    ]
  },
})
