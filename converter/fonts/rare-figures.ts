import { reviewFonts } from '#common/fonts/drawn-font.ts'
import { findFont, missingFonts, useRareFonts } from '#common/fonts/font-table.ts'
import { loadPatiently } from '#common/waiting/load-patiently.ts'
import type { OfficePackage } from '../container/office-package.ts'
import { childrenNamed } from '../xml/xml-element.ts'
import { fontTableOf } from './brings-fonts.ts'
import { useIconSigns } from './icons.ts'
import { replaceMissingFonts } from './replaced-fonts.ts'

/**
 * Loads the figures of rarer fonts, and signs for the icons of some, if texts have named a font that nothing is known of.
 * Gives whether it did: what was measured in such fonts before may be wrong then.
 */
export async function loadMissingFigures(): Promise<boolean> {
  if (missingFonts.size === 0) return false
  try {
    const [{ findRareFont }, { showIcons }] = await loadPatiently(() =>
      Promise.all([import('#common/fonts/rare-fonts.ts'), import('./icon-signs.ts')]),
    )
    useRareFonts(findRareFont)
    useIconSigns(showIcons)
  } catch (error) {
    console.warn('The figures of rarer fonts are missing.', error)
    useRareFonts(() => undefined)
    return false
  }
  reviewFonts()
  return true
}

/** Like `loadMissingFigures`, before a text is read: it lists its fonts. */
export async function loadFiguresFor(file: OfficePackage): Promise<void> {
  const table = fontTableOf(file)
  if (!table) return
  const fonts = childrenNamed(file.readXml(table), 'w:font')
  // Those that can't be found are in `missingFonts` afterwards.
  for (const { attributes } of fonts) findFont(attributes['w:name'] ?? '')
  await loadMissingFigures()
  replaceMissingFonts(fonts)
}
