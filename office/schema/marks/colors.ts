/*
 * Reads text and background colours from HTML and gives them back as CSS values. Both types send
 * what they find through `matchColor`, so a mark made here holds a normalized colour, and text
 * that can't be normalized makes no mark. They differ in transparency: text colours are read with
 * `disableTransparent`, whereas a transparent background is a value with a meaning of its own.
 */
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import { type ColorOptions, normalizeColor } from '#office/model/dom/color.ts'
import { CssMarkType } from '#office/model/marks/css-mark-type.ts'
import type { Mark } from '#office/model/marks/mark.ts'
import type { MarkMatcher } from '#office/model/marks/mark-type.ts'

export const colorAttrs = {
  value: new AttrSpec({ default: '', empty_value: '#000000' }),
} satisfies AttrMap
const backgroundAttrs = {
  value: new AttrSpec({ default: '', empty_value: 'transparent' }),
} satisfies AttrMap

export class ColorType extends CssMarkType {
  static override getSelfPropertyName(): string {
    return 'Color'
  }

  override get attrs(): AttrMap {
    return colorAttrs
  }

  override get cssName(): string {
    return 'color'
  }

  override get cssDefaultValue(): string {
    return '#000000'
  }

  override getCssValue(mark: Mark): string {
    return mark.getValue()
  }

  override get matchDOMTag(): Readonly<Record<string, MarkMatcher<[Element]>>> {
    // The selector matches only elements that have the attribute, so it can't be null here.
    return { 'font[color]': dom => matchColor(dom.getAttribute('color')!, visible) }
  }

  override get matchDOMStyle(): Readonly<Record<string, MarkMatcher<[string]>>> {
    return { color: css => matchColor(css, visible) }
  }
}

export class BackgroundColorType extends CssMarkType {
  static override getSelfPropertyName(): string {
    return 'BackgroundColor'
  }

  override get attrs(): AttrMap {
    return backgroundAttrs
  }

  override get cssName(): string {
    return 'background-color'
  }

  override get cssDefaultValue(): string {
    return 'transparent'
  }

  /**
   * A transparent background stands for having none. The comparison is by exact string, so it
   * relies on the value having the same spelling as `cssDefaultValue`.
   */
  override takesAway(mark: Mark): boolean {
    return mark.getValue() === this.cssDefaultValue
  }

  override getCssValue(mark: Mark): string {
    return mark.getValue()
  }

  override get matchDOMStyle(): Readonly<Record<string, MarkMatcher<[string]>>> {
    // Without options, so that "transparent" isn't ruled out and can reach `takesAway`.
    return { 'background-color': css => matchColor(css) }
  }
}

const visible: ColorOptions = { disableTransparent: true }

function matchColor(text: string, options?: ColorOptions) {
  const value = normalizeColor(text, options)
  // Compared with null rather than tested for truth, so only a failed normalization gives false.
  return value !== null && { value }
}
