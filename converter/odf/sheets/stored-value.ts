import { toOfficeDay } from '#common/days.ts'
import { namedErrors } from '#sheet/syntax/named-errors.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { plainText } from '../plain-text.ts'

export interface StoredValue {
  /** Undefined also for a formula whose result the file lacks. */
  readonly value: string | number | undefined
  /** as cells of modern files name it */
  readonly type?: string
}

type Attributes = Readonly<Record<string, string>>

/** Results of formulas that are true or false are stored like numbers. */
const truths = new Set(
  'TRUE FALSE WAHR FALSCH VRAI FAUX VERO FALSO VERDADERO VERDADEIRO WAAR ONWAAR PRAWDA FAŁSZ ИСТИНА ЛОЖЬ'.split(
    ' ',
  ),
)
/** In any language. Numbers may have the sign before them, too. */
const errorName = /^#\p{L}/u

export function readStoredValue(cell: XmlElement): StoredValue {
  const value = readNumber(cell.attributes)
  if (value === undefined) return readText(cell)
  if (cell.attributes['office:value-type'] === 'boolean') return { value, type: 'b' }
  const text = value === 0 || value === 1 ? plainText(cell) : ''
  // Some programs store 0 for every error.
  if (value === 0 && errorName.test(text)) return readError(cell, text)
  const isTruth = truths.has(text) && cell.attributes['table:formula'] !== undefined
  return { value, ...(isTruth && { type: 'b' }) }
}

/** Undefined where no number is stored. */
function readNumber(attributes: Attributes): number | undefined {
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
      return toTruth(attributes['office:boolean-value'])
    default:
      return undefined
  }
}

/** What error a name in another language means, its formula tells. */
function readError({ attributes }: XmlElement, text: string): StoredValue {
  const isKnown = namedErrors.includes(text) || attributes['table:formula'] === undefined
  return { value: isKnown ? text : '', type: 'e' }
}

function readText(cell: XmlElement): StoredValue {
  const { attributes } = cell
  const text = plainText(cell) || attributes['office:string-value']
  const isError = attributes['calcext:value-type'] === 'error'
  if (text) return { value: text, type: isError && namedErrors.includes(text) ? 'e' : 'str' }
  const formula = attributes['table:formula']
  if (formula === undefined || attributes['office:value-type'] !== 'string') {
    return { value: undefined }
  }
  // Some programs store of an error only that there is one.
  return { value: '', type: isError || formula.includes('#REF!') ? 'e' : 'str' }
}

function toNumber(text: string | undefined): number | undefined {
  const number = text ? Number(text) : Number.NaN
  return Number.isFinite(number) ? number : undefined
}

function toDay(text: string | undefined): number | undefined {
  const time = Date.parse(/T/.test(text ?? '') ? `${text}Z` : (text ?? ''))
  return Number.isFinite(time) ? toOfficeDay(time) : undefined
}

/** "PT10H30M15S" */
function toDayShare(text: string | undefined): number | undefined {
  const parts = /^-?PT(?:(\d+)H)?(?:(\d+)M)?(?:([\d.]+)S)?$/.exec(text ?? '')
  if (!parts) return undefined
  const [, hours, minutes, seconds] = parts
  return (Number(hours ?? 0) * 3600 + Number(minutes ?? 0) * 60 + Number(seconds ?? 0)) / 86_400
}

function toTruth(text: string | undefined): number | undefined {
  return text ? Number(text === 'true') : undefined
}
