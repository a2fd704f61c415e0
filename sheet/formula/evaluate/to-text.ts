import { toEffective } from '#common/number-format/effective-number.ts'

/** Numbers have 15 significant digits and no separators; what is no value gives the empty text. */
export function toText(value: unknown): string {
  if (typeof value === 'string') return value
  if (typeof value === 'boolean') return value ? 'TRUE' : 'FALSE'
  return typeof value === 'number' && Number.isFinite(value) ? String(toEffective(value)) : ''
}
