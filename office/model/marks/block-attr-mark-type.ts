import { MarkType } from './mark-type.ts'

/** The types of attribute marks: formatting of whole blocks, such as alignment. */
export abstract class BlockAttrMarkType extends MarkType {
  static getSelfPropertyName(): string {
    return 'Block'
  }
}
