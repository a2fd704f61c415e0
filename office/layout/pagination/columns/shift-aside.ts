/** Moves a block to its column, which begins so many px beside the first one. It stays as wide as the page's text. */
export function shiftAside(block: Element, px: number): void {
  const { style } = block as HTMLElement
  const shift = px === 0 ? '' : `${px}px`
  if (style.marginLeft === shift) return
  style.marginLeft = shift
  // Some drawings of the block stay where they are.
  if (px === 0) style.removeProperty('--orli-o-column-left')
  else style.setProperty('--orli-o-column-left', shift)
  style.marginRight = px === 0 ? '' : `${-px}px`
}
