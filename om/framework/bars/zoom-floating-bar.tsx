/*
 * Puts the zoom buttons into the floating frame and turns their clicks into events without
 * arguments, so that whoever uses the bar does the zooming. The slots `pre` and `post` let other
 * bars add content on either side.
 */
import { defineComponent } from 'vue'
import { OMFloatingBar } from './floating-bar-frame.tsx'
import { ZoomDisplay, ZoomInButton, ZoomOutButton } from './tool-buttons.tsx'

/**
 * Vue makes an absent Boolean prop false, so a button stays disabled until its `enable` prop is
 * given.
 */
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
              text={props.displayText}
              tooltip={props.displayTooltip}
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
