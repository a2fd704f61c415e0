import { AttrSpec } from '../attrs/attr-spec.ts'
import type { AttrMap, AttrValues } from '../attrs/attr-values.ts'
import type { RenderSpec } from '../rendering/render-spec.ts'
import type { RenderOptions } from '../schema/render-options.ts'
import { mustOverride } from '../values/functions.ts'
import type { JsonConversionOptions } from './json-conversion.ts'
import type { Mark } from './mark.ts'
import { type MarkCssStyle, MarkType } from './mark-type.ts'

/** A mark whose whole effect is one CSS property. */
export abstract class CssMarkType extends MarkType {
  static getSelfPropertyName(): string {
    return 'Css'
  }

  override get hasCss(): boolean {
    return true
  }

  get cssType(): MarkCssStyle['type'] {
    return 'overwrite'
  }

  // Not abstract, as a type needs only those that it reads: few read `cssDefaultValue`.

  get cssName(): string {
    return mustOverride()
  }

  get cssDefaultValue(): string {
    return mustOverride()
  }

  abstract getCssValue(mark: Mark): string

  override getCssStyle(mark: Mark): MarkCssStyle | readonly MarkCssStyle[] {
    return { type: this.cssType, key: this.cssName, value: this.getCssValue(mark) }
  }

  override toDOM(mark: Mark, _options: RenderOptions): RenderSpec | null {
    return ['span', { inline_style: { [this.cssName]: this.getCssValue(mark) } }]
  }
}

export const toggleAttrs = {
  value: new AttrSpec({ default: true, empty_value: false, normalizer: 'boolean' }),
} satisfies AttrMap

/** A mark that is on or off; off counts too, where it goes against an inherited on. */
export abstract class ToggleableCssMarkType extends CssMarkType {
  static override getSelfPropertyName(): string {
    return 'ToggleableCss'
  }

  override get attrs(): AttrMap {
    return toggleAttrs
  }

  get cssValue(): string {
    return mustOverride()
  }

  override takesAway(mark: Mark): boolean {
    return mark.getValue() !== true
  }

  override getCssValue(mark: Mark): string {
    return mark.getValue() === true ? this.cssValue : this.cssDefaultValue
  }

  /** A mark that is on is stored as its type's name alone. */
  override computeJsonConversionAttrs(mark: Mark, options?: JsonConversionOptions): AttrValues {
    const isPlain = Object.keys(mark.attrs).length === 1 && mark.getValue() === true
    return isPlain ? {} : super.computeJsonConversionAttrs(mark, options)
  }

  /** Older documents name the value `is_on`. */
  override create(attrs?: AttrValues | null): Mark {
    if (attrs?.is_on == null || attrs.value != null) return super.create(attrs)
    const { is_on: value, ...rest } = attrs
    return super.create({ ...rest, value })
  }
}
