/**
 * Whether a key is meant for the control that has the focus: what edits a text field, or presses a
 * button. Keys held with Ctrl or Cmd and Esc are the viewer's from everywhere.
 */
export function belongsToControl(event: KeyboardEvent): boolean {
  if (event.ctrlKey || event.metaKey || event.key === 'Escape') return false
  const { target } = event
  if (!(target instanceof HTMLElement)) return false
  if (target.isContentEditable || target.matches('input, textarea, select')) return true
  if (event.key === 'Enter') return target.matches('button, a, summary')
  return event.key === ' ' && target.matches('button, summary')
}
