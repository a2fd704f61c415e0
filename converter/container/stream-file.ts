/** Names compare in any letter case. */
export interface StreamFolder {
  /** Undefined when there is no stream of this name. */
  read(name: string): Uint8Array | undefined
  /** Undefined when there is no folder of this name in it. */
  folder(name: string): StreamFolder | undefined
}

/** What an office file from before 2007 consists of: named streams, some of them in folders. */
export interface StreamFile extends StreamFolder {
  /** Whether the stream lies in no folder. */
  hasOwn(name: string): boolean
}

/** A file of these streams, by name. */
export function streamFileOf(streams: Readonly<Record<string, Uint8Array>>): StreamFile {
  const byName = new Map(Object.entries(streams).map(([name, stream]) => [keyOf(name), stream]))
  return {
    read: name => byName.get(keyOf(name)),
    hasOwn: name => byName.has(keyOf(name)),
    folder: () => undefined,
  }
}

function keyOf(name: string): string {
  return name.toLowerCase()
}
