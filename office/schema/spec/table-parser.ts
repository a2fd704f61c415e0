import { NonEditableType } from '#office/model/schema/non-editable-type.ts'

/** A table with the paragraphs around it. */
export class TableParser extends NonEditableType {
  static getSelfPropertyName(): string {
    return 'TableParser'
  }
}
