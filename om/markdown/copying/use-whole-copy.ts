import { onMounted, type Ref, watch } from 'vue'
import { beginCopy, SlowCopy } from '#common/copying/slow-copy.ts'
import { type SelectedEnds, WholeSelection } from '#common/copying/whole-selection.ts'
import type { ScrollWrapperInstance } from '#om/framework/components/scroll-wrapper.tsx'
import { useMarkdownStore } from '../markdown-store.ts'
import { contentOf } from '../rendering/pieces-in-view.ts'
import type { TextStage } from '../rendering/render-text.ts'
import { writePlainText } from './plain-text.ts'

interface CopiedView {
  readonly block: Ref<HTMLElement | null>
  readonly wrapper: Ref<ScrollWrapperInstance | null>
  readonly contentHeight: Ref<number>
  /** null while elements are made */
  readonly shown: Ref<TextStage | null>
}

interface CopiedContent {
  readonly text: string
  readonly html: string | undefined
}

type CopySteps = Iterator<unknown, CopiedContent>

/**
 * Pieces of a text whose selection is left to the browser. Of a longer one it would lay out all, and copy each element with
 * its looks.
 */
const mostSelected = 4

/** Characters of markup. With more, the clipboard gets the text alone. */
const longestMarkup = 5_000_000

/**
 * Selects and copies all of a long text without having it laid out, also while its elements are still being made. Parts
 * of it, and short texts, are selected and copied by the browser.
 */
export function useWholeCopy({ block, wrapper, contentHeight, shown }: CopiedView): void {
  const store = useMarkdownStore()
  const later = new SlowCopy<CopiedContent>()
  const isWhole = () => shown.value !== null && shown.value !== 'top'

  const selection: WholeSelection = new WholeSelection(document, () => {
    const { scrollEl } = wrapper.value?.scrollable ?? {}
    if (!block.value || !scrollEl) return null
    const pieces = [...block.value.children]
    // A short text that was selected while its pieces were still coming stays selected in this way.
    const isLong = !isWhole() || selection.getRange() !== null || pieces.length > mostSelected
    return isLong ? endsNearView(pieces, scrollEl) : null
  })

  const copyLater = async (): Promise<CopySteps> => {
    await new Promise<void>(resolve => {
      const stop = watch(shown, () => {
        if (!isWhole()) return
        stop()
        resolve()
      })
    })
    return writePieces([...block.value!.children])
  }

  /** Whoever forbids a copy has cancelled it by now. */
  const copy = (event: ClipboardEvent): void => {
    later.cancel()
    if (event.defaultPrevented || !event.clipboardData) return
    const finished = later.take()
    if (!finished && !selection.getRange()) return
    event.preventDefault()
    const content =
      finished ?? (isWhole() ? beginCopy(writePieces([...block.value!.children])) : copyLater())
    if (!('text' in content)) {
      const hasMarkup = true
      void later.finish(content, hasMarkup)
      return
    }
    event.clipboardData.setData('text/plain', content.text)
    if (content.html) event.clipboardData.setData('text/html', content.html)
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
  // Another file is opened, or none.
  watch(
    () => store.text,
    () => later.cancel(),
  )
}

function* writePieces(pieces: readonly Element[]): CopySteps & Iterable<unknown> {
  const text = yield* writePlainText(pieces)
  let html = ''
  for (const piece of pieces) {
    html += contentOf(piece).innerHTML
    if (html.length > longestMarkup) return { text, html: undefined }
    yield
  }
  return { text, html }
}

/** The first and the last piece in view, or at most a view's height away from it. */
function endsNearView(pieces: readonly Element[], scrollEl: HTMLElement): SelectedEnds | null {
  const { top, height } = scrollEl.getBoundingClientRect()
  const near = pieces.filter(piece => {
    const box = piece.getBoundingClientRect()
    return box.bottom > top - height && box.top < top + 2 * height
  })
  return near.length > 0 ? [near[0]!, near.at(-1)!] : null
}
