import type { Node } from '#office/model/nodes/node.ts'
import { contentHole, type RenderSpec } from '#office/model/rendering/render-spec.ts'
import { NonEditableType } from '#office/model/schema/non-editable-type.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'

/** Base of all that slides are made of: masters, layouts, slides and the objects on them. */
export class SlideTypeBase extends NonEditableType {
  override get copyable(): boolean {
    return false
  }

  override get classPrefix(): string {
    return 'orli-o-slide-'
  }

  override toCopyDOM(_node: Node, _options: RenderOptions): RenderSpec | null {
    return this.isLeaf ? ['div'] : ['div', contentHole]
  }
}
