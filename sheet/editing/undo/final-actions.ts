/** For what people can't undo. An undo that such an action has takes back a command that failed halfway. */
export const notQueued = { pushToQueue: false }

export function refuseUndo(): never {
  throw new Error('cant undo')
}

export function refuseRedo(): never {
  throw new Error('cant redo')
}
