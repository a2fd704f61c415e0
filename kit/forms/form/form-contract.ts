/** What a form takes into its list: form items, and others that can do part of what they do. */
export interface FormField {
  readonly prop?: string
  /** A property of form items, and a method of lists of rows such as `IncrementalFormMultipleItem` */
  readonly isDirty?: boolean | (() => boolean)
  /** Gives what is wrong; nothing, or an empty text, when all is well. */
  validate?(trigger?: string | null): Promise<string>
  resetField?(): void
  commit?(): void
  ensureVisible?(): void
  showPopup?(): void
  inFormController?(): boolean
  /** True: changes of its value are left to the table, which is a controller. */
  isInTable?(): boolean
}

/** Something besides the fields that holds values of its own, such as a data table. */
export interface FormController {
  resetField?(): void
  isDirty?(): boolean
  commit?(): void
}
