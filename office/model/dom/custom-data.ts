const customData = Symbol('orliCustomData')

interface DataCarrier {
  [customData]?: Map<string, unknown>
}

/** Keeps a value on any object, out of the way of its own members. */
export function setCustomData(object: object, key: string, value: unknown): void {
  const carrier: DataCarrier = object
  carrier[customData] ??= new Map()
  carrier[customData].set(key, value)
}

export function getCustomData(object: object, key: string): unknown {
  return (object as DataCarrier)[customData]?.get(key)
}
