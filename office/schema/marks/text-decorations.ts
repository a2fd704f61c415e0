import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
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
  /** where it goes on below capitals of two sizes */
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
export function underlineLook(mark: Mark): Record<string, unknown> {
  const { style, color, thick, capitals } = mark.attrs
  const look: Record<string, unknown> = {}
  if (style) look['text-decoration-style'] = style
  // Small capitals have four fifths of the size.
  const share = capitals === 'small' ? 0.8 : 1
  // Browsers draw waves as thick as straight lines, and so into the letters of large texts.
  if (style === 'wavy') look['text-decoration-thickness'] = thick ? '0.08em' : '0.04em'
  else if (thick) look['text-decoration-thickness'] = `${0.15 / share}em`
  // Their usual line is as thick, but further down than one that is given.
  else if (capitals) look['text-decoration-thickness'] = `${0.1 / share}em`
  if (color) look['text-decoration-color'] = color
  return look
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
