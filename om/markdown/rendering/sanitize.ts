import createDOMPurify from 'dompurify'
import { offsetAttribute } from './offset-segment.ts'

/** What sanitizing puts before the names that a file gives its elements. */
export const namePrefix = 'user-content-'

// An instance of its own, so that its hook acts on Markdown only.
const purifier = createDOMPurify(window)

const blocks = new Set(['p', 'h1', 'h2', 'h3', 'h4', 'h5', 'h6', 'ul', 'ol', 'blockquote', 'table'])

// An outermost block is set from the right when its first letter is Arabic or Hebrew.
purifier.addHook('afterSanitizeAttributes', element => {
  if (blocks.has(element.localName) && !element.closest('[dir]'))
    element.setAttribute('dir', 'auto')
})

// The renderer does this for links written in Markdown, but a file may write its own `<a>`.
purifier.addHook('afterSanitizeAttributes', element => {
  if (!element.hasAttribute('href') && !element.hasAttribute('xlink:href')) return
  if (element.localName !== 'a' && element.localName !== 'area') return
  element.setAttribute('target', '_blank')
  element.setAttribute('rel', 'noreferrer noopener')
})

/** The markup as elements that can neither run script nor reach beyond their own place. */
export function sanitizeMarkdown(html: string): DocumentFragment {
  const safe = purifier.sanitize(html, {
    USE_PROFILES: { html: true, svg: true },
    ADD_ATTR: ['target', offsetAttribute],
    // A style sheet restyles the whole viewer, and a form can pass for a login.
    FORBID_TAGS: ['style', 'form'],
    // An element named like a global of the page would otherwise take its place.
    SANITIZE_NAMED_PROPS: true,
    RETURN_DOM_FRAGMENT: true,
  })
  if (!safe) throw new Error('The Markdown could not be sanitized.')
  return safe
}
