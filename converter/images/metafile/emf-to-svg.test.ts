import { expect, it } from 'vitest'
import { makeEmf } from '../testing/make-metafile.ts'
import { emfToSvg } from './emf-to-svg.ts'

it('gives a drawing its size where the header has no millimeters for its device', () => {
  const bytes = makeEmf([[43, 0, 0, 100, 100]])
  const millimetersOfDevice = 80
  bytes.fill(0, millimetersOfDevice, millimetersOfDevice + 8)
  // The frame is 10 mm wide.
  expect(emfToSvg(bytes)?.svg).toMatch(/ width="37\.8/)
})
