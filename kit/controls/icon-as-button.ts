import { clickByKey } from '#kit/core/dom/click-by-key.ts'

/**
 * Attributes by which an icon is a button for the keyboard and for screen readers, too. `press` is also
 * called for clicks on a disabled one, so that it can stop them from reaching the elements around.
 */
export function iconAsButton(
  label: string,
  press: (event: MouseEvent) => void,
  { disabled = false } = {},
) {
  return {
    role: 'button',
    ariaLabel: label,
    // Icons without a label are hidden from screen readers, but here another element may be the label.
    ariaHidden: false,
    'aria-disabled': disabled || undefined,
    tabindex: disabled ? -1 : 0,
    // The focus stays where the person types: on phones the keyboard would go with it.
    onMousedown: (event: MouseEvent) => event.preventDefault(),
    onClick: press,
    onKeydown: clickByKey,
  }
}
