import { clamp } from 'es-toolkit'
import { parseCssLength } from '#common/css-units.ts'
import { usualFont } from '#common/text/engine-measures.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import { CssMarkType } from '#office/model/marks/css-mark-type.ts'
import type { Mark } from '#office/model/marks/mark.ts'
import type { MarkMatcher } from '#office/model/marks/mark-type.ts'

const defaultSize = usualFont.size

/** Points, by the levels 1 to 7 of HTML. Level 0 is as small as the first. */
const sizesByLevel = [9, 9, 11, 12, 14, 18, 24, 36]
/** of text without a size, from which "+1" and "-1" count */
const usualLevel = 3

const sizesByKeyword: ReadonlyMap<string, number> = new Map([
  ['xx-small', 9],
  ['x-small', 9],
  ['small', 11],
  ['medium', 12],
  ['large', 14],
  ['x-large', 18],
  ['xx-large', 24],
  ['larger', 14],
  ['smaller', 9],
])

const normalizePositive = AttrSpec.getPresetNormalizer('positiveNumber')!

export const fontSizeAttrs = {
  value: new AttrSpec({
    default: defaultSize,
    empty_value: defaultSize,
    // Less than half a point would become 0, in which a text has no size at all.
    normalizer: value =>
      normalizePositive(value) === undefined ? undefined : Math.max(1, Math.round(Number(value))),
  }),
  /** pt, where the size isn't a whole number */
  exact: AttrSpec.createOptional({ normalizer: 'positiveNumber' }),
} satisfies AttrMap

/** In whole points, unless the file that a text comes from has others. */
export class FontSizeType extends CssMarkType {
  static override getSelfPropertyName(): string {
    return 'FontSize'
  }

  override get attrs(): AttrMap {
    return fontSizeAttrs
  }

  override get cssName(): string {
    return 'font-size'
  }

  override get cssDefaultValue(): string {
    return `${defaultSize}pt`
  }

  override getCssValue({ attrs: { value, exact } }: Mark): string {
    return `${exact ?? value}pt`
  }

  /** Points of a level from 0 to 7. */
  getFontSizeByLevel(level: number): number | undefined {
    return sizesByLevel[level]
  }

  override get matchDOMTag(): Readonly<Record<string, MarkMatcher<[Element]>>> {
    return { 'font[size]': dom => this.#matchLevel(dom.getAttribute('size')!.trim()) }
  }

  #matchLevel(size: string) {
    const number = Number.parseInt(size, 10)
    if (Number.isNaN(number)) return false
    const level = /^[+-]/.test(size) ? usualLevel + number : number
    const value = this.getFontSizeByLevel(clamp(level, 1, sizesByLevel.length - 1))
    return { value }
  }

  override get matchDOMStyle(): Readonly<Record<string, MarkMatcher<[string]>>> {
    return {
      'font-size': css => {
        const value = sizesByKeyword.get(css) ?? parseCssLength(css, 'pt', defaultSize)
        return value > 0 && { value }
      },
    }
  }
}
