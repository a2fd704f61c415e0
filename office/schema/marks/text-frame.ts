import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import { normalizeColor } from '#office/model/dom/color.ts'
import { CssMarkType } from '#office/model/marks/css-mark-type.ts'
import type { Mark } from '#office/model/marks/mark.ts'
import type { RenderSpec } from '#office/model/rendering/render-spec.ts'

export const frameAttrs = {
  value: new AttrSpec({ default: '#000000', normalizer: value => normalizeColor(value) }),
  /** pt */
  width: new AttrSpec({ default: 0.5, normalizer: 'number' }),
  /** where other text stands in the same frame: towards the side where lines begin (`before`), or the other */
  joined: AttrSpec.createOptional({ normalizer: ['before', 'behind', 'both'] }),
} satisfies AttrMap

/** between the frame and the letters: tall ones would touch it */
const distance = '0.07em'

/** A line around a piece of text, which takes up no room. */
export class TextFrameType extends CssMarkType {
  static override getSelfPropertyName(): string {
    return 'TextFrame'
  }

  override get attrs(): AttrMap {
    return frameAttrs
  }

  override get cssName(): string {
    return 'outline'
  }

  override get cssDefaultValue(): string {
    return 'none'
  }

  override getCssValue({ attrs: { value, width } }: Mark): string {
    return `${width}pt solid ${value}`
  }

  override toDOM(mark: Mark): RenderSpec {
    const { joined } = mark.attrs
    if (!joined) {
      const look = { [this.cssName]: this.getCssValue(mark), 'outline-offset': distance }
      return ['span', { inline_style: look }]
    }
    // Outlines have no open sides. What borders take up at the sides is taken back.
    const line = this.getCssValue(mark)
    const look: Record<string, string> = { 'border-block': line, 'padding-block': distance }
    const takenBack = `calc(-${mark.attrs.width}pt - ${distance})`
    if (joined !== 'both') {
      const side = joined === 'before' ? 'end' : 'start'
      look[`border-inline-${side}`] = line
      look[`padding-inline-${side}`] = distance
      look[`margin-inline-${side}`] = takenBack
    }
    // Where a line ends, so does its part of the frame: `lines.css` closes it.
    look['--orli-o-frame-line'] = line
    look['--orli-o-frame-room'] = takenBack
    return ['span', { class: 'orli-o-doc-pm-joined-frame', inline_style: look }]
  }
}
