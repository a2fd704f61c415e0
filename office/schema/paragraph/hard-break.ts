import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import type { RenderSpec } from '#office/model/rendering/render-spec.ts'
import { NonTextInlineType } from '#office/model/schema/inline-types.ts'
import type { NodeMatcher } from '#office/model/schema/node-type.ts'

export const lineBreakAttrs = {
  /** The next line stands below the drawings that the text flows around. */
  goesBelow: AttrSpec.createOptional({ empty_value: false, normalizer: 'boolean' }),
} satisfies AttrMap

/** Starts a new line within a paragraph. */
export class HardBreakType extends NonTextInlineType {
  static override getSelfPropertyName(): string {
    return 'HardBreak'
  }

  override get attrs(): AttrMap {
    return lineBreakAttrs
  }

  override getAltText(): string {
    return '\n'
  }

  override get matchDOMTag(): Readonly<Record<string, NodeMatcher>> {
    return { br: null }
  }

  override toRenderDOM(): RenderSpec {
    // All line breaks on the page have `linebreak`. `orlibr` tells the document's own from those that the view adds.
    return ['span', { linebreak: 'true', orlibr: 'true' }, ['br']]
  }
}
