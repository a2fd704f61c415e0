import createDOMPurify from 'dompurify'

// An instance of its own: hooks that others add to the library's don't act here.
const purifier = typeof window === 'undefined' ? undefined : createDOMPurify(window)

/**
 * Markup that came as data, fit to stand in the page: nothing in it runs script, restyles the page,
 * opens over it or passes for one of its forms.
 */
export function sanitizeMarkup(markup: string): string {
  if (!purifier) return ''
  return purifier.sanitize(markup, {
    USE_PROFILES: { html: true },
    FORBID_TAGS: ['style', 'form', 'input', 'textarea', 'select', 'button', 'dialog'],
    FORBID_ATTR: ['popover', 'popovertarget', 'popovertargetaction', 'command', 'commandfor'],
    // An element named like a global of the page would otherwise take its place.
    SANITIZE_NAMED_PROPS: true,
  })
}
