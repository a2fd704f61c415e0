import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import { CssMarkType } from '#office/model/marks/css-mark-type.ts'
import type { Mark } from '#office/model/marks/mark.ts'
import type { RenderSpec } from '#office/model/rendering/render-spec.ts'

export const emphasisAttrs = {
  value: new AttrSpec({ default: 'dot', normalizer: ['dot', 'comma', 'circle'] }),
  below: AttrSpec.createOptional({ normalizer: 'boolean' }),
} satisfies AttrMap

const looks = new Map<unknown, string>([
  ['comma', 'filled sesame'],
  ['circle', 'open circle'],
])

/** A small sign at each letter, as East Asian texts stress words. */
export class EmphasisMarksType extends CssMarkType {
  static override getSelfPropertyName(): string {
    return 'EmphasisMarks'
  }

  override get attrs(): AttrMap {
    return emphasisAttrs
  }

  override get cssName(): string {
    return 'text-emphasis-style'
  }

  override get cssDefaultValue(): string {
    return 'none'
  }

  override getCssValue({ attrs: { value } }: Mark): string {
    return looks.get(value) ?? 'filled dot'
  }

  override toDOM(mark: Mark): RenderSpec {
    const place = mark.attrs.below ? 'under right' : 'over right'
    const look = { [this.cssName]: this.getCssValue(mark), 'text-emphasis-position': place }
    return ['span', { inline_style: look }]
  }
}
