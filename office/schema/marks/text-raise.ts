import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import type { Mark } from '#office/model/marks/mark.ts'
import { StyledMarkType } from './styled-mark-type.ts'

export const raiseAttrs = {
  /** a share of the text's size */
  value: new AttrSpec({ default: 0, empty_value: 0, normalizer: 'number' }),
} satisfies AttrMap

/** How far letters are drawn above their place, while the line stays as high as it is. */
export class TextRaiseType extends StyledMarkType {
  static getSelfPropertyName(): string {
    return 'TextRaise'
  }

  override get attrs(): AttrMap {
    return raiseAttrs
  }

  protected override styleOf({ attrs: { value } }: Mark): Record<string, string> {
    return { position: 'relative', top: `${-Number(value)}em` }
  }
}
