/** What moves, blurs or mixes, and columns: they take browsers long, some with every frame, and a text can be read without. */
const effect =
  /^(?:-webkit-)?(?:animation|transition|(?:backdrop-)?filter|(?:text|box)-shadow|mask|(?:mix|background)-blend-mode|will-change|perspective|box-reflect|column-|offset-)/

export function dropEffects(element: Element): void {
  if (!(element instanceof HTMLElement) || !element.hasAttribute('style')) return
  const { style } = element
  for (const property of [...style]) if (effect.test(property)) style.removeProperty(property)
}
