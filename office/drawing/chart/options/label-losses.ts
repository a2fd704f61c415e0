import type { LabelPlace, SeriesOptions } from './library-options.ts'

/** Inside a bar that hangs down, its start is where others end. */
const turnedPlaces: ReadonlyMap<unknown, LabelPlace> = new Map([
  ['insideTop', 'insideBottom'],
  ['insideBottom', 'insideTop'],
  ['insideLeft', 'insideRight'],
  ['insideRight', 'insideLeft'],
])

/** Bars that hang down have their labels below them. */
export function labelLosses({ label, data }: SeriesOptions): SeriesOptions {
  const isLoss = (value: unknown) => Number(value) < 0
  const values = data as readonly unknown[]
  if (!label || !values.some(isLoss)) return {}
  const turned = turnedPlaces.get(label.position)
  if (turned) {
    const place = { position: turned }
    return { data: values.map(value => (isLoss(value) ? { value, label: place } : value)) }
  }
  const isBeyond = label.position === 'top' || label.position === 'right'
  return isBeyond ? { label: { ...label, position: 'outside' } } : {}
}
