/** Fills "{0}", "{1}" and so on with the values in their order; those without a value stay. */
export function formatString(text: string, ...values: readonly unknown[]): string {
  return text.replace(/\{(\d+)\}/g, (placeholder, position) => {
    const value = values[Number(position)]
    return value === undefined ? placeholder : String(value)
  })
}

/** The first letters of the first and last name, as an avatar shows them. */
export function initName(name: string): string {
  const pieces = name.split(' ')
  const [first = '', last = ''] = [pieces[0], pieces.length > 1 ? pieces.at(-1) : '']
  return (firstCharacter(first) + firstCharacter(last)).toUpperCase()
}

function firstCharacter(text: string): string {
  // Spread, because a character may take two code units.
  return [...text][0] ?? ''
}

/** A text that can stand as an element id and in a selector. Different texts give different ones. */
export function slugify(text: string): string {
  const slug = text.replace(/[^a-z\d-]/gi, character => `_${character.charCodeAt(0).toString(36)}_`)
  return /^[a-z]/i.test(slug) ? slug : `_${slug}`
}
