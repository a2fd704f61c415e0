import { secondsPerDay, toOfficeDay } from '#common/days.ts'
import { namedErrors } from '#sheet/syntax/named-errors.ts'
import { readStoredTime } from '../../stored-time.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { plainText } from '../plain-text.ts'
import { findUsualFormat } from './usual-format.ts'

export interface StoredValue {
  /** Undefined also for a formula whose result the file lacks. */
  readonly value: string | number | undefined
  /** as cells of modern files name it */
  readonly type?: string
  /** The number format that shows it where the cell's style has none. */
  readonly usualFormat?: string
}

/** What results that are true or false show in some languages. They are stored as the numbers 1 and 0. */
const truths = new Set(
  'TRUE FALSE WAHR FALSCH VRAI FAUX VERO FALSO VERDADERO VERDADEIRO WAAR ONWAAR PRAWDA FAŁSZ ИСТИНА ЛОЖЬ'.split(
    ' ',
  ),
)
/** In any language. Behind the sign is a letter, as numbers may begin with "#", too. */
const errorName = /^#\p{L}/u

export function readStoredValue(cell: XmlElement): StoredValue {
  const value = readNumber(cell.attributes)
  if (value === undefined) return readText(cell)
  if (cell.attributes['office:value-type'] === 'boolean') return { value, type: 'b' }
  const text = value === 0 || value === 1 ? plainText(cell) : ''
  // Some programs store 0 for every error.
  if (value === 0 && errorName.test(text)) return readError(cell, text)
  const isTruth = truths.has(text) && cell.attributes['table:formula'] !== undefined
  const usualFormat = findUsualFormat(cell.attributes, value)
  return { value, ...(isTruth && { type: 'b' }), ...(usualFormat && { usualFormat }) }
}

/** Undefined where no number is stored. */
function readNumber(attributes: XmlElement['attributes']): number | undefined {
  switch (attributes['office:value-type']) {
    case 'float':
    case 'percentage':
    case 'currency':
      return toNumber(attributes['office:value'])
    case 'date':
      return toDay(attributes['office:date-value'])
    case 'time':
      return toDayShare(attributes['office:time-value'])
    case 'boolean':
      return toTruth(attributes['office:boolean-value'] ?? attributes['office:value'])
    default:
      return undefined
  }
}

/** Which error a name in another language means, only its formula tells: an error without a name is computed again. */
function readError({ attributes }: XmlElement, text: string): StoredValue {
  const isKnown = namedErrors.includes(text) || attributes['table:formula'] === undefined
  return { value: isKnown ? text : '', type: 'e' }
}

function readText(cell: XmlElement): StoredValue {
  const { attributes } = cell
  const shown = plainText(cell)
  const stored = attributes['office:string-value']
  // The shown text may have additions from the cell's format, which the engine makes itself.
  const text = stored && shown.includes(stored) ? stored : shown || stored
  const isError = attributes['calcext:value-type'] === 'error'
  if (text) return { value: text, type: isError && namedErrors.includes(text) ? 'e' : 'str' }
  const formula = attributes['table:formula']
  if (formula === undefined || attributes['office:value-type'] !== 'string') {
    return { value: undefined }
  }
  // Some programs store that there is an error, but not which.
  return { value: '', type: isError || formula.includes('#REF!') ? 'e' : 'str' }
}

function toNumber(text: string | undefined): number | undefined {
  const number = text ? Number(text) : Number.NaN
  return Number.isFinite(number) ? number : undefined
}

function toDay(text = ''): number | undefined {
  const moment = readStoredTime(text)
  return Number.isFinite(moment) ? toOfficeDay(moment) : undefined
}

/** "PT10H30M15S" */
function toDayShare(text = ''): number | undefined {
  const parts = /^(-?)P(?:(\d+)D)?(?:T(?:(\d+)H)?(?:(\d+)M)?(?:(\d+(?:[.,]\d+)?)S)?)?$/.exec(text)
  if (!parts) return undefined
  const [, sign, ...units] = parts
  const [days, hours, minutes, seconds] = units.map(unit => Number(unit?.replace(',', '.') ?? 0))
  const share = days! + (hours! * 3600 + minutes! * 60 + seconds!) / secondsPerDay
  return sign ? -share : share
}

/** "true", or 1 where a script wrote the value as a number */
function toTruth(text: string | undefined): number | undefined {
  return text ? Number(text === 'true' || text === '1') : undefined
}
