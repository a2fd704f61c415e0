import { defineComponent, type PropType } from 'vue'
import { isMobileDevice } from '#common/browser.ts'
import { HandToolStatus } from '../stores/hand-tool.ts'
import { FloatingBarSeparator } from './bar-labels.tsx'
import { CursorButton, HandButton } from './tool-buttons.tsx'
import { ZoomFloatingBar } from './zoom-floating-bar.tsx'

/**
 * A `ZoomFloatingBar`, whose properties and events it passes on, with the choice between selecting
 * text and dragging the paper. Fingers need no such choice.
 */
export const PaperFloatingBar = defineComponent({
  name: 'PaperFloatingBar',
  props: {
    handType: { type: Number as PropType<HandToolStatus>, default: HandToolStatus.CURSOR },
  },
  emits: { cursor: () => true, hand: () => true },
  setup(props, { emit, slots }) {
    const tools = () => [
      slots.pre?.(),
      <CursorButton
        active={props.handType === HandToolStatus.CURSOR}
        onClick={() => emit('cursor')}
      />,
      <HandButton active={props.handType === HandToolStatus.HAND} onClick={() => emit('hand')} />,
      <FloatingBarSeparator />,
    ]
    return () => <ZoomFloatingBar>{isMobileDevice ? {} : { pre: tools }}</ZoomFloatingBar>
  },
})
