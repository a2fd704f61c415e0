/*
 * Draws a row of buttons for a file without a preview. The host's buttons run their own functions,
 * while opening and downloading only send an event on the bus and leave the work to its listeners.
 */
import { defineComponent, inject, type PropType } from 'vue'
import { i18nText } from '#om/strings/lookup.ts'
import type { AdviceButton } from '../types/failure.ts'
import type { ExternalOpener } from '../types/item-config.ts'
import { eventBusKey } from '../viewer/event-bus.ts'
import { OMGhostButton } from './text-buttons.tsx'

/** What can be done with a file that has no preview: the host's advice first, then the usual ways. */
export const FallbackButtons = defineComponent({
  name: 'FallbackButtons',
  props: {
    advised: { type: Array as PropType<readonly AdviceButton[]>, default: () => [] },
    opener: { type: Object as PropType<ExternalOpener>, default: undefined },
    canDownload: { type: Boolean, default: false },
  },
  setup(props) {
    // Needs a bus provided by a component above; without one, the first click on open or download
    // fails.
    const bus = inject(eventBusKey)!

    const button = (className: string, text: string, onClick: () => void) => (
      <OMGhostButton class={['ghost-btn', className]} onClick={onClick}>
        {{ default: () => text }}
      </OMGhostButton>
    )

    return () => {
      // Read while rendering, so that changed props draw the buttons anew. Taken out in `setup`,
      // they would keep their first values.
      const { advised, opener, canDownload } = props
      return (
        <div class="btn-wrapper">
          {advised.map(({ display, fn }) => button('', display, () => fn()))}
          {opener &&
            button('open-external', i18nText('toolbar', 'open'), () =>
              bus.emit('openExternal', opener),
            )}
          {canDownload &&
            button('download', i18nText('toolbar', 'download'), () => bus.emit('download'))}
        </div>
      )
    }
  },
})
