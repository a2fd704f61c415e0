import { NonEditableType } from '#office/model/schema/non-editable-type.ts'

/** A table with the paragraphs around it. A type that apps find in the schema; nothing here makes such nodes. */
export class TableParser extends NonEditableType {
  static getSelfPropertyName(): string {
    return 'TableParser'
  }
}
