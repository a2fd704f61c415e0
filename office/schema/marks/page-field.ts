import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import { AnnotationMarkType } from '#office/model/marks/annotation-mark-type.ts'
import type { Mark } from '#office/model/marks/mark.ts'
import type { RenderSpec } from '#office/model/rendering/render-spec.ts'
import { numberFormats } from '../lists/formats/number-formats.ts'

export const pageFieldAttrs = {
  /**
   * what the text shows: the number of its page, how many pages there are in all or in its section, or the number of a
   * footnote, where each page counts its own
   */
  value: AttrSpec.create({
    default: 'page',
    normalizer: ['page', 'pages', 'sectionPages', 'footnote'],
  }),
  /** A key of `numberFormats`. In the text, the default one gives way to that of the page's section. */
  format: AttrSpec.create({ default: 'decimal', normalizer: [...numberFormats.keys()] }),
  /** what pages show instead of their number, where no format writes it so: a line for each page, from the first one on */
  signs: AttrSpec.optional,
  /** the `headingId` of a paragraph in the text, where the number is that of its page, or the id of the footnote */
  target: AttrSpec.optional,
  /** what the last page shows instead, if that differs from `signs` */
  lastSign: AttrSpec.optional,
  /** what the page of a text that has no other one shows, if that differs from both */
  onlySign: AttrSpec.optional,
} satisfies AttrMap

/**
 * A text that every page replaces by a number of its own, or one that says on which page something is. The text
 * itself is what lines are measured with.
 */
export class PageFieldType extends AnnotationMarkType {
  static getSelfPropertyName(): string {
    return 'PageField'
  }

  override get attrs(): AttrMap {
    return pageFieldAttrs
  }

  /** What is typed behind a number is text again. */
  override get inclusiveBefore(): boolean {
    return false
  }

  override toDOM({ attrs }: Mark): RenderSpec {
    const { value, format, signs, lastSign, onlySign, target } = attrs
    return [
      'span',
      {
        'data-page-field': String(value),
        'data-number-format': String(format),
        ...(signs ? { 'data-number-signs': String(signs) } : undefined),
        ...(target ? { 'data-page-target': String(target) } : undefined),
        ...(typeof lastSign === 'string' ? { 'data-last-sign': lastSign } : undefined),
        ...(typeof onlySign === 'string' ? { 'data-only-sign': onlySign } : undefined),
      },
    ]
  }
}
