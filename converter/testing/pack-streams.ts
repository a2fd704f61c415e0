/**
 * Lays out a compound file in memory: a header of one sector, the sector table, the directory,
 * then the streams. Sectors are numbered from behind the header, so sector n begins at byte (n +
 * 1) * 512. Chains are laid first, as the directory needs their starts, and the directory is
 * filled before it is copied into the file.
 */
const sectorSize = 512
const entrySize = 128
const chainEnd = 0xffff_fffe
const tableMark = 0xffff_fffd
const free = 0xffff_ffff

/** A compound file of these streams, by name. None of them counts as small. */
export function packStreams(streams: Readonly<Record<string, Uint8Array>>): Uint8Array {
  const names = Object.keys(streams)
  const directory = new Uint8Array(sectorsFor((names.length + 1) * entrySize) * sectorSize)
  const contents = [directory, ...Object.values(streams)]
  const sectorCount = contents.reduce((sum, { length }) => sum + sectorsFor(length), 0)
  // The table lists its own sectors too, so each of its sectors has room for 127 others: 127 need
  // one, 128 need two.
  const tableSectors = Math.ceil(sectorCount / (sectorSize / 4 - 1))

  const file = new Uint8Array((1 + tableSectors + sectorCount) * sectorSize)
  const view = new DataView(file.buffer)
  file.set([0xd0, 0xcf, 0x11, 0xe0, 0xa1, 0xb1, 0x1a, 0xe1])
  view.setUint16(0x1e, 9, true)
  // The directory is the first of the contents, so it starts right behind the table.
  view.setUint32(0x30, tableSectors, true)
  view.setUint32(0x44, chainEnd, true)
  const table = new Uint32Array((tableSectors * sectorSize) / 4).fill(free)
  for (let index = 0; index < 109; index++) {
    view.setUint32(0x4c + index * 4, index < tableSectors ? index : free, true)
  }
  table.fill(tableMark, 0, tableSectors)

  let sector = tableSectors
  const starts = contents.map(content => {
    const start = sector
    for (let rest = sectorsFor(content.length); rest > 0; rest--) {
      // The index is taken before `sector` goes up, so the value is already the next sector. 1000
      // bytes from sector 2 on give table[2] = 3 and table[3] = chainEnd.
      table[sector++] = rest > 1 ? sector : chainEnd
    }
    return start
  })
  const entries = new DataView(directory.buffer)
  const neighbours = [0x44, 0x48, 0x4c]
  for (let index = 0; index <= names.length; index++) {
    const at = index * entrySize
    const name = names[index - 1] ?? 'Root Entry'
    for (let i = 0; i < name.length; i++) entries.setUint16(at + i * 2, name.charCodeAt(i), true)
    // In bytes, with the closing zero: "Root Entry" has 10 * 2 + 2 = 22.
    entries.setUint16(at + 0x40, name.length * 2 + 2, true)
    entries.setUint8(at + 0x42, index === 0 ? 5 : 2)
    for (const neighbour of neighbours) entries.setUint32(at + neighbour, free, true)
    entries.setUint32(at + 0x74, index === 0 ? chainEnd : starts[index]!, true)
    entries.setUint32(at + 0x78, index === 0 ? 0 : contents[index]!.length, true)
    // The root names the first stream, and each stream the next one.
    const next = index < names.length ? index + 1 : free
    entries.setUint32(at + (index === 0 ? 0x4c : 0x48), next, true)
  }

  table.forEach((value, index) => {
    view.setUint32(sectorSize + index * 4, value, true)
  })
  contents.forEach((content, index) => {
    file.set(content, (starts[index]! + 1) * sectorSize)
  })
  return file
}

function sectorsFor(length: number): number {
  return Math.ceil(length / sectorSize)
}
