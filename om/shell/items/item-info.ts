import type { InfoTab } from '../types/item-config.ts'

/** Records for the detailed-info panel: some to show soon, and fuller ones if there are any. */
export interface ItemInfo {
  readonly basic: Promise<readonly InfoTab[]>
  /** to show in place of the basic ones, or null */
  readonly detail: Promise<readonly InfoTab[] | null>
}

type Answer = readonly InfoTab[] | null | undefined

interface InfoSource {
  requestBasicInfo(): Answer | Promise<Answer>
  requestDetailInfo(): Promise<readonly InfoTab[] | null>
}

/** Asks for both at once, and takes as basic whichever comes first. */
export function requestInfo(item: InfoSource): ItemInfo {
  // Started first and resolved in one step less, so a list given at once always wins the race.
  const basicAnswer = Promise.resolve(item.requestBasicInfo()).then(
    tabs => tabs ?? [],
    () => [],
  )
  const detailAnswer = item.requestDetailInfo()
  const basic = Promise.race([basicAnswer, detailAnswer]).then(first => first ?? basicAnswer)
  const detail = Promise.all([basic, detailAnswer]).then(([shown, full]) =>
    full === shown ? null : full,
  )
  return { basic, detail }
}
