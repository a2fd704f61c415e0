import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import type { Mark } from '#office/model/marks/mark.ts'
import { type MarkCssStyle, MarkType } from '#office/model/marks/mark-type.ts'
import type { RenderSpec } from '#office/model/rendering/render-spec.ts'

export const raiseAttrs = {
  /** a share of the text's size */
  value: new AttrSpec({ default: 0, empty_value: 0, normalizer: 'number' }),
} satisfies AttrMap

/** How far letters are drawn above their place, while the line stays as high as it is. */
export class TextRaiseType extends MarkType {
  static getSelfPropertyName(): string {
    return 'TextRaise'
  }

  override get attrs(): AttrMap {
    return raiseAttrs
  }

  override get hasCss(): boolean {
    return true
  }

  override getCssStyle({ attrs: { value } }: Mark): readonly MarkCssStyle[] {
    return [
      { type: 'overwrite', key: 'position', value: 'relative' },
      { type: 'overwrite', key: 'top', value: `${-Number(value)}em` },
    ]
  }

  override toDOM(mark: Mark): RenderSpec {
    const declarations = this.getCssStyle(mark).map(({ key, value }) => [key, value])
    return ['span', { inline_style: Object.fromEntries(declarations) }]
  }
}
