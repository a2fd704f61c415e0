import { isList } from '#common/is-list.ts'
import { isRecord } from '#common/is-record.ts'
import { SheetConstants } from '../../shared/constants.ts'
import { FontRecord, type FontValues } from './part-records.ts'
import { areFontsEqual, type RichTextJson, RichTextValue } from './rich-text-value.ts'

const { DEFAULT_FONT_COLOR, DEFAULT_FONT_NAME, DEFAULT_FONT_SIZE } = SheetConstants

const flags = ['bold', 'italic', 'underline', 'strike'] as const

export function isRichText(value: unknown): value is RichTextValue {
  return value instanceof RichTextValue
}

export function isRichTextJSON(value: unknown): value is RichTextJson {
  return isRecord(value) && value.t === 'r' && isList(value.v) && value.v.every(isRecord)
}

export function richTextToText(value: RichTextValue): string {
  return value.getText()
}

/** Makes rich text values of their JSON in rows of [row, column, value]. Changes the rows. */
export function reviveRichTextChanges<Row extends [number, number, unknown]>(rows: Row[]): Row[] {
  for (const row of rows) {
    if (isRichTextJSON(row[2])) row[2] = RichTextValue.fromJSON(row[2])
  }
  return rows
}

/**
 * Joins neighbouring runs that look alike, in place and from the end. Cell values and the editor call
 * the members of their runs by other names.
 */
export function mergeRuns<TextKey extends string, FontKey extends string>(
  runs: (Record<TextKey, string> & Record<FontKey, FontRecord | null>)[],
  textKey: TextKey,
  fontKey: FontKey,
): void {
  for (let at = runs.length - 1; at > 0; at--) {
    const run = runs[at]!
    const previous = runs[at - 1]!
    const text: string = run[textKey]
    const font: FontRecord | null = run[fontKey]
    const looksAlike = text === '' || areFontsEqual(font, previous[fontKey])
    // White space without a font of its own looks alike in all fonts.
    if (!looksAlike && (font || text.trim() !== '')) continue
    Object.assign(previous, { [textKey]: previous[textKey] + text })
    runs.splice(at, 1)
  }
}

/** Fills in the default size, name and colour where the font has none. Flags that are off become unset. */
function fillDefaultFont(font: FontRecord): FontRecord {
  font.size ||= DEFAULT_FONT_SIZE
  font.name ||= DEFAULT_FONT_NAME
  font.color ||= DEFAULT_FONT_COLOR
  for (const flag of flags) font[flag] ||= null
  return font
}

/** Changes the value itself, and gives it back: fonts get their defaults, and runs that look alike become one. */
export function normalizeRichText(value: RichTextValue): RichTextValue {
  for (const run of value.v) if (run.s) fillDefaultFont(run.s)
  mergeRuns(value.v, 'tx', 's')
  return value
}

/** Each colour once, in the order in which the runs show them. */
export function getRichTextColors(value: RichTextValue, defaultColor: string): string[] {
  return [...new Set(value.v.map(run => run.s?.color ?? defaultColor))]
}

/** Clears what the font has in common with the reference. Size and name stay. */
export function clearSameFontAttrs(font: FontRecord, reference: FontValues): void {
  for (const name of [...flags, 'color'] as const) {
    if (font[name] === reference[name]) font[name] = null
  }
}

export function createFontFrom(
  font: FontRecord | null | undefined,
  values: Partial<FontValues>,
): FontRecord {
  return fillDefaultFont((font?.clone() ?? new FontRecord()).assign(values))
}
