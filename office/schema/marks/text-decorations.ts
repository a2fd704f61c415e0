import { smallCapitals } from '#common/text/engine-measures.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap, AttrValues } from '#office/model/attrs/attr-values.ts'
import { normalizeColor } from '#office/model/dom/color.ts'
import { ToggleableCssMarkType, toggleAttrs } from '#office/model/marks/css-mark-type.ts'
import type { Mark } from '#office/model/marks/mark.ts'
import type { MarkCssStyle, MarkMatcher } from '#office/model/marks/mark-type.ts'
import type { RenderSpec } from '#office/model/rendering/render-spec.ts'

/** Lines along the text. One text may have several. */
abstract class TextDecorationType extends ToggleableCssMarkType {
  static override getSelfPropertyName(): string {
    return 'TextDecoration'
  }

  abstract get decorationType(): string

  override get cssType(): MarkCssStyle['type'] {
    return 'append'
  }

  override get cssName(): string {
    return 'text-decoration-line'
  }

  override get cssValue(): string {
    return this.decorationType
  }

  override get cssDefaultValue(): string {
    return 'none'
  }

  override get matchDOMStyle(): Readonly<Record<string, MarkMatcher<[string]>>> {
    return {
      'text-decoration-line': css => {
        if (css === 'none') return { value: false }
        return css.split(' ').includes(this.decorationType) && null
      },
    }
  }
}

export const strikeAttrs = {
  ...toggleAttrs,
  /** the text's when left out */
  color: AttrSpec.createOptional({ normalizer: value => normalizeColor(value) }),
} satisfies AttrMap

export const underlineAttrs = {
  ...strikeAttrs,
  /** a plain line when left out */
  style: AttrSpec.createOptional({ normalizer: ['double', 'dotted', 'dashed', 'wavy'] }),
  thick: AttrSpec.createOptional({ normalizer: 'boolean' }),
  /**
   * Small capitals are two texts, the larger capitals and the smaller ones, under which one line has to run equally thick.
   * This says which of the two the text is.
   */
  capitals: AttrSpec.createOptional({ normalizer: ['large', 'small'] }),
} satisfies AttrMap

export class UnderlineType extends TextDecorationType {
  static override getSelfPropertyName(): string {
    return 'Underline'
  }

  override get attrs(): AttrMap {
    return underlineAttrs
  }

  override get decorationType(): string {
    return 'underline'
  }

  override get supportListBlock(): boolean {
    return false
  }

  override toDOM(mark: Mark): RenderSpec {
    const look = underlineLook(mark)
    return Object.keys(look).length > 0 ? ['u', { inline_style: look }] : ['u']
  }

  override get matchDOMTag(): Readonly<Record<string, MarkMatcher<[Element]>>> {
    return { u: null }
  }
}

/** CSS for all but the line itself */
export function underlineLook({ attrs }: Mark): Record<string, unknown> {
  const { style, color } = attrs
  const thickness = underlineThickness(attrs)
  return {
    ...(style != null && { 'text-decoration-style': style }),
    ...(thickness !== undefined && { 'text-decoration-thickness': `${thickness}em` }),
    ...(color != null && { 'text-decoration-color': color }),
  }
}

/** In terms of the font's size; undefined leaves it to the browser. */
function underlineThickness({ style, thick, capitals }: AttrValues): number | undefined {
  // Left to themselves, browsers draw waves as thick as lines, and so into the letters of large texts.
  if (style === 'wavy') return thick ? 0.08 : 0.04
  const size = capitals === 'small' ? smallCapitals : 1
  if (thick) return 0.15 / size
  // As thick as browsers draw it. But they put a line of a given thickness higher, and both parts have to meet.
  return capitals ? 0.1 / size : undefined
}

export class StrikeType extends TextDecorationType {
  static override getSelfPropertyName(): string {
    return 'Strike'
  }

  override get attrs(): AttrMap {
    return strikeAttrs
  }

  override get decorationType(): string {
    return 'line-through'
  }

  override toDOM({ attrs: { color } }: Mark): RenderSpec {
    return color ? ['s', { inline_style: { 'text-decoration-color': color } }] : ['s']
  }

  override get matchDOMTag(): Readonly<Record<string, MarkMatcher<[Element]>>> {
    return { 's,strike': null }
  }
}
