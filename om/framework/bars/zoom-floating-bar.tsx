import { defineComponent } from 'vue'
import { i18nText } from '#om/strings/lookup.ts'
import { OMFloatingBar } from './floating-bar-frame.tsx'
import { ZoomInButton, ZoomOutButton } from './tool-buttons.tsx'
import { ZoomDisplay } from './zoom-display.tsx'

export const ZoomFloatingBar = defineComponent({
  name: 'ZoomFloatingBar',
  props: {
    displayText: String,
    displayTooltip: String,
    enableDisplayButton: Boolean,
    enableZoomIn: Boolean,
    enableZoomOut: Boolean,
  },
  emits: { zoomout: () => true, zoomreset: () => true, zoomin: () => true },
  setup(props, { emit, slots }) {
    return () => (
      <OMFloatingBar>
        {{
          default: () => [
            slots.pre?.(),
            <ZoomOutButton disabled={!props.enableZoomOut} onClick={() => emit('zoomout')} />,
            <ZoomDisplay
              text={props.displayText ?? i18nText('toolbar', 'reset_ratio')}
              tooltip={props.displayTooltip ?? i18nText('toolbar_tip', 'reset_ratio')}
              disabled={!props.enableDisplayButton}
              onClick={() => emit('zoomreset')}
            />,
            <ZoomInButton disabled={!props.enableZoomIn} onClick={() => emit('zoomin')} />,
            slots.post?.(),
          ],
        }}
      </OMFloatingBar>
    )
  },
})
