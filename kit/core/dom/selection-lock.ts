/*
 * While something is dragged, the page neither selects text nor begins a drag of its own. A drag whose
 * release was missed outside the window may overlap the next one, so only the last to end gives the
 * page its handlers back.
 */

let holders = 0
let giveBack: (() => void) | undefined

/** Gives the function that ends it. */
export function lockSelection(): () => void {
  if (holders === 0) {
    const { onselectstart, ondragstart } = document
    giveBack = () => Object.assign(document, { onselectstart, ondragstart })
    document.onselectstart = () => false
    document.ondragstart = () => false
  }
  holders += 1
  let isHeld = true
  return () => {
    if (!isHeld) return
    isHeld = false
    holders -= 1
    if (holders === 0) giveBack?.()
  }
}
