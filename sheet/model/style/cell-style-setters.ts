import { own } from '#common/own.ts'
import { isGeneralFormat } from '../../shared/format-code.ts'
import {
  type BorderSides,
  type BorderValue,
  isEmptyBorder,
  sideBits,
  toBorderSides,
} from './border-sides.ts'
import type { CellStyle } from './cell-style.ts'
import type { AlignmentValues, FillValues, FontValues } from './part-records.ts'
import type { StyleManager } from './style-manager.ts'
import type { StyleRecord } from './style-record.ts'

/** What a change of each kind sets; null brings back the default. */
export interface StyleValues {
  Font: Partial<FontValues> | null
  Fill: Partial<FillValues> | null
  Alignment: Partial<AlignmentValues> | null
  /** A format code. */
  Format: string | null
  /** A side that isn't given stays as it is. */
  Border: BorderValue
  QuotePrefix: boolean | null
}

export type StyleType = keyof StyleValues
export type StyleValue = StyleValues[StyleType]

/** The style that cells have from then on, and what changed in it. */
export interface StyleChange {
  readonly newXf: number
  readonly old: unknown
  readonly now: unknown
}

/**
 * Finds or adds the style that `xf` becomes with the value. Where it has that already, the result is undefined or has
 * `xf` itself as `newXf`. Without `replace` the attributes join those that the style has.
 */
export type CellStyleSetter<Value> = (
  styles: StyleManager,
  xf: number,
  value: Value,
  replace?: boolean,
) => StyleChange | undefined

type StyleField = 'fontId' | 'fillId' | 'alignmentId' | 'borderId' | 'nfId' | 'quotePrefix'

const setCellFont: CellStyleSetter<StyleValues['Font']> = (styles, xf, value, replace) => {
  const old = styles.getCellStyle(xf).getFont()
  const font = changePart(old, styles.createFont(), value, replace)
  return font && finishPart(styles, xf, 'fontId', styles.addFont(font), old, value)
}

const setCellFill: CellStyleSetter<StyleValues['Fill']> = (styles, xf, value, replace) => {
  const old = styles.getCellStyle(xf).getFill()
  const fill = changePart(old, styles.createFill(), value, replace)
  return fill && finishPart(styles, xf, 'fillId', styles.addFill(fill), old, value)
}

const setCellAlignment: CellStyleSetter<StyleValues['Alignment']> = (
  styles,
  xf,
  value,
  replace,
) => {
  const old = styles.getCellStyle(xf).getAlignment()
  const alignment = changePart(old, styles.createAlignment(), value, replace)
  return (
    alignment && finishPart(styles, xf, 'alignmentId', styles.addAlignment(alignment), old, value)
  )
}

const setCellFormat: CellStyleSetter<StyleValues['Format']> = (styles, xf, code) => {
  const old = styles.getCellStyle(xf).getNumberFormat().fc
  if (code === old) return undefined
  const id = styles.addNumberFormat(styles.createNumberFormat({ fc: code }))
  return { newXf: setCellStyleField(styles, xf, 'nfId', id), old, now: code }
}

const setCellQuotePrefix: CellStyleSetter<StyleValues['QuotePrefix']> = (styles, xf, value) => {
  const old = styles.getCellStyle(xf).getQuotePrefix()
  if (value === old) return undefined
  // Commands also write it as a number.
  const newXf = setCellStyleField(styles, xf, 'quotePrefix', Number(value) > 0)
  return { newXf, old, now: value }
}

/** Old and new value name only the sides that were given. */
const setCellBorder: CellStyleSetter<StyleValues['Border']> = (styles, xf, value) => {
  const border = styles.getCellStyle(xf).getBorder()
  const old = toBorderSides(border.isDefault() ? null : border.b)
  const given = toBorderSides(value || null)
  if (sideBits.every(([side]) => given[side] === old[side])) return undefined

  const before: BorderSides = {}
  const after: BorderSides = {}
  for (const [side] of sideBits) {
    if (given[side] === undefined) continue
    before[side] = old[side]
    after[side] = given[side]
  }
  const { top = null, right = null, bottom = null, left = null } = { ...old, ...after }
  const sides = { top, right, bottom, left }
  const record = styles.createBorder({
    b: isEmptyBorder(sides) ? null : [top, right, bottom, left],
    d: border.d,
  })
  const id = styles.addBorder(record)
  return { newXf: setCellStyleField(styles, xf, 'borderId', id), old: before, now: after }
}

const setters: { readonly [Type in StyleType]: CellStyleSetter<StyleValues[Type]> } = {
  Font: setCellFont,
  Fill: setCellFill,
  Alignment: setCellAlignment,
  Format: setCellFormat,
  Border: setCellBorder,
  QuotePrefix: setCellQuotePrefix,
}

export function getStyleTypeSetter(type: string): CellStyleSetter<StyleValue> {
  const setter = own(setters as Record<string, unknown>, type)
  if (!setter) throw new Error(`Unknown style type: ${type}`)
  return setter as CellStyleSetter<StyleValue>
}

/** The style with this value in one of its fields. */
function setCellStyleField<Field extends StyleField>(
  styles: StyleManager,
  xf: number,
  field: Field,
  value: CellStyle[Field],
): number {
  const style = styles.getCellStyle(xf)
  if (style[field] === value) return xf
  const changed = style.clone()
  changed[field] = value
  return styles.addCellStyle(changed)
}

function nullIfGeneral(code: string | null | undefined): string | null {
  return isGeneralFormat(code) ? null : code!
}

/** The value as styles have it: for them, the General format is none. */
export function toStoredValue(type: StyleType, value: StyleValue): StyleValue {
  return type === 'Format' ? nullIfGeneral(value as string | null) : value
}

/** A font, fill or alignment with the change. Null brings back the default; undefined if it is that already. */
function changePart<Values extends object, Part extends StyleRecord<Values>>(
  current: Part,
  blank: Part,
  value: Partial<Values> | null,
  replace = false,
): Part | undefined {
  if (value === null) return current.isDefault() ? undefined : blank
  return (replace ? blank : current.clone()).assign(value)
}

function finishPart(
  styles: StyleManager,
  xf: number,
  field: 'fontId' | 'fillId' | 'alignmentId',
  id: number,
  old: { isDefault(): boolean; toJSON(): object },
  value: object | null,
): StyleChange {
  const newXf = setCellStyleField(styles, xf, field, id)
  return { newXf, old: old.isDefault() ? null : old.toJSON(), now: value }
}
