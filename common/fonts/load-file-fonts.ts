import { readDataUrl } from '../pictures/data-address.ts'
import type { FileFontFace } from './file-fonts.ts'
import { addFaces } from './fitted-fonts.ts'

/** Makes these fonts known to this page or worker. Gives those that it can read, and what removes them again. */
export async function loadFileFonts(fonts: readonly FileFontFace[]): Promise<{
  readonly loaded: readonly FileFontFace[]
  readonly remove: () => void
}> {
  const faces = await Promise.all(fonts.map(loadFace))
  const loaded = fonts.filter((_, at) => faces[at])
  const removers = [...new Set(loaded.map(({ family }) => family))].map(family => {
    const own = faces.filter((face, at): face is FontFace => !!face && fonts[at]?.family === family)
    return addFaces(family, own, loaded.find(font => font.family === family)!.name)
  })
  return { loaded, remove: () => removers.forEach(remove => void remove()) }
}

async function loadFace({ family, weight, style, data }: FileFontFace): Promise<FontFace | null> {
  const bytes = readDataUrl(data)?.bytes
  if (!bytes) return null
  try {
    return await new FontFace(family, bytes, { weight, style }).load()
  } catch {
    // No font, or a damaged one: as good as missing.
    return null
  }
}
