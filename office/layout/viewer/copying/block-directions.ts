import { readsRightToLeft } from '#common/text/characters/text-direction.ts'
import { baseIndent } from '#office/schema/paragraph/indents.ts'

/**
 * Has paragraphs and list items of a copy say that they run from right to left. On pages, the elements of their lines say
 * it, which a copy doesn't have.
 */
export function markDirections(copy: Element): void {
  for (const block of copy.querySelectorAll<HTMLElement>('p, h1, h2, h3, h4, h5, h6')) {
    const { dir, style } = block
    if (dir ? dir !== 'rtl' : !readsRightToLeft(block.textContent, style.textAlign)) continue
    block.dir = 'rtl'
    const item = block.parentElement
    if (item?.localName === 'li') turnItem(item)
  }
}

/** Moves the room for the item's marker, which is a part of its indents, to the right. */
function turnItem(item: HTMLElement): void {
  if (item.dir || !item.parentElement) return
  item.dir = 'rtl'
  item.parentElement.dir = 'rtl'
  const { style } = item
  style.marginLeft = `${Number.parseFloat(style.marginLeft || '0') + baseIndent}px`
  style.marginRight = `${Number.parseFloat(style.marginRight || '0') - baseIndent}px`
}
