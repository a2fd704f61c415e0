/** px: a little less than the 1 px of a spacer that has its room */
const squeezedWidth = 0.8

/** Whether the spacer at the end of a line gives way, because the line is too long. */
export function isSqueezed(spacer: unknown): boolean {
  return spacer instanceof HTMLElement && spacer.getBoundingClientRect().width < squeezedWidth
}
