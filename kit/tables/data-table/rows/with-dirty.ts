/**
 * A question for a hook of the owner. Whether rows have changed is only found out where the hook
 * wants to know: it takes a look at every row.
 */
export function withDirty<Question extends object>(
  question: Question,
  isDirty: () => boolean,
): Question & { readonly isDirty: boolean } {
  return {
    ...question,
    get isDirty() {
      return isDirty()
    },
  }
}
