const listeners = new Set<() => void>()

/**
 * Calls whenever the page's texts may measure otherwise than before: a font face has loaded, or the page
 * is in another language, which may draw the same characters in other fonts. The same listener is only called once, however
 * often it was given.
 */
export function onPageFontsChange(listener: () => void): void {
  if (listeners.size === 0) {
    const tellAll = () => {
      for (const tell of listeners) tell()
    }
    document.fonts?.addEventListener('loadingdone', tellAll)
    new MutationObserver(tellAll).observe(document.documentElement, { attributeFilter: ['lang'] })
  }
  listeners.add(listener)
}
