import { NonEditableType } from '#office/model/schema/non-editable-type.ts'

/** Where a document keeps what isn't content, such as its watermark. */
export class Settings extends NonEditableType {
  static getSelfPropertyName(): string {
    return 'Settings'
  }

  override get copyable(): boolean {
    return false
  }

  override get printable(): boolean {
    return false
  }
}
