import { isSafari } from '#common/browser.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import { normalizeColor } from '#office/model/dom/color.ts'
import { CssMarkType } from '#office/model/marks/css-mark-type.ts'
import type { Mark } from '#office/model/marks/mark.ts'
import type { RenderSpec } from '#office/model/rendering/render-spec.ts'

export const outlineAttrs = {
  value: new AttrSpec({ default: '#000000', normalizer: value => normalizeColor(value) }),
  /** pt */
  width: new AttrSpec({ default: 1, normalizer: 'number' }),
} satisfies AttrMap

/** A line in a colour of its own around each letter. */
export class TextOutlineType extends CssMarkType {
  static override getSelfPropertyName(): string {
    return 'TextOutline'
  }

  override get attrs(): AttrMap {
    return outlineAttrs
  }

  override get cssName(): string {
    return '-webkit-text-stroke'
  }

  override get cssDefaultValue(): string {
    return '0'
  }

  override getCssValue({ attrs: { value, width } }: Mark): string {
    return `${width}pt ${value}`
  }

  override toDOM(mark: Mark): RenderSpec {
    const look = {
      [this.cssName]: this.getCssValue(mark),
      // Where a font has no bold letters, browsers thicken its usual ones, and the outline with them: it would cover them.
      'font-synthesis-weight': 'none',
    }
    // Where such text is underlined or struck through, Safari outlines all that it draws next, too. Text with a position
    // is drawn by itself.
    return ['span', { inline_style: isSafari ? { ...look, position: 'relative' } : look }]
  }
}
