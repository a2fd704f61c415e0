/** Where somebody is: a cell, or a drawing */
export interface PeerTarget {
  readonly sheetId: string
  readonly row?: number | undefined
  readonly col?: number | undefined
  /** The id of a picture or chart */
  readonly img?: string | undefined
}

/** The same text for the same place. It begins with the sheet's id, which has no commas. */
export function peerTargetKey({ sheetId, row, col, img }: PeerTarget): string {
  return [sheetId, row, col, img].map(part => part ?? '').join(',')
}

/** What is known of each place, by sheet */
export class PeerTargetMap<View> {
  readonly #sheets = new Map<string, Map<string, View>>()

  get(key: string): View | undefined {
    return this.#sheets.get(sheetOf(key))?.get(key)
  }

  set(key: string, view: View): void {
    const views = this.#sheets.get(sheetOf(key)) ?? new Map<string, View>()
    this.#sheets.set(sheetOf(key), views.set(key, view))
  }

  delete(key: string): boolean {
    return this.#sheets.get(sheetOf(key))?.delete(key) ?? false
  }

  values(): View[] {
    return [...this.#sheets.values()].flatMap(views => [...views.values()])
  }

  getAllOfSheet(sheetId: string): View[] {
    return [...(this.#sheets.get(sheetId)?.values() ?? [])]
  }
}

const sheetOf = (key: string) => key.slice(0, key.indexOf(','))
