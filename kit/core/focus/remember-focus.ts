/** Gives what returns the focus to where it is now, unless that has left the page meanwhile. */
export function rememberFocus(): () => void {
  const focused = document.activeElement
  return () => {
    if (focused instanceof HTMLElement && focused.isConnected) focused.focus()
  }
}
