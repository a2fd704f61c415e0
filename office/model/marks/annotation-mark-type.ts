import { MarkType } from './mark-type.ts'

/** Says something of a text, not how it looks: clearing formats keeps the mark, and no block has it in its style. */
export abstract class AnnotationMarkType extends MarkType {
  override get clearable(): boolean {
    return false
  }

  override get supportTextblock(): boolean {
    return false
  }

  override get supportListBlock(): boolean {
    return false
  }
}
