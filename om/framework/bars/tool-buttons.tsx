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

// A click listener isn't declared: it falls through to the button.

export const CursorButton: FunctionalComponent<ToolProps> = ({ active }) => (
  <FloatingBarButton
    icon="icn-cursor-arrow"
    tooltip={i18nText('toolbar_tip', 'select_tool')}
    active={active}
  />
)
CursorButton.props = ['active']

export const HandButton: FunctionalComponent<ToolProps> = ({ active }) => (
  <FloatingBarButton
    icon="icn-cursor-hand-tool"
    tooltip={i18nText('toolbar_tip', 'hand_tool')}
    active={active}
  />
)
HandButton.props = ['active']

export const ZoomOutButton: FunctionalComponent<ZoomButtonProps> = ({ disabled }) => (
  <FloatingBarButton
    icon="icn-zoomout"
    tooltip={i18nText('toolbar_tip', 'zoom_out')}
    disabled={disabled}
  />
)
ZoomOutButton.props = ['disabled']

export const ZoomInButton: FunctionalComponent<ZoomButtonProps> = ({ disabled }) => (
  <FloatingBarButton
    icon="icn-zoomin"
    tooltip={i18nText('toolbar_tip', 'zoom_in')}
    disabled={disabled}
  />
)
ZoomInButton.props = ['disabled']

interface ZoomDisplayProps extends ZoomButtonProps {
  text?: string
  tooltip?: string
}

/** The button between the zoom buttons: it fits the page or resets the zoom, and says which. */
export const ZoomDisplay: FunctionalComponent<ZoomDisplayProps> = ({ text, tooltip, disabled }) => (
  <OMLabelButton
    class="fbar-btn"
    text={text ?? i18nText('toolbar', 'reset_ratio')}
    tooltip={tooltip ?? i18nText('toolbar_tip', 'reset_ratio')}
    disabled={disabled}
  />
)
ZoomDisplay.props = ['text', 'tooltip', 'disabled']
