import { expect, it } from 'vitest'
import { viewOf } from '#common/view-of.ts'
import { packStreams } from '../testing/pack-streams.ts'
import { CompoundFile } from './compound-file.ts'

it('reads a small stream whole that has more sectors than its file', () => {
  const shared = Uint8Array.from({ length: 1024 }, (_, at) => at >> 6)
  const chain = new Uint32Array(128).fill(0xffff_fffe).map((end, at) => (at < 15 ? at + 1 : end))
  const file = packStreams({ shared, chain: new Uint8Array(chain.buffer), small: new Uint8Array() })
  const view = viewOf(file)
  const [root, first, second, last] = [0, 1, 2, 3].map(entry => 1024 + entry * 128)
  // Streams below 4096 bytes lie in the one that the root names.
  view.setUint32(0x38, 4096, true)
  view.setUint32(0x3c, view.getUint32(second! + 0x74, true), true)
  view.setUint32(root! + 0x74, view.getUint32(first! + 0x74, true), true)
  view.setUint32(root! + 0x78, shared.length, true)
  view.setUint32(last! + 0x74, 0, true)
  view.setUint32(last! + 0x78, 1000, true)
  expect(new CompoundFile(file).read('small')).toEqual(shared.subarray(0, 1000))
})

it.each([
  ['zeros', 0],
  ['noise', 0x1234_5678],
])('reads a stream whose sectors are chained by %s', (_, link) => {
  const long = Uint8Array.from({ length: 5000 }, (_, at) => at >> 5)
  const file = packStreams({ long })
  // The table is the first sector behind the header.
  const table = new Uint32Array(file.buffer, 512, 128)
  table.fill(link, 2)
  expect(new CompoundFile(file).read('long')).toEqual(long)
})
