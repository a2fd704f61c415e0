/** px: a little less than the 1 px that a spacer has while there is room */
const squeezedWidth = 0.8

/**
 * Whether a line is too long. Its spacer tells: an empty element, 1 px wide, that shrinks as soon as the
 * line's content needs more room than there is.
 */
export function isSqueezed(spacer: unknown): boolean {
  return spacer instanceof HTMLElement && spacer.getBoundingClientRect().width < squeezedWidth
}
