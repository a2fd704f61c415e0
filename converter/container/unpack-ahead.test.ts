/*
 * Packs one long text, has it unpacked ahead and checks when the result is kept: found under
 * another spelling of its name, gone once forgotten, and not stored when the announced size is
 * wrong.
 */
import { expect, it } from 'vitest'
import { packParts } from '../testing/make-package.ts'
import { forgetUnpacked, unpackAhead, unpackedPart } from './unpack-ahead.ts'

const part = 'word/document.xml'
const text = '<a>'.repeat(10_000)

it('holds a part that the browser has unpacked, until it is no longer needed', async () => {
  const archive = packParts({ [part]: text })
  await unpackAhead(archive, part)
  expect(new TextDecoder().decode(unpackedPart(archive, 'Word\\document.xml'))).toBe(text)
  forgetUnpacked(archive)
  expect(unpackedPart(archive, part)).toBeUndefined()
})

it.each([
  ['shorter', -1],
  ['longer', 1],
])('leaves a part alone that the archive calls %s than it is', async (_, difference) => {
  const archive = packParts({ [part]: text })
  const view = new DataView(archive.buffer, archive.byteOffset)
  let directory = archive.length - 22
  while (view.getUint32(directory, true) !== 0x02014b50) directory--
  // The size stands twice, at 22 in the first entry's own header and at 24 in the directory's
  // record. Both change alike, from 30000 to 29999 or 30001.
  for (const place of [22, directory + 24]) view.setUint32(place, text.length + difference, true)
  await unpackAhead(archive, part)
  expect(unpackedPart(archive, part)).toBeUndefined()
})
