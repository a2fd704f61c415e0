import { on } from '../dom/events.ts'

/*
 * A menu that opens or scrolls brings entries under a pointer that rests. The browser reports that as
 * entering them, which must not take the keyboard's place in the menu.
 */

let seenAt: { readonly clientX: number; readonly clientY: number } | undefined
let isFollowing = false

export function followPointer(): void {
  if (isFollowing) return
  isFollowing = true
  const remember = ({ clientX, clientY }: MouseEvent) => {
    seenAt = { clientX, clientY }
  }
  on(document, 'mousemove', remember, { capture: true, passive: true })
}

/**
 * Whether the pointer itself has moved, given that it entered something or moved over it. Until the
 * first "mousemove" it counts as resting.
 */
export function hasPointerMoved({ type, clientX, clientY }: MouseEvent): boolean {
  if (type === 'mousemove') return true
  return seenAt !== undefined && (seenAt.clientX !== clientX || seenAt.clientY !== clientY)
}
