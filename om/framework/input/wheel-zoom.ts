type WheelOperation = (event: WheelEvent) => void

/** px of turning per zoom step: half a notch of a mouse wheel */
const stepTravel = 50
/** ms of rest after which a turn is a new one */
const restTime = 250

/**
 * Zooms while Ctrl is held, which is also how browsers report a pinch on a touchpad. The first event
 * of a turn zooms at once. A touchpad sends dozens more, so those are summed up to steps.
 */
export function wheelZoomHandler(
  zoomIn: WheelOperation,
  zoomOut: WheelOperation,
): (event: WheelEvent) => void {
  let travel = 0
  let lastTime = Number.NEGATIVE_INFINITY

  return event => {
    const { deltaY, deltaMode } = event
    if (!(event.ctrlKey || event.metaKey) || deltaY === 0) return
    event.preventDefault()

    const continues = event.timeStamp - lastTime < restTime && travel * deltaY >= 0
    const distance =
      deltaMode === WheelEvent.DOM_DELTA_PIXEL ? deltaY : Math.sign(deltaY) * stepTravel
    travel = continues ? travel + distance : Math.sign(deltaY) * stepTravel
    lastTime = event.timeStamp
    if (Math.abs(travel) < stepTravel) return
    travel = 0
    if (deltaY < 0) zoomIn(event)
    else zoomOut(event)
  }
}
