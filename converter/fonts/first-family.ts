/** The first font of a CSS list, such as that of `'Arial', sans-serif`. Empty where there is none. */
export function firstFamily(list = ''): string {
  // Some programs write only one of two quotation marks.
  const [, , quoted, plain = ''] = /^\s*(?:(["'])(.*?)\1|["']?([^,]*))/.exec(list) ?? []
  return quoted?.trim() ?? plain.trim().replace(/["']$/, '')
}
