const fallbackFamily = 'Arial'

/** By name and address. A face that failed is loaded again when it is next asked for. */
const fonts = new Map<string, FontFace>()

/** Gives the family to write with: the host's font, or the fallback when there is none to be had. */
export async function loadWatermarkFont(name?: string, url?: string): Promise<string> {
  if (!name || !url) return fallbackFamily
  const key = `${name}-${url}`
  const known = fonts.get(key)
  try {
    if (known?.status === 'loading') await known.loaded
    else if (known?.status !== 'loaded') await loadFont(key, name, url)
    return name
  } catch (error) {
    console.warn(`The watermark's font "${name}" can't be loaded.`, error)
    return fallbackFamily
  }
}

async function loadFont(key: string, name: string, url: string): Promise<void> {
  // As a string, the address can't end the source and begin something else.
  const font = new FontFace(name, `url(${JSON.stringify(url)})`)
  fonts.set(key, font)
  document.fonts.add(await font.load())
}
