import type { FunctionalComponent } from 'vue'

/** The class isn't declared: it falls through to the element. */
export const FloatingBarLabel: FunctionalComponent<{ text: string; class?: string }> = ({
  text,
}) => <span class="fbar-label">{text}</span>
FloatingBarLabel.props = ['text']

export const FloatingBarSeparator: FunctionalComponent = () => <span class="sep" />
