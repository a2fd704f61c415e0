import { defineAsyncComponent, defineComponent } from 'vue'
import { i18nText } from '#om/strings/lookup.ts'
import unknownFile from '../assets/FileType/source/xxx.svg?inline'
import { PanelClass } from '../panel-class.ts'
import { useItemStore } from '../stores/item.ts'
import { useViewStore } from '../stores/view.ts'
import { type AdviceRecord, type FailureAdvice, FailureReason } from '../types/failure.ts'
import { fileTypeIconSrcset } from '../types/file-type-icon.ts'
import { ViewerAction } from '../types/viewer-action.ts'
import { OMItemWrapper } from './item-wrapper.tsx'
import { shownExtension } from './shown-extension.ts'
import './fallback-panel.css'

// Most failures need neither, so neither loads with the viewer.
const FallbackButtons = defineAsyncComponent(
  async () => (await import('./fallback-buttons.tsx')).FallbackButtons,
)
const OMFallbackMessage = defineAsyncComponent(
  async () => (await import('./fallback-message.tsx')).OMFallbackMessage,
)

/** Says why a file has no preview, and what can be done instead. */
export const OMFallbackPanel = defineComponent({
  name: 'OMFallbackPanel',
  setup() {
    const item = useItemStore()
    const view = useViewStore()

    const isUsable = (action: string): boolean =>
      item.isActionVisible(action) && item.isActionEnabled(action)

    const title = (): string => {
      const isTooLarge = view.fallback?.failureReason === FailureReason.LARGE_FILE
      return i18nText('unsupport', isTooLarge ? 'file_too_large' : 'no_preview')
    }

    const buttons = (advised: AdviceRecord['action']) => {
      const opener = isUsable(ViewerAction.OPEN_EXTERNAL) ? item.externalOpener[0] : undefined
      const canDownload = isUsable(ViewerAction.DOWNLOAD)
      if (!advised?.length && !opener && !canDownload) return undefined
      return <FallbackButtons advised={advised} opener={opener} canDownload={canDownload} />
    }

    const content = () => {
      const advice = adviceRecord(view.fallback?.failureAdvice ?? null)
      const { centerMessage, message } = advice
      return [
        <div class="block" role="status">
          <h1 class="title">{advice.title ?? title()}</h1>
          <img
            class="icon"
            srcset={fileTypeIconSrcset(shownExtension(), 128, { isPreviewFailed: true })}
            alt=""
            onError={showUnknownFile}
          />
          {centerMessage && <OMFallbackMessage class="message-center" message={centerMessage} />}
          {buttons(advice.action)}
        </div>,
        message && <OMFallbackMessage class="message-bottom" message={message} />,
      ]
    }

    return () => (
      <OMItemWrapper class={PanelClass.FALLBACK_PANEL} flexCenter>
        {{ default: content }}
      </OMItemWrapper>
    )
  },
})

/** A text or the number of a standard advice stands for a message below the buttons. */
function adviceRecord(advice: FailureAdvice | null): AdviceRecord {
  if (advice === null) return {}
  return typeof advice === 'object' ? advice : { message: { content: advice } }
}

/**
 * Shows the icon for unknown files, which is part of this module: where the network has failed the file, no other icon
 * can be fetched either.
 */
function showUnknownFile({ target }: Event): void {
  const icon = target as HTMLImageElement
  icon.removeAttribute('srcset')
  icon.src = unknownFile
}
