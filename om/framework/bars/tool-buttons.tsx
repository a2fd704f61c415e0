/*
 * Makes the buttons of the floating bar. `barButton` runs once for each icon button while the
 * module loads, and the component it returns adds its icon and tip to what the bar passes in.
 * `ZoomDisplay` shows text instead and brings its own wording for when none is given.
 */
import type { FunctionalComponent } from 'vue'
import { OMLabelButton } from '#om/shell/components/label-button.tsx'
import { i18nText } from '#om/strings/lookup.ts'
import { FloatingBarButton } from './floating-bar-button.tsx'

interface ToolProps {
  active: boolean
  onClick: () => void
}

interface ZoomButtonProps {
  disabled: boolean
  onClick: () => void
}

export const CursorButton = barButton<ToolProps>('icn-cursor-arrow', 'select_tool')
export const HandButton = barButton<ToolProps>('icn-cursor-hand-tool', 'hand_tool')
export const ZoomOutButton = barButton<ZoomButtonProps>('icn-zoomout', 'zoom_out')
export const ZoomInButton = barButton<ZoomButtonProps>('icn-zoomin', 'zoom_in')

interface ZoomDisplayProps extends ZoomButtonProps {
  text?: string
  tooltip?: string
}

/** The button between the zoom buttons: it fits the page or resets the zoom. */
export const ZoomDisplay: FunctionalComponent<ZoomDisplayProps> = ({ text, tooltip, disabled }) => (
  <OMLabelButton
    class="fbar-btn fbar-zoom"
    text={text ?? i18nText('toolbar', 'reset_ratio')}
    tooltip={tooltip ?? i18nText('toolbar_tip', 'reset_ratio')}
    disabled={disabled}
  />
)
// `onClick` is left out, so Vue hands it on to `OMLabelButton` as a listener.
ZoomDisplay.props = ['text', 'tooltip', 'disabled']

/** The click listener isn't declared: it falls through to the button. */
function barButton<Props extends ToolProps | ZoomButtonProps>(
  icon: string,
  tip: string,
): FunctionalComponent<Props> {
  // Looks the tip up at each render, not when the module loads.
  const BarButton: FunctionalComponent<Partial<ToolProps & ZoomButtonProps>> = props => (
    <FloatingBarButton {...props} icon={icon} tooltip={i18nText('toolbar_tip', tip)} />
  )
  BarButton.props = ['active', 'disabled']
  // The cast makes callers give `active` for a tool and `disabled` for a zoom button, though the
  // component itself takes either.
  return BarButton as FunctionalComponent<Props>
}
