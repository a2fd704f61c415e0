import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import type { Mark } from '#office/model/marks/mark.ts'
import { StyledMarkType } from './styled-mark-type.ts'

export const gradientAttrs = {
  /** two or more colours, each with its place, as in "#ff0000 0%,#0000ff80 100%" */
  value: new AttrSpec({ default: '', normalizer: value => normalizeStops(value) }),
  /** degrees clockwise from "towards the right" */
  deg: new AttrSpec({ default: 0, normalizer: 'number' }),
} satisfies AttrMap

/** Letters whose colours run into each other. Where it can't be drawn, they have the plain colour of their text. */
export class TextGradientType extends StyledMarkType {
  static getSelfPropertyName(): string {
    return 'TextGradient'
  }

  override get attrs(): AttrMap {
    return gradientAttrs
  }

  protected override styleOf({ attrs: { value, deg } }: Mark): Record<string, string> {
    if (!value) return {}
    return {
      // CSS counts from "towards the top".
      'background-image': `linear-gradient(${Number(deg) + 90}deg,${value})`,
      '-webkit-background-clip': 'text',
      '-webkit-text-fill-color': 'transparent',
    }
  }
}

const stop = /^#(?:[\da-f]{6}|[\da-f]{8}) \d{1,3}(?:\.\d+)?%$/i

/** Nothing else of a stored document becomes CSS. */
function normalizeStops(value: unknown): string {
  const stops = String(value).split(',')
  return stops.length > 1 && stops.every(one => stop.test(one)) ? stops.join(',') : ''
}
