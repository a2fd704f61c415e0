/*
 * Keeps the space between letters as a number of points. Lengths read from CSS are converted to
 * points, and the number is written back with `pt`, so the unit is never stored.
 */
import { parseCssLength } from '#common/css-units.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import { CssMarkType } from '#office/model/marks/css-mark-type.ts'
import type { Mark } from '#office/model/marks/mark.ts'
import type { MarkMatcher } from '#office/model/marks/mark-type.ts'

export const letterSpacingAttrs = {
  value: new AttrSpec({ default: 0, empty_value: 0, normalizer: 'number' }),
} satisfies AttrMap

/** Points between letters beyond what the font has; fewer when negative. */
export class LetterSpacingType extends CssMarkType {
  static override getSelfPropertyName(): string {
    return 'LetterSpacing'
  }

  override get attrs(): AttrMap {
    return letterSpacingAttrs
  }

  override get cssName(): string {
    return 'letter-spacing'
  }

  override get cssDefaultValue(): string {
    return 'normal'
  }

  override getCssValue(mark: Mark): string {
    return `${mark.getValue<number>()}pt`
  }

  override get matchDOMStyle(): Readonly<Record<string, MarkMatcher<[string]>>> {
    return {
      'letter-spacing': css => {
        const value = parseCssLength(css, 'pt')
        // Tests for a finite number rather than a truthy one, as 0 and negative lengths count too:
        // `2px` becomes 1.5, and `0` still gives a mark, which can stand against spacing further
        // out.
        return Number.isFinite(value) && { value }
      },
    }
  }
}
