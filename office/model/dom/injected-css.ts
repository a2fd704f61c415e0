let text = '/* DocEngine CSS */\n'
let style: HTMLStyleElement | undefined

/** Adds to the engine's own style element, now or once it is there. */
export function insertCSS(css: string): void {
  text += css
  if (style) style.textContent = text
}

/** First in the head, so that the page's sheets win. */
export function ensureCSSAdded(): void {
  if (style) return
  style = document.createElement('style')
  style.textContent = text
  document.head.prepend(style)
}
