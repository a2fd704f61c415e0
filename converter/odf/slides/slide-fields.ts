import { toOfficeDay } from '#common/days.ts'
import { categoryWriter } from '../../drawing/chart/category-writer.ts'
import { childrenNamed, ownText, type XmlElement } from '../../xml/xml-element.ts'
import type { OdfStyles } from '../odf-styles.ts'
import { writeFormatCode } from '../sheets/format-code.ts'

/** The texts that slides name for their headers, footers and dates. */
export class SlideFields {
  readonly #texts = new Map<string, string>()

  constructor(presentation: XmlElement, styles: OdfStyles) {
    for (const kind of ['header', 'footer', 'date-time']) {
      for (const declared of childrenNamed(presentation, `presentation:${kind}-decl`)) {
        const { attributes } = declared
        const isToday = attributes['presentation:source'] === 'current-date'
        const text = isToday
          ? today(attributes['style:data-style-name'], styles)
          : ownText(declared)
        this.#texts.set(`${kind} ${attributes['presentation:name']}`, text)
      }
    }
  }

  /** What a field such as `presentation:footer` shows on a slide; undefined for any other element. */
  textOf(field: XmlElement, slide: XmlElement): string | undefined {
    // The file only has a placeholder as the text of this field.
    if (/^(?:loext|text):page-name$/.test(field.name)) return nameOf(slide)
    const kind = /^presentation:(header|footer|date-time)$/.exec(field.name)?.[1]
    if (!kind) return undefined
    return this.#texts.get(`${kind} ${slide.attributes[`presentation:use-${kind}-name`]}`) ?? ''
  }
}

/** "page2" is one without a name of its own. */
const nameOf = ({ attributes }: XmlElement) =>
  (attributes['draw:name'] ?? '').replace(/^page(?=\d+$)/, 'Slide ')

function today(format: string | undefined, styles: OdfStyles): string {
  const now = new Date()
  // The reader's clock is to be shown, and days are counted in universal time.
  const day = toOfficeDay(now.getTime() - now.getTimezoneOffset() * 60_000)
  return categoryWriter(writeFormatCode(format, styles) || 'yyyy-mm-dd')(String(day))
}
