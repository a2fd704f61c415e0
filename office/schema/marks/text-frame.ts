import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import { normalizeColor } from '#office/model/dom/color.ts'
import { CssMarkType } from '#office/model/marks/css-mark-type.ts'
import type { Mark } from '#office/model/marks/mark.ts'
import type { RenderSpec } from '#office/model/rendering/render-spec.ts'

export const frameAttrs = {
  value: new AttrSpec({ default: '#000000', normalizer: value => normalizeColor(value) }),
  /** pt */
  width: new AttrSpec({ default: 0.5, normalizer: 'number' }),
} satisfies AttrMap

/** A line around a piece of text, which takes up no room. */
export class TextFrameType extends CssMarkType {
  static override getSelfPropertyName(): string {
    return 'TextFrame'
  }

  override get attrs(): AttrMap {
    return frameAttrs
  }

  override get cssName(): string {
    return 'outline'
  }

  override get cssDefaultValue(): string {
    return 'none'
  }

  override getCssValue({ attrs: { value, width } }: Mark): string {
    return `${width}pt solid ${value}`
  }

  override toDOM(mark: Mark): RenderSpec {
    // Tall letters would touch it.
    const look = { [this.cssName]: this.getCssValue(mark), 'outline-offset': '0.07em' }
    return ['span', { inline_style: look }]
  }
}
