import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import { NonEditableType } from '#office/model/schema/non-editable-type.ts'
import type { StateMap } from '#office/model/state/state-map.ts'
import { ContentEditable } from './content-editable.ts'
import { registerPageInfoUpdateMap } from './page-info.ts'

export const decoratorAttrs = { type: AttrSpec.create({ default: 'normal' }) } satisfies AttrMap

/** What every page shows beside the text; a `PageDecorateType` holds all of these. The type says which pages: the first, even ones, or others. */
export class PageDecoratorType extends ContentEditable(NonEditableType) {
  get isDecorator(): boolean {
    return true
  }

  get decoratorType(): string {
    return ''
  }

  override get attrs(): AttrMap {
    return decoratorAttrs
  }

  override registerSelfLocalAttrsUpdateMap(_map: StateMap): void {
    registerPageInfoUpdateMap(this)
  }
}
