/** How far the shown item has come. */
export const ItemState = {
  /** not shown */
  IDLE: 0,
  /** preview and thumbnail are being loaded */
  LOADING: 1,
  /** the thumbnail stands in while the preview still loads */
  THUMB: 2,
  /** the preview has arrived and is being drawn */
  PREVIEW: 3,
  SUCCESS: 4,
  /** the fallback panel shows the reason */
  FAIL: 5,
} as const

export type ItemState = (typeof ItemState)[keyof typeof ItemState]

/** The only moves there are: from each state, the states that may follow it. */
export const ItemStateTransitions: Readonly<Record<ItemState, ReadonlySet<ItemState>>> = {
  [ItemState.IDLE]: new Set([ItemState.LOADING]),
  [ItemState.LOADING]: new Set([
    ItemState.IDLE,
    ItemState.THUMB,
    ItemState.PREVIEW,
    ItemState.FAIL,
  ]),
  [ItemState.THUMB]: new Set([ItemState.IDLE, ItemState.PREVIEW, ItemState.FAIL]),
  [ItemState.PREVIEW]: new Set([ItemState.IDLE, ItemState.SUCCESS, ItemState.FAIL]),
  [ItemState.SUCCESS]: new Set([ItemState.IDLE, ItemState.FAIL]),
  [ItemState.FAIL]: new Set([ItemState.IDLE]),
}
