import type { TextOrder } from '#common/text/lines/inline-items.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import { AnnotationMarkType } from '#office/model/marks/annotation-mark-type.ts'
import type { Mark } from '#office/model/marks/mark.ts'
import type { MarkSet } from '#office/model/marks/mark-set.ts'
import type { RenderSpec } from '#office/model/rendering/render-spec.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'

export const textDirectionAttrs = {
  value: AttrSpec.create({ default: 'ltr', normalizer: ['ltr', 'rtl'] }),
  /** In text that runs to the left, numbers joined by "-", "+" or "/" do so, too, as in Arabic: "12-34" is seen as "34-12". */
  partsNumbers: AttrSpec.createOptional({ empty_value: false, normalizer: 'boolean' }),
} satisfies AttrMap

/**
 * A piece of text that runs to one side whatever is around it, signs and spaces included. In a paragraph with such
 * pieces, all others run to the side that the paragraph does.
 */
export class TextDirectionType extends AnnotationMarkType {
  static getSelfPropertyName(): string {
    return 'TextDirection'
  }

  override get attrs(): AttrMap {
    return textDirectionAttrs
  }

  /** On pages, each line is put in order by itself. */
  override toDOM(mark: Mark, { target }: RenderOptions): RenderSpec {
    return ['span', target === 'clipboard' ? { dir: String(mark.getValue()) } : {}]
  }
}

/** Undefined for most texts, which leave it to their letters. */
export function textOrderOf(marks: MarkSet): TextOrder | undefined {
  const mark = marks.find(one => one.is('TextDirection'))
  return (
    mark && {
      direction: mark.getValue() === 'rtl' ? 'rtl' : 'ltr',
      partsNumbers: mark.getAttrValue('partsNumbers') === true,
    }
  )
}
