/*
 * Checks the dates from the bottom up: first the formats and the day grid as plain functions, then
 * the calendar alone, then the field inside a form. The helpers `showMenu` and `showField` play
 * the owner, keeping the value in a ref and handing each update back as `modelValue`.
 */
import { describe, expect, it, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { nextTick, ref } from 'vue'
import { mount } from '#kit/core/testing/mount.ts'
import { Form } from '#kit/forms/form/form.tsx'
import { FormItem } from '#kit/forms/form/form-item.tsx'
import { i18nPlugin } from '#kit/services/text/text-plugin.ts'
import { DatePicker } from './date-picker.tsx'
import { DatePickerMenu } from './date-picker-menu.tsx'
import { daysAround, rangeClasses } from './day-grid.ts'
import { isValidDateString, parseStringToDate, toDateString, toDateTimeString } from './formats.ts'

/**
 * Months count from 1 here, so `day(3, 7)` is 7 March 2024.
 */
const day = (month: number, date: number, hour = 0, minute = 0) =>
  new Date(2024, month - 1, date, hour, minute)

describe('a date as text', () => {
  it('is written in the letters of the kit', () => {
    expect(toDateTimeString(day(3, 7, 15, 5), 'd.m.Y', 'h:i a')).toBe('07.03.2024 03:05 pm')
  })

  // Letters are replaced only where they stand as a pattern of their own: in "d de m de Y" the
  // lone "d" becomes "07", while the one in "de" stays.
  it.each([
    ['H:i Uhr', '15:05 Uhr'],
    ["H:i 'h'", '15:05 h'],
    ['j. F Y', 'j. F 2024'],
    ['d.m.Y um H:i', '07.03.2024 um 15:05'],
    ['d de m de Y', '07 de 03 de 2024'],
    ['día d', 'día 07'],
    ['Y年m月d日', '2024年03月07日'],
    ['d MMM yyyy', '07 Mar 2024'],
    [`${'a'.repeat(80)}b`, `${'a'.repeat(80)}b`],
  ])('%s keeps what is no letter of a date: %s', (format, text) => {
    expect(toDateString(day(3, 7, 15, 5), format)).toBe(text)
  })

  // Reading is strict: 31 February is refused, `Y` wants four digits, and a text without a time
  // fails as soon as a time format is given.
  it.each([
    ['03/07/2024', 'm/d/Y', '', true],
    ['2024-03-07', 'm/d/Y', '', false],
    ['31/02/2024', 'd/m/Y', '', false],
    ['03/07/24', 'm/d/Y', '', false],
    ['20240307', 'Ymd', '', true],
    ['070324', 'dmY', '', false],
    ['03/07/2024', 'm/d/Y', 'h:i a', false],
    ['03/07/2024 03:05 pm', 'm/d/Y', 'h:i a', true],
  ])('%s in %s %s: %s', (text, dateFormat, timeFormat, isValid) => {
    expect(isValidDateString(text, dateFormat, timeFormat)).toBe(isValid)
  })

  it('is read as the start of its day', () => {
    expect(parseStringToDate('03/07/2024', 'm/d/Y')).toEqual(day(3, 7))
  })
})

// 1 March 2024 is a Friday, weekday 5. From Sunday (0) that is 5 days back, to 25 February; from
// Monday (1) it is 4; from Saturday (6) it is (5 - 6 + 7) % 7 = 6.
it.each([
  [0, day(2, 25)],
  [1, day(2, 26)],
  [6, day(2, 24)],
])('begins March 2024 with the week that begins on weekday %i', (startWeekDay, first) => {
  const days = daysAround(day(3, 15), startWeekDay)
  // The hour of the last day shows that a clock change within the six weeks, if the time zone has
  // one, doesn't shift the days from midnight.
  expect([days[0], days.length, days[41]!.getHours()]).toEqual([first, 42, 0])
})

it('shows the range to the day under the pointer, in either direction', () => {
  // 5 March is the only picked end. Hovering the 12th makes it the start, and hovering the 1st
  // makes it the end.
  const classes = (date: number, hovered: number) =>
    Object.entries(rangeClasses(day(3, date), [day(3, 5), undefined], day(3, hovered)))
      .filter(([, isOn]) => isOn)
      .map(([name]) => name)
  expect(classes(5, 12)).toEqual(['range-start', 'in-range'])
  expect(classes(5, 1)).toEqual(['range-end', 'in-range'])
  expect(classes(13, 12)).toEqual([])
})

function showMenu(start: unknown, props: object = {}) {
  const value = ref(start)
  const asked: unknown[] = []
  const listeners = {
    'onUpdate:modelValue': (next: unknown) => {
      value.value = next
    },
    'onUpdate:isOpen': (isOpen: boolean) => asked.push(isOpen),
  }
  const host = mount(() => (
    <DatePickerMenu {...props} {...listeners} modelValue={value.value as Date} />
  ))
  const pick = async (text: string) => {
    // The grid also shows days of the neighbouring months, so "5" can occur twice; only the shown
    // month counts.
    const days = [...host.querySelectorAll<HTMLElement>('.v-dt-date:not(.other-month)')]
    days.find(element => element.textContent === text)!.click()
    // The new value must reach the menu as a prop before the next pick builds on it.
    await nextTick()
  }
  return { value, asked, pick, host }
}

describe('a calendar', () => {
  it('takes two days in either order, then begins anew without closing', async () => {
    // The range is full at the start, so the 10th begins a new one and the 5th completes it,
    // sorted. Only that second pick asks to close; the 20th begins again and asks for nothing.
    const { value, asked, pick } = showMenu([day(3, 1), day(3, 2)], { closeOnSelect: true })
    await pick('10')
    await pick('5')
    expect(value.value).toEqual([day(3, 5), day(3, 10)])
    expect(asked).toEqual([false])
    await pick('20')
    expect([value.value, asked]).toEqual([[day(3, 20), undefined], [false]])
  })

  it('keeps what it gives within the limits, and days outside them out of reach', async () => {
    // The 4th lies before `minTime` and changes nothing. The 10th would keep the time 15:00, which
    // is past the limit, so the result is cut to 12:00.
    const limits = { minTime: day(3, 5), maxTime: day(3, 10, 12), showTime: true }
    const { value, pick } = showMenu(day(3, 7, 15), limits)
    await pick('4')
    expect(value.value).toEqual(day(3, 7, 15))
    await pick('10')
    expect(value.value).toEqual(day(3, 10, 12))
  })

  it('tells screen readers what each part of the time is', async () => {
    showMenu(day(3, 7, 15), { showTime: true })
    for (const name of ['hour', 'minute', 'AM/PM']) {
      await expect.element(page.getByRole('combobox', { name })).toBeInTheDocument()
    }
  })

  it.each([
    [0, 'SMTWTFS'],
    [1, 'MTWTFSS'],
    [3, 'WTFSSMT'],
  ])('begins with weekday %i also in its heading', async (startWeekDay, letters) => {
    // Holds the menu back until the language is loaded, so that the heading is drawn with its
    // letters.
    const hasTexts = ref(false)
    const host = mount(
      () => hasTexts.value && <DatePickerMenu startWeekDay={startWeekDay} />,
      async app => {
        app.use(i18nPlugin)
        await app.config.globalProperties.$changeLang?.('enu')
        hasTexts.value = true
      },
    )
    const heading = await vi.waitUntil(() => host.querySelector('.v-dt-table-head'))
    expect(heading.textContent).toBe(letters)
  })

  it('is used by key: by days and weeks, and into the next month', async () => {
    const { value, host } = showMenu(day(3, 28))
    host.querySelector<HTMLElement>('.v-dt-table')!.focus()
    // A week down from 28 March is 4 April, and a day to the left is 3 April.
    await userEvent.keyboard('{ArrowDown}{ArrowLeft}{Enter}')
    expect(value.value).toEqual(day(4, 3))
  })

  it('goes to another month at Space and at Enter on its button', async () => {
    const { host } = showMenu(day(3, 28))
    const month = () => host.querySelector('.v-dt-month-picker')!.textContent
    const before = month()
    host.querySelector<HTMLElement>('.v-dt-next-month-btn')!.focus()
    await userEvent.keyboard(' ')
    expect(month()).not.toBe(before)
    host.querySelector<HTMLElement>('.v-dt-prev-month-btn')!.focus()
    await userEvent.keyboard('{Enter}')
    expect(month()).toBe(before)
  })

  it('picks nothing at the release of the key that has opened it', async () => {
    const { value, host } = showMenu(undefined)
    const table = host.querySelector<HTMLElement>('.v-dt-table')!
    table.focus()
    // Only the release is sent. Without a press of Enter on the grid before it, the table ignores
    // it.
    table.dispatchEvent(new KeyboardEvent('keyup', { key: 'Enter', bubbles: true }))
    expect(value.value).toBeUndefined()
  })
})

describe('a date field', () => {
  // The form item is needed because it shows the error that the field reports.
  async function showField(props: object, start?: Date) {
    const value = ref(start)
    const onUpdate = {
      'onUpdate:modelValue': (next?: Date) => {
        value.value = next
      },
    }
    mount(
      () => (
        <Form>
          {{
            default: () => (
              <FormItem prop="date">
                {{
                  default: () => (
                    <DatePicker editable {...props} {...onUpdate} modelValue={value.value} />
                  ),
                }}
              </FormItem>
            ),
          }}
        </Form>
      ),
      app => {
        app.use(i18nPlugin)
      },
    )
    return { value, field: page.getByRole('textbox') }
  }

  it('reads what is typed when it is left, and reports what it can not read', async () => {
    const { value, field } = await showField({}, day(3, 7))
    await userEvent.fill(field, '04/01/2024')
    field.element().blur()
    // `onBlur` emits before its first `await`, so the value can be checked at once.
    expect(value.value).toEqual(day(4, 1))
    // There is no month 13: nothing is emitted, and the earlier date stays.
    await userEvent.fill(field, '13/45/2024')
    field.element().blur()
    expect(value.value).toEqual(day(4, 1))
    // Validation finishes later than the blur, so the error is polled for.
    await expect.poll(() => document.querySelector('.has-error')).not.toBeNull()
  })

  it('leaves the time of a date alone that nobody has touched', async () => {
    // The text in the field has no time, so reading it back would turn 15:05 into midnight.
    const { value, field } = await showField({}, day(3, 7, 15, 5))
    field.element().focus()
    field.element().blur()
    expect(value.value).toEqual(day(3, 7, 15, 5))
  })

  it('opens by key, and gives the focus back', async () => {
    const { field } = await showField({}, day(3, 7))
    field.element().focus()
    await userEvent.keyboard('{ArrowDown}')
    // The focus moves only after the menu is rendered, so the check has to wait for it.
    await expect.element(page.getByRole('grid')).toHaveFocus()
    await userEvent.keyboard('{Escape}')
    await expect.element(field).toHaveFocus()
  })
})
