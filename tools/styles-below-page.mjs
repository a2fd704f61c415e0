/**
 * Puts the styles that load later at the end of the page's body instead of its head. While one in the head is on its
 * way, WebKit shows nothing that has come since: a document would stay white until its bars have their looks.
 */
export function stylesBelowPage() {
  return {
    name: 'styles-below-page',
    transform: {
      filter: { id: /vite\/preload-helper/ },
      handler(code) {
        const changed = code.replace(
          'document.head.appendChild(link)',
          'document.body.append(link)',
        )
        if (changed === code) this.error('Vite loads styles in another way.')
        return { code: changed, map: null }
      },
    },
  }
}
