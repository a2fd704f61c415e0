/*
 * Reads direction, alignment, line height and first-line indent from the inline styles of pasted
 * or loaded elements. Each type pairs an optional `value` attribute with a matcher, which returns
 * the value to set or false when the CSS gives none. Alignment also depends on direction: its
 * matcher asks the running parser for the direction mark in force around the element.
 */
import { parseCssLength } from '#common/css-units.ts'
import { singleLineHeight } from '#common/text/engine-measures.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import { BlockAttrMarkType } from '#office/model/marks/block-attr-mark-type.ts'
import type { MarkMatcher } from '#office/model/marks/mark-type.ts'
import type { ParseContext } from '#office/model/schema/parse-context.ts'

// Formatting of whole blocks as pages have it. The parser carries these marks down to the paragraphs,
// which take their values on; no node ever has one.

const valueAttr = (emptyValue: unknown): AttrMap => ({
  value: AttrSpec.createOptional({ empty_value: emptyValue }),
})

const directionAttrs = valueAttr('ltr')
const textAlignAttrs = valueAttr('left')
const lineHeightAttrs = valueAttr(1)
const textIndentAttrs = valueAttr(0)

/**
 * A matcher gets the CSS value, the element that carries it and the parse context.
 */
type StyleMatchers = Readonly<Record<string, MarkMatcher<[string, Element, ParseContext]>>>

export class DirectionType extends BlockAttrMarkType {
  static override getSelfPropertyName(): string {
    return 'Direction'
  }

  override get attrs(): AttrMap {
    return directionAttrs
  }

  override get matchDOMStyle(): StyleMatchers {
    return { direction: value => ({ value }) }
  }
}

export class TextAlignType extends BlockAttrMarkType {
  static override getSelfPropertyName(): string {
    return 'TextAlign'
  }

  override get attrs(): AttrMap {
    return textAlignAttrs
  }

  override get matchDOMStyle(): StyleMatchers {
    return {
      'text-align': (css, dom, { parser }) => {
        const inherited = parser?.getMarkValue('direction')
        // The element's own direction wins. `style.direction` is an empty string when unset, and
        // `||` then falls back to the inherited one.
        const value = readTextAlign(
          css,
          (dom as HTMLElement).style.direction || inherited,
          inherited,
        )
        return value !== undefined && { value }
      },
    }
  }
}

/** `direction` is that of the element, `inherited` that of the one around it. */
function readTextAlign(css: string, direction: unknown, inherited: unknown): string | undefined {
  if (css === 'left' || css === 'right') return css
  // `includes` also accepts prefixed forms such as "-webkit-center".
  if (css.includes('center')) return 'center'
  if (css.includes('justify')) return 'justify'
  // Any direction other than "rtl", a missing one too, counts as left to right. So "start" gives
  // "right" in an "rtl" element and "left" elsewhere.
  const isReversed = direction === 'rtl'
  if (css === 'start') return isReversed ? 'right' : 'left'
  if (css === 'end') return isReversed ? 'left' : 'right'
  // Here the direction around the element decides, not its own: an "ltr" element inside an "rtl"
  // one gets "right", where "start" would give "left".
  if (css.includes('match-parent')) return inherited === 'rtl' ? 'right' : 'left'
  return undefined
}

export class LineHeightType extends BlockAttrMarkType {
  static override getSelfPropertyName(): string {
    return 'LineHeight'
  }

  override get attrs(): AttrMap {
    return lineHeightAttrs
  }

  override get matchDOMStyle(): StyleMatchers {
    return {
      'line-height': css => {
        // Only plain numbers and percentages pass. "normal" or "20px" becomes 0, which the next
        // line turns into no mark.
        const height = /^[\d.]+%?$/.test(css) ? parseCssLength(css, '') : 0
        // Stored as a multiple of `singleLineHeight`, so a CSS height equal to that constant
        // becomes 1, the empty value of the attribute.
        return height > 0 && { value: height / singleLineHeight }
      },
    }
  }
}

export class TextIndentType extends BlockAttrMarkType {
  static override getSelfPropertyName(): string {
    return 'TextIndent'
  }

  override get attrs(): AttrMap {
    return textIndentAttrs
  }

  override get matchDOMStyle(): StyleMatchers {
    return {
      'text-indent': css => {
        const value = parseCssLength(css, 'px')
        // An indent of 0 sets no mark, while a negative one is kept.
        return Boolean(value) && { value }
      },
    }
  }
}
