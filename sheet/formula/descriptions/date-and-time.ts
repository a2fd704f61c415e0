// The notation is explained in read-descriptions.ts.
export const dateAndTime = `
date: The date, or a text that reads as one.
serial_number: The date and time, as a number or a text that reads as one.
start_date: The first date.
end_date: The last date.
holidays: Further days on which nobody works.
weekend: Which days are the weekend: a number (1 for Saturday and Sunday, 2 to 7 for the next pairs, 11 to 17 for Sunday to Saturday alone), or seven digits from Monday on, 1 for each day off.

DATE(year, month, day): Makes a date of its parts.
  year: The year, in full.
  month: The month. 13 is January of the year after.
  day: The day of the month. 0 is the last day of the month before.
  = DATE(2024,2,29) → 2024-02-29
  = DATE(2024,13,1) → 2025-01-01
DATEDIF(start_date, end_date, unit): Counts the whole years, months or days from one date to a later one.
  unit: What to count.
  ! The unit is one of these:
  - "Y": whole years
  - "M": whole months
  - "D": days
  - "MD": days, as if both dates were in the same month
  - "YM": whole months, as if both dates were in the same year
  - "YD": days, as if both dates were in the same year
  = DATEDIF(DATE(2020,1,15),DATE(2021,3,10),"M") → 13
  = DATEDIF(DATE(2020,1,15),DATE(2021,3,10),"Y") → 1
DATEVALUE(date_text): Makes a date of a text.
  date_text: A date as somebody would type it.
  = DATEVALUE("2024-02-29") → 45351
DAY(serial_number): The day of the month of a date, from 1 to 31.
  = DAY(DATE(2024,2,29)) → 29
DAYS360(start_date, end_date, [method]): Counts the days between two dates in a year of twelve months with 30 days each, as some accounts do.
  method: TRUE counts the last days of months as in Europe, FALSE or nothing as in the United States.
  = DAYS360(DATE(2024,1,1),DATE(2024,12,31)) → 360
EDATE(start_date, months): The same day of the month some months later.
  months: How many months later; below 0 for earlier ones.
  = EDATE(DATE(2024,1,31),1) → 2024-02-29
EOMONTH(start_date, months): The last day of the month that comes some months later.
  months: How many months later; 0 for the month of the date itself.
  = EOMONTH(DATE(2024,2,3),0) → 2024-02-29
HOUR(serial_number): The hour of a time, from 0 to 23.
  = HOUR(TIME(18,30,0)) → 18
MINUTE(serial_number): The minute of a time, from 0 to 59.
  = MINUTE(TIME(18,30,0)) → 30
MONTH(serial_number): The month of a date, from 1 to 12.
  = MONTH(DATE(2024,2,29)) → 2
NETWORKDAYS(start_date, end_date, [holidays]): Counts the working days from one date to another, both included. Saturdays and Sundays are free.
  = NETWORKDAYS(DATE(2024,1,1),DATE(2024,1,31)) → 23
  = NETWORKDAYS(DATE(2024,1,1),DATE(2024,1,31),DATE(2024,1,1)) → 22
NETWORKDAYS.INTL(start_date, end_date, [weekend], [holidays]): Counts the working days from one date to another, both included, with a weekend of your choice.
  = NETWORKDAYS.INTL(DATE(2024,1,1),DATE(2024,1,31),11) → 27
NOW(): The current date and time. It changes whenever the sheet is calculated.
  = NOW() | The moment at which the sheet was calculated.
SECOND(serial_number): The second of a time, from 0 to 59.
  = SECOND(TIME(18,30,15)) → 15
TIME(hour, minute, second): Makes a time of its parts, as a part of a day.
  hour: The hour.
  minute: The minute. 90 is an hour and a half.
  second: The second.
  = TIME(12,0,0) → 0.5
TIMEVALUE(time_text): Makes a time of a text, as a part of a day.
  time_text: A time as somebody would type it.
  = TIMEVALUE("18:00") → 0.75
TODAY(): The current date. It changes from day to day.
  = TODAY() | The day on which the sheet was calculated.
WEEKDAY(serial_number, [return_type]): The day of the week of a date, as a number.
  return_type: On which day the week begins: 1 or nothing counts from Sunday as 1, 2 from Monday as 1, 3 from Monday as 0, and 11 to 17 from Monday to Sunday as 1.
  = WEEKDAY(DATE(2024,2,29)) → 5
  = WEEKDAY(DATE(2024,2,29),2) → 4
WEEKNUM(serial_number, [return_type]): The number of the week in which a date lies. The week of 1 January is the first.
  return_type: On which day the week begins: 1 or nothing for Sunday, 2 for Monday, 11 to 17 for Monday to Sunday; 21 counts weeks as ISOWEEKNUM does.
  = WEEKNUM(DATE(2024,2,29)) → 9
WORKDAY(start_date, days, [holidays]): The working day that comes some working days after a date. Saturdays and Sundays are free.
  days: How many working days later; below 0 for earlier ones.
  = WORKDAY(DATE(2024,3,1),1) → 2024-03-04
WORKDAY.INTL(start_date, days, [weekend], [holidays]): The working day that comes some working days after a date, with a weekend of your choice.
  days: How many working days later; below 0 for earlier ones.
  = TEXT(WORKDAY.INTL(DATE(2024,3,1),1,11),"yyyy-mm-dd") → 2024-03-02
YEAR(serial_number): The year of a date.
  = YEAR(DATE(2024,2,29)) → 2024
YEARFRAC(start_date, end_date, [basis]): The time between two dates, in years.
  basis: How days are counted: 0 or nothing for months of 30 days in years of 360, 1 for the calendar, 2 for years of 360 days, 3 for years of 365 days, 4 for months of 30 days as in Europe.
  = YEARFRAC(DATE(2024,1,1),DATE(2024,7,1)) → 0.5
`
