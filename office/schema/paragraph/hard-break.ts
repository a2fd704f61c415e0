import type { RenderSpec } from '#office/model/rendering/render-spec.ts'
import { NonTextInlineType } from '#office/model/schema/inline-types.ts'
import type { NodeMatcher } from '#office/model/schema/node-type.ts'

/** Starts a new line within a paragraph. */
export class HardBreakType extends NonTextInlineType {
  static override getSelfPropertyName(): string {
    return 'HardBreak'
  }

  override getAltText(): string {
    return '\n'
  }

  override get matchDOMTag(): Readonly<Record<string, NodeMatcher>> {
    return { br: null }
  }

  override toRenderDOM(): RenderSpec {
    return ['span', { linebreak: 'true', orlibr: 'true' }, ['br']]
  }
}
