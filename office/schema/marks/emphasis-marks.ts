import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import { CssMarkType } from '#office/model/marks/css-mark-type.ts'
import type { Mark } from '#office/model/marks/mark.ts'
import type { RenderSpec } from '#office/model/rendering/render-spec.ts'

export const emphasisAttrs = {
  value: new AttrSpec({ default: 'dot', normalizer: ['dot', 'comma', 'circle'] }),
  /** The signs stand below the letters. */
  below: AttrSpec.createOptional({ normalizer: 'boolean' }),
} satisfies AttrMap

interface EmphasisSign {
  /** CSS `text-emphasis-style` */
  readonly style: string
  /** the sign as a radial gradient, for signs above letters */
  readonly picture: string
}

/** The usual one */
const dot: EmphasisSign = {
  style: 'filled dot',
  picture: 'circle 0.08em, currentColor 85%, transparent',
}

/** The others, by the mark's value */
const signs = new Map<unknown, EmphasisSign>([
  [
    'comma',
    {
      style: 'filled sesame',
      picture: 'ellipse 0.08em 0.12em, currentColor 90%, transparent',
    },
  ],
  [
    'circle',
    {
      style: 'open circle',
      picture: 'circle 0.12em, transparent 50%, currentColor 65% 90%, transparent',
    },
  ],
])

const signOf = ({ attrs }: Mark): EmphasisSign => signs.get(attrs.value) ?? dot

/** A small sign at each letter, as East Asian texts stress words. */
export class EmphasisMarksType extends CssMarkType {
  static override getSelfPropertyName(): string {
    return 'EmphasisMarks'
  }

  override get attrs(): AttrMap {
    return emphasisAttrs
  }

  override get cssName(): string {
    return 'text-emphasis-style'
  }

  override get cssDefaultValue(): string {
    return 'none'
  }

  override getCssValue(mark: Mark): string {
    return signOf(mark).style
  }

  override toDOM(mark: Mark): RenderSpec {
    if (mark.attrs.below) {
      const look = {
        [this.cssName]: this.getCssValue(mark),
        'text-emphasis-position': 'under right',
      }
      return ['span', { inline_style: look }]
    }
    // Browsers make lines higher that have no room for signs above their letters. So these are painted as the ground of
    // the text, which takes up no room: one for each em, as the letters that have such signs are as wide as high.
    const look = {
      'padding-top': '0.25em',
      background: `radial-gradient(${signOf(mark).picture}) 0 0 / 1em 0.25em repeat-x`,
    }
    return ['span', { inline_style: look }]
  }
}
