import { readsRightToLeft } from '#common/text/characters/text-direction.ts'
import { baseIndent } from '#office/schema/paragraph/indents.ts'

/** On pages, each line has its direction. The copy has no lines: its paragraphs and lists tell it. */
export function markDirections(copy: Element): void {
  for (const block of copy.querySelectorAll<HTMLElement>('p, h1, h2, h3, h4, h5, h6')) {
    const { dir, style } = block
    if (dir ? dir !== 'rtl' : !readsRightToLeft(block.textContent, style.textAlign)) continue
    block.dir = 'rtl'
    const item = block.parentElement
    if (item?.localName === 'li') turnItem(item)
  }
}

/** The room for its mark, which its indents allow for, is then at the right. */
function turnItem(item: HTMLElement): void {
  if (item.dir || !item.parentElement) return
  item.dir = 'rtl'
  item.parentElement.dir = 'rtl'
  const { style } = item
  style.marginLeft = `${Number.parseFloat(style.marginLeft || '0') + baseIndent}px`
  style.marginRight = `${Number.parseFloat(style.marginRight || '0') - baseIndent}px`
}
