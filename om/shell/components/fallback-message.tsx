import { defineComponent, type PropType } from 'vue'
import { RichText } from '#kit/core/text/rich-text.ts'
import { i18nText } from '#om/strings/lookup.ts'
import { type AdviceMessage, FallbackAdvice } from '../types/failure.ts'
import './fallback-message.css'

/** Advice below a failed preview: a text of the host, or one of the viewer's own with a help link. */
export const OMFallbackMessage = defineComponent({
  name: 'OMFallbackMessage',
  props: {
    message: { type: Object as PropType<AdviceMessage>, required: true },
  },
  setup(props) {
    return () => (
      <div class="msg">
        <RichText
          text={messageText(props.message)}
          allowAttrs={['href', 'target']}
          onClick-link={linkId => props.message.clickLink?.(linkId ?? null)}
        />
      </div>
    )
  },
})

function messageText({ content }: AdviceMessage): string {
  if (typeof content === 'string') return content
  // All other numbers are about pictures that can't be drawn.
  return content === FallbackAdvice.FILE_IN_COLD_TIER
    ? helpText('cold_tier', '/PXR/tutorial/why_cant_users_open_tiered_files')
    : helpText('img_codec_common_advice', '/PXR/tutorial/Convert_HEIC_to_JPG')
}

/**
 * A text that ends in a link to an article. The help center's address is a setting of the build:
 * without it, the link is left out.
 */
function helpText(key: string, article: string): string {
  const helpCenter: string | undefined = import.meta.env.VITE_HELP_CENTER
  if (!helpCenter)
    return i18nText('unsupport', key)
      .replace(/\{0\}.*\{1\}/, '')
      .trim()
  return i18nText('unsupport', key, `<a href="${helpCenter}${article}" target="_blank">`, '</a>')
}
