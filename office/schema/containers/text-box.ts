import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import type { StateMap } from '#office/model/state/state-map.ts'
import { ListContainer } from '../lists/list-container.ts'
import type { TypeClass } from '../type-class.ts'
import { ContentEditable } from './content-editable.ts'

/** px; 9 where the JSON of a box says nothing */
const inset = AttrSpec.create({ default: 9, empty_value: 0, normalizer: 'number' })

export const textBoxAttrs = {
  /** the text's place in the box: top, middle or bottom */
  anchor: AttrSpec.create({ default: 'ctr', empty_value: 't', normalizer: ['t', 'ctr', 'b'] }),
  /** px between the box and the text */
  lIns: inset,
  tIns: inset,
  rIns: inset,
  bIns: inset,
} satisfies AttrMap

/** The text in a shape. */
export function TextBox<B extends TypeClass>(Base: B) {
  return class TextBoxType extends ListContainer(ContentEditable(Base)) {
    static override getSelfPropertyName(): string {
      return 'TextBox'
    }

    override get needHeightCalculating(): boolean {
      return true
    }

    override get attrs(): AttrMap {
      return { ...super.attrs, ...textBoxAttrs }
    }

    override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
      this.registerListContainer(map)
    }
  }
}
