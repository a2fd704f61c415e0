import { watch } from 'vue'

/** Asks for sheets. The one that was asked for last becomes active when it is there. */
export function useTabOpening(
  getActiveId: () => string | undefined,
  ask: (sheetId: string) => void,
) {
  let awaitedId: string | undefined
  watch(getActiveId, () => {
    awaitedId = undefined
  })
  const open = (sheetId: string): void => {
    awaitedId = sheetId
    ask(sheetId)
  }
  /** Whether the sheet is active, and stays so. */
  const isOpen = (sheetId: string): boolean =>
    sheetId === getActiveId() && (awaitedId === undefined || awaitedId === sheetId)
  return { open, isOpen }
}
