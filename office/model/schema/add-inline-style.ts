import type { RenderAttrs } from '../rendering/render-spec.ts'

/** The attributes with CSS properties added to their `inline_style`. Of two values for one property the added one wins. */
export function addInlineStyle(
  attrs: RenderAttrs,
  style: Readonly<Record<string, string>>,
): RenderAttrs {
  return { ...attrs, inline_style: { ...(attrs.inline_style ?? {}), ...style } }
}
