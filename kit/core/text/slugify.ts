/** A text that can stand as an element id and in a selector. Different texts give different ones. */
export function slugify(text: string): string {
  const slug = text.replace(/[^a-z\d-]/gi, character => `_${character.charCodeAt(0).toString(36)}_`)
  return /^[a-z]/i.test(slug) ? slug : `_${slug}`
}
