import { shallowReactive, type VNode } from 'vue'

/** What a portal sends to a target that stands elsewhere in the component tree. */
export interface Transport {
  /** the target's name */
  readonly to: string
  /** the portal's name */
  readonly from: string
  readonly content: (slotProps: object) => VNode[]
  readonly order: number
}

/**
 * Sources by name, in the order of a record's members: whole numbers first, by size, then the other
 * names as they came. Without a prototype, so that any name is a free one.
 */
type Sources = Record<string, Transport>

export interface Wormhole {
  readonly transports: Readonly<Record<string, Readonly<Sources>>>
  open(transport: Partial<Transport>): void
  close(way: Partial<Pick<Transport, 'to' | 'from'>>): void
  /** All sources by their order where the target takes several, else the last one alone. */
  getContentForTarget(name: string, multiple?: boolean): Transport[]
}

/** `readOnly` keeps others from replacing its operations; portals send through it all the same. */
export function createWormhole(readOnly = false): Wormhole {
  const transports = emptyRecord<Sources>()

  const wormhole: Wormhole = {
    transports,
    open({ to, from, content, order = Number.POSITIVE_INFINITY }) {
      if (!to || !from || !content) return
      transports[to] ??= emptyRecord<Transport>()
      transports[to][from] = { to, from, content, order }
    },
    close({ to, from }) {
      const sources = to && transports[to]
      if (!sources || !from) return
      delete sources[from]
      if (Object.keys(sources).length === 0) delete transports[to]
    },
    getContentForTarget(name, multiple = false) {
      const sources = Object.values(transports[name] ?? {})
      return multiple ? sources.sort(byOrder) : sources.slice(-1)
    },
  }
  return readOnly ? Object.freeze(wormhole) : wormhole
}

function emptyRecord<T>(): Record<string, T> {
  return shallowReactive<Record<string, T>>(Object.create(null))
}

function byOrder(a: Transport, b: Transport): number {
  // Two infinite orders have no difference.
  return a.order === b.order ? 0 : a.order - b.order
}

/** The one that every portal and portal target of the page uses. */
export const wormhole = createWormhole(true)

export function useWormhole(): Wormhole {
  return wormhole
}
