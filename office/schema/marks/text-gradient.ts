import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import type { Mark } from '#office/model/marks/mark.ts'
import { type MarkCssStyle, MarkType } from '#office/model/marks/mark-type.ts'
import type { RenderSpec } from '#office/model/rendering/render-spec.ts'

export const gradientAttrs = {
  /** two or more colours, each with its place, as in "#ff0000 0%,#0000ff80 100%" */
  value: new AttrSpec({ default: '', normalizer: value => normalizeStops(value) }),
  /** degrees clockwise from "towards the right" */
  deg: new AttrSpec({ default: 0, normalizer: 'number' }),
} satisfies AttrMap

/** Letters whose colours run into each other. Where it can't be drawn, they have the plain colour of their text. */
export class TextGradientType extends MarkType {
  static getSelfPropertyName(): string {
    return 'TextGradient'
  }

  override get attrs(): AttrMap {
    return gradientAttrs
  }

  override get hasCss(): boolean {
    return true
  }

  override getCssStyle({ attrs: { value, deg } }: Mark): readonly MarkCssStyle[] {
    if (!value) return []
    return [
      // CSS counts from "towards the top".
      declare('background-image', `linear-gradient(${Number(deg) + 90}deg,${value})`),
      declare('-webkit-background-clip', 'text'),
      declare('-webkit-text-fill-color', 'transparent'),
    ]
  }

  override toDOM(mark: Mark): RenderSpec {
    const declarations = this.getCssStyle(mark).map(({ key, value }) => [key, value])
    return ['span', { inline_style: Object.fromEntries(declarations) }]
  }
}

const declare = (key: string, value: string): MarkCssStyle => ({ type: 'overwrite', key, value })

const stop = /^#(?:[\da-f]{6}|[\da-f]{8}) \d{1,3}(?:\.\d+)?%$/i

/** Nothing else of a stored document becomes CSS. */
function normalizeStops(value: unknown): string {
  const stops = String(value).split(',')
  return stops.length > 1 && stops.every(one => stop.test(one)) ? stops.join(',') : ''
}
