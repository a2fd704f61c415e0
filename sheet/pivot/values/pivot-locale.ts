import { days1904, secondsPerDay } from '#common/days.ts'
import { SerialDateParts } from '#common/number-format/serial-date.ts'
import { own } from '#common/own.ts'
import { formatString } from '#kit/core/text/format-string.ts'
import type { LocaleHelper } from '../../model/locale/locale-helper.ts'
import { oncePerLocale } from '../../model/locale/once-per-locale.ts'
import type { DatetimeGroupLevel } from './pivot-kinds.ts'

const defaultTexts = {
  default_column_labels_caption: 'Column Labels',
  default_row_labels_caption: 'Row Labels',
  default_values_field_caption: 'Values',
  default_data_field_name_template: '{1} of {0}',
  grand_total: 'Grand Total',
  grand_total_with_data: 'Total {0}',
  subtotal_template: '{0} Total',
  page_filter_all: '(No selected item)',
  page_filter_multi_item: '(Selected {0} items)',
  default_missing_item_label: '(Blank)',
  default_group_name: 'Group',
  unnamed_group_name: 'Unnamed group',
  datetime_group_item_label_quarter: 'Qtr{0}',
  or: 'or',
  date_group_seconds: 'Seconds',
  date_group_minutes: 'Minutes',
  date_group_hours: 'Hours',
  date_group_days: 'Days',
  date_group_months: 'Months',
  date_group_quarters: 'Quarters',
  date_group_years: 'Years',
  sum: 'Sum',
  avg: 'Average',
  count: 'Count Numbers',
  count_a: 'Count',
  max: 'Max',
  min: 'Min',
  product: 'Product',
  std_dev: 'StdDev',
  std_dev_p: 'StdDevP',
  var: 'Var',
  var_p: 'VarP',
}

export type PivotTextKey = keyof typeof defaultTexts

/** The first day of 1904. As that is a leap year, each of the 366 days that values are grouped by has a date in it. */
const leapYearStart = days1904

const plainNames: Readonly<Record<Exclude<DatetimeGroupLevel, 'days' | 'years'>, string>> = {
  seconds: 'Second',
  minutes: 'Minute',
  hours: 'Hour',
  months: 'Month',
  quarters: 'Quarter',
}

/** Every text that pivot tables write into cells and names. */
export class PivotLocale {
  readonly locale: LocaleHelper | undefined
  readonly texts: Readonly<Record<PivotTextKey, string>>
  /** how the days of a year are shown */
  readonly datePattern: string

  /** `texts` are those that a table has in place of the usual ones. */
  constructor(locale?: LocaleHelper, texts?: Partial<Record<PivotTextKey, string>>) {
    this.locale = locale
    this.texts = { ...defaultTexts, ...locale?.getData().pivot_table, ...texts }
    this.datePattern = this.getDatePattern(locale)
  }

  getText(key: PivotTextKey, ...values: readonly unknown[]): string {
    return formatString(this.texts[key], ...values)
  }

  getNameOfDatetimeGroupLevel(level: DatetimeGroupLevel): string {
    return this.texts[`date_group_${level}`]
  }

  /** An unknown one, which stored tables may name, is called as it is there. */
  getNameOfAggregationFunction(aggregation: string): string {
    const key = aggregation.replace(/[A-Z]/g, letter => `_${letter.toLowerCase()}`)
    return own(this.texts, key) ?? aggregation
  }

  /** Days count from the first of January, from 1 to 366; months and quarters from 1. */
  getDatetimeLevelItem(level: DatetimeGroupLevel, number: number): string {
    const { locale } = this
    if (!locale) return this.getDefaultDatetimeLevelItem(level, number)
    const format = (code: string, days: number) => String(locale.getSSF().render(code, days))
    switch (level) {
      case 'seconds':
        return format(':ss', number / secondsPerDay)
      case 'minutes':
        // Alone, "mm" would be the month.
        return format('hh :mm', number / (24 * 60))
          .split(' ')
          .at(-1)!
      case 'hours':
        return format('hh AM/PM', number / 24)
      case 'days':
        return format(this.datePattern, leapYearStart + number - 1)
      case 'months':
        return locale.getData().months[number - 1]?.[2] ?? ''
      case 'quarters':
        return this.getText('datetime_group_item_label_quarter', number)
      case 'years':
        return String(number)
    }
  }

  getDefaultDatetimeLevelItem(level: DatetimeGroupLevel, number: number): string {
    if (level === 'years') return String(number)
    if (level !== 'days') return `${plainNames[level]} ${number}`
    const { month, day } = new SerialDateParts(leapYearStart + number - 1)
    return `${month}/${day}`
  }

  /** A number format for days of any year. */
  getDatePattern(locale: LocaleHelper | undefined): string {
    const isEastern = locale?.getCode() === 'ja_JP' || locale?.getCode() === 'zh_CN'
    const patterns = locale?.getData().date_patterns ?? []
    const pattern = isEastern ? 'M月D日' : (patterns.find(one => !/y/i.test(one)) ?? 'mm/dd')
    return pattern.replace(/[^md]+/gi, text => `"${text}"`)
  }
}

/** For the texts that a table would show without a workbook */
export const defaultPivotLocale = new PivotLocale()

export const getPivotLocale = oncePerLocale(locale => new PivotLocale(locale))
