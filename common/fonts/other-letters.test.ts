/*
 * Hides the device's Noto Serif fonts behind a stubbed `FontFace`, then checks that SimSun's
 * normal and bold letters both come from the sans font.
 */
import { expect, it, vi } from 'vitest'
import { provideFittedFonts } from './fitted-fonts.ts'
import { findFont } from './font-table.ts'
import { hasFont } from './has-font.ts'
import { findOtherLetters } from './other-letters.ts'
import './script-fonts.ts'

it('takes bold letters without serifs where the normal ones have none', async () => {
  // Only on devices that have such letters.
  if (!hasFont('Noto Sans CJK SC')) return
  await provideFittedFonts()
  const Face = FontFace
  vi.stubGlobal(
    'FontFace',
    class extends Face {
      /**
       * "Noto Serif CJK SC" becomes "Missing CJK SC", a name that no font should have.
       */
      constructor(name: string, source: string, look?: FontFaceDescriptors) {
        super(name, source.replace('Noto Serif', 'Missing'), look)
      }
    },
  )
  // A weight without letters gives undefined, which fails the comparison below.
  const sources = (['normal', 'bold'] as const).map(
    weight => findOtherLetters('SimSun', findFont('SimSun')!, weight)?.faces.at(-1)?.source,
  )
  vi.unstubAllGlobals()
  expect(sources).toEqual(['Noto Sans CJK SC', 'Noto Sans CJK SC Bold'])
})
