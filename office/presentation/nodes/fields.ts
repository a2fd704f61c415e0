import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RenderSpec } from '#office/model/rendering/render-spec.ts'
import { InlineFieldTextType } from '#office/model/schema/inline-types.ts'
import type { StateMap } from '#office/model/state/state-map.ts'
import { registerUpdates } from '../state/register-updates.ts'
import { pageNumber } from '../state/slide-numbers.ts'

/** The number of the slide. In documents, the type of this name is what holds the number beside the text. */
export class PageNumberType extends InlineFieldTextType {
  get isPageNumText(): boolean {
    return true
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    registerUpdates(map, this, pageNumber)
  }

  /** Masters and layouts have no number. */
  getFieldText(node: Node): string {
    return String(node.getState<number>('slide_num') ?? '#')
  }

  override getAltText(node: Node): string {
    return this.getFieldText(node)
  }

  override toRenderDOM(node: Node): RenderSpec {
    return ['span', this.getFieldText(node)]
  }
}

export const dateTimeAttrs = {
  /** kept, but nothing here reads it */
  fieldType: AttrSpec.create({ default: 'datetime' }),
} satisfies AttrMap

/** A date that changes by itself. Nothing here fills it in. */
export class DateTimeType extends InlineFieldTextType {
  get isDateTimeText(): boolean {
    return true
  }

  override get attrs(): AttrMap {
    return dateTimeAttrs
  }

  override toRenderDOM(): RenderSpec {
    return ['span', '']
  }
}
