import { isEnter, isSpace } from '#kit/core/dom/keys.ts'

/** Attributes by which an icon is a button for the keyboard and for screen readers, too. */
export function iconAsButton(
  label: string,
  press: (event: MouseEvent) => void,
  { disabled = false } = {},
) {
  return {
    role: 'button',
    ariaLabel: label,
    'aria-disabled': disabled || undefined,
    tabindex: disabled ? -1 : 0,
    // The focus stays where the person types: on phones the keyboard would go with it.
    onMousedown: (event: MouseEvent) => event.preventDefault(),
    onClick: press,
    onKeydown: clickByKey,
  }
}

function clickByKey(event: KeyboardEvent): void {
  const icon = event.currentTarget
  if (!(isEnter(event) || isSpace(event)) || !(icon instanceof HTMLElement)) return
  event.preventDefault()
  icon.click()
}
