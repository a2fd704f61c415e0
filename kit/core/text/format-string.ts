/** Fills "{0}", "{1}" and so on with the values in their order; those without a value stay. */
export function formatString(text: string, ...values: readonly unknown[]): string {
  return text.replace(/\{(\d+)\}/g, (placeholder, position) => {
    const value = values[Number(position)]
    return value === undefined ? placeholder : String(value)
  })
}
