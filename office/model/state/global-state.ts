import { own } from '#common/own.ts'
import type { Node } from '../nodes/node.ts'
import type { DeferredStates } from './deferred-states.ts'

type TableInfo = Record<number, unknown>

/** What the items of each list look like, by the list's id. */
export type ShownLists = Readonly<Record<string, unknown>>

let slotCount = 0
const nextSlot = (): number => slotCount++

const rootNodeSlot = nextSlot()
const tableInfoSlot = nextSlot()
// The next four are places within the record of one table.
const tableNodeSlot = nextSlot()
const rowIndexSlot = nextSlot()
const colIndexSlot = nextSlot()
const updateInfoMapSlot = nextSlot()
const listMapSlot = nextSlot()

/** What update functions share while one walk runs. The root node holds it. */
export class GlobalState {
  /** what the last walk left to do */
  deferred: DeferredStates | undefined
  readonly #slots: unknown[] = []

  /** A copy for a part of the walk that goes on later. It has stacks of its own, as they are now. */
  fork(): GlobalState {
    const copy = new (this.constructor as new () => GlobalState)()
    this.#slots.forEach((value, slot) => {
      copy.#slots[slot] = Array.isArray(value) ? [...value] : value
    })
    return copy
  }

  /** A slot that no other module of the engine uses. */
  static registerIndex(): number {
    return nextSlot()
  }

  set(slot: number, value: unknown): void {
    this.#slots[slot] = value
  }

  get<V = unknown>(slot: number): V | undefined {
    return this.#slots[slot] as V | undefined
  }

  #stack(slot: number): unknown[] | undefined {
    const stack = this.#slots[slot]
    return Array.isArray(stack) ? stack : undefined
  }

  pushToStack(slot: number, value: unknown): void {
    const stack = this.#stack(slot)
    if (stack) stack.push(value)
    else this.#slots[slot] = [value]
  }

  popFromStack<V = unknown>(slot: number): V | undefined {
    return this.#stack(slot)?.pop() as V | undefined
  }

  topOfStack<V = unknown>(slot: number): V | undefined {
    return this.#stack(slot)?.at(-1) as V | undefined
  }

  setRootNode(node: Node): void {
    this.set(rootNodeSlot, node)
  }

  getRootNode(): Node | undefined {
    return this.get(rootNodeSlot)
  }

  pushTableInfo(info: TableInfo): void {
    this.pushToStack(tableInfoSlot, info)
  }

  popTableInfo(): TableInfo | undefined {
    return this.popFromStack(tableInfoSlot)
  }

  topTableInfo(): TableInfo | undefined {
    return this.topOfStack(tableInfoSlot)
  }

  setTableInfo(key: number, value: unknown): void {
    const info = this.topTableInfo()
    if (info) info[key] = value
  }

  getTableInfo<V = unknown>(key: number): V | undefined {
    return this.topTableInfo()?.[key] as V | undefined
  }

  /** Enters a table; without a node, leaves it. */
  setTableNode(node?: Node | null): void {
    if (!node) {
      this.popTableInfo()
      return
    }
    this.pushTableInfo({ [tableNodeSlot]: node })
  }

  getTableNode(): Node | undefined {
    return this.getTableInfo(tableNodeSlot)
  }

  setTableRowIndex(index: number): void {
    this.setTableInfo(rowIndexSlot, index)
  }

  getTableRowIndex(): number | undefined {
    return this.getTableInfo(rowIndexSlot)
  }

  setTableColIndex(index: number): void {
    this.setTableInfo(colIndexSlot, index)
  }

  getTableColIndex(): number | undefined {
    return this.getTableInfo(colIndexSlot)
  }

  /** What an update of the table has worked out for its rows and cells, which read it when their turn comes. */
  setTableUpdateInfoMap(map: unknown): void {
    this.setTableInfo(updateInfoMapSlot, map)
  }

  getTableUpdateInfoMap<V = unknown>(): V | undefined {
    return this.getTableInfo(updateInfoMapSlot)
  }

  pushListMap(map: ShownLists): void {
    this.pushToStack(listMapSlot, map)
  }

  popListMap(): void {
    this.popFromStack(listMapSlot)
  }

  getListMap<M extends ShownLists = ShownLists>(): M | undefined {
    return this.topOfStack(listMapSlot)
  }

  getListConfigs<V = unknown>(id: string): V | undefined {
    const map = this.getListMap()
    return map && (own(map, id) as V | undefined)
  }
}
