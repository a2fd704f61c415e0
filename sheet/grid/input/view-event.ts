/** An event that listeners of the grid's hooks may take over. */
export interface ViewEvent extends Event {
  isViewEventEnabled?: boolean
  /** Stands for the target where two clicks are compared. */
  customTarget?: object
}

/** Takes the event over: the grid itself does nothing with it. */
export function disableViewEvent(event: ViewEvent): void {
  event.isViewEventEnabled = false
}

export function isViewEventDisabled(event: ViewEvent): boolean {
  return event.isViewEventEnabled === false
}
