/*
 * Recognises italic and bold from tags and inline styles, and draws bold by weight. Matchers have
 * three outcomes: `on` (null) sets the mark, `off` sets it with the value false, and plain false
 * means that the style says nothing about it. As null is falsy too, results must be compared with
 * false, not tested for truth.
 */
import { ToggleableCssMarkType } from '#office/model/marks/css-mark-type.ts'
import type { MarkMatcher } from '#office/model/marks/mark-type.ts'
import type { RenderSpec } from '#office/model/rendering/render-spec.ts'

/** What a `MarkMatcher` gives for a mark that is on, as marks are by default. */
const on = null
const off = { value: false }

export class EmType extends ToggleableCssMarkType {
  static override getSelfPropertyName(): string {
    return 'Em'
  }

  override get cssName(): string {
    return 'font-style'
  }

  override get cssValue(): string {
    return 'italic'
  }

  override get cssDefaultValue(): string {
    return 'normal'
  }

  override get matchDOMTag(): Readonly<Record<string, MarkMatcher<[Element]>>> {
    return { 'i,em': on }
  }

  override get matchDOMStyle(): Readonly<Record<string, MarkMatcher<[string]>>> {
    return {
      'font-style': css => {
        if (css === 'normal') return off
        // For "italic" or "oblique 10deg" the `&&` passes on null, which means on; for other
        // words, such as "inherit", it leaves false.
        return (css === 'italic' || css.startsWith('oblique')) && on
      },
    }
  }
}

export class StrongType extends ToggleableCssMarkType {
  static override getSelfPropertyName(): string {
    return 'Strong'
  }

  override get cssName(): string {
    return 'font-weight'
  }

  override get cssValue(): string {
    return 'bold'
  }

  override get cssDefaultValue(): string {
    return 'normal'
  }

  /** 700 is what "bold" means. A mark that is off isn't drawn at all. */
  override toDOM(): RenderSpec {
    return ['span', { inline_style: { 'font-weight': '700' } }]
  }

  override get matchDOMTag(): Readonly<Record<string, MarkMatcher<[Element]>>> {
    return { 'b,strong': on }
  }

  override get matchDOMStyle(): Readonly<Record<string, MarkMatcher<[string]>>> {
    return { 'font-weight': matchWeight }
  }
}

/**
 * Keywords come first, since `Number` makes NaN of them. Of the numbers, 500 and above are bold:
 * "600" gives on, "400" gives off. Other words, such as "inherit", give false and leave the mark
 * undecided.
 */
function matchWeight(css: string) {
  if (css === 'bold' || css === 'bolder') return on
  if (css === 'normal' || css === 'lighter') return off
  const weight = Number(css)
  if (Number.isNaN(weight)) return false
  return weight >= 500 ? on : off
}
