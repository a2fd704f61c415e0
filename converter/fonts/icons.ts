type ShowIcons = typeof import('./icon-signs.ts').showIcons

let show: ShowIcons | undefined

/** From here on, icons of missing fonts are shown as signs. */
export function useIconSigns(showIcons: ShowIcons): void {
  show = showIcons
}

/** The signs load with the figures of rarer fonts, with the first text that names one (`rare-figures.ts`). */
export const showIcons: ShowIcons = (font, text) => show?.(font, text) ?? text
