/** What the registry asks of a sheet. */
export interface RegisteredSheet {
  /** The registry's id without "sh_". */
  id: string
  destroy(): void
}

export interface SheetInfo<Sheet> {
  readonly sheet: Sheet
  /** The title on the tab. Letter case matters. */
  name: string
  /** Of the tab, six hex digits; empty without one. */
  color: string
  hidden: boolean
}

const idPrefixLength = 'sh_'.length

/** The sheets of a workbook by id and by name, in the order of their tabs. */
export class WorkbookSheets<Sheet extends RegisteredSheet> {
  readonly sheetsInfo = new Map<string, SheetInfo<Sheet>>()
  sheetsOrder: string[] = []
  /** Ids by name, as it is spelled on the tab */
  readonly nameMap = new Map<string, string>()
  /** Ids by name in lower case, made anew when it is needed after a change. */
  #idsInAnyCase: ReadonlyMap<string, string> | undefined
  /** Counts the sheets ever made, so that ids stay unique. */
  maxIndex = 0
  /** Counts the sheets that were made with a pivot table. */
  maxPivotTableIndex = 0

  /** False for an id that is in use. */
  addSheet(
    id: string,
    sheet: Sheet,
    name: string,
    pos: number,
    color?: string | null,
    hidden?: boolean | null,
  ): boolean {
    if (this.sheetsInfo.has(id)) return false
    sheet.id = id.slice(idPrefixLength)
    this.sheetsInfo.set(id, { sheet, name, color: color || '', hidden: Boolean(hidden) })
    this.sheetsOrder.splice(pos, 0, id)
    this.nameMap.set(name, id)
    this.#idsInAnyCase = undefined
    return true
  }

  removeSheet(id: string): Sheet | undefined {
    const info = this.sheetsInfo.get(id)
    if (!info) return undefined
    this.sheetsInfo.delete(id)
    this.#forgetName(info.name, id)
    this.sheetsOrder = this.sheetsOrder.filter(one => one !== id)
    return info.sheet
  }

  hasSheet(id: string): boolean {
    return this.sheetsInfo.has(id)
  }

  hasSheetName(name: string): boolean {
    return this.nameMap.has(name)
  }

  getSheetById(id: string): Sheet | undefined {
    return this.sheetsInfo.get(id)?.sheet
  }

  getSheetByName(name: string): Sheet | undefined {
    const id = this.getIdByName(name)
    return id === undefined ? undefined : this.getSheetById(id)
  }

  getNameById(id: string): string | undefined {
    return this.sheetsInfo.get(id)?.name
  }

  /** Formulas may write a name in other letters than its tab, unless another sheet is called just that. */
  getIdByName(name: string): string | undefined {
    const id = this.nameMap.get(name)
    if (id !== undefined) return id
    this.#idsInAnyCase ??= new Map(
      Array.from(this.nameMap, ([title, one]) => [title.toLowerCase(), one]),
    )
    return this.#idsInAnyCase.get(name.toLowerCase())
  }

  rename(id: string, name: string): boolean {
    const info = this.sheetsInfo.get(id)
    if (!info) return false
    this.#forgetName(info.name, id)
    this.nameMap.set(name, id)
    this.#idsInAnyCase = undefined
    info.name = name
    return true
  }

  /** False where there is no such sheet. */
  setSheetHidden(id: string, hidden: boolean): boolean {
    const info = this.sheetsInfo.get(id)
    if (info) info.hidden = hidden
    return Boolean(info)
  }

  isSheetHidden(id: string): boolean {
    return this.sheetsInfo.get(id)?.hidden ?? false
  }

  /** False where there is no such sheet. */
  setSheetColor(id: string, color: string): boolean {
    const info = this.sheetsInfo.get(id)
    if (info) info.color = color
    return Boolean(info)
  }

  getSheetColor(id: string): string | undefined {
    return this.sheetsInfo.get(id)?.color
  }

  /** Refuses a list that doesn't have each sheet once. */
  setOrder(ids: readonly string[]): boolean {
    const isComplete = ids.length === this.sheetsOrder.length && new Set(ids).size === ids.length
    if (!isComplete || !ids.every(id => this.hasSheet(id))) return false
    this.sheetsOrder = [...ids]
    return true
  }

  getOrder(): string[] {
    return [...this.sheetsOrder]
  }

  getSheetCount(): number {
    return this.sheetsInfo.size
  }

  getSheetPos(id: string): number {
    return this.sheetsOrder.indexOf(id)
  }

  getSheetInfo(id: string): SheetInfo<Sheet> | undefined {
    return this.sheetsInfo.get(id)
  }

  /** In the order of the tabs. */
  listSheets(): Sheet[] {
    return this.sheetsOrder.map(id => this.getSheetById(id)!)
  }

  listSheetInfos(): SheetInfo<Sheet>[] {
    return this.sheetsOrder.map(id => this.getSheetInfo(id)!)
  }

  forAll(visit: (info: SheetInfo<Sheet>, id: string, pos: number) => void): void {
    this.getOrder().forEach((id, pos) => {
      visit(this.getSheetInfo(id)!, id, pos)
    })
  }

  getVisibleOrder(): string[] {
    return this.sheetsOrder.filter(id => !this.isSheetHidden(id))
  }

  /** The nearest visible sheet before. With `wrap` the search goes on at the other end. */
  getPrevSheet(id: string, wrap = false): string | undefined {
    const { before, after } = this.#splitOrder(id)
    const order = wrap ? [id, ...after, ...before] : before
    return order.findLast(one => !this.isSheetHidden(one))
  }

  getNextSheet(id: string, wrap = false): string | undefined {
    const { before, after } = this.#splitOrder(id)
    const order = wrap ? [...after, ...before, id] : after
    return order.find(one => !this.isSheetHidden(one))
  }

  getSiblingSheet(id: string): string | undefined {
    return this.getPrevSheet(id) ?? this.getNextSheet(id)
  }

  #splitOrder(id: string): { before: string[]; after: string[] } {
    const pos = this.getSheetPos(id)
    if (pos === -1) return { before: [], after: [] }
    return { before: this.sheetsOrder.slice(0, pos), after: this.sheetsOrder.slice(pos + 1) }
  }

  getMaxIndex(): number {
    return this.maxIndex
  }

  setMaxIndex(index: number): void {
    this.maxIndex = index
  }

  getMaxPivotTableIndex(): number {
    return this.maxPivotTableIndex
  }

  setMaxPivotTableIndex(index: number): void {
    this.maxPivotTableIndex = index
  }

  destroy(): void {
    for (const { sheet } of this.sheetsInfo.values()) sheet.destroy()
  }

  /** Two sheets of a damaged file may have one name. The later one is found by it, and the other once that is gone. */
  #forgetName(name: string, id: string): void {
    if (this.nameMap.get(name) !== id) return
    this.nameMap.delete(name)
    for (const [other, info] of this.sheetsInfo) {
      if (other !== id && info.name === name) this.nameMap.set(name, other)
    }
    this.#idsInAnyCase = undefined
  }
}
