/*
 * Lays out the toolbar in three parts: close button, icon and name at the left, the first external
 * opener in the middle, advice and actions at the right. What is drawn comes from the stores, and
 * presses leave as events on the injected bus, so nothing here closes or opens a file itself.
 * Measured widths of the middle and right parts flow back into the layout as the limit for the
 * left one.
 */
import { defineComponent, inject, shallowRef } from 'vue'
import { i18nText } from '#om/strings/lookup.ts'
import { useConfigStore } from '../../stores/config.ts'
import { useItemStore } from '../../stores/item.ts'
import { useSelectorStackStore } from '../../stores/selector-stack.ts'
import { useViewStore } from '../../stores/view.ts'
import { fileTypeIconSrcset } from '../../types/file-type-icon.ts'
import { eventBusKey } from '../../viewer/event-bus.ts'
import { OMDropdownBox } from '../dropdown-box.tsx'
import { useElementSize } from '../element-size.ts'
import { externalOpenerLabel } from '../external-opener-label.ts'
import { shownExtension } from '../shown-extension.ts'
import { OMSquareButton } from '../text-buttons.tsx'
import { useScrollbarMargin } from './scrollbar-margin.ts'
import { OMToolbarActionButtons } from './toolbar-action-buttons.tsx'
import { OMToolbarButton } from './toolbar-button.tsx'
import './toolbar.css'

/** The band above the document: what is shown, and what can be done with it. */
export const OMToolbar = defineComponent({
  name: 'OMToolbar',
  setup() {
    const bus = inject(eventBusKey)!
    const config = useConfigStore()
    const item = useItemStore()
    const stack = useSelectorStackStore()
    const view = useViewStore()
    const body = shallowRef<HTMLElement | null>(null)
    const center = shallowRef<HTMLElement | null>(null)
    const right = shallowRef<HTMLElement | null>(null)
    // Both feed leftWidth. In a body 1000px wide, a middle part of 200px leaves the name (1000 -
    // 200) / 2 = 400px; without openers, a right part of 300px leaves it 700px.
    const { width: centerWidth } = useElementSize(center)
    const { width: rightWidth } = useElementSize(right)
    const margin = useScrollbarMargin(body)

    /** The file's name ends before the button in the middle, if there may be one, or else before those at the right. */
    const leftWidth = (): string =>
      item.externalOpener.length > 0
        ? `calc((100% - ${centerWidth.value}px) / 2)`
        : `calc(100% - ${rightWidth.value}px)`

    // Screen readers name it by the key that does the same.
    const closeButton = () =>
      (!config.preventCloseButton || !stack.empty) && (
        <OMToolbarButton
          icon="icn-close"
          aria-label="Esc"
          onClick={() => (stack.empty ? bus.emit('close') : bus.emit('popSelectorStack'))}
        />
      )

    // Offers the first opener only; the full list is in the menu of the action buttons. leftWidth
    // asks just whether there are openers, so the name keeps to its half even when one of the
    // other two conditions leaves the button out.
    const centerButton = () => {
      const opener = item.externalOpener[0]
      if (!opener || !item.enableCenterOpener || view.fallback) return undefined
      return (
        <OMSquareButton onClick={() => bus.emit('openExternal', opener)}>
          {{ default: () => externalOpenerLabel(opener) }}
        </OMSquareButton>
      )
    }

    // The advice is either true, which stands for the standard text, or a text of its own. As
    // aria-label is no prop of OMToolbarButton, Vue passes it on to the button inside, where it
    // replaces the one made from the unset text.
    const playbackAdvice = () => {
      const advice = item.videoSuggestionInfo
      if (!advice) return undefined
      const text = advice === true ? i18nText('video', 'recommend_info') : advice
      return (
        <OMToolbarButton icon="icn-alert" alignment="tr->br" aria-label={text}>
          {{
            default: () => (
              <OMDropdownBox class="info-dropdown">{{ default: () => text }}</OMDropdownBox>
            ),
          }}
        </OMToolbarButton>
      )
    }

    // The middle and right parts are drawn even when they have no buttons, because their elements
    // are the ones measured.
    return () => (
      <div class="tbar">
        <div ref={body} class="tbar-body" style={{ marginRight: `${margin.value}px` }}>
          <div class="tbar-left" style={{ maxWidth: leftWidth() }}>
            {closeButton()}
            <img class="tbar-icon" srcset={fileTypeIconSrcset(shownExtension(), 24)} alt="" />
            <span class="tbar-title">{item.filename ?? ''}</span>
          </div>
          <div ref={center} class="tbar-center">
            {centerButton()}
          </div>
          <div ref={right} class="tbar-right">
            {playbackAdvice()}
            <OMToolbarActionButtons />
          </div>
        </div>
      </div>
    )
  },
})
