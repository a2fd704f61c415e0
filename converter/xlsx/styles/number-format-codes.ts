import { builtinFormats } from '#sheet/model/format/builtin-formats.ts'
import { NumberFormatter } from '#sheet/model/format/number-formatter.ts'
import { childrenNamed, descendant, type XmlElement } from '../../xml/xml-element.ts'

/** Formats that depend on the reader's country, as they are where this viewer's texts are English. */
const localFormats: ReadonlyMap<number, string> = new Map([
  [5, '"$"#,##0_);("$"#,##0)'],
  [6, '"$"#,##0_);[Red]("$"#,##0)'],
  [7, '"$"#,##0.00_);("$"#,##0.00)'],
  [8, '"$"#,##0.00_);[Red]("$"#,##0.00)'],
  [14, 'm/d/yyyy'],
  [22, 'm/d/yyyy h:mm'],
  [37, '#,##0_);(#,##0)'],
  [38, '#,##0_);[Red](#,##0)'],
  [39, '#,##0.00_);(#,##0.00)'],
  [40, '#,##0.00_);[Red](#,##0.00)'],
  [41, '_(* #,##0_);_(* (#,##0);_(* "-"_);_(@_)'],
  [42, '_("$"* #,##0_);_("$"* (#,##0);_("$"* "-"_);_(@_)'],
  [43, '_(* #,##0.00_);_(* (#,##0.00);_(* "-"??_);_(@_)'],
  [44, '_("$"* #,##0.00_);_("$"* (#,##0.00);_("$"* "-"??_);_(@_)'],
  // East Asian dates and times.
  ...[27, 28, 29, 30, 31, 36, 50, 51, 52, 53, 54, 57, 58].map(id => [id, 'm/d/yyyy'] as const),
  ...[32, 33, 34, 35, 55, 56].map(id => [id, 'h:mm:ss'] as const),
])

/** The number formats of a workbook by id, in the form that cells take. */
export class NumberFormatCodes {
  readonly #own: ReadonlyMap<number, string>

  constructor(styleSheet: XmlElement | undefined) {
    const formats = childrenNamed(descendant(styleSheet, 's:numFmts'), 's:numFmt')
    this.#own = new Map(
      formats.map(({ attributes }) => [Number(attributes.numFmtId), attributes.formatCode ?? '']),
    )
  }

  /** Empty for General. */
  get(id: number): string {
    return toFormatCode(this.#own.get(id) ?? localFormats.get(id) ?? builtinFormats.get(id) ?? '')
  }
}

/** A code that can't be read would show the bare number: what makes it so is left out. */
export function toFormatCode(code: string): string {
  if (!code || code.toLowerCase() === 'general') return ''
  const spaceless = code.replace(/([0#?]) %/g, '$1%')
  if (canFormat(spaceless)) return spaceless
  const plain = spaceless.replace(/\[\$(?:[^\]-]*)-[^\]]*\]/g, '').replace(/\*./g, '')
  return canFormat(plain) ? plain : ''
}

const formatter = new NumberFormatter()

function canFormat(code: string): boolean {
  try {
    formatter.format(code, 1)
    return true
  } catch {
    return false
  }
}
