import { onMounted, type Ref, watch } from 'vue'
import { type SelectedEnds, WholeSelection } from '#common/whole-selection.ts'
import type { ScrollWrapperInstance } from '#om/framework/components/scroll-wrapper.tsx'
import { isLaidOutLate } from '../rendering/show-pieces.ts'
import { plainText } from './plain-text.ts'

/** Characters of markup. With more, the clipboard gets the text alone. */
const longestMarkup = 5_000_000

/** Selects and copies all of a long text without a layout of it. Parts of one, and short texts, are the browser's. */
export function useWholeCopy(
  block: Ref<HTMLElement | null>,
  wrapper: Ref<ScrollWrapperInstance | null>,
  contentHeight: Ref<number>,
): void {
  const selection = new WholeSelection(document, () => {
    const { scrollEl } = wrapper.value?.scrollable ?? {}
    return block.value && scrollEl ? piecesNearView(block.value, scrollEl) : null
  })

  /** Whoever forbids a copy has cancelled it by now. */
  const copy = (event: ClipboardEvent): void => {
    if (event.defaultPrevented || !event.clipboardData || !selection.getRange()) return
    event.preventDefault()
    const pieces = [...block.value!.children]
    event.clipboardData.setData('text/plain', plainText(pieces))
    const markup = markupOf(pieces)
    if (markup) event.clipboardData.setData('text/html', markup)
  }

  onMounted(() => {
    document.addEventListener('selectstart', event => selection.onSelectStart(event))
    document.addEventListener('selectionchange', () => selection.onSelectionChange())
    document.addEventListener('copy', copy)
    block.value!.addEventListener('mousedown', event => selection.onMouseDown(event))
  })
  watch([() => wrapper.value?.scrollable.scrollTop, contentHeight], () => selection.follow(), {
    flush: 'post',
  })
}

/** Null beyond the bound. */
function markupOf(pieces: readonly Element[]): string | null {
  let markup = ''
  for (const piece of pieces) {
    markup += piece.innerHTML
    if (markup.length > longestMarkup) return null
  }
  return markup
}

/** Null for a short text. A view's height above and below counts as near. */
function piecesNearView(block: HTMLElement, scrollEl: HTMLElement): SelectedEnds | null {
  const pieces = [...block.children]
  if (!pieces.some(isLaidOutLate)) return null
  const { top, height } = scrollEl.getBoundingClientRect()
  const near = pieces.filter(piece => {
    const box = piece.getBoundingClientRect()
    return box.bottom > top - height && box.top < top + 2 * height
  })
  return near.length > 0 ? [near[0]!, near.at(-1)!] : null
}
