/*
 * Shows a Markdown text in a scroll wrapper: the sheet holds the content, and the content holds
 * the block that is handed over for the rendered pieces. The setup passes these refs, still null
 * at that point, to composables that work through them. Callbacks that keep the reading place go
 * on to rendering, exact heights and pinch zoom, and the content's measured size is shared by
 * several of them. Zoom reaches the styles as CSS variables.
 */
import { computed, defineComponent, onMounted, shallowRef } from 'vue'
import {
  ScrollWrapper,
  type ScrollWrapperInstance,
} from '#om/framework/components/scroll-wrapper.tsx'
import { bindHandToolDrag, scrollDrag } from '#om/framework/input/hand-tool-drag.ts'
import { createKeyMap } from '#om/framework/input/key-map.ts'
import { scrollKeyBindings } from '#om/framework/input/scroll-keys.ts'
import { wheelZoomHandler } from '#om/framework/input/wheel-zoom.ts'
import { zoomKeyBindings } from '#om/framework/input/zoom-keys.ts'
import { spaceKeyDownBindings, spaceKeyUpBindings } from '#om/framework/stores/hand-tool.ts'
import { useElementSize } from '#om/shell/components/element-size.ts'
import { PanelClass } from '#om/shell/panel-class.ts'
import { useHighlightStore } from '#om/shell/stores/highlight.ts'
import { useWholeCopy } from './copying/use-whole-copy.ts'
import { useMarkdownHighlights } from './highlights/use-markdown-highlights.ts'
import { useMarkdownZoomStore } from './markdown-store.ts'
import { bindFragmentLinks } from './rendering/fragment-links.ts'
import { useExactHeights } from './rendering/use-exact-heights.ts'
import { useRenderedPieces } from './rendering/use-rendered-pieces.ts'
import { showLoadedPictures } from './rendering/web-pictures.ts'
import { usePinchZoom } from './use-pinch-zoom.ts'
import { useReadingPlace } from './use-reading-place.ts'
import { widestLine } from './widest-line.ts'
import 'github-markdown-css/github-markdown-light.css'
import './item-view.css'

/** The rendered text on a white sheet, which zooms as a whole. */
export const ItemView = defineComponent({
  name: 'ItemView',
  setup(_props, { expose }) {
    const zoom = useMarkdownZoomStore()
    const highlightStore = useHighlightStore()
    const wrapper = shallowRef<ScrollWrapperInstance | null>(null)
    const sheet = shallowRef<HTMLElement | null>(null)
    const content = shallowRef<HTMLElement | null>(null)
    const block = shallowRef<HTMLElement | null>(null)

    const contentSize = useElementSize(content)
    // Comes before the calls below, which take its callbacks: each change of pieces, heights or
    // zoom gets its own way to hold the reader's place.
    const { holdPlace, holdStill, holdTextAt } = useReadingPlace(content, wrapper)
    const shown = useRenderedPieces(block, holdPlace)
    useExactHeights({ block, size: contentSize, shown, holdStill })
    // False while only a part, such as the top, is shown, so the highlights can tell a partial
    // text from the whole one.
    const complete = computed(() => shown.value === 'rendered')
    usePinchZoom(content, contentSize.height, wrapper, holdTextAt)
    useWholeCopy({ block, wrapper, shown, contentHeight: contentSize.height })
    const { rects, redraw } = useMarkdownHighlights({ sheet, wrapper, complete, contentSize })

    onMounted(() => {
      // The template refs are filled only once mounted, hence the `!`. The scrollable element is
      // passed as a function, so it is looked up when asked for and not fixed here.
      bindHandToolDrag(
        sheet.value!,
        scrollDrag(() => wrapper.value!.scrollable),
      )
      bindFragmentLinks(content.value!)
      showLoadedPictures(content.value!)
      // Captured, because a disclosure element's toggle doesn't bubble.
      content.value!.addEventListener('toggle', redraw, { capture: true })
    })

    const zoomIn = () => zoom.zoomIn()
    const zoomOut = () => zoom.zoomOut()
    // Whoever holds a ref to this component gets the keys and the wheel handler from here. Keys
    // may arrive while the wrapper isn't mounted, so its scrollable element may be undefined.
    expose({
      hotkeyMap: createKeyMap({
        ...zoomKeyBindings(zoomIn, zoomOut),
        ...spaceKeyDownBindings(),
        ...scrollKeyBindings(() => wrapper.value?.scrollable),
      }),
      keyupMap: createKeyMap(spaceKeyUpBindings()),
      handleWheel: wheelZoomHandler(zoomIn, zoomOut),
    })

    // The sheet's height variable is the measured height times the zoom: 2000 at a ratio of 1.5
    // gives 3000px. Highlights are siblings of the content, so their places count from the sheet.
    // The block has no children here, so Vue leaves alone what is put into it when this renders
    // again.
    const sheetContent = () => (
      <div
        ref={sheet}
        class={[PanelClass.MARKDOWN_VIEW, 'orli-om-md-view']}
        style={{ '--om-md-ratio-height': `${contentSize.height.value * zoom.ratio}px` }}
      >
        <div
          ref={content}
          class="markdown-body orli-om-md-content"
          style={{ '--om-md-ratio': zoom.ratio, '--om-md-widest-line': `${widestLine}px` }}
        >
          <div ref={block} />
        </div>
        {rects.value.map(({ top, left, width, height }) => (
          <div
            class={[highlightStore.getClassForView('default'), 'orli-om-md-highlight']}
            style={{
              top: `${top}px`,
              left: `${left}px`,
              width: `${width}px`,
              height: `${height}px`,
            }}
          />
        ))}
      </div>
    )
    return () => <ScrollWrapper ref={wrapper}>{{ default: sheetContent }}</ScrollWrapper>
  },
})
