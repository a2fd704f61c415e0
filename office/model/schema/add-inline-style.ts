import type { RenderAttrs } from '../rendering/render-spec.ts'

/** The attributes with more CSS properties, which win over those that they have. */
export function addInlineStyle(
  attrs: RenderAttrs,
  style: Readonly<Record<string, string>>,
): RenderAttrs {
  return { ...attrs, inline_style: { ...(attrs.inline_style ?? {}), ...style } }
}
